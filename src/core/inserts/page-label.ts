// The short label of the day, week, month or year that an inserted page belongs to.

import { dateLineText } from '../calendar/date-texts.ts'
import { addDaysToKey, civilOfKey, isDayKey } from '../calendar/day-key.ts'
import { parseDayKey, formatDayKey } from '../calendar/local-dates.ts'
import { startOfWeek, type WeekStartNumber } from '../calendar/weeks.ts'
import type { DayKey, PageKey } from '../records/types.ts'
import type { Language } from '../texts/translate.ts'

/**
 * The first two characters of the key choose the form and the rest is the value; an unknown prefix
 * gives an empty label. Only days use `dateStyle` and `language`, only weeks `weekStart`.
 */
export function pageLabel(
  key: PageKey,
  weekStart: WeekStartNumber = 1,
  dateStyle = 'compact',
  language: Language = 'ko',
): string {
  const value = key.slice(2)
  switch (key.slice(0, 2)) {
    case 'd:':
      return dateLineText(value, dateStyle, language, true)
    case 'w:': {
      if (!isDayKey(value)) return ''
      // The key's day need not open the week: with weeks from Sunday, 2026-03-16 starts on the
      // 15th and ends six days later.
      const first = formatDayKey(startOfWeek(parseDayKey(value)!, weekStart))
      return `${monthAndDay(first)} – ${monthAndDay(addDaysToKey(first, 6))}`
    }
    case 'm:':
      return value.replace('-', '.')
    case 'y:':
      return value
    case 'b:':
      return `p. ${value}`
    default:
      return ''
  }
}

function monthAndDay(day: DayKey): string {
  const [, month, date] = civilOfKey(day)!
  return `${month}.${date}`
}
