// Dates as a person reads them: the names of weekdays and months, and the eight date styles of a planner.

import { pad2, pad4 } from '../base/text.ts'
import type { DayKey } from '../records/types.ts'
import { currentLanguage, type Language } from '../texts/translate.ts'
import { civilOfKey, isoWeekdayOfDate } from './day-key.ts'

/**
 * Turns days into Korean or English text. A day key goes through `dateStyleParts`, which checks
 * it, prepares every word and number a style may need, and lets the chosen row of `styles` put
 * them together; `dateLineText` joins the resulting pieces. The two `format` functions stand apart
 * from the styles, and the one that takes a `Date` reads its local fields. The weekday lists start
 * on Monday while `Date.getDay()` starts on Sunday, so a list has to be turned by `sundayFirst`
 * before it is indexed that way.
 */
export const WEEKDAYS_UPPER = ['MON', 'TUE', 'WED', 'THU', 'FRI', 'SAT', 'SUN'] as const
export const WEEKDAYS_SHORT = ['Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat', 'Sun'] as const
export const WEEKDAYS_LONG = ['Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday', 'Sunday'] as const
export const WEEKDAYS_KO = ['월', '화', '수', '목', '금', '토', '일'] as const
export const WEEKDAYS_KO_LONG = ['월요일', '화요일', '수요일', '목요일', '금요일', '토요일', '일요일'] as const
export const MONTHS_SHORT = 'Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec'.split(' ')
export const MONTHS_LONG =
  'January February March April May June July August September October November December'.split(' ')

/**
 * `DateStyle` is derived from this list, so a name added here does not type-check until `styles`
 * and `DATE_STYLE_NAMES` have an entry for it.
 */
export const DATE_STYLES = ['compact', 'dots', 'dash', 'long', 'monthDay', 'us', 'eu', 'dayMonth'] as const
export type DateStyle = (typeof DATE_STYLES)[number]

/** A written date in three pieces, so that the weekday can have a colour of its own. */
export interface DateParts {
  /**
   * The pieces carry their own spaces and brackets, so joining them with nothing between gives the
   * full line.
   */
  readonly pre: string
  /**
   * Empty when the text was no real day.
   */
  readonly wd: string
  readonly post: string
}

interface DateWords {
  /** Four digits, two digits, two digits. */
  year: string
  month: string
  day: string
  /** Plain numbers. */
  y: number
  m: number
  d: number
  upper: string
  short: string
  long: string
  ko: string
  koLong: string
  monthShort: string
  monthLong: string
}

type StyleRow = Record<Language, (date: DateWords) => [pre: string, wd: string, post: string]>

/**
 * Both languages share this one, so its weekday is in English even for Korean.
 */
const compact = (date: DateWords): [string, string, string] => [`${date.year}${date.month}${date.day} `, date.upper, '']

const styles: Record<DateStyle, StyleRow> = {
  compact: { ko: compact, en: compact },
  dots: {
    ko: (date) => [`${date.year}.${date.month}.${date.day} `, date.ko, ''],
    en: (date) => [`${date.year}.${date.month}.${date.day} `, date.upper, ''],
  },
  dash: {
    ko: (date) => [`${date.year}-${date.month}-${date.day} (`, date.ko, ')'],
    en: (date) => [`${date.year}-${date.month}-${date.day} `, date.short, ''],
  },
  long: {
    ko: (date) => [`${date.y}년 ${date.m}월 ${date.d}일 `, date.koLong, ''],
    // The weekday leads here, so the first piece is empty and the date follows in the last.
    en: (date) => ['', date.long, `, ${date.monthLong} ${date.d}, ${date.y}`],
  },
  monthDay: {
    ko: (date) => [`${date.m}월 ${date.d}일 (`, date.ko, ')'],
    en: (date) => [`${date.monthShort} ${date.d} · `, date.short, ''],
  },
  us: {
    ko: (date) => [`${date.month}/${date.day}/${date.year} `, date.ko, ''],
    en: (date) => [`${date.month}/${date.day}/${date.year} `, date.upper, ''],
  },
  eu: {
    ko: (date) => [`${date.day}/${date.month}/${date.year} `, date.ko, ''],
    en: (date) => [`${date.day}/${date.month}/${date.year} `, date.upper, ''],
  },
  dayMonth: {
    ko: (date) => [`${date.d} ${date.monthShort} ${date.y} (`, date.ko, ')'],
    en: (date) => [`${date.d} ${date.monthShort} ${date.y} · `, date.short, ''],
  },
}

