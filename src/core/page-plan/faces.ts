// Which page a day shows: the daily page, one of its other faces, or an inserted page in its place.

import { rememberedFor } from '../base/remember.ts'
import { addDaysToKey, dayIndexOf, isDayKey, isoWeekdayOfIndex } from '../calendar/day-key.ts'
import { bookHasDay, type PeriodSource } from '../calendar/period.ts'
import { insertKindChoice, kindOfChoice, type NoteLook } from '../inserts/kinds.ts'
import { type CatalogLevel, EVERYWHERE, type SlotName } from '../inserts/places.ts'
import { INSERT_ROWS, kindsIn } from '../inserts/table.ts'
import { memoLinesOf, storedDayLinks } from '../links/day-links.ts'
import type { HasExt } from '../records/ext-bag.ts'
import type { Day, DayKey, PlannerData } from '../records/types.ts'
import { hasTimeLog, hasTimes, timeLogMemo } from '../time-log/time-log.ts'
import { emptiedPages } from './emptied-pages.ts'
import { isDayHidden } from './hidden-days.ts'
import { pageLooks } from './looks.ts'
import { daySwapRules, listPagePlanRules, type PlanRule, readPagePlanRules } from './rules.ts'
import { dayHasWriting, dayRecordOf } from './written-days.ts'

/** Faces of the day's own page. */
export const DAY_PAGE_KINDS = ['daily', 'tasks', 'tlog'] as const
export type DayPageKind = (typeof DAY_PAGE_KINDS)[number]
/** With the inserted pages that can stand in a day's place. */
export const PAGE_KINDS_ALL: readonly string[] = [...DAY_PAGE_KINDS, ...kindsIn('base')]
/** The faces that a page plan may give to every day. */
export const PAGE_FACE_KINDS = ['daily', 'tasks', 'tlog', 'diary', 'ledger'] as const

const MAX_CARRY_STEPS = 371

export interface DayFace {
  readonly rule: string
  readonly k: string
  /** Of notes only. */
  readonly look: NoteLook | null
  readonly choice: string
  /** This version knows the kind. */
  readonly known: boolean
  /** Set by a rule for every day, not for this one alone. */
  readonly base?: true
}

interface FaceRules {
  readonly swaps: ReadonlyMap<DayKey, PlanRule>
  readonly bases: readonly PlanRule[]
}

const faceRulesOf = rememberedFor(
  (data: HasExt) => [readPagePlanRules(data)],
  (data): FaceRules => {
    // Of several for one day the newest wins; they come in the order of their time and id.
    const swaps = daySwapRules(data)
      .filter((rule) => rule.on)
      .toSorted((a, b) => (a.t === b.t ? (a.id < b.id ? -1 : 1) : a.t < b.t ? -1 : 1))
    return {
      swaps: new Map(swaps.map((rule) => [rule.from!, rule])),
      bases: listPagePlanRules(data).filter(isBaseRule),
    }
  },
)

function isBaseRule(rule: PlanRule): boolean {
  return rule.on && rule.every === 'day' && rule.at === 'base' && PAGE_KINDS_ALL.includes(rule.k)
}

export function isPlanRuleOnDay(rule: PlanRule, day: DayKey): boolean {
  return (rule.from === null || rule.from <= day) && (rule.to === null || rule.to >= day)
}

function faceOf(rule: PlanRule, base: boolean): DayFace {
  return {
    rule: rule.id,
    k: rule.k,
    look: rule.k === 'note' ? rule.look : null,
    choice: insertKindChoice(rule.k, rule.look),
    known: PAGE_KINDS_ALL.includes(rule.k),
    ...(base ? { base } : {}),
  }
}

/** The face chosen for that day alone. */
export function daySwapOf(data: HasExt, day: DayKey): DayFace | null {
  const rule = faceRulesOf(data).swaps.get(day)
  return rule ? faceOf(rule, false) : null
}

