// The order of a planner's pages: for every shown day what stands before its page, in its place, and after it.

import { canonicalJson } from '../base/json.ts'
import { isUuid, uuidV5 } from '../base/ids.ts'
import { groupBy } from '../base/lists.ts'
import { settled } from '../base/produce.ts'
import { editedKeys } from '../base/tables.ts'
import { compareText } from '../base/text.ts'
import { dayIndexOf, dayKeyOfIndex, isDayKey, isoWeekdayOfKey, MAX_WALK_DAYS } from '../calendar/day-key.ts'
import { bookHasDay, periodOf, type PeriodSource, type PlannerPeriod } from '../calendar/period.ts'
import type { WeekStartNumber } from '../calendar/weeks.ts'
import { insertKindChoice, isInsertKind, isRetiredKind, kindOfChoice, noteLookOf } from '../inserts/kinds.ts'
import {
  BOOK_ANCHORS,
  type InsertEntry,
  insertPagesAt,
  insertPageWritten,
  listInsertPages,
  type PageEntry,
  promisedPageId,
} from '../inserts/pages.ts'
import { itemsOfView } from '../pads/on-page.ts'
import { dayHasMoreThanTasks } from '../records/day.ts'
import { extBagOf, type HasExt } from '../records/ext-bag.ts'
import type { DayKey, PageKey, PlannerData } from '../records/types.ts'
import { untouchedRuleOf } from '../repeats/repeating-tasks.ts'
import { hasTimeLog } from '../time-log/time-log.ts'
import { emptiedPages, type EmptiedPages } from './emptied-pages.ts'
import { baseFaceOfDay, type DayFace, dayFace, isDayPageKind } from './faces.ts'
import { isDayHidden, nextVisibleDay } from './hidden-days.ts'
import { type DaySpan, pageKeyFirstDay, pageKeyLevel, pageKeyRange } from './page-keys.ts'
import { hasPagePlan, listPagePlanRules, type PlanRule } from './rules.ts'
import { dayHasLinks, dayHasWriting, dayRecordOf } from './written-days.ts'

export interface PlanPage extends PageEntry {
  /** A page of a later version. */
  readonly unknownKind?: true
  /** Promised by a rule, and stored once something is written on it. */
  readonly blank?: true
  /** Written before the day's page was changed, and kept behind the new one. */
  readonly kept?: true
  /** The second page of a diary with two. */
  readonly part?: 2
  /** The day's own page, kept behind an inserted one. */
  readonly daily?: true
}

export interface PagesAroundDay {
  readonly before: readonly PlanPage[]
  /** Present when an inserted page stands in the day's place. */
  readonly main?: PlanPage
  readonly after: readonly PlanPage[]
}

const NO_PAGES: PagesAroundDay = { before: [], after: [] }

type Side = 'before' | 'after'
const SPANS = ['day', 'week', 'month', 'year'] as const

// The pages of one day

const MAX_KEPT_ANSWERS = 1024
interface Answers {
  readonly emptied: EmptiedPages
  readonly days: Map<string, PagesAroundDay>
}

const answers = new WeakMap<PlannerData, Answers>()
const lastAnswers = new Map<string, { text: string; pages: PagesAroundDay }>()
let latest: WeakRef<PlannerData> | undefined

/** Empty lists for a hidden day, a day outside the planner and a planner without a page plan. */
export function pagesAroundDay(
  data: PlannerData,
  book: PeriodSource,
  day: DayKey,
  weekStart: WeekStartNumber,
): PagesAroundDay {
  const plain = settled(data)
  if (!hasPagePlan(plain) || !isDayKey(day) || !bookHasDay(book, day)) return NO_PAGES
  const period = periodOf(book)
  const key = `${day} ${weekStart} ${period.start} ${period.end} ${period.id}`
  const known = answersFor(plain)
  let pages = known.get(key)
  if (!pages) known.set(key, (pages = sameAsBefore(key, buildDay(plain, period, day, weekStart))))
  return pages
}

