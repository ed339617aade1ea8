// Days as whole numbers: 0 is 1970-01-01, on the proleptic Gregorian calendar, free of time zones and clocks.

import { pad2, pad4 } from '../base/text.ts'
import type { DayKey } from '../records/types.ts'

const DAY_KEY = /^\d{4}-\d{2}-\d{2}$/
const ERA_DAYS = 146097
/** The longest walk from day to day: some 270 years. */
export const MAX_WALK_DAYS = 100_001

export function daysInMonth(year: number, month: number): number {
  if (month === 2) return (year % 4 === 0 && year % 100 !== 0) || year % 400 === 0 ? 29 : 28
  return month === 4 || month === 6 || month === 9 || month === 11 ? 30 : 31
}

/** Whole eras of 400 years, so that it holds for any year. */
export function daysOfCivil(year: number, month: number, day: number): number {
  const shifted = month > 2 ? year : year - 1
  const era = Math.floor(shifted / 400)
  const yearOfEra = shifted - era * 400
  const dayOfYear = Math.floor((153 * (month + (month > 2 ? -3 : 9)) + 2) / 5) + day - 1
  const dayOfEra = yearOfEra * 365 + Math.floor(yearOfEra / 4) - Math.floor(yearOfEra / 100) + dayOfYear
  return era * ERA_DAYS + dayOfEra - 719468
}

export function civilOfDayNumber(index: number): [year: number, month: number, day: number] {
  const days = index + 719468
  const era = Math.floor(days / ERA_DAYS)
  const dayOfEra = days - era * ERA_DAYS
  const yearOfEra = Math.floor(
    (dayOfEra - Math.floor(dayOfEra / 1460) + Math.floor(dayOfEra / 36524) - Math.floor(dayOfEra / 146096)) / 365,
  )
  const dayOfYear = dayOfEra - (365 * yearOfEra + Math.floor(yearOfEra / 4) - Math.floor(yearOfEra / 100))
  const shiftedMonth = Math.floor((5 * dayOfYear + 2) / 153)
  const month = shiftedMonth + (shiftedMonth < 10 ? 3 : -9)
  const day = dayOfYear - Math.floor((153 * shiftedMonth + 2) / 5) + 1
  return [yearOfEra + era * 400 + (month <= 2 ? 1 : 0), month, day]
}

/** Year, month and day of a real calendar date written "YYYY-MM-DD", else null. */
export function civilOfKey(key: unknown): [year: number, month: number, day: number] | null {
  if (typeof key !== 'string' || !DAY_KEY.test(key)) return null
  const year = +key.slice(0, 4)
  const month = +key.slice(5, 7)
  const day = +key.slice(8)
  return year >= 1 && month >= 1 && month <= 12 && day >= 1 && day <= daysInMonth(year, month)
    ? [year, month, day]
    : null
}

export function dayIndexOf(key: unknown): number | null {
  const civil = civilOfKey(key)
  return civil && daysOfCivil(...civil)
}

export function isDayKey(key: unknown): key is DayKey {
  return civilOfKey(key) !== null
}

export function dayKeyOfIndex(index: number): DayKey {
  const [year, month, day] = civilOfDayNumber(index)
  return `${pad4(year)}-${pad2(month)}-${pad2(day)}`
}

/** Defined for valid keys; any other text stays as it is. */
export function addDaysToKey(key: DayKey, days: number): DayKey {
  const index = dayIndexOf(key)
  return index === null ? key : dayKeyOfIndex(index + days)
}

/** 1 (Monday) to 7 (Sunday). */
export function isoWeekdayOfIndex(index: number): number {
  return ((((index + 3) % 7) + 7) % 7) + 1
}

/** 1 (Monday) to 7 (Sunday); 0 for a text that is no day. */
export function isoWeekdayOfKey(key: DayKey): number {
  const index = dayIndexOf(key)
  return index === null ? 0 : isoWeekdayOfIndex(index)
}

export function isoWeekdayOfDate(year: number, month: number, day: number): number {
  return isoWeekdayOfIndex(daysOfCivil(year, month, day))
}

export function mondayOfIndex(index: number): number {
  return index - isoWeekdayOfIndex(index) + 1
}

export function mondayOfKey(key: DayKey): DayKey {
  return addDaysToKey(key, 1 - isoWeekdayOfKey(key))
}

/** The month "YYYY-MM" of a moment in a time zone, local when none is given. */
export function monthKeyAt(time: Date, timeZone?: string): string {
  if (!timeZone) return `${pad4(time.getFullYear())}-${pad2(time.getMonth() + 1)}`
  const parts = new Intl.DateTimeFormat('en-US', { timeZone, year: 'numeric', month: 'numeric' }).formatToParts(time)
  const of = (type: string) => Number(parts.find((part) => part.type === type)!.value)
  return `${pad4(of('year'))}-${pad2(of('month'))}`
}

/** Negative when `to` comes first. Both must be days. */
export const daysFrom = (from: DayKey, to: DayKey): number => dayIndexOf(to)! - dayIndexOf(from)!
