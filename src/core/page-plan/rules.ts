// The page plan of a planner: which pages stand around its days, which face the days have, and which weekdays are off.

import { isRecord } from '../base/json.ts'
import { rememberedFor } from '../base/remember.ts'
import { compareText, cutCodeUnits } from '../base/text.ts'
import { isDayKey } from '../calendar/day-key.ts'
import { hasInserts } from '../inserts/pages.ts'
import { type NoteLook, noteLookOf } from '../inserts/kinds.ts'
import type { PlanLevel } from '../inserts/places.ts'
import {
  extEntries,
  extNamespace,
  extPatch,
  extRecord,
  extRemove,
  extSet,
  type HasExt,
  nullsRemoved,
} from '../records/ext-bag.ts'
import type { DayKey, ExtRecord, IsoTime, PlannerDraft } from '../records/types.ts'

export const LAYOUT = 'layout'
/** The record of the layout that holds the weekdays off. */
export const WEEKEND = 'weekend'
const PLAN_LEVELS: readonly string[] = ['day', 'week', 'month', 'year', 'book'] satisfies PlanLevel[]
export const MAX_BOOK_PAGES = 100
const MAX_RULE_NAME = 20
export const ISO_WEEKDAYS: readonly number[] = [1, 2, 3, 4, 5, 6, 7]

/** A rule as it is stored. */
export interface PagePlanRule {
  readonly k: string
  readonly place: { readonly every: PlanLevel; readonly at: 'before' | 'after' | 'base' }
  readonly on?: boolean
  readonly from?: DayKey
  readonly to?: DayKey
  readonly look?: NoteLook
  readonly n?: number
  readonly name?: string
  readonly wd?: readonly number[]
  readonly o: number
  readonly t: IsoTime
  /** Gives one day alone another face. */
  readonly swap?: boolean
}

/** A rule as it is read, with everything filled in. */
export interface PlanRule {
  readonly id: string
  readonly k: string
  readonly every: string
  readonly at: string
  readonly on: boolean
  readonly from: DayKey | null
  readonly to: DayKey | null
  readonly look: NoteLook
  /** Pages at the front or back of the book. */
  readonly n: number
  readonly name: string | null
  readonly o: number
  readonly t: string
  /** ISO weekdays; null for all. */
  readonly wd: readonly number[] | null
  /** Promises pages before or after a span. */
  readonly drawn: boolean
  readonly swap: boolean
  readonly daySwap: boolean
}

/** Integers 1 to 7, once and ascending; null for no list and for every weekday. */
export function tidyWeekdayList(value: unknown): number[] | null {
  if (!Array.isArray(value)) return null
  const days = ISO_WEEKDAYS.filter((weekday) => value.includes(weekday))
  return days.length === 7 ? null : days
}

/** Every rule of the plan, in its order. */
export const readPagePlanRules = rememberedFor(
  (data: HasExt) => [extNamespace(data, LAYOUT)],
  (data): readonly PlanRule[] =>
    extEntries(data, LAYOUT)
      .filter(([id]) => id !== WEEKEND)
      .map(([id, record]) => readRule(id, record))
      .sort((a, b) => a.o - b.o || compareText(a.t, b.t) || compareText(a.id, b.id)),
)

function readRule(id: string, record: ExtRecord): PlanRule {
  const place = isRecord(record.place) ? record.place : {}
  const text = (value: unknown) => (typeof value === 'string' ? value : '')
  const every = text(place.every)
  const at = text(place.at)
  const k = text(record.k)
  const from = isDayKey(record.from) ? record.from : null
  const to = isDayKey(record.to) ? record.to : null
  const drawn = PLAN_LEVELS.includes(every) && (at === 'before' || at === 'after') && k !== ''
  const n = record.n as number
  return {
    id,
    k,
    every,
    at,
    on: record.on !== false,
    from,
    to,
    look: noteLookOf(record.look),
    n: Number.isInteger(n) && n >= 1 && n <= MAX_BOOK_PAGES ? n : 1,
    name: text(record.name) || null,
    o: Number.isInteger(record.o) ? (record.o as number) : 0,
    t: text(record.t),
    wd: tidyWeekdayList(record.wd),
    drawn,
    swap: record.swap === true,
    daySwap: record.swap === true && drawn && every === 'day' && at === 'before' && from !== null && from === to,
  }
}

