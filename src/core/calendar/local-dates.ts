// Days as local dates, for clocks, pickers and the time stamps in files.

import type { DayKey, IsoTime } from '../records/types.ts'
import { pad2, pad4 } from '../base/text.ts'
import { DAY_MS, HOUR_MS } from '../base/waits.ts'
import { civilOfKey, dayKeyOfIndex, daysOfCivil } from './day-key.ts'

export function formatDayKey(date: Date): DayKey {
  return `${pad4(date.getFullYear())}-${pad2(date.getMonth() + 1)}-${pad2(date.getDate())}`
}

/** The local midnight of a day; null when the text names no real date. */
export function parseDayKey(key: unknown): Date | null {
  const civil = civilOfKey(key)
  if (!civil) return null
  // The constructor takes years below 100 as 19xx. From noon on, since clocks that change at midnight leave some days without one.
  const date = new Date(2000, 0, 1, 12)
  date.setFullYear(civil[0], civil[1] - 1, civil[2])
  return startOfDay(date)
}

export function startOfDay(date: Date): Date {
  const start = new Date(date)
  start.setHours(0, 0, 0, 0)
  return start
}

/** The same time of day, `days` calendar days later. */
export function addDays(date: Date, days: number): Date {
  const result = new Date(date)
  result.setDate(result.getDate() + days)
  return result
}

/** Calendar days from a to b; a change of the clocks between them does not matter. */
export function daysBetween(a: Date, b: Date): number {
  const index = (date: Date) => daysOfCivil(date.getFullYear(), date.getMonth() + 1, date.getDate())
  return index(b) - index(a)
}

export function mondayOf(date: Date): Date {
  return startOfDay(addDays(date, -((date.getDay() + 6) % 7)))
}

/** "2026-03-01T15:00:00Z": UTC, without a fraction of the second. */
export function toIsoSeconds(date: Date): IsoTime {
  return `${date.toISOString().slice(0, -5)}Z`
}

export function parseIso(text: unknown): Date | null {
  if (typeof text !== 'string') return null
  const date = new Date(text)
  return Number.isNaN(date.getTime()) ? null : date
}

/** The local midnight of the day that an ISO date or date-time names. */
export function isoToDay(text: unknown): Date | null {
  const date = parseDayKey(text) ?? parseIso(text)
  return date && startOfDay(date)
}

/** How files write a day: the instant of its local midnight. */
export function dayStartIso(date: Date): IsoTime {
  return toIsoSeconds(startOfDay(date))
}

/** The zones in which people live reach from here to ten hours behind UTC, but for a few small islands. */
const FURTHEST_AHEAD_MS = 14 * HOUR_MS

/**
 * The day that a stamp in a file stands for. A stamp is the local midnight of the place where it was written, which elsewhere is
 * none. From 10:00 to 12:00 in UTC it could be one of two days: 10:00 is taken for Hawaii's, what comes later for New Zealand's.
 */
export function dayOfStamp(stamp: unknown): DayKey | null {
  if (civilOfKey(stamp)) return stamp as DayKey
  const date = parseIso(stamp)
  if (!date) return null
  const isMidnight = date.getTime() === startOfDay(date).getTime()
  const day = isMidnight
    ? formatDayKey(date)
    : dayKeyOfIndex(Math.ceil((date.getTime() + FURTHEST_AHEAD_MS) / DAY_MS) - 1)
  // A stamp can name a time before the year 1 or after 9999, a key cannot.
  return civilOfKey(day) ? day : null
}

/** The stamp of a day. One that already stands for it stays: a new one could name another day on other devices. */
export function stampOfDay(day: DayKey, before?: IsoTime): IsoTime {
  if (before !== undefined && dayOfStamp(before) === day) return before
  const date = parseDayKey(day)
  return date ? dayStartIso(date) : day
}