/** The face that the page plan gives to the day. */
export function baseFaceOfDay(data: HasExt, day: DayKey): DayFace | null {
  const index = dayIndexOf(day)
  const rule = index === null ? null : baseRuleOn(data, day, isoWeekdayOfIndex(index))
  return rule ? faceOf(rule, true) : null
}

/** The latest rule in force; of two that start together the later in order. */
function baseRuleOn(data: HasExt, day: DayKey, weekday: number): PlanRule | null {
  let latest: PlanRule | null = null
  for (const rule of faceRulesOf(data).bases)
    if (isPlanRuleOnDay(rule, day) && (!rule.wd || rule.wd.includes(weekday)))
      if (!latest || (rule.from ?? '') >= (latest.from ?? '')) latest = rule
  return latest
}

/** What the day shows by the rules; null for the plain daily page. */
export function dayFace(data: HasExt, day: DayKey): DayFace | null {
  return daySwapOf(data, day) ?? baseFaceOfDay(data, day)
}

export function isDayPageKind(kind: string): kind is DayPageKind {
  return (DAY_PAGE_KINDS as readonly string[]).includes(kind)
}

/**
 * The face of the day's own page. No face shows everything, so what is written on the page decides against a rule, and stays in
 * sight whatever is written elsewhere: links have a place on the daily page, a memo on that of the time log.
 */
export function dayFaceOf(data: PlannerData, day: DayKey): DayPageKind {
  const face = dayFace(data, day)
  const shown = faceShowing(data, day, face?.k ?? 'daily', face !== null && !face.base)
  const emptied = emptiedPages(data)
  const open = emptied.size ? DAY_PAGE_KINDS.find((kind) => emptied.has(formKey(data, day, kind))) : undefined
  return open && !losesSight(data, day, shown, open) ? open : shown
}

/** Names a form that the day has kept under its present rule. */
export const formKey = (data: HasExt, day: DayKey, form: DayPageKind): string =>
  [form, dayFace(data, day)?.rule, day].join(' ')

/** Whoever chose the kind for this day alone was told what it doesn't show. */
function faceShowing(data: PlannerData, day: DayKey, kind: string, forDayAlone: boolean): DayPageKind {
  const record = dayRecordOf(data, day)
  const links = hasLinks(record, data, day)
  const memo = timeLogMemo(data, day).trim() !== ''
  if (kind === 'daily' || kind === 'tasks') {
    if (memo && !links && !forDayAlone) return 'tlog'
    return kind === 'tasks' && !record?.notes.length && !record?.slots.some((slot) => slot >= 0) ? 'tasks' : 'daily'
  }
  const hasNotes = !!record?.notes.length
  const isTimeLog = hasTimeLog(record, data, day) || (kind === 'tlog' && !hasNotes)
  const needsDaily = links || (hasNotes && !weekShowsNotes(data))
  return isTimeLog && (memo || !needsDaily) ? 'tlog' : 'daily'
}

/** A time log only shows the notes of the timetable: they are written in the week then. */
const weekShowsNotes = ({ ext }: HasExt): boolean => ['todo', 'both'].includes(pageLooks(ext).w)

/** Something stands in the rows below the tasks: links, or the memo of a time log. */
export const hasMemoRows = (data: PlannerData, day: DayKey): boolean =>
  dayFaceOf(data, day) === 'tlog' ? timeLogMemo(data, day).trim() !== '' : hasLinks(dayRecordOf(data, day), data, day)

function hasLinks(record: Day | undefined, data: PlannerData, day: DayKey): boolean {
  return (storedDayLinks(data, day) ?? (record ? memoLinesOf(record) : [])).length > 0
}

/** What the day shows: another page in its place, or the face of its own. */
export function shownChoice(data: PlannerData, day: DayKey): string {
  const face = dayFace(data, day)
  return face && !isDayPageKind(face.k) ? face.choice : dayFaceOf(data, day)
}

/** A rule or a swap that gives days another face. */
export function hasLayout(data: HasExt): boolean {
  const { swaps, bases } = faceRulesOf(data)
  return swaps.size > 0 || bases.length > 0
}

