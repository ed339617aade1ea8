/*
 * Takes a planner over the turn of the year with a clock that the test sets. Two planners with
 * adjoining years are loaded from a folder, the old one active, and goToday is called before and
 * after midnight. The notice that follows is then used to move on to the new planner.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { libraryToText } from '../../core/records/library.ts'
import { bookToText } from '../../core/records/planner.ts'
import { currentPos } from '../../store/nav/nav-store.ts'
import { goToday } from '../../store/nav/open.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { bookEntry, bookId, Folder, plannerWith } from '../../store/testing.ts'
import { followEndedPlanner } from './ended-planner.ts'

test('on New Year’s Day the planner of the old year says that it has ended, and leads to the one that has today', async () => {
  // Only the date is faked. Real timers keep running, as the polling below depends on them.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 11, 31, 12) })
  onTestFinished(() => void vi.useRealTimers())
  const years = [
    { ...bookEntry(1), start: '2026-01-01', end: '2026-12-31' },
    { ...bookEntry(2), name: '2027', start: '2027-01-01', end: '2027-12-31' },
  ]
  const folder = new Folder()
  for (const { id } of years) folder.files.set(id, bookToText(plannerWith('')))
  folder.files.set('library', libraryToText({ books: years, activeID: bookId(1), sampleSeeded: true }))
  await plannerStore.load(folder)
  onTestFinished(followEndedPlanner())
  // Clears what loading itself may have told, so that the list starts empty.
  for (const { id } of plannerStore.getState().notices) plannerStore.dismissNotice(id)
  const notices = () => plannerStore.getState().notices
  const told = () => notices().map(({ message }) => message)

  goToday()
  expect(told()).toEqual([])
  vi.setSystemTime(new Date(2027, 0, 1, 0, 5))
  // Twice on purpose: each telling withdraws the one before, so a single notice remains.
  goToday()
  goToday()
  const message = '이 플래너는 2026년 12월 31일에 끝났어요. 오늘은 ‘2027’ 에 있어요.'
  expect(told()).toEqual([message])
  const { action } = notices()[0]!
  if (typeof action === 'object' && 'run' in action) action.run()
  const now = () => [plannerStore.getState().dataOf, currentPos().day, told()]
  // Opening the other planner takes time, hence the poll. The notice must be gone as well.
  await expect.poll(now).toEqual([bookId(2), '2027-01-01', []])
})