/** An unknown style reads as "compact"; `dotted` writes that one with points. A text that is no day stays as it is. */
export function dateStyleParts(day: DayKey, style: string, language: Language, dotted = false): DateParts {
  const civil = civilOfKey(day)
  // A text such as "2026-02-29" is shown as it was given, with no weekday to colour.
  if (!civil) return { pre: day, wd: '', post: '' }
  const [y, m, d] = civil
  // From 1–7 to a place in the lists: Thursday is 4 and stands at index 3.
  const weekday = isoWeekdayOfDate(y, m, d) - 1
  const date: DateWords = {
    year: pad4(y),
    month: pad2(m),
    day: pad2(d),
    y,
    m,
    d,
    upper: WEEKDAYS_UPPER[weekday]!,
    short: WEEKDAYS_SHORT[weekday]!,
    long: WEEKDAYS_LONG[weekday]!,
    ko: WEEKDAYS_KO[weekday]!,
    koLong: WEEKDAYS_KO_LONG[weekday]!,
    monthShort: MONTHS_SHORT[m - 1]!,
    monthLong: MONTHS_LONG[m - 1]!,
  }
  // This has to come before the lookup in `styles`, where an unknown name would find no row to
  // call.
  const known = normaliseDateStyle(style)
  // Tested after the name is settled, so an unknown style is dotted too. Unlike the style `dots`,
  // it keeps the English weekday in both languages.
  if (known === 'compact' && dotted) return { pre: `${date.year}.${date.month}.${date.day} `, wd: date.upper, post: '' }
  const [pre, wd, post] = styles[known][language](date)
  return { pre, wd, post }
}

export function normaliseDateStyle(style: unknown): DateStyle {
  // Comparing with the list accepts no other value, whatever its type: undefined, a number or
  // "toString" all give "compact".
  return DATE_STYLES.find((known) => known === style) ?? 'compact'
}

/** The date of `dateStyleParts` as one text. */
export function dateLineText(day: DayKey, style: string, language: Language, dotted = false): string {
  const { pre, wd, post } = dateStyleParts(day, style, language, dotted)
  return pre + wd + post
}

/** "2026. 3. 5." or "Mar 5, 2026". */
export function formatYmd(year: number, month: number, day: number, language: Language = currentLanguage()): string {
  // `month` counts from 1, so March is 3 and stands at index 2.
  return language === 'ko' ? `${year}. ${month}. ${day}.` : `${MONTHS_SHORT[month - 1]} ${day}, ${year}`
}

/** "26. 3. 5. (목)" or "Mar 5, 2026 (Thu)". */
export function formatDateWithWeekday(date: Date, shortYear = true, language: Language = currentLanguage()): string {
  const year = date.getFullYear()
  const weekday = weekdayShortNames(language)[date.getDay()]
  // `shortYear` has no effect in English.
  if (language === 'en') return `${formatYmd(year, date.getMonth() + 1, date.getDate(), language)} (${weekday})`
  // The padding keeps two digits for early years of a century: 2005 gives "05".
  return `${shortYear ? pad2(year % 100) : year}. ${date.getMonth() + 1}. ${date.getDate()}. (${weekday})`
}

/** From Sunday on, as dates count weekdays. */
export function weekdayShortNames(language: Language = currentLanguage()): string[] {
  return sundayFirst(language === 'ko' ? WEEKDAYS_KO : WEEKDAYS_SHORT)
}

export function weekdayLongNames(language: Language = currentLanguage()): string[] {
  return sundayFirst(language === 'ko' ? WEEKDAYS_KO_LONG : WEEKDAYS_LONG)
}

export function weekdayShortNamesMondayFirst(language: Language = currentLanguage()): string[] {
  // A copy, so that a caller who changes the array leaves the shared list alone.
  return [...(language === 'ko' ? WEEKDAYS_KO : WEEKDAYS_SHORT)]
}

function sundayFirst(names: readonly string[]): string[] {
  // Builds a new array with Sunday moved from the end to the front, which makes index 0 match
  // `getDay()`.
  return [names[6]!, ...names.slice(0, 6)]
}
