// A day without its year, as sentences and labels name it.
import { civilOfKey } from '../calendar/daykey.ts'
import type { DayKey } from '../records/types.ts'
import { currentLanguage, type Language, translateTo } from './translate.ts'

/** "3월 5일" or "Mar 5". */
export function monthDayLabel(month: number, day: number, language: Language = currentLanguage()): string {
  return translateTo(language, '{m}월 {d}일', { m: month, d: day })
}

/** The same for a day's key; a text that is no day stays as it is. */
export function dayLabel(day: DayKey, language?: Language): string {
  const civil = civilOfKey(day)
  return civil ? monthDayLabel(civil[1], civil[2], language) : day
}
