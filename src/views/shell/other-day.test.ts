/*
 * Presses days that a planner cannot show and checks which page opens and what the notice says.
 * Before each test a planner in memory is set up with skipped days, hidden weekends and an end,
 * and tellOfOtherDays starts listening to the navigation. The tests then navigate through the real
 * store functions and read the page from currentPos and the messages from plannerStore. The notice
 * is made by a module that is loaded on demand, so each press is followed by a wait for it.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { Bridge } from '../../bridge/contract.ts'
import { useBridge } from '../../bridge/current.ts'
import { libraryToText } from '../../core/records/library.ts'
import { bookToText } from '../../core/records/planner.ts'
import type { DayKey, PageKind } from '../../core/records/types.ts'
import { goToPageKey } from '../../paper/bookmarks/operations.ts'
import { undoLabel } from '../../store/history/labels.ts'
import { currentPos } from '../../store/nav/nav-store.ts'
import { goToday, goToPage, openDay, openGalleryTarget, openOwnPage, openWeek } from '../../store/nav/open.ts'
import { positionKey } from '../../store/nav/position.ts'
import { startNavSync } from '../../store/nav/sync.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { bookEntry, bookId, Folder, plannerWith, settle } from '../../store/testing.ts'
import { setTimetableStartHour } from '../../ui/state/timetable-clock.ts'
import { tellOfOtherDays } from './new-day.ts'

beforeEach(() => {
  // Stands in for the host: a change of page kind goes straight into the shared state.
  const window = { setKind: async (kind: PageKind) => sharedStore.setState({ kind }) }
  useBridge({ window } as unknown as Bridge)
  // Another file in this worker may have left a notice that stays, as of a full disk.
  for (const { id } of plannerStore.getState().notices) plannerStore.dismissNotice(id)
  // Leaves three reasons for not showing a day: the 10th and 11th are skipped, Saturdays and
  // Sundays are hidden, and the book ends on March 20.
  plannerStore.useMemoryBook(bookEntry(1, { end: '2026-03-20' }), plannerWith(''))
  plannerStore.stepEdit(undoLabel('edit'), ({ ext }) => {
    ext.skip = { '2026-03-10': {}, '2026-03-11': {} }
    ext.layout = { weekend: { hide: [6, 7] } }
    ext.looks = { pages: { w: 'none', m: 'todo' } }
  })
  const stops = [startNavSync(), tellOfOtherDays()]
  // Work still under way ends while the listeners are there, and only then are they stopped. Kind
  // and bridge are shared by all tests and have to be put back.
  onTestFinished(async () => {
    await settle()
    for (const stop of stops) stop()
    sharedStore.setState({ kind: 'daily' })
    useBridge(null)
  })
})

const at = () => positionKey(currentPos())
const told = () => plannerStore.getState().notices.map(({ message }) => message)
/**
 * Importing the same module waits until it is loaded, and settling then lets the notice reach the
 * store.
 */
const tellIsLoaded = () => import('./other-day.ts').then(settle)

const ways: Record<string, (day: DayKey) => void> = {
  'a day of a week or a month': openDay,
  'a page of the gallery': (day) => openGalleryTarget({ kind: 'daily', day }),
  'a reminder or the rest of a long list': openOwnPage,
  'a memo pad': (day) => goToPage('daily', day),
  'a place that is named by its key': (day) => goToPageKey(`d:${day}`),
  'a week, in a planner without weeks': openWeek,
}
// oxfmt-ignore
const days: [pressed: DayKey, shown: DayKey, why: string[]][] = [
  ['2026-03-12', '2026-03-12', []],
  ['2026-03-10', '2026-03-12', ['3월 10일은 생략한 날이라 3월 12일 장을 펼쳤어요.']],
  ['2026-03-14', '2026-03-16', ['3월 14일은 쉬는 날이라 3월 16일 장을 펼쳤어요.']],
  ['2026-04-02', '2026-03-20', ['4월 2일은 이 플래너에 없는 날이라 3월 20일 장을 펼쳤어요.']],
]
// Six ways times two kinds of page make twelve tests, each going through all four days. March 10
// leads to the 12th because the 11th is skipped too, and Saturday the 14th to Monday the 16th.
for (const [way, press] of Object.entries(ways))
  for (const kind of ['daily', 'monthly'] as const)
    test(`${way}, pressed on a ${kind} page, opens that day or says why another one is open`, async () => {
      for (const [pressed, shown, why] of days) {
        // Starting each row from a day that is shown also takes away the notice of the row before,
        // so the messages compared belong to this press alone.
        openDay('2026-03-05')
        await settle()
        sharedStore.setState({ kind })
        press(pressed)
        await tellIsLoaded()
        // The pressed day stands on both sides only so that a failure names its row.
        expect([pressed, at(), told()]).toEqual([pressed, `daily:${shown}`, why])
      }
    })