/** Every page in view asks again with every key: most edits leave the answers as they were. */
function answersFor(data: PlannerData): Map<string, PagesAroundDay> {
  const emptied = emptiedPages(data)
  let known = answers.get(data)
  if (known?.emptied !== emptied) {
    const before = latest?.deref()
    const last = before && pagesStay(before, data) ? answers.get(before) : undefined
    known = last?.emptied === emptied ? last : { emptied, days: new Map() }
    answers.set(data, known)
    latest = new WeakRef(data)
  }
  return known.days
}

/** By the newer planner. */
const stays = new WeakMap<PlannerData, { readonly before: WeakRef<PlannerData>; readonly stay: boolean }>()

/** Whether an edit left all pages where they are. Several ask after each key. */
export function pagesStay(before: PlannerData, data: PlannerData): boolean {
  if (emptiedPages(before) !== emptiedPages(data)) return false
  const known = stays.get(data)
  if (known?.before.deref() === before) return known.stay
  const stay = comparePages(before, data)
  stays.set(data, { before: new WeakRef(before), stay })
  return stay
}

/** Of the days' own records only that they are written decides about pages. */
function comparePages(before: PlannerData, data: PlannerData): boolean {
  const isWritten = (planner: PlannerData, day: DayKey) =>
    `${dayHasWriting(planner, day)} ${dailyPageWritten(planner, day)}`
  return (
    extBagOf(before) === extBagOf(data) &&
    editedKeys(before.days, data.days).every((day) => !isDayKey(day) || isWritten(before, day) === isWritten(data, day))
  )
}

/** An edit elsewhere gives the same object again, so that views see that nothing changed. */
function sameAsBefore(key: string, pages: PagesAroundDay): PagesAroundDay {
  if (!pages.before.length && !pages.main && !pages.after.length) return NO_PAGES
  const text = canonicalJson(pages)
  const last = lastAnswers.get(key)
  if (last?.text === text) return last.pages
  if (lastAnswers.size >= MAX_KEPT_ANSWERS) lastAnswers.clear()
  lastAnswers.set(key, { text, pages })
  return pages
}

/** The inserted page at a slot: negative ones count back through `before`. Null where the daily page itself is. */
export function insertAtSlot(pages: PagesAroundDay, slot: number): PlanPage | null {
  const page =
    slot < 0 ? pages.before[pages.before.length + slot] : slot > 0 ? pages.after[slot - 1] : (pages.main ?? undefined)
  return page && !page.daily ? page : null
}

function buildDay(data: PlannerData, period: PlannerPeriod, day: DayKey, weekStart: WeekStartNumber): PagesAroundDay {
  if (isDayHidden(data, day, period)) return NO_PAGES
  const neighbours = [nextVisibleDay(data, period, day, -1), nextVisibleDay(data, period, day, 1)] as const
  return buildShownDay(data, period, day, weekStart, neighbours)
}

/** `neighbours` are the shown days before and after it. */
function buildShownDay(
  data: PlannerData,
  period: PlannerPeriod,
  day: DayKey,
  weekStart: WeekStartNumber,
  [previous, next]: readonly [DayKey | null, DayKey | null],
  swaps = true,
): PagesAroundDay {
  const face = swaps ? dayFace(data, day) : baseFaceOfDay(data, day)
  const main = face && !isDayPageKind(face.k) ? facePages(data, period.id, day, face) : []
  const before: PlanPage[] = []
  const after: PlanPage[] = [...main.slice(1), ...keptPages(data, day, main[0])]
  for (const level of SPANS) {
    const span = pageKeyRange(day, level, weekStart)
    if (previous === null || previous < span.first)
      before.unshift(...spanPages(data, span, 'before', level, main[0]?.page))
    if (next === null || next > span.last) after.push(...spanPages(data, span, 'after', level))
  }
  if (previous === null) before.unshift(...bookPages(data, 'before'))
  if (next === null && period.end) after.push(...bookPages(data, 'after'))
  return { before, ...(main[0] ? { main: main[0] } : {}), after }
}

// Stored and promised pages of one place

/** The oldest first. */
function storedAt(data: HasExt, at: PageKey, pos: Side): readonly InsertEntry[] {
  const madeAt = ({ item }: InsertEntry) => (typeof item.t === 'string' ? item.t : '')
  return insertPagesAt(data, at)
    .filter(({ item }) => item.pos === pos)
    .sort((a, b) => compareText(madeAt(a), madeAt(b)) || compareText(a.id, b.id))
}

