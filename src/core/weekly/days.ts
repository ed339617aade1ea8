// What the columns of a week show: which days have one, in which state each day is, and which of its tasks find a line.

import { bookHasDay, type PeriodSource } from '../calendar/period.ts'
import { isSkipped, isSkippedButWritten } from '../page-plan/hidden-days.ts'
import { hiddenDayState } from '../page-plan/hidden-day-texts.ts'
import type { DayKey, PlannerData, Task } from '../records/types.ts'

/**
 * "outside" the planner; "veiled" was skipped but written on, "skipped" is empty; "off" by the weekday rule; "kept" is a day off that
 * its owner turned on again.
 */
export type WeekDayState = 'open' | 'outside' | 'veiled' | 'skipped' | 'off' | 'kept'

export function weekDayState(data: PlannerData, day: DayKey, period: PeriodSource | null): WeekDayState {
  if (!bookHasDay(period, day)) return 'outside'
  if (isSkipped(data, day)) return isSkippedButWritten(data, day) ? 'veiled' : 'skipped'
  const hidden = hiddenDayState(data, day, period)
  return hidden === 'no' ? 'open' : hidden
}

/** Such a day is covered by a veil and cannot be written on. */
export const isUnderVeil = (state: WeekDayState): boolean => state !== 'open' && state !== 'kept'

/** The tasks that stand on a column's lines, one on each, and how many more the day has. */
export function weekLines(tasks: readonly Task[], lines: number): { readonly shown: readonly Task[]; more: number } {
  return { shown: tasks.slice(0, lines), more: Math.max(0, tasks.length - lines) }
}
