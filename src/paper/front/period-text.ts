// The years of a planner as its cover prints them.

import { civilOfKey } from '../../core/calendar/day-key.ts'
import { type PeriodSource, periodOf } from '../../core/calendar/period.ts'
import type { DayKey } from '../../core/records/types.ts'

/** "2026", or "2026 – 2027". */
export function coverYearsText(entry: PeriodSource): string {
  const { start, end } = periodOf(entry)
  const [first, last] = [yearOf(start), yearOf(end ?? start)]
  return first === last ? first : `${first} – ${last}`
}

const yearOf = (day: DayKey) => String(civilOfKey(day)![0])
