// The hour at which this device begins its timetables. Planners know nothing of it.
import { usageSettingChanged } from '../../core/usage/usage.ts'
import { standardClock, TimetableClock } from '../../core/timetable/clock.ts'
import { deviceChoice } from '../../store/device/device-choice.ts'

const clockOf = (hour: number) => {
  const clock = new TimetableClock(hour)
  return clock.isStandard ? standardClock : clock
}

const choice = deviceChoice<TimetableClock>('quillmoor:timetableStartHour', {
  read(text) {
    // Blank text has to be caught first, since `Number('')` is 0 and would pass for midnight. "7"
    // gives 7, while "24", "7.5" and null end at the standard clock.
    const hour = text?.trim() ? Number(text) : Number.NaN
    return Number.isInteger(hour) && hour >= 0 && hour < 24 ? clockOf(hour) : standardClock
  },
  // The standard hour is written as null, which `read` turns back into `standardClock`.
  write: (clock) => (clock.isStandard ? null : String(clock.startHour)),
})

export const getTimetableClock = choice.get
export const useTimetableClock = choice.use

export function setTimetableStartHour(hour: number): void {
  const clock = clockOf(hour)
  // Choosing the hour already in effect neither counts as a change nor writes.
  if (clock.equals(getTimetableClock())) return
  usageSettingChanged('timetable_start')
  choice.set(clock)
}
