// Months as calendars show them: whole weeks of days, to leaf through.

import { pad2, pad4 } from '../base/text.ts'
import type { DayKey } from '../records/types.ts'
import { addDaysToKey, civilOfKey, dayKeyOfIndex, daysInMonth, daysOfCivil, isoWeekdayOfKey } from './day-key.ts'
import { startsOnSunday, type WeekStart, type WeekStartNumber } from './weeks.ts'

/** The same day some months later or earlier; in a shorter month its last day. */
export function addMonthsToKey(day: DayKey, months: number): DayKey {
  const civil = civilOfKey(day)
  if (!civil) return day
  const target = civil[0] * 12 + civil[1] - 1 + months
  const [year, month] = [Math.floor(target / 12), (((target % 12) + 12) % 12) + 1]
  return dayKeyOfIndex(daysOfCivil(year, month, Math.min(civil[2], daysInMonth(year, month))))
}

export const isSameMonth = (a: DayKey, b: DayKey): boolean => a.slice(0, 7) === b.slice(0, 7)

/** "YYYY-MM" of every month that these days touch. */
export function monthKeysBetween(from: DayKey, to: DayKey): string[] {
  const [first, last] = [civilOfKey(from), civilOfKey(to)]
  if (!first || !last) return []
  const count = (last[0] - first[0]) * 12 + last[1] - first[1] + 1
  return Array.from({ length: Math.max(0, count) }, (_, months) => addMonthsToKey(from, months).slice(0, 7))
}

/** The days of the weeks that hold the day's month, or of as many weeks as wanted. */
export function monthWeeks(day: DayKey, weekStart: WeekStart | WeekStartNumber, weeks?: number): DayKey[] {
  const [year, month] = civilOfKey(day) ?? [1970, 1]
  const first: DayKey = `${pad4(year)}-${pad2(month)}-01`
  const weekday = isoWeekdayOfKey(first)
  const before = startsOnSunday(weekStart) ? weekday % 7 : weekday - 1
  const rows = weeks ?? Math.ceil((before + daysInMonth(year, month)) / 7)
  return Array.from({ length: rows * 7 }, (_, index) => addDaysToKey(first, index - before))
}

/** Of a month "yyyy-MM". */
export const monthLength = (month: string): number => daysInMonth(Number(month.slice(0, 4)), Number(month.slice(5)))

/** The days that a month has in a leap year. */
export const longestMonth = (month: number): number => daysInMonth(2000, month)
