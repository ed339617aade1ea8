// What a D-day's repeat says: its rule in a line, and when it is due next.
import { dayIndexOf } from '../calendar/day-key.ts'
import { weekdayShortNamesMondayFirst } from '../calendar/date-texts.ts'
import type { DayKey, RepeatRule } from '../records/types.ts'
import { isValidRepeatRule, nextOccurrence, parseMonthDay, tidyRepeatRule } from './rules.ts'
import { dayLabel, monthDayLabel } from '../texts/dates.ts'
import { textTable } from '../texts/text-table.ts'
import { currentLanguage, type Language } from '../texts/translate.ts'

export const repeatLineText = textTable({
  unreadable: ['규칙을 읽을 수 없어요', 'Can’t read this rule'],
  daily: ['매일', 'Every day'],
  weekly: ['매주 {days}', 'Every {days}'],
  everyWeeks: ['{n}주마다 {days}', 'Every {n} weeks on {days}'],
  monthly: ['매달 {days}', 'Every month on the {days}'],
  yearly: ['매년 {days}', 'Every year on {days}'],
  dayOfMonth: ['{d}일', '{d|ord}'],
  lastDay: ['말일', 'last day'],
  ended: ['끝난 반복이에요', 'This repeat has ended'],
  nextToday: ['다음은 오늘이에요', 'Next: today'],
  nextHere: ['다음은 이 날이에요', 'Next: this day'],
  next: ['다음은 {date} ({n}일 남음)', 'Next: {date} ({n} day{n|s} left)'],
})

/** Between the days of a list, and between a rule and its next time. */
export const LIST_SEP = ' · '

export function ruleSummary(rule: unknown, language: Language = currentLanguage()): string {
  const say = repeatLineText.in
  if (!isValidRepeatRule(rule)) return say(language, 'unreadable')
  const { freq, every: n = 1, on } = tidyRepeatRule(rule)
  const days = on.map((value) => dayOfRule(freq, value, language)).join(LIST_SEP)
  if (freq !== 'weekly') return say(language, freq, { days })
  if (n === 1) return on.length === 7 ? say(language, 'daily') : say(language, 'weekly', { days })
  return say(language, 'everyWeeks', { n, days })
}

function dayOfRule(freq: RepeatRule['freq'], value: number | string, language: Language): string {
  if (freq === 'weekly') return weekdayShortNamesMondayFirst(language)[Number(value) - 1]!
  if (freq === 'yearly') return monthDayLabel(...parseMonthDay(value)!, language)
  return value === -1 ? repeatLineText.in(language, 'lastDay') : repeatLineText.in(language, 'dayOfMonth', { d: value })
}

/** When it is due next, seen from a day, which need not be `today`. */
export function nextSummary(rule: unknown, day: DayKey, today: DayKey, language: Language = currentLanguage()): string {
  const next = nextOccurrence(rule, day)
  if (next === null) return repeatLineText.in(language, 'ended')
  const n = dayIndexOf(next)! - dayIndexOf(day)!
  if (n === 0) return repeatLineText.in(language, day === today ? 'nextToday' : 'nextHere')
  return repeatLineText.in(language, 'next', { date: dayLabel(next, language), n })
}

/** The rule and its next time; of an unreadable rule only that it is one. */
export function repeatLine(rule: unknown, day: DayKey, today: DayKey, language: Language = currentLanguage()): string {
  const summary = ruleSummary(rule, language)
  return isValidRepeatRule(rule) ? summary + LIST_SEP + nextSummary(rule, day, today, language) : summary
}

/** Weeks that start on Sunday count "every two weeks" differently from the rule, which counts from Monday. */
export function isBiweeklyMix(every: number, weekdays: readonly number[], startsOnSunday: boolean): boolean {
  return startsOnSunday && every > 1 && weekdays.includes(7) && weekdays.some((weekday) => weekday !== 7)
}
