/*
 * Checks shownPaper against the real stores. Each case first puts a sample planner in memory and
 * moves the nav store to a day, then reads the result, since shownPaper takes no arguments and
 * looks at the stores when it is called. The stores and the start hour outlive a test, so a case
 * sets what it depends on.
 */
import { afterEach, expect, test, vi } from 'vitest'
import type { ExtBag } from '../../../core/records/types.ts'
import { sampleEmptyDay, samplePlanner } from '../../../paper/sample-planner.ts'
import { navStore } from '../../../store/nav/nav-store.ts'
import { weekOf } from '../../../store/nav/position.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { sharedStore } from '../../../store/shared/view-state.ts'
import { setTimetableStartHour } from '../../../ui/state/timetable-clock.ts'
import { shownPaper } from './shown-paper.ts'

afterEach(() => {
  vi.useRealTimers()
  setTimetableStartHour(6)
})

test('before dawn the present lies on the page whose hours hold it', () => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  // Only Date is faked; timers stay real.
  vi.useFakeTimers({ now: new Date(2026, 2, 12, 3, 25), toFake: ['Date'] })
  const shown = (startHour: number, day: string) => {
    setTimetableStartHour(startHour)
    navStore.getState().set({ day })
    return shownPaper().nowRow
  }
  // From six o'clock, 03:25 is 21 hours and 25 minutes into the page of the 11th, hence row 21.
  // From midnight it is row 3 of the 12th.
  expect([shown(6, '2026-03-11'), shown(6, '2026-03-12')]).toEqual([21, null])
  expect([shown(0, '2026-03-11'), shown(0, '2026-03-12')]).toEqual([null, 3])
})

test('only pages with a timetable or a time log have hours to paint', () => {
  const { entry, data } = samplePlanner('ko')
  const hours = (kind: 'daily' | 'weekly', ext: ExtBag) => {
    plannerStore.useMemoryBook(entry, { ...data, ext })
    sharedStore.setState({ kind })
    navStore.getState().set({ day: sampleEmptyDay, week: weekOf(sampleEmptyDay) })
    return shownPaper().hours
  }
  const face = (k: string) => ({ layout: { rule: { k, place: { every: 'day', at: 'base' }, on: true } } })
  const days = [{}, face('tlog'), face('tasks'), face('diary')].map((ext) => hours('daily', ext))
  const weeks = ['todo', 'diary', 'ledger'].map((w) => hours('weekly', { looks: { pages: { w } } }))
  expect([days, weeks]).toEqual([
    [true, true, false, false],
    [true, false, false],
  ])
})
