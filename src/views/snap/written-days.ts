// What is written on the day of a scene beside the sample planner's own tasks.
import type { DayKey } from '../../core/records/types.ts'
import { standardClock } from '../../core/timetable/clock.ts'
import { slotOfClockText } from '../../core/timetable/slots.ts'
import { startStroke } from '../../core/timetable/strokes.ts'
import type { PlannerStore } from '../../store/planner-store.ts'

const markers: readonly [marker: string, from: string, to: string][] = [
  ['exercise', '6:20', '7:10'],
  ['move', '18:30', '19:10'],
  ['sleep', '23:40', '5:50'],
]

export const writtenDays: Readonly<Record<string, (planner: PlannerStore, day: DayKey) => void>> = {
  markers(planner, day) {
    for (const [marker, from, to] of markers) {
      const stroke = startStroke({ word: 'meal', pen: 0, marker }, standardClock, [], slotOfClockText(from))
      planner.placeMarker(day, { ...stroke, current: slotOfClockText(to), moved: true })
    }
  },
  times(planner, day) {
    for (const note of planner.getState().day(day).notes) planner.removeNote(day, note.id)
    planner.swapPage(day, 'tlog')
    const { tasks } = planner.getState().day(day)
    const times = ['9-10:30', '13:30-15', '10-10:40', '', '12:30-1', '8:30-10:30pm']
    for (const [index, time] of times.entries()) planner.setTaskTime(day, tasks[index]?.id ?? '', time)
    planner.setTlogMemo(day, planner.getState().day(day).comment)
  },
}
