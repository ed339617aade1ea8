// What becomes of a reminder when its task gets another day.
import { addDaysToKey } from '../calendar/day-key.ts'
import type { DayKey } from '../records/types.ts'

/** The page of a day goes on until this time of the next morning. */
const END_OF_NIGHT = 'T06'

/**
 * What a task holds once it stands on another day: a reminder within its own day, or in the night after it, goes along. One for another
 * time was meant for that time.
 */
export function reminderAfterMove(reminder: string, from: DayKey, to: DayKey): string {
  const time = reminder.slice(from.length)
  if (reminder.startsWith(from)) return to + time
  const isInNight = reminder.startsWith(addDaysToKey(from, 1)) && time < END_OF_NIGHT
  return isInNight ? addDaysToKey(to, 1) + time : reminder
}