/** False on days that are drawn as one list of tasks. */
export function showsTasksSide(data: PlannerData, day: DayKey): boolean {
  return !hasLayout(data) || dayFaceOf(data, day) !== 'tasks'
}

/** Whether all weekdays have the same face at that date. */
export function sameBaseFaceAllWeek(data: HasExt, day: DayKey): boolean {
  if (!isDayKey(day)) return true
  const kinds = [1, 2, 3, 4, 5, 6, 7].map((weekday) => baseRuleOn(data, day, weekday)?.k ?? 'daily')
  return new Set(kinds).size === 1
}

/** Some page shows the tasks of that day: its own, or that of its week or month. */
export function hasPageForTasks(data: PlannerData, day: DayKey): boolean {
  const { w, m } = pageLooks(data.ext)
  return w === 'todo' || w === 'both' || m === 'todo' || isDayPageKind(dayFace(data, day)?.k ?? 'daily')
}

/** Tasks can be carried to the day: it is shown, and with tasks on it. */
export function isCarryTarget(data: PlannerData, period: PeriodSource | null | undefined, day: DayKey): boolean {
  return (
    isDayKey(day) &&
    bookHasDay(period, day) &&
    !isDayHidden(data, day, period) &&
    isDayPageKind(dayFace(data, day)?.k ?? 'daily')
  )
}

export function nextCarryTarget(
  data: PlannerData,
  period: PeriodSource | null | undefined,
  day: DayKey,
  step: 1 | -1 = 1,
): DayKey | null {
  if (!isDayKey(day)) return null
  for (let steps = 1; steps <= MAX_CARRY_STEPS; steps++) {
    const next = addDaysToKey(day, step * steps)
    if (!bookHasDay(period, next)) return null
    if (isCarryTarget(data, period, next)) return next
  }
  return null
}

/**
 * Whether the page of a day may change its kind at once ("go"), after a question because what is written on it would move
 * out of sight ("ask"), or not, because it has that kind already ("same") or that kind cannot show the day ("cannot").
 */
export function swapPageCheck(data: PlannerData, day: DayKey, choice: string): 'same' | 'cannot' | 'ask' | 'go' {
  const present = shownChoice(data, day)
  if (present === choice) return 'same'
  if (isDayPageKind(choice) && faceShowing(data, day, choice, true) !== choice) return 'cannot'
  const hides =
    isDayPageKind(choice) && isDayPageKind(present)
      ? losesSight(data, day, present, choice)
      : kindOfChoice(present).k !== kindOfChoice(choice).k && dayHasWriting(data, day)
  return hides ? 'ask' : 'go'
}

/** Whether one face of the day's page shows something written that the other has no place for. */
export function losesSight(data: PlannerData, day: DayKey, from: DayPageKind, to: DayPageKind): boolean {
  const before = writingLeftOut(data, day, from)
  return writingLeftOut(data, day, to).some((part) => !before.includes(part))
}

export type DayWriting = 'times' | 'memo' | 'links'

/** What is written on the day, and has no place on its page with that face. */
export function writingLeftOut(data: PlannerData, day: DayKey, face: DayPageKind): readonly DayWriting[] {
  const record = dayRecordOf(data, day)
  const isLog = face === 'tlog'
  const leftOut: Readonly<Record<DayWriting, boolean>> = {
    times: !isLog && hasTimes(record, data, day),
    memo: !isLog && timeLogMemo(data, day).trim() !== '',
    links: isLog && hasLinks(record, data, day),
  }
  return (Object.keys(leftOut) as DayWriting[]).filter((part) => leftOut[part])
}

// What can be placed where

const CATALOG_LEVELS: readonly CatalogLevel[] = ['year', 'month', 'week', 'day', 'other']

export interface CatalogEntry {
  readonly id: string
  readonly level: CatalogLevel
  /** The kind of an inserted page, or the face of the day's own page. */
  readonly k?: string
  readonly face?: DayPageKind
  readonly look?: NoteLook
  /** The word under which a day can take this page as its own. */
  readonly choice?: string
  readonly slots: readonly SlotName[]
  readonly retired?: true
}

