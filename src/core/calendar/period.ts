// The days that a planner covers.

import type { BookEntry, DayKey } from '../records/types.ts'
import { dayOfStamp } from './local-dates.ts'

/** Without an end the planner goes on; a bound that cannot be read counts as open. */
export interface PlannerPeriod {
  readonly start: DayKey
  readonly end?: DayKey
  /** The planner's id; the ids of swapped pages follow from it. */
  readonly id?: string
}

/** What a period can be read from: a library entry, with time stamps, or a period itself. */
export type PeriodSource = Pick<BookEntry, 'start' | 'end'> & { readonly id?: string }

const FIRST_DAY = '0001-01-01'
const periods = new WeakMap<PeriodSource, PlannerPeriod>()

export function periodOf(source: PeriodSource): PlannerPeriod {
  let period = periods.get(source)
  if (!period) {
    const end = dayOfStamp(source.end)
    period = {
      start: dayOfStamp(source.start) ?? FIRST_DAY,
      ...(end ? { end } : {}),
      ...(source.id ? { id: source.id } : {}),
    }
    periods.set(source, period)
    periods.set(period, period)
  }
  return period
}

/** The day up to which a planner has come: today, or its last one when that is over. */
export function latestDayOf(source: PeriodSource, today: DayKey): DayKey {
  const { end } = periodOf(source)
  return end !== undefined && end < today ? end : today
}

export function hasEnded(source: PeriodSource, today: DayKey): boolean {
  const { end } = periodOf(source)
  return end !== undefined && end < today
}

/** Whether a date needs its year: "3/5" could be meant of this year, or of any that the planner has come through. */
export function dayNeedsYear(source: PeriodSource | null | undefined, day: DayKey, today: DayKey): boolean {
  const years = [today, day, ...(source ? [periodOf(source).start, latestDayOf(source, today)] : [])]
  return new Set(years.map((each) => each.slice(0, 4))).size > 1
}

/** Every day belongs to a planner whose period is not known. */
export function bookHasDay(source: PeriodSource | null | undefined, day: DayKey): boolean {
  if (!source) return true
  const { start, end } = periodOf(source)
  return day >= start && (end === undefined || day <= end)
}