/** Without the page that stands in the day's place. */
function spanPages(data: HasExt, span: DaySpan, pos: Side, level: string, main?: string): PlanPage[] {
  const rules = listPagePlanRules(data).filter(
    (rule) =>
      rule.every === level &&
      promises(rule, pos) &&
      (rule.from === null || rule.from <= span.last) &&
      (rule.to === null || rule.to >= span.first) &&
      (level !== 'day' || !rule.wd || rule.wd.includes(isoWeekdayOfKey(span.first))),
  )
  const stored = storedAt(data, span.anchor, pos).filter((page) => page.id !== main && !isFacePage(data, page))
  if (!rules.length && !stored.length) return []
  return placePages(
    data,
    rules.map((rule) => ({ rule, at: span.anchor })),
    stored,
    pos,
  )
}

function bookPages(data: HasExt, pos: Side): PlanPage[] {
  const promised = listPagePlanRules(data)
    .filter((rule) => rule.every === 'book' && promises(rule, pos))
    .flatMap((rule) => Array.from({ length: rule.n }, (_, i) => ({ rule, at: `b:${i + 1}` })))
  return placePages(data, promised, storedAt(data, BOOK_ANCHORS, pos), pos)
}

function promises(rule: PlanRule, pos: Side): boolean {
  return rule.on && rule.drawn && !rule.daySwap && rule.at === pos && !isRetiredKind(rule.k)
}

const keepsInsertPage = (data: HasExt, id: string): boolean =>
  insertPageWritten(data, id) || emptiedPages(data).has(`i:${id}`)

/**
 * The pages of the rules in their order, then those without a rule. A page that lost its rule stays while it is written: behind
 * those of its kind, in the order of their numbers, whichever was written first.
 */
function placePages(
  data: HasExt,
  promised: readonly { rule: PlanRule; at: PageKey }[],
  stored: readonly InsertEntry[],
  pos: Side,
): PlanPage[] {
  const left = new Set(stored)
  const ofEarlierRules = stored.filter(({ item }) => item.r && !promised.some(({ rule }) => rule.id === item.r))
  const places = promised.map(({ rule, at }) => {
    const id = promisedIdOf(rule, at, pos)
    const choice = insertKindChoice(rule.k, rule.look)
    const mine = (page: InsertEntry) => page.item.at === at && left.has(page)
    const page =
      stored.find((entry) => mine(entry) && entry.id === id) ??
      stored.find((entry) => mine(entry) && entry.item.r === rule.id) ??
      pageToTakeOver(data, ofEarlierRules.filter(mine), choice)
    if (!page) return { choice, pages: [{ ...blankPage(rule.k, at, pos, id), rule: rule.id }] }
    left.delete(page)
    return { choice, pages: storedPage(page) }
  })
  const kept = [...left].filter(({ id, item }) => !item.r || keepsInsertPage(data, id))
  for (const [choice, alike] of groupBy(kept, ({ id, item }) => (item.r ? insertKindChoice(item.k, item.look) : id))) {
    const pages = alike.sort((a, b) => numberInBook(a) - numberInBook(b)).flatMap(storedPage)
    const place = places.findLast((each) => each.choice === choice)
    if (place) place.pages.push(...pages)
    else places.push({ choice, pages })
  }
  return places.flatMap(({ pages }) => pages)
}

/** Of the pages at the front and at the back; all others at one place have the same. */
const numberInBook = ({ item }: InsertEntry): number =>
  item.at.startsWith(BOOK_ANCHORS) ? Number(item.at.slice(2)) : 0

/** Of an earlier rule's pages the one that a new rule shows, instead of a blank page in front of it. */
function pageToTakeOver(data: HasExt, pages: readonly InsertEntry[], choice: string): InsertEntry | undefined {
  const alike = pages.filter(({ item }) => insertKindChoice(item.k, item.look) === choice)
  return alike.find(({ id }) => keepsInsertPage(data, id)) ?? alike[0]
}