const DAY_FACES = DAY_PAGE_KINDS.map((face): CatalogEntry => ({
  id: face,
  level: 'day',
  face,
  choice: face,
  slots: ['base'],
}))

const INSERTS = INSERT_ROWS.map(({ id, level, k, look, slots, retired }): CatalogEntry => ({
  id,
  level,
  k,
  ...(look && { look }),
  ...(slots.includes('base') && { choice: insertKindChoice(k, look) }),
  slots,
  ...(retired && { retired }),
}))

export const SLOT_CATALOG: readonly CatalogEntry[] = [...DAY_FACES, ...INSERTS]

const STARRED = ['mplan', 'wplan', 'daily', 'blank']

/** The entry that its level offers first. */
export function isCatalogLeaf(entry: CatalogEntry): boolean {
  return STARRED.includes(entry.id)
}

export function catalogEntry(id: string): CatalogEntry | null {
  return SLOT_CATALOG.find((entry) => entry.id === id) ?? null
}

/** The catalog id of a kind, of notes by their look. */
export function catalogLook(kind: string, look?: unknown): string | null {
  if (kind === 'note') return look === 'grid' || look === 'blank' ? look : 'lined'
  return SLOT_CATALOG.find((entry) => entry.k === kind || entry.face === kind)?.id ?? null
}

export interface CatalogItem {
  readonly id: string
  readonly k?: string
  readonly look?: NoteLook
  readonly face?: DayPageKind
  readonly star?: true
  readonly choice?: string
}

export interface CatalogGroup {
  readonly level: CatalogLevel
  readonly items: readonly CatalogItem[]
}

/** The entries that pass, by level; retired ones are not offered. */
export function catalogGroups(
  filter: (entry: CatalogEntry) => boolean,
  star: (entry: CatalogEntry) => boolean = isCatalogLeaf,
  extra: (entry: CatalogEntry) => Partial<CatalogItem> = () => ({}),
): readonly CatalogGroup[] {
  const items = (level: CatalogLevel) =>
    SLOT_CATALOG.filter((entry) => entry.level === level && !entry.retired && filter(entry)).map(
      (entry): CatalogItem => ({
        id: entry.id,
        ...(entry.k ? { k: entry.k } : {}),
        ...(entry.look ? { look: entry.look } : {}),
        ...(entry.face ? { face: entry.face } : {}),
        ...(star(entry) ? { star: true } : {}),
        ...extra(entry),
      }),
    )
  return CATALOG_LEVELS.map((level) => ({ level, items: items(level) })).filter((group) => group.items.length)
}

type Picker = Parameters<typeof catalogGroups>

const withChoice = (entry: CatalogEntry) => (entry.choice ? { choice: entry.choice } : {})

const pickers: Readonly<Record<string, Picker>> = {
  kinds: [(entry) => !entry.face],
  create: [(entry) => !entry.face],
  base: [(entry) => entry.slots.includes('base'), isCatalogLeaf, withChoice],
  'date:page': [(entry) => entry.choice !== undefined, isCatalogLeaf, withChoice],
  // One page beside a day: the diary is what most people add.
  'date:add': [
    (entry) => !entry.face && (entry.slots.includes('one') || entry.slots.includes('day.after')),
    (entry) => entry.id === 'diary',
  ],
}

/** What a picker offers: "kinds", "base", "date:page", "date:add", "create", or "slot:" and a place such as "day.after". */
export function catalogPicker(context: string): { readonly ctx: string; readonly groups: readonly CatalogGroup[] } {
  const slot = context.startsWith('slot:') ? EVERYWHERE.find((name) => `slot:${name}` === context) : undefined
  const picker: Picker | undefined = slot
    ? [(entry) => entry.slots.includes(slot)]
    : Object.hasOwn(pickers, context)
      ? pickers[context]
      : undefined
  if (!picker) throw new Error(`unknown picker: ${context}`)
  return { ctx: context, groups: catalogGroups(...picker) }
}
