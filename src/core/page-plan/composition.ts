// The composition of a planner as its owner sees it: the face of every weekday, the pages around a day, a week, a month, a
// year and the book, and the weekdays off.

import { isoWeekdayOfKey, mondayOfKey } from '../calendar/day-key.ts'
import { bookHasDay, type PeriodSource } from '../calendar/period.ts'
import { isoWeekdayOrder, type WeekStartNumber } from '../calendar/weeks.ts'
import { isInsertKind, isRetiredKind, type NoteLook } from '../inserts/kinds.ts'
import type { PlanLevel } from '../inserts/places.ts'
import { kindsIn } from '../inserts/table.ts'
import type { HasExt } from '../records/ext-bag.ts'
import type { DayKey, PlannerData } from '../records/types.ts'
import { PAGE_FACE_KINDS, PAGE_KINDS_ALL } from './faces.ts'
import {
  effectiveHiddenWeekdays,
  hiddenWeekdays,
  HOLIDAYS_OFF,
  isDayHidden,
  shownDayFor,
  weekdayHidesDay,
} from './hidden-days.ts'
import { listPagePlanRules, type PlanRule, weekendRuleOf } from './rules.ts'

/** The faces that a composition can give to weekdays. */
export const BASE_FACES = PAGE_FACE_KINDS
/** What may be added before or after the daily pages. */
export const BUNDLE_KINDS = kindsIn('day.after')

export const compositionLimits = {
  rules: 12,
  /** Pages around the daily page of one weekday. */
  bundlePerDay: 4,
  /** Characters of the cover's subtitle, its title's size in percent, and its tag number. */
  sub: 24,
  size: { min: 60, max: 140 },
  tagNo: { min: 1, max: 99 },
  mplanCell: 60,
} as const

/** ISO weekdays as they are stored, all seven included. */
export function weekdaysOff(data: HasExt): number[] {
  const hide = weekendRuleOf(data)?.hide
  return [1, 2, 3, 4, 5, 6, 7].filter((weekday) => Array.isArray(hide) && hide.includes(weekday))
}

export function appliesTo(rule: PlanRule, weekday: number): boolean {
  return !rule.wd || rule.wd.includes(weekday)
}

export function isBundleRule(rule: PlanRule): boolean {
  return rule.on && rule.drawn && rule.every === 'day'
}

/** How many pages stand around the daily page of a weekday, whatever their dates. */
export function bundleCount(data: HasExt, weekday: number): number {
  return listPagePlanRules(data).filter((rule) => isBundleRule(rule) && appliesTo(rule, weekday)).length
}

/** The weekdays that a change filled beyond their limit. */
export function bundleOverflow(before: HasExt, after: HasExt): number[] {
  return [1, 2, 3, 4, 5, 6, 7].filter((weekday) => {
    const count = bundleCount(after, weekday)
    return count > compositionLimits.bundlePerDay && count > bundleCount(before, weekday)
  })
}

// Faces

export interface WeekdayFace {
  readonly face: string
  /** The rule that sets it; none for the plain daily page. */
  readonly rule?: string
  /** What it changes to on a later day. */
  readonly later?: { readonly face: string; readonly from: DayKey; readonly rule: string }
}

/** The one that starts last; of two that start together the later in order. */
export function latestRule(rules: readonly PlanRule[]): PlanRule | undefined {
  return rules.reduce<PlanRule | undefined>(
    (last, rule) => (!last || (rule.from ?? '') >= (last.from ?? '') ? rule : last),
    undefined,
  )
}

export function faceOfWeekday(data: HasExt, weekday: number, today: DayKey): WeekdayFace {
  const rules = listPagePlanRules(data).filter(
    (rule) =>
      rule.on &&
      rule.every === 'day' &&
      rule.at === 'base' &&
      PAGE_KINDS_ALL.includes(rule.k) &&
      appliesTo(rule, weekday) &&
      (rule.to === null || rule.to >= today),
  )
  const isFuture = (rule: PlanRule) => rule.from !== null && rule.from > today
  const current = latestRule(rules.filter((rule) => !isFuture(rule)))
  const future = rules.filter(isFuture)
  const next = future.map((rule) => rule.from!).sort()[0]
  const later = latestRule(future.filter((rule) => rule.from === next))
  return {
    ...(current ? { face: current.k, rule: current.id } : { face: 'daily' }),
    ...(later ? { later: { face: later.k, from: later.from!, rule: later.id } } : {}),
  }
}