test('the notice leads to the day itself, and goes with the page that it tells of', async () => {
  openDay('2026-03-14')
  await tellIsLoaded()
  const { action } = plannerStore.getState().notices.at(-1)!
  // Narrows the type. If the action were of another kind nothing would run, and the next line
  // would fail.
  if (typeof action === 'object' && 'run' in action) action.run()
  expect(at()).toBe('daily:2026-03-14')
  openDay('2026-03-11')
  await tellIsLoaded()
  // One, not two: the notice about the 14th went when its page was left.
  expect(told()).toHaveLength(1)
  openDay('2026-03-16')
  expect(told()).toEqual([])
})

test('whoever comes to today at night is told that the sheet written on before still runs, and gets back to it', async () => {
  // Half past midnight: with a timetable that begins at 6:00, the sheet of March 5 runs for
  // another five and a half hours. Only Date is faked, so waiting still works.
  vi.useFakeTimers({ now: new Date('2026-03-06T00:30'), toFake: ['Date'] })
  onTestFinished(() => {
    setTimetableStartHour(6)
    vi.useRealTimers()
  })
  // Goes to March 4 first, so that coming to today is a real change of page and older notices are
  // gone.
  const says = async (go: () => void) => {
    openDay('2026-03-04')
    go()
    await tellIsLoaded()
    return [at(), ...told()]
  }
  // Nothing is written on March 5 yet, so there is nothing to go back to and no notice.
  expect(await says(goToday)).toEqual(['daily:2026-03-06'])
  plannerStore.addTaskToDay('2026-03-05', '야간 근무')
  expect(await says(goToday)).toEqual(['daily:2026-03-06', '3월 6일 장을 펼쳤어요. 3월 5일 장은 6:00까지 이어져요.'])
  const { action } = plannerStore.getState().notices.at(-1)!
  if (typeof action === 'object' && 'run' in action) action.run()
  expect([at(), ...told()]).toEqual(['daily:2026-03-05'])

  // Once was enough.
  expect(await says(goToday)).toEqual(['daily:2026-03-06'])

  // At 10:00 the sheet of March 12 has been over since 6:00, so even with writing on it nothing is
  // said. With a start at 20:00 it still runs, and as another night than the one told of before,
  // it gets its notice.
  vi.setSystemTime(new Date('2026-03-13T10:00'))
  plannerStore.addTaskToDay('2026-03-12', '야간 근무')
  expect(await says(goToday)).toEqual(['daily:2026-03-13'])
  setTimetableStartHour(20)
  expect(await says(goToday)).toEqual(['daily:2026-03-13', '3월 13일 장을 펼쳤어요. 3월 12일 장은 20:00까지 이어져요.'])
})

test('no notice of one planner brings a day back in the next one, though that opens at the same day', async () => {
  // Both books have the same content and end, so the position is the same before and after the
  // change. The notice must therefore go because of the change of planner, not of page.
  const books = [1, 2].map((n) => bookEntry(n, { end: '2026-03-16' }))
  const weekend = plannerWith('', ({ ext }) => void (ext.layout = { weekend: { hide: [6, 7] } }))
  const folder = new Folder()
  for (const { id } of books) folder.files.set(id, bookToText(weekend))
  folder.files.set('library', libraryToText({ books, activeID: bookId(1), sampleSeeded: true }))
  await plannerStore.load(folder)
  openDay('2026-03-14')
  await tellIsLoaded()
  expect([at(), told().length]).toEqual(['daily:2026-03-16', 1])
  await plannerStore.activate(bookId(2))
  expect([at(), told()]).toEqual(['daily:2026-03-16', []])
})