function storedPage({ id, item }: InsertEntry): PlanPage[] {
  const look = noteLookOf(item.look)
  const page: PlanPage = {
    kind: item.k,
    ...(isInsertKind(item.k) ? {} : { unknownKind: true }),
    page: id,
    at: item.at,
    pos: item.pos === 'before' ? 'before' : 'after',
    ...(item.r ? { rule: item.r } : {}),
    ...(item.swap ? { swap: true } : {}),
    ...(item.k === 'note' && look !== 'line' ? { look } : {}),
  }
  const hasTwo = item.k === 'diary' && Number.isInteger(item.pp) && (item.pp as number) >= 2
  return hasTwo ? [page, { ...page, part: 2 }] : [page]
}

function blankPage(kind: string, at: PageKey, pos: Side, id: string | null): PlanPage {
  return { kind, ...(isInsertKind(kind) ? {} : { unknownKind: true }), blank: true, ...(id ? { id } : {}), at, pos }
}

const promisedIds = new WeakMap<PlanRule, Map<string, string | null>>()

function promisedIdOf(rule: PlanRule, at: PageKey, pos: Side): string | null {
  let ids = promisedIds.get(rule)
  if (!ids) promisedIds.set(rule, (ids = new Map()))
  const place = `${pos} ${at}`
  let id = ids.get(place)
  if (id === undefined) ids.set(place, (id = promisedPageId(rule.id, at, pos)))
  return id
}

// Pages in a day's place

/** The page that a day takes as its own; changing back to a kind finds the same page again, on every device. */
function swapPageId(plannerId: string | undefined, day: DayKey, choice: string): string | null {
  return isUuid(plannerId) ? uuidV5(plannerId, `swap/${day}/${choice}`) : null
}

function facePages(data: HasExt, plannerId: string | undefined, day: DayKey, face: DayFace): PlanPage[] {
  const at = `d:${day}`
  const look = face.look && face.look !== 'line' ? { look: face.look } : {}
  const id = face.base ? promisedPageId(face.rule, at, 'before') : swapPageId(plannerId, day, face.choice)
  const mine = ({ item }: InsertEntry) =>
    face.base ? item.r === face.rule : item.swap === true && insertKindChoice(item.k, item.look) === face.choice
  const stored = storedAt(data, at, 'before')
  const rules = listPagePlanRules(data)
  const ofEarlierFaces = ({ item }: InsertEntry) =>
    face.base && item.r && !rules.some(({ id: rule, at: place }) => rule === item.r && place !== 'base')
  const page =
    stored.find((entry) => entry.id === id) ??
    stored.find(mine) ??
    pageToTakeOver(data, stored.filter(ofEarlierFaces), face.choice)
  if (page) return storedPage(page).map((entry) => ({ ...entry, ...look }))
  const blank = { ...blankPage(face.k, at, 'before', id), ...look }
  return [face.base ? { ...blank, rule: face.rule } : { ...blank, swap: true }]
}

/** The id of the stored page that the day would show as its own; null where that page would be a new one. */
export function pageInPlaceOfDay(
  data: HasExt,
  plannerId: string | undefined,
  day: DayKey,
  choice: string,
): string | null {
  const base = baseFaceOfDay(data, day)
  const { k, look = null } = kindOfChoice(choice)
  const face = base?.choice === choice ? base : { rule: '', k, look, choice, known: true }
  return facePages(data, plannerId, day, face)[0]?.page ?? null
}

/** Made to stand in the day's place, by a swap or by the rule of every day. */
function isFacePage(data: HasExt, { item }: InsertEntry): boolean {
  return item.swap === true || listPagePlanRules(data).some((rule) => rule.id === item.r && rule.at === 'base')
}

/** What was written on the day's earlier pages stays right behind the present one. */
function keptPages(data: PlannerData, day: DayKey, main: PlanPage | undefined): PlanPage[] {
  const daily: PlanPage = { kind: 'daily', daily: true, kept: true, at: `d:${day}`, pos: 'after' }
  const others = storedAt(data, `d:${day}`, 'before').filter(
    (page) => page.id !== main?.page && isFacePage(data, page) && keepsInsertPage(data, page.id),
  )
  return [
    ...(main && (dailyPageWritten(data, day) || emptiedPages(data).has(daily.at)) ? [daily] : []),
    ...others.flatMap(storedPage).map((page): PlanPage => ({ ...page, kept: true })),
  ]
}

