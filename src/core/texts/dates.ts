// A day without its year, as sentences and labels name it.
import { civilOfKey, isoWeekdayOfKey } from '../calendar/day-key.ts'
import { weekdayShortNamesMondayFirst } from '../calendar/date-texts.ts'
import type { DayKey } from '../records/types.ts'
import { textTable } from './text-table.ts'
import { currentLanguage, type Language } from './translate.ts'

const text = textTable({
  month: ['{y}년 {m}월', '{m|month} {y}'],
  day: ['{m}월 {d}일', '{m|mon} {d}'],
  dayWithWeekday: ['{m}월 {d}일 ({wd})', '{m|mon} {d} ({wd})'],
  taskDay: ['{m}월 {d}일 ({wd})', '{wd}, {m|mon} {d}'],
})

/** "2026년 3월" or "March 2026". */
export function monthLabel(year: number, month: number): string {
  return text('month', { y: year, m: month })
}

/** "3월 5일" or "Mar 5". */
export function monthDayLabel(month: number, day: number, language: Language = currentLanguage()): string {
  return text.in(language, 'day', { m: month, d: day })
}

/** The same for a day's key; a text that is no day stays as it is. */
export function dayLabel(day: DayKey, language?: Language): string {
  const civil = civilOfKey(day)
  return civil ? monthDayLabel(civil[1], civil[2], language) : day
}

/** "3월 5일 (목)" or "Mar 5 (Thu)". */
export const dayWithWeekday = (day: DayKey, language?: Language): string => dayIn('dayWithWeekday', day, language)

/** The day of a task in its reminders, details and lists: "3월 5일 (목)" or "Thu, Mar 5". */
export const taskDayLabel = (day: DayKey, language?: Language): string => dayIn('taskDay', day, language)

function dayIn(row: 'dayWithWeekday' | 'taskDay', day: DayKey, language: Language = currentLanguage()): string {
  const civil = civilOfKey(day)
  if (!civil) return day
  const wd = weekdayShortNamesMondayFirst(language)[isoWeekdayOfKey(day) - 1]!
  return text.in(language, row, { m: civil[1], d: civil[2], wd })
}

/** "3/5 (목)" */
export function dayLabelSlash(day: DayKey, language: Language = currentLanguage()): string {
  return `${monthDaySlash(day)} (${weekdayShortNamesMondayFirst(language)[isoWeekdayOfKey(day) - 1]})`
}

/** "3/5" */
export function monthDaySlash(day: DayKey): string {
  return `${Number(day.slice(5, 7))}/${Number(day.slice(8))}`
}
