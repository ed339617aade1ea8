// Days off: weekends and public holidays.

import type { DayKey } from '../records/types.ts'
import { textTable } from '../texts/text-table.ts'
import { currentLanguage, type Language } from '../texts/translate.ts'
import { dayIndexOf, isoWeekdayOfIndex } from './day-key.ts'
import { HOLIDAYS, type Holiday } from './holiday-table.ts'

const byDay = new Map(HOLIDAYS.map((holiday) => [holiday.day, holiday]))
/** Day numbers of the holidays from Monday to Friday, ascending. */
const weekdayHolidays = HOLIDAYS.map((holiday) => dayIndexOf(holiday.day)!).filter(
  (index) => isoWeekdayOfIndex(index) <= 5,
)

export function holidayOn(day: DayKey): Holiday | null {
  return byDay.get(day) ?? null
}

export function holidayLabel(holiday: Holiday, language: Language = currentLanguage()): string {
  return holiday[language]
}

export function isOffDay(day: DayKey): boolean {
  const index = dayIndexOf(day)
  return index !== null && (isoWeekdayOfIndex(index) > 5 || byDay.has(day))
}

/**
 * 0 for the same day, else one more than the working days strictly between the two; negative when `to` comes first.
 * The day that is counted to always counts, so a date is only 0 days away on the day itself.
 */
export function workdaysBetween(from: DayKey, to: DayKey): number {
  const a = dayIndexOf(from)
  const b = dayIndexOf(to)
  if (a === null || b === null || a === b) return 0
  const first = Math.min(a, b) + 1
  const end = Math.max(a, b)
  const holidays = weekdayHolidays.filter((index) => index >= first && index < end).length
  const count = 1 + weekdaysBefore(end) - weekdaysBefore(first) - holidays
  return b < a ? -count : count
}

/** Days from Monday to Friday before a day, counted from a fixed Monday. */
function weekdaysBefore(index: number): number {
  const days = index + 3
  const weeks = Math.floor(days / 7)
  return weeks * 5 + Math.min(days - weeks * 7, 5)
}

/** Texts of hidden public holidays. */
export const holidayText = textTable({
  tag: ['공휴일', 'HOLIDAY'],
  todayHoliday: ['공휴일이라 {weekday} 장을 펼쳤어요.', 'Today is a holiday, so {weekday}’s page is open.'],
  'hint.click': [
    '공휴일이라 숨은 날이에요 — 오른쪽 클릭으로 이 날 쓰기',
    'Hidden holiday — right-click to use this day',
  ],
  'hint.touch': ['공휴일이라 숨은 날이에요 — 길게 눌러 이 날 쓰기', 'Hidden holiday — long-press to use this day'],
  calendarHelp: ['공휴일이라 숨은 날', 'Hidden holiday'],
})