export interface WeekOptions {
  readonly weekStart?: WeekStartNumber
  readonly today: DayKey
}

/** "perDay" when the weekdays differ in their faces or in the pages around them. */
export function weekBaseFaces(
  data: HasExt,
  { weekStart = 1, today }: WeekOptions,
): { readonly mode: 'same' | 'perDay'; readonly days: readonly ({ readonly wd: number } & WeekdayFace)[] } {
  const days = isoWeekdayOrder(weekStart).map((wd) => ({ wd, ...faceOfWeekday(data, wd, today) }))
  const same = days.every((day) => day.face === days[0]!.face)
  return { mode: same ? compositionSummary(data, { weekStart, today }).mode : 'perDay', days }
}

// Summary

export interface RuleItem {
  readonly rule: string
  readonly k: string
  readonly look?: NoteLook
  readonly unknownKind?: true
  /** Only when it starts after today. */
  readonly from?: DayKey
  readonly to?: DayKey
  readonly n?: number
}

interface Sides {
  readonly before: readonly RuleItem[]
  readonly after: readonly RuleItem[]
}

export interface CompositionSummary {
  readonly weekStart: WeekStartNumber
  readonly mode: 'same' | 'perDay'
  readonly hide: readonly number[]
  readonly days: readonly ({ readonly wd: number; readonly off: boolean } & Sides)[]
  readonly slots: Readonly<Record<Exclude<PlanLevel, 'day'>, Sides>>
}

export function compositionSummary(
  data: HasExt,
  { weekStart = 1, today }: Partial<WeekOptions> = {},
): CompositionSummary {
  const rules = listPagePlanRules(data).filter(
    (rule) => rule.on && rule.drawn && !isRetiredKind(rule.k) && (!today || rule.to === null || rule.to >= today),
  )
  const itemOf = (rule: PlanRule): RuleItem => ({
    rule: rule.id,
    k: rule.k,
    ...(rule.k === 'note' ? { look: rule.look } : {}),
    ...(isInsertKind(rule.k) ? {} : { unknownKind: true }),
    ...(today && rule.from !== null && rule.from > today ? { from: rule.from } : {}),
    ...(rule.to === null ? {} : { to: rule.to }),
    ...(rule.every === 'book' ? { n: rule.n } : {}),
  })
  const sides = (test: (rule: PlanRule) => boolean): Sides => ({
    before: rules.filter((rule) => rule.at === 'before' && test(rule)).map(itemOf),
    after: rules.filter((rule) => rule.at === 'after' && test(rule)).map(itemOf),
  })
  const level = (every: PlanLevel) => sides((rule) => rule.every === every)
  const hide = hiddenWeekdays(data).filter((weekday) => weekday !== HOLIDAYS_OFF)
  return {
    weekStart,
    mode: rules.some((rule) => isBundleRule(rule) && rule.wd) ? 'perDay' : 'same',
    hide,
    days: isoWeekdayOrder(weekStart).map((wd) => ({
      wd,
      off: hide.includes(wd),
      ...sides((rule) => rule.every === 'day' && appliesTo(rule, wd)),
    })),
    slots: { week: level('week'), month: level('month'), year: level('year'), book: level('book') },
  }
}

// Today

export interface TodayPage {
  readonly page: DayKey | null
  /** Why another day's page is open. */
  readonly notice?: 'todayWeekend' | 'todayOffDay'
  /** The ISO weekday of the page. */
  readonly weekday?: number
}

/** The page to open for today, and what to say when it is another day's because today is off. */
export function todayPage(data: PlannerData, book: PeriodSource, today: DayKey): TodayPage {
  const page = shownDayFor(data, book, today)
  const isOff = weekdayHidesDay(today, effectiveHiddenWeekdays(data, book)) && isDayHidden(data, today, book)
  if (!page || page === today || !bookHasDay(book, today) || !isOff) return { page }
  const toMonday = isoWeekdayOfKey(today) > 5 && page === mondayOfKey(page)
  return { page, notice: toMonday ? 'todayWeekend' : 'todayOffDay', weekday: isoWeekdayOfKey(page) }
}