interface RuleGroups {
  readonly rules: readonly PlanRule[]
  readonly swaps: readonly PlanRule[]
}

const groupsOf = rememberedFor(
  (data: HasExt) => [readPagePlanRules(data)],
  (data): RuleGroups => ({
    rules: readPagePlanRules(data).filter((rule) => !rule.daySwap),
    swaps: readPagePlanRules(data).filter((rule) => rule.daySwap),
  }),
)

/** The rules that a person arranges: all but those that change a single day. */
export function listPagePlanRules(data: HasExt): readonly PlanRule[] {
  return groupsOf(data).rules
}

/** The rules that give one day another face. */
export function daySwapRules(data: HasExt): readonly PlanRule[] {
  return groupsOf(data).swaps
}

export function nextRuleOrder(data: HasExt): number {
  return Math.max(-1, ...listPagePlanRules(data).map((rule) => rule.o)) + 1
}

export interface NewRule {
  readonly k: string
  readonly every: PlanLevel
  readonly at: 'before' | 'after' | 'base'
  readonly from?: DayKey
  readonly n?: number
  readonly look?: NoteLook
  readonly name?: string
}

export function newPagePlanRule(rule: NewRule, order: number, now: IsoTime): PagePlanRule {
  const pages = Math.min(Math.round(rule.n ?? 1), MAX_BOOK_PAGES)
  return {
    k: rule.k,
    place: { every: rule.every, at: rule.at },
    on: true,
    o: order,
    t: now,
    ...(rule.from ? { from: rule.from } : {}),
    ...(rule.k === 'note' && rule.look && rule.look !== 'line' ? { look: rule.look } : {}),
    ...(rule.every === 'book' && pages > 1 ? { n: pages } : {}),
    ...(rule.name ? { name: cutCodeUnits(rule.name, MAX_RULE_NAME) } : {}),
  }
}

/** Stores a rule, or removes it for null. */
export function setPagePlanRule(data: PlannerDraft, id: string, rule: PagePlanRule | null): void {
  if (id === WEEKEND) return
  if (rule) extSet(data, LAYOUT, id, { ...rule })
  else extRemove(data, LAYOUT, id)
}

/** Merges fields into a stored rule; null removes one. */
export function patchPagePlanRule(data: PlannerDraft, id: string, fields: ExtRecord): boolean {
  if (id === WEEKEND || !extRecord(data, LAYOUT, id)) return false
  extPatch(data, LAYOUT, id, nullsRemoved(fields))
  return true
}

/** Rules for pages, or inserted pages; weekdays off alone are no page plan. */
export function hasPagePlan(data: HasExt): boolean {
  return readPagePlanRules(data).length > 0 || hasInserts(data)
}

// Weekdays off

export interface WeekendRule extends ExtRecord {
  /** ISO weekdays that have no daily page. */
  readonly hide?: readonly number[]
  /** Public holidays are off as well. */
  readonly holidays?: boolean
}

export function weekendRuleOf(data: HasExt): WeekendRule | null {
  return extRecord(data, LAYOUT, WEEKEND) as WeekendRule | null
}

/** Writes the list, with everything else of the record kept. Tells whether it changed anything. */
export function setHiddenWeekdays(data: PlannerDraft, weekdays: readonly number[]): boolean {
  const hide = ISO_WEEKDAYS.filter((weekday) => weekdays.includes(weekday))
  const before = weekendRuleOf(data)?.hide
  if (String(Array.isArray(before) ? before : []) === String(hide)) return false
  extSet(data, LAYOUT, WEEKEND, { ...weekendRuleOf(data), hide })
  return true
}

export function hidesHolidays(data: HasExt): boolean {
  return weekendRuleOf(data)?.holidays === true
}

export function setHidesHolidays(data: PlannerDraft, on: boolean): boolean {
  if (hidesHolidays(data) === on) return false
  extSet(data, LAYOUT, WEEKEND, { ...weekendRuleOf(data), holidays: on })
  return true
}
