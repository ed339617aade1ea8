import { expect, test, vi } from 'vitest'
import { addDaysToKey, isoWeekdayOfKey } from '../../core/calendar/day-key.ts'
import { addLiveDays } from '../nav/live-days.ts'
import { todayKey } from '../nav/moves.ts'
import { plannerStore } from '../planner-store.ts'
import { startRepeats } from './repeat-writer.ts'
import { bookEntry, plannerWith, settle } from '../testing.ts'

test('what repeats writes itself on today and on the days that are opened, but not under the pen', async () => {
  vi.stubGlobal('addEventListener', () => {})
  vi.stubGlobal('removeEventListener', () => {})
  const today = todayKey()
  const tomorrow = addDaysToKey(today, 1)
  const texts = (day: string) =>
    plannerStore
      .getState()
      .day(day)
      .tasks.map((task) => task.text)
  plannerStore.useMemoryBook(bookEntry(1), plannerWith('하나'))
  const written = new Set<string>()
  const repeats = startRepeats((day) => written.has(day))

  const task = plannerStore.addTask(today, 0)
  plannerStore.setTaskText(today, task, '물 주기')
  const on = [isoWeekdayOfKey(today), isoWeekdayOfKey(tomorrow)]
  plannerStore.createRepeat(today, task, { freq: 'weekly', on, start: today }, [today], today)
  expect([texts(today), texts(tomorrow)]).toEqual([['물 주기'], []])

  written.add(tomorrow)
  const leave = addLiveDays([tomorrow])
  expect(texts(tomorrow)).toEqual([])
  written.clear()
  repeats.write()
  expect(texts(tomorrow)).toEqual(['물 주기'])
  expect(plannerStore.getState().undoLabel).toBe('반복 만들기')

  // Undo of the rule takes the tasks that it wrote along.
  plannerStore.undo()
  await settle()
  expect([texts(today), texts(tomorrow)]).toEqual([['물 주기'], []])
  leave()
  repeats.stop()
  vi.unstubAllGlobals()
})
