// How a planner writes its dates. The choice is kept with the planner and travels with it.

import { extRecord, extSet, type HasExt } from '../records/ext-bag.ts'
import type { PlannerDraft } from '../records/types.ts'
import type { Language } from '../texts/translate.ts'
import { normaliseDateStyle, type DateStyle } from './date-texts.ts'

const namespace = 'prefs'
const record = 'dateStyle'

export function dateStyleOf(planner: HasExt): DateStyle {
  return normaliseDateStyle(extRecord(planner, namespace, record)?.v)
}

/** The language a planner's dates keep, whatever the program speaks; null when it keeps none. */
export function bookDateLang(planner: HasExt): Language | null {
  const lang = extRecord(planner, namespace, record)?.lang
  return lang === 'ko' || lang === 'en' ? lang : null
}

/** Choosing the usual style on a planner that never had another writes nothing. */
export function setDateStyleIn(planner: PlannerDraft, style: DateStyle): void {
  const kept = extRecord(planner, namespace, record)
  if (kept || style !== 'compact') extSet(planner, namespace, record, { ...kept, v: style })
}

export const DATE_STYLE_TITLE = { ko: '날짜 모양', en: 'Date style' } as const

export const DATE_STYLE_NAMES = {
  compact: { ko: '기본', en: 'Default' },
  dots: { ko: '점', en: 'Dots' },
  dash: { ko: '줄표', en: 'Dashes' },
  long: { ko: '길게', en: 'Long' },
  monthDay: { ko: '월 · 일', en: 'Month · day' },
  us: { ko: '미국식', en: 'US' },
  eu: { ko: '유럽식', en: 'European' },
  dayMonth: { ko: '일 · 월', en: 'Day · month' },
} as const satisfies Record<DateStyle, Record<Language, string>>