/** Whether a day keeps its daily page behind another one that stands in its place. */
export function dailyPageWritten(data: PlannerData, day: DayKey): boolean {
  const record = dayRecordOf(data, day)
  if (
    record !== undefined &&
    (record.tasks.some((task) => !untouchedRuleOf(data, day, task)) ||
      dayHasMoreThanTasks({ ...record, theme: undefined }) ||
      hasTimeLog(record, data, day))
  )
    return true
  const { pads, decos } = itemsOfView(data, { kind: 'daily', day })
  return pads.length + decos.length > 0 || dayHasLinks(data, day)
}

// Many days

export interface PagePosition extends Partial<PlanPage> {
  readonly d: DayKey
  /** 0 the day's page, negative before it, positive after it. */
  readonly k: number
}

export interface PageSequence {
  /** The pages at the front of the book, every shown day's pages in order, and those at its back. */
  readonly front: readonly PlanPage[]
  readonly positions: readonly PagePosition[]
  readonly back: readonly PlanPage[]
  /** Stored pages whose days are not shown. */
  readonly unplaced: readonly PlanPage[]
}

export interface SequenceOptions {
  readonly from: DayKey
  readonly to: DayKey
  readonly weekStart: WeekStartNumber
  /** False shows the days with the faces of the page plan alone. */
  readonly swaps?: boolean
}

/** Every page of the shown days in a range. The book's own front and back pages stand apart. */
export function pagePositions(data: PlannerData, book: PeriodSource, options: SequenceOptions): PageSequence {
  const plain = settled(data)
  const period = periodOf(book)
  const { weekStart, swaps = true } = options
  const planned = hasPagePlan(plain)
  const days = shownDays(plain, period, options.from, options.to)
  const positions: PagePosition[] = []
  days.forEach((day, i) => {
    if (!planned) return void positions.push({ d: day, k: 0 })
    const previous = days[i - 1] ?? nextVisibleDay(plain, period, day, -1)
    const next = days[i + 1] ?? nextVisibleDay(plain, period, day, 1)
    const { before, main, after } = buildShownDay(plain, period, day, weekStart, [previous, next], swaps)
    for (const [at, page] of [...before, main, ...after].entries())
      if (!page?.at.startsWith('b:')) positions.push({ d: day, k: at - before.length, ...page })
  })
  return {
    front: planned ? bookPages(plain, 'before') : [],
    positions,
    back: planned && period.end ? bookPages(plain, 'after') : [],
    get unplaced() {
      return planned ? unplacedPages(plain, period, weekStart) : []
    },
  }
}

/** Of a planner whose start cannot be read, or lies centuries back, only the last days count. */
function shownDays(data: PlannerData, period: PlannerPeriod, from: DayKey, to: DayKey): DayKey[] {
  const first = dayIndexOf(from < period.start ? period.start : from)
  const last = dayIndexOf(period.end && to > period.end ? period.end : to)
  if (first === null || last === null) return []
  const days: DayKey[] = []
  for (let index = Math.max(first, last - MAX_WALK_DAYS); index <= last; index++) {
    const day = dayKeyOfIndex(index)
    if (!isDayHidden(data, day, period)) days.push(day)
  }
  return days
}

function unplacedPages(data: PlannerData, period: PlannerPeriod, weekStart: WeekStartNumber): PlanPage[] {
  return listInsertPages(data)
    .filter(({ item }) => {
      const { at } = item
      const level = pageKeyLevel(at)
      if (level === 'book') return item.pos === 'after' && !period.end
      const day = pageKeyFirstDay(at)
      if (!day || !level) return true
      const span = pageKeyRange(day, level, weekStart)
      const first = span.first < period.start ? period.start : span.first
      const shown = isDayHidden(data, first, period) ? nextVisibleDay(data, period, first, 1) : first
      return !shown || shown > span.last || !bookHasDay(period, shown)
    })
    .flatMap(storedPage)
}

