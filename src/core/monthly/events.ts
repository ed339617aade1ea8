// The events of a month: a title on one day or several, perhaps at a time, perhaps again and again. Each is stored with the
// month in which it begins.

import { isRecord } from '../base/json.ts'
import { sameJson } from '../base/same.ts'
import { cutCharacters } from '../base/text.ts'
import { addDaysToKey, isDayKey, isoWeekdayOfKey } from '../calendar/day-key.ts'
import { monthKeysBetween } from '../calendar/months.ts'
import { extNames, extRecord, extRemove, extSet, type HasExt } from '../records/ext-bag.ts'
import { namespaceIndex } from '../records/per-namespace.ts'
import type { DayKey, IsoTime, PlannerDraft, RepeatRule } from '../records/types.ts'
import { isValidRepeatRule, WORKDAY_SHIFT } from '../repeats/rules.ts'

export interface MonthEvent {
  readonly id: string
  readonly text: string
  /** Its first and its last day. */
  readonly s: DayKey
  readonly e: DayKey
  /** One of `MONTH_EVENT_COLOURS`. */
  readonly c: number
  /** When it was last written; orders events that are otherwise alike. */
  readonly t: string
  readonly rp?: RepeatRule
  /** "HH:MM". */
  readonly tm?: string
}

export const MONTH_EVENT_LIMITS = { text: 40, daysAfterStart: 61 } as const

export const MONTH_EVENT_COLOURS = [
  { fill: '#F7C3C5', ink: '#9C2E3B' },
  { fill: '#C6DCF5', ink: '#244E86' },
  { fill: '#F5E2A0', ink: '#7A5A06' },
  { fill: '#BDE8DD', ink: '#1C6B5C' },
  { fill: '#DCD1F4', ink: '#4F3A8C' },
  { fill: '#FAD0C2', ink: '#8C3A1F' },
] as const

const EVENT_NAMESPACES = /^mev-\d{4}-\d{2}$/
export const monthEventNamespace = (day: DayKey): string => `mev-${day.slice(0, 7)}`

/** Null for a record without a first day. */
export function readMonthEvent(id: string, stored: unknown): MonthEvent | null {
  if (!isRecord(stored) || !isDayKey(stored.s)) return null
  const { s, text, t } = stored
  const [rp, tm] = [eventRuleAt(stored.rp, s), isClockTime(stored.tm)]
  return {
    id,
    text: typeof text === 'string' ? cutCharacters(text, MONTH_EVENT_LIMITS.text) : '',
    s,
    e: lastDayOf(s, stored.e),
    c: colourOf(stored.c),
    t: typeof t === 'string' ? t : '',
    ...(rp && { rp }),
    ...(tm && { tm }),
  }
}

function lastDayOf(start: DayKey, end: unknown): DayKey {
  if (!isDayKey(end) || end <= start) return start
  const latest = addDaysToKey(start, MONTH_EVENT_LIMITS.daysAfterStart)
  return isDayKey(latest) && latest < end ? latest : end
}

const colourOf = (value: unknown): number => (typeof value === 'number' && value in MONTH_EVENT_COLOURS ? value : 0)

const REPEATING = 'repeating'
const events = namespaceIndex(
  EVENT_NAMESPACES,
  ({ id, item }) => readMonthEvent(id, item),
  ({ s, rp }) => (rp ? REPEATING : s.slice(0, 7)),
)

export const monthEventsOf = (data: HasExt): readonly MonthEvent[] => events.all(data)

export const findMonthEvent = (data: HasExt, id: string): MonthEvent | null =>
  monthEventsOf(data).findLast((event) => event.id === id) ?? null

/** Every event that may reach into these days, and some that do not. */
export function monthEventsAround(data: HasExt, from: DayKey, to: DayKey): MonthEvent[] {
  const months = monthKeysBetween(addDaysToKey(from, -MONTH_EVENT_LIMITS.daysAfterStart), to)
  return [...months, REPEATING].flatMap((key) => events.at(data, key))
}

export interface MonthEventEdit {
  readonly id: string
  /** A blank one deletes the event. */
  readonly text: string
  readonly s: DayKey
  readonly e?: DayKey | null
  readonly c?: number
  /** Of these two, null removes the stored one and none at all keeps it. */
  readonly rp?: Omit<RepeatRule, 'start'> | null
  readonly tm?: string | null
}

/** Writes, moves or deletes an event; false when there was nothing to do. What this version does not know of it stays. */
export function writeMonthEvent(data: PlannerDraft, edit: MonthEventEdit, now: IsoTime): boolean {
  const { id, s } = edit
  // Two devices that moved an event to different months have left it in both.
  const places = extNames(data, EVENT_NAMESPACES).filter((ns) => extRecord(data, ns, id))
  const text = cutCharacters(edit.text.trim(), MONTH_EVENT_LIMITS.text).trimEnd()
  const target = text && isDayKey(s) ? monthEventNamespace(s) : null
  if (target) {
    const e = lastDayOf(s, edit.e)
    const fields = {
      ...(places.length ? extRecord(data, places.at(-1)!, id) : {}),
      text,
      s,
      e: e > s ? e : undefined,
      c: colourOf(edit.c),
      t: now,
      ...(edit.rp !== undefined && { rp: eventRuleAt(edit.rp, s) ?? undefined }),
      ...(edit.tm !== undefined && { tm: isClockTime(edit.tm) ?? undefined }),
    }
    extSet(data, target, id, Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)))
  }
  for (const ns of places) if (ns !== target) extRemove(data, ns, id)
  return target !== null || places.length > 0
}

// Times and repeats

/** The value when it is "HH:MM". */
export const isClockTime = (value: unknown): string | null =>
  typeof value === 'string' && /^(?:[01]\d|2[0-3]):[0-5]\d$/.test(value) ? value : null

export const EVENT_REPEAT_KINDS = ['none', 'weekly', 'monthly', 'yearly'] as const
export type EventRepeatKind = (typeof EVENT_REPEAT_KINDS)[number]

/** The rule that repeats a day. `workday` moves a monthly or yearly one off days off. */
export function eventRepeatRule(
  kind: EventRepeatKind,
  start: DayKey,
  workday = false,
): Omit<RepeatRule, 'start'> | null {
  if (kind === 'none') return null
  if (kind === 'weekly') return { freq: kind, on: [isoWeekdayOfKey(start)] }
  const on = [kind === 'monthly' ? Number(start.slice(8)) : start.slice(5)]
  return { freq: kind, on, ...(workday && { shift: WORKDAY_SHIFT }) }
}

/** Null for a rule that none of the simple kinds makes. */
export function eventRepeatKind(rule: RepeatRule | undefined, start: DayKey): EventRepeatKind | null {
  if (!rule) return 'none'
  const simple = (rule.every ?? 1) === 1 && !rule.end && sameJson(rule.on, eventRepeatRule(rule.freq, start)!.on)
  return simple ? rule.freq : null
}

/** A rule always begins with its event. */
export function eventRuleAt(rule: unknown, start: DayKey): RepeatRule | null {
  const moved = isRecord(rule) ? { ...rule, start } : null
  return isValidRepeatRule(moved) ? moved : null
}
