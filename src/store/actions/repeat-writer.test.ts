/*
 * Runs the repeat writer against the shared planner store and checks which days get the repeated
 * task. A day counts as on screen while it is registered through `addLiveDays`, and `settle` gives
 * the writer time to react to a change in the store. Since store and live days are shared, each
 * test has to leave its days and stop its writer at the end.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { addDaysToKey, isoWeekdayOfKey } from '../../core/calendar/day-key.ts'
import { addLiveDays } from '../nav/live-days.ts'
import { todayKey } from '../nav/moves.ts'
import { plannerStore } from '../planner-store.ts'
import { startRepeats } from './repeat-writer.ts'
import { bookEntry, plannerWith, settle } from '../testing.ts'

const texts = (day: string) =>
  plannerStore
    .getState()
    .day(day)
    .tasks.map((task) => task.text)

// The writer listens for the window's focus, which these tests do not need. Vitest runs the
// returned function after each test.
beforeEach(() => {
  vi.stubGlobal('addEventListener', () => {})
  vi.stubGlobal('removeEventListener', () => {})
  return () => vi.unstubAllGlobals()
})

test('what repeats writes itself on today and on the days that are opened, but not under the pen', async () => {
  const today = todayKey()
  const tomorrow = addDaysToKey(today, 1)
  plannerStore.useMemoryBook(bookEntry(1), plannerWith('하나'))
  // The writer asks this set each time it looks, so changing it later holds a day back or frees
  // it.
  const written = new Set<string>()
  const repeats = startRepeats((day) => written.has(day))

  const task = plannerStore.addTask(today, 0)
  plannerStore.setTaskText(today, task, '물 주기')
  const on = [isoWeekdayOfKey(today), isoWeekdayOfKey(tomorrow)]
  plannerStore.createRepeat(today, task, { freq: 'weekly', on, start: today }, [today], today)
  // The rule is due tomorrow too, but tomorrow is not on screen yet.
  expect([texts(today), texts(tomorrow)]).toEqual([['물 주기'], []])

  written.add(tomorrow)
  const leave = addLiveDays([tomorrow])
  expect(texts(tomorrow)).toEqual([])
  written.clear()
  // Clearing the set tells the writer nothing, so it has to be asked to look again.
  repeats.write()
  expect(texts(tomorrow)).toEqual(['물 주기'])
  // The tasks that were written in did not become an undo step of their own.
  expect(plannerStore.getState().undoLabel).toBe('반복 만들기')

  // Undo of the rule takes the tasks that it wrote along.
  plannerStore.undo()
  await settle()
  expect([texts(today), texts(tomorrow)]).toEqual([['물 주기'], []])
  leave()
  repeats.stop()
})

const [today, next, later, last] = [0, 1, 2, 3].map((days) => addDaysToKey(todayKey(), days)) as [
  string,
  string,
  string,
  string,
]
/** The day after tomorrow loses its page, and gets it back. */
const ways: [how: string, lose: () => unknown, gain: () => unknown][] = [
  ['was skipped and brought back', () => plannerStore.skipDay(later), () => plannerStore.restoreDay(later)],
  ['was skipped, which is undone', () => plannerStore.skipDay(later), () => plannerStore.undo()],
  [
    'was passed by another page and brought back',
    () => {
      // The comment gives the page something to move. Its way from `next` to `last` leads past
      // `later`.
      plannerStore.setComment(next, '소풍')
      plannerStore.redate(next, last)
    },
    () => plannerStore.restoreDay(later),
  ],
  ['had a blank page', () => plannerStore.swapPage(later, 'blank'), () => plannerStore.swapPage(later, 'daily')],
  [
    'is a weekday off, and written on all the same',
    () =>
      plannerStore.stepEdit({ text: '' }, (data) => {
        data.ext.layout = { weekend: { hide: [isoWeekdayOfKey(later)] } }
      }),
    () => plannerStore.setComment(later, '소풍'),
  ],
]
test.each(ways)('what repeats goes and comes with the page of a day on screen that %s', async (_, lose, gain) => {
  plannerStore.useMemoryBook(bookEntry(1), plannerWith('하나'))
  const leave = addLiveDays([next, later, last])
  const repeats = startRepeats(() => false)
  const task = plannerStore.addTask(today, 0)
  plannerStore.setTaskText(today, task, '물 주기')
  const on = [isoWeekdayOfKey(today), isoWeekdayOfKey(later)]
  plannerStore.createRepeat(today, task, { freq: 'weekly', on, start: today }, [today], today)
  const found: string[][] = []
  // The first step does nothing and records the state before the page is lost.
  for (const step of [() => {}, lose, gain]) {
    step()
    await settle()
    found.push(texts(later))
  }
  expect(found).toEqual([['물 주기'], [], ['물 주기']])
  leave()
  repeats.stop()
})
