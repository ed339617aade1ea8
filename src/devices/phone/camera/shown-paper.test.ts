import { afterEach, expect, test, vi } from 'vitest'
import { samplePlanner } from '../../../paper/sample-planner.ts'
import { navStore } from '../../../store/nav/nav-store.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { setTimetableStartHour } from '../../../ui/state/timetable-clock.ts'
import { shownPaper } from './shown-paper.ts'

afterEach(() => {
  vi.useRealTimers()
  setTimetableStartHour(6)
})

test('before dawn the present lies on the page whose hours hold it', () => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  vi.useFakeTimers({ now: new Date(2026, 2, 12, 3, 25), toFake: ['Date'] })
  const shown = (startHour: number, day: string) => {
    setTimetableStartHour(startHour)
    navStore.getState().set({ day })
    return shownPaper().nowRow
  }
  expect([shown(6, '2026-03-11'), shown(6, '2026-03-12')]).toEqual([21, null])
  expect([shown(0, '2026-03-11'), shown(0, '2026-03-12')]).toEqual([null, 3])
})
