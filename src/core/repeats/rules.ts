// When a repeat rule falls due: weekly, monthly or yearly, and moved off days off where the rule says so.

import {
  civilOfDayNumber,
  dayIndexOf,
  dayKeyOfIndex,
  daysInMonth,
  isoWeekdayOfIndex,
  MAX_WALK_DAYS,
  mondayOfIndex,
} from '../calendar/day-key.ts'
import { isOffDay } from '../calendar/holidays.ts'
import { stampOfDay } from '../calendar/local-dates.ts'
import { isRecord } from '../base/json.ts'
import { compareText } from '../base/text.ts'
import type { DayKey, IsoTime, RepeatRule } from '../records/types.ts'

/** An occurrence on a day off moves to the next working day. Weekly rules never move. */
export const WORKDAY_SHIFT = 'workday'
/** The longest run of days off that a working day looks back over. */
export const WORKDAY_LOOKBACK = 14
const MAX_SEARCH_DAYS = 801
/** Occurrences that are passed over in the search for one with a page. */
const MAX_TRIES = 100

const validOn: Record<RepeatRule['freq'], (value: unknown) => boolean> = {
  weekly: (value) => isWholeWithin(value, 1, 7),
  monthly: (value) => isWholeWithin(value, 1, 31) || value === -1,
  yearly: (value) => parseMonthDay(value) !== null,
}

export function isValidRepeatRule(rule: unknown): rule is RepeatRule {
  if (!isRecord(rule) || !isFrequency(rule.freq) || !Array.isArray(rule.on) || !rule.on.length) return false
  const start = dayIndexOf(rule.start)
  if (start === null) return false
  if (rule.end !== undefined && rule.end !== null && (dayIndexOf(rule.end) ?? -Infinity) < start) return false
  return isWholeWithin(rule.every ?? 1, 1, rule.freq === 'weekly' ? 4 : 1) && rule.on.every(validOn[rule.freq])
}

function isFrequency(value: unknown): value is RepeatRule['freq'] {
  return value === 'weekly' || value === 'monthly' || value === 'yearly'
}

function isWholeWithin(value: unknown, min: number, max: number): boolean {
  return Number.isInteger(value) && (value as number) >= min && (value as number) <= max
}

/** Month and day of "MM-DD"; 29 February counts. */
export function parseMonthDay(value: unknown): [month: number, day: number] | null {
  const parts = typeof value === 'string' ? /^(\d\d)-(\d\d)$/.exec(value) : null
  if (!parts) return null
  const [month, day] = [Number(parts[1]), Number(parts[2])]
  return month >= 1 && month <= 12 && day >= 1 && day <= daysInMonth(2000, month) ? [month, day] : null
}

/** The rule without empty members, its days once and in order; members that this version does not know stay. */
export function tidyRepeatRule(rule: RepeatRule): RepeatRule {
  const members = Object.entries(rule).filter(
    ([name, value]) => value !== undefined && value !== null && !(name === 'every' && value === 1),
  )
  const days = new Map(rule.on.map((value) => [String(value), value]))
  return { ...(Object.fromEntries(members) as unknown as RepeatRule), on: [...days.values()].sort(byDue) }
}

/** Numbers ascending with the last day of the month at the end, dates as texts. */
function byDue(a: number | string, b: number | string): number {
  if (typeof a !== 'number' || typeof b !== 'number') return compareText(String(a), String(b))
  return (a < 0 ? Infinity : a) - (b < 0 ? Infinity : b) || 0
}

/** Whether a valid rule itself names the day, before any move to a working day. */
export function matchesRepeatRule(rule: RepeatRule, index: number): boolean {
  const start = dayIndexOf(rule.start)!
  const end = rule.end ? dayIndexOf(rule.end) : null
  if (index < start || (end !== null && index > end)) return false
  if (rule.freq === 'weekly') {
    const weeks = (mondayOfIndex(index) - mondayOfIndex(start)) / 7
    return rule.on.includes(isoWeekdayOfIndex(index)) && weeks % (rule.every ?? 1) === 0
  }
  const [year, month, day] = civilOfDayNumber(index)
  const last = daysInMonth(year, month)
  if (rule.freq === 'monthly')
    return rule.on.some((value) => (value === -1 ? last : Math.min(Number(value), last)) === day)
  return rule.on.some((value) => {
    const [dueMonth, dueDay] = parseMonthDay(value)!
    return dueMonth === month && Math.min(dueDay, last) === day
  })
}

function movesToWorkdays(rule: RepeatRule): boolean {
  return rule.shift === WORKDAY_SHIFT && rule.freq !== 'weekly'
}

function hits(rule: RepeatRule, index: number): boolean {
  if (!movesToWorkdays(rule)) return matchesRepeatRule(rule, index)
  if (isOffDay(dayKeyOfIndex(index))) return false
  if (matchesRepeatRule(rule, index)) return true
  for (let back = 1; back <= WORKDAY_LOOKBACK && isOffDay(dayKeyOfIndex(index - back)); back++)
    if (matchesRepeatRule(rule, index - back)) return true
  return false
}

export function repeatRuleHits(rule: unknown, day: DayKey): boolean {
  const index = dayIndexOf(day)
  return index !== null && isValidRepeatRule(rule) && hits(rule, index)
}

/** The first occurrence on or after the day, looked for over a little more than two years. */
export function nextOccurrence(rule: unknown, day: DayKey): DayKey | null {
  const from = dayIndexOf(day)
  if (from === null || !isValidRepeatRule(rule)) return null
  const first = Math.max(from, dayIndexOf(rule.start)!)
  const end = rule.end ? dayIndexOf(rule.end)! + (movesToWorkdays(rule) ? WORKDAY_LOOKBACK : 0) : Infinity
  for (let index = first; index <= end && index < first + MAX_SEARCH_DAYS; index++)
    if (hits(rule, index)) return dayKeyOfIndex(index)
  return null
}

/** The next ones on days that `takes` allows. */
export function nextOccurrences(
  rule: unknown,
  day: DayKey,
  count: number,
  takes: (day: DayKey) => boolean = () => true,
): DayKey[] {
  const result: DayKey[] = []
  for (let from = day, tries = 0; result.length < count && tries < MAX_TRIES; tries++) {
    const next = nextOccurrence(rule, from)
    if (!next) break
    if (takes(next)) result.push(next)
    from = dayKeyOfIndex(dayIndexOf(next)! + 1)
  }
  return result
}

/** Every occurrence from one day to another, both included. */
export function occurrencesBetween(rule: unknown, from: DayKey, to: DayKey): DayKey[] {
  const first = dayIndexOf(from)
  const last = dayIndexOf(to)
  if (first === null || last === null || !isValidRepeatRule(rule)) return []
  const result: DayKey[] = []
  for (let index = first; index <= last && index < first + MAX_WALK_DAYS; index++)
    if (hits(rule, index)) result.push(dayKeyOfIndex(index))
  return result
}

/** The first occurrence on or after the day, as files write days. */
export function nextOccurrenceIso(rule: unknown, day: DayKey): IsoTime | null {
  const next = nextOccurrence(rule, day)
  return next && stampOfDay(next)
}