/** Numbers every page from the planner's start to a day. */
export interface DatedSequence {
  readonly count: number
  /** The day, counted from the planner's start, and the slot of a page. */
  at(page: number): { readonly index: number; readonly slot: number }
  /** The number of a page; -1 for a day without pages. */
  of(index: number, slot: number): number
}

interface CountedDay {
  /** Counted from the planner's start. */
  readonly index: number
  readonly before: number
  readonly pages: number
}

interface CountedPlanner {
  readonly key: string
  readonly data: PlannerData
  readonly days: readonly CountedDay[]
  readonly sequence: DatedSequence
}

let lastCount: CountedPlanner | null = null

export function datedSequenceOf(
  data: PlannerData,
  book: PeriodSource,
  end: DayKey,
  weekStart: WeekStartNumber,
): DatedSequence {
  const plain = settled(data)
  const period = periodOf(book)
  const key = `${period.start} ${period.end} ${period.id} ${end} ${weekStart}`
  if (lastCount?.key !== key || !countStays(lastCount, plain, period, weekStart)) {
    const days = countDays(plain, period, end, weekStart)
    lastCount = { key, data: plain, days, sequence: sequenceOf(days) }
  } else lastCount = { ...lastCount, data: plain }
  return lastCount.sequence
}

/** Typing on a day rarely changes how many pages there are: only the days that were written on are counted again. */
function countStays(
  last: CountedPlanner,
  data: PlannerData,
  period: PlannerPeriod,
  weekStart: WeekStartNumber,
): boolean {
  const before = last.data
  if (before === data) return true
  if (extBagOf(before) !== extBagOf(data) || emptiedPages(before) !== emptiedPages(data)) return false
  return editedKeys(before.days, data.days).every((day) => {
    const [old, now] = [before, data].map((state) => {
      const { before: front, main, after } = pagesAroundDay(state, period, day, weekStart)
      return [isDayHidden(state, day, period), front.length, main !== undefined, after.length].join(' ')
    })
    return old === now
  })
}

function countDays(data: PlannerData, period: PlannerPeriod, end: DayKey, weekStart: WeekStartNumber): CountedDay[] {
  const start = dayIndexOf(period.start)!
  const planned = hasPagePlan(data)
  const days = shownDays(data, period, period.start, end)
  return days.map((day, i) => {
    const index = dayIndexOf(day)! - start
    if (!planned) return { index, before: 0, pages: 1 }
    const next = days[i + 1] ?? nextVisibleDay(data, period, day, 1)
    const { before, after } = buildShownDay(data, period, day, weekStart, [days[i - 1] ?? null, next])
    return { index, before: before.length, pages: before.length + 1 + after.length }
  })
}

function sequenceOf(days: readonly CountedDay[]): DatedSequence {
  const firsts: number[] = []
  let count = 0
  for (const day of days) {
    firsts.push(count)
    count += day.pages
  }
  const numbers = new Map(days.map((day, i) => [day.index, i]))
  return {
    count,
    at(page) {
      const i = lastAtMost(firsts, Math.min(Math.max(page, 0), Math.max(count - 1, 0)))
      const day = days[i]
      return day ? { index: day.index, slot: page - firsts[i]! - day.before } : { index: 0, slot: 0 }
    },
    of(index, slot) {
      const i = numbers.get(index)
      return i === undefined ? -1 : firsts[i]! + days[i]!.before + slot
    },
  }
}

/** The place of the last number in an ascending list that is not above the value. */
function lastAtMost(numbers: readonly number[], value: number): number {
  let low = 0
  let high = numbers.length - 1
  while (low < high) {
    const middle = Math.ceil((low + high) / 2)
    if (numbers[middle]! <= value) low = middle
    else high = middle - 1
  }
  return low
}

/** How many pages of a rule hold writing; of one weekday's days only when it is given. */
export function writtenPagesOfRule(data: HasExt, ruleId: string, weekday?: number): number {
  return listInsertPages(data).filter(
    ({ id, item }) =>
      item.r === ruleId &&
      insertPageWritten(data, id) &&
      (weekday === undefined || (item.at.startsWith('d:') && isoWeekdayOfKey(item.at.slice(2)) === weekday)),
  ).length
}
