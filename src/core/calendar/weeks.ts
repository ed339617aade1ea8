// Weeks that begin on Monday or on Sunday. A week's record is always kept under its Monday.

import type { DayKey } from '../records/types.ts'
import { addDaysToKey, daysFrom, isDayKey, mondayOfKey } from './day-key.ts'
import { addDays, formatDayKey, parseDayKey, startOfDay } from './local-dates.ts'

export const WEEK_STARTS = ['monday', 'sunday'] as const
export type WeekStart = (typeof WEEK_STARTS)[number]
/** The first weekday as an ISO weekday; page rules write it so. */
export type WeekStartNumber = 1 | 7

export function weekStartNumber(weekStart: WeekStart): WeekStartNumber {
  return weekStart === 'sunday' ? 7 : 1
}

export function startsOnSunday(weekStart: WeekStart | WeekStartNumber): boolean {
  return weekStart === 'sunday' || weekStart === 7
}

export function startOfWeek(date: Date, weekStart: WeekStart | WeekStartNumber): Date {
  const back = startsOnSunday(weekStart) ? date.getDay() : (date.getDay() + 6) % 7
  return startOfDay(addDays(date, -back))
}

/** The Monday that a week's record is kept under; of a week from Sunday it is the second day. */
export function weekKeyDay(date: Date, weekStart: WeekStart | WeekStartNumber): Date {
  return addDays(startOfWeek(date, weekStart), startsOnSunday(weekStart) ? 1 : 0)
}

/** A text that is no day stays as it is. */
export function weekKeyOf(day: Date | DayKey, weekStart: WeekStart | WeekStartNumber): DayKey {
  const date = typeof day === 'string' ? parseDayKey(day) : day
  return date ? formatDayKey(weekKeyDay(date, weekStart)) : (day as DayKey)
}

/** A text that is no day stays as it is. */
export function firstDayOfWeek(day: DayKey, weekStart: WeekStart | WeekStartNumber): DayKey {
  return startsOnSunday(weekStart) ? addDaysToKey(mondayOfKey(addDaysToKey(day, 1)), -1) : mondayOfKey(day)
}

/** The seven days, in the order of the columns, of the week that holds this day. */
export function weekDays(day: DayKey, weekStart: WeekStart | WeekStartNumber): DayKey[] {
  if (!isDayKey(day)) return []
  const first = firstDayOfWeek(day, weekStart)
  return Array.from({ length: 7 }, (_, column) => addDaysToKey(first, column))
}

/** The ISO week: one around New Year belongs to the year of its Thursday. */
export function weekOfYear(day: DayKey): { year: number; week: number } {
  const thursday = addDaysToKey(mondayOfKey(day), 3)
  const year = thursday.slice(0, 4)
  return { year: Number(year), week: Math.floor(daysFrom(`${year}-01-01`, thursday) / 7) + 1 }
}

/** ISO weekdays, 1 (Monday) to 7 (Sunday), in the order of the columns. */
export function isoWeekdayOrder(weekStart: WeekStart | WeekStartNumber): number[] {
  return startsOnSunday(weekStart) ? [7, 1, 2, 3, 4, 5, 6] : [1, 2, 3, 4, 5, 6, 7]
}

/** Weekdays as dates count them, 0 (Sunday) to 6, in the order of the columns. */
export function weekdayOrder(weekStart: WeekStart | WeekStartNumber): number[] {
  return isoWeekdayOrder(weekStart).map((weekday) => weekday % 7)
}

/** The column, 0 to 6, of the first day of the date's month. */
export function monthStartColumn(date: Date, weekStart: WeekStart | WeekStartNumber): number {
  const first = new Date(date.getFullYear(), date.getMonth(), 1).getDay()
  return startsOnSunday(weekStart) ? first : (first + 6) % 7
}
