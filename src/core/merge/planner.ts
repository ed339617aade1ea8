// The three-way merge of planner data: what changed from `base` to `theirs` is brought into `ours`. Where both changed the same
// value, theirs wins; in a text the words of both stay. Records that nothing was brought into stay the very same.
import { sameJson } from '../base/same.ts'
import { editedKeys, withMembers } from '../base/tables.ts'
import { isLineInRecord, isLongRecordText } from '../joint-text/long-texts.ts'
import { dayIsEmpty, EMPTY_SLOT, emptyDay } from '../records/day.ts'
import { emptyWeek } from '../records/planner.ts'
import { isText } from '../records/reading.ts'
import type { Day, DayKey, ExtBag, ExtRecord, PlannerData, Prefs, Task, Week } from '../records/types.ts'
import { dayTaskLayout, hasOrderedRows, withRowsApart } from '../tasks/rows.ts'

/**
 * The whole planner. `days` are those that differ between base and theirs; a caller that merges often finds them once. Of tasks on the same
 * line theirs stay, unless ours come `back` to where they were.
 */
export function mergeBookData(
  ours: PlannerData,
  base: PlannerData,
  theirs: PlannerData,
  days: Iterable<DayKey> = editedKeys(base.days, theirs.days),
  back = false,
): PlannerData {
  if (ours === base) return theirs
  if (base === theirs) return ours
  return unchangedOr(ours, {
    days: mergeTable(ours.days, base.days, theirs.days, days, (...three) => mergeDay(back, ...three)),
    weeks: mergeTable(ours.weeks, base.weeks, theirs.weeks, editedKeys(base.weeks, theirs.weeks), mergeWeek),
    prefs: mergePrefs(ours.prefs, base.prefs, theirs.prefs),
    ext: mergeExt(ours.ext, base.ext, theirs.ext),
  })
}

type Table<T> = Readonly<Record<string, T>>

function own<T>(table: Table<T> | undefined, key: string): T | undefined {
  return table && Object.hasOwn(table, key) ? table[key] : undefined
}

/** Theirs, unless they left the value alone. */
function pick<T>(ours: T, base: T, theirs: T): T {
  return sameJson(base, theirs) ? ours : theirs
}

type Join = (ours: string, base: string, theirs: string) => string

/** Whoever brings what other people write brings these along: no start has to wait for them. */
const joins: { long: Join; line: Join } = { long: pick, line: pick }
export const joinTextsBy = (given: typeof joins): unknown => Object.assign(joins, given)

/** So undo takes back only what its step wrote, and no word that somebody has added since. */
const pickText =
  (kind: keyof typeof joins) =>
  <T>(ours: T, base: T, theirs: T): T => {
    const texts = [ours, base, theirs].map((text) => text ?? '')
    if (ours === base || base === theirs || !texts.every(isText)) return pick(ours, base, theirs)
    const merged = joins[kind](...(texts as [string, string, string]))
    return (merged || (isText(ours) && isText(theirs) ? '' : undefined)) as T
  }
const pickLong = pickText('long')
const pickLine = pickText('line')

/** The record itself when the merged one holds the very same values. */
function unchangedOr<T extends object>(ours: T, merged: T): T {
  const names = new Set([...Object.keys(ours), ...Object.keys(merged)]) as Set<keyof T & string>
  for (const name of names) if (ours[name] !== merged[name]) return merged
  return ours
}

/** Drops members that came out absent. */
function present<T extends object>(record: T): T {
  for (const name of Object.keys(record) as (keyof T)[]) if (record[name] === undefined) delete record[name]
  return record
}

type Merge<T> = (ours: T | undefined, base: T | undefined, theirs: T | undefined, key: string) => T | undefined

/** Merges these records of a table; one that comes out absent leaves it. */
function mergeTable<T>(
  ours: Table<T>,
  base: Table<T>,
  theirs: Table<T>,
  keys: Iterable<string>,
  merge: Merge<T>,
): Table<T> {
  const changed = new Map<string, T | undefined>()
  for (const key of keys) {
    if (key === '__proto__') continue
    const before = own(ours, key)
    const merged = merge(before, own(base, key), own(theirs, key), key)
    if (merged !== before) changed.set(key, merged)
  }
  return withMembers(ours, changed)
}

const EMPTY_DAY: Day = emptyDay()
const EMPTY_WEEK: Week = emptyWeek()

function mergeDay(back: boolean, ...[ourDay, baseDay, theirDay]: Parameters<Merge<Day>>): Day | undefined {
  if (baseDay === theirDay) return ourDay
  const [ours, base, theirs] = [ourDay ?? EMPTY_DAY, baseDay ?? EMPTY_DAY, theirDay ?? EMPTY_DAY]
  const merged = present<Day>({
    tasks: mergeTasks(ours, base, theirs, back),
    slots: mergeLines(ours.slots, base.slots, theirs.slots, EMPTY_SLOT),
    comment: pickLong(ours.comment, base.comment, theirs.comment),
    memoTags: mergeLines(ours.memoTags, base.memoTags, theirs.memoTags, '', pickLine),
    memos: mergeLines(ours.memos, base.memos, theirs.memos, '', pickLong),
    notes: mergeById(ours.notes, base.notes, theirs.notes),
    ddays: mergeById(ours.ddays, base.ddays, theirs.ddays),
    dayOff: pick(ours.dayOff, base.dayOff, theirs.dayOff),
    theme: pick(ours.theme, base.theme, theirs.theme),
  })
  const result = unchangedOr(ours, merged)
  return result === ourDay || !dayIsEmpty(result) ? result : undefined
}

/** One day with all that is written on two. */
export const joinedDay = (ours: Day, theirs: Day): Day => mergeDay(false, ours, undefined, theirs, '') ?? ours

function mergeTasks(ours: Day, base: Day, theirs: Day, back: boolean): readonly Task[] {
  const merged = mergeById(ours.tasks, base.tasks, theirs.tasks)
  if (merged === ours.tasks) return merged
  const placed = back ? merged : clearOfNewer(merged, ours, theirs)
  const tasks = placed.toSorted((a, b) => (a.row ?? Infinity) - (b.row ?? Infinity) || 0)
  if (hasOrderedRows({ ...ours, tasks })) return tasks
  // Both wrote on the same lines. One stays where it is, and the other looks for a free one: no task is dropped for its place.
  const rows = new Map(theirs.tasks.map((task) => [task.id, task.row]))
  const stands = ({ id, row }: Task) => (back ? rows.get(id) === row : rows.has(id))
  const standing = tasks.filter(stands).map((task) => ({ ...task, row: rows.get(task.id)! }))
  const coming = tasks.filter((task) => !stands(task))
  return withRowsApart({ ...ours, tasks: back ? [...coming, ...standing] : [...standing, ...coming] }).tasks
}

/**
 * A task that only ours has may come to stand among the lines of one that is new in theirs, or run into it, and one of both would shrink. It is
 * given the row of that one, so that it looks for a free place below.
 */
function clearOfNewer(merged: readonly Task[], ours: Day, theirs: Day): readonly Task[] {
  const there = new Set(theirs.tasks.map(({ id }) => id))
  if (merged.every(({ id }) => there.has(id))) return merged
  const before = new Map(ours.tasks.map((task) => [task.id, task]))
  const isNew = ({ id, text, row }: Task) => before.get(id)?.text !== text || before.get(id)?.row !== row
  const newer = dayTaskLayout(theirs.tasks).items.filter((_, at) => isNew(theirs.tasks[at]!))
  const own = new Map(dayTaskLayout(ours.tasks).items.map((item, at) => [ours.tasks[at]!.id, item]))
  return merged.map((task) => {
    const lines = there.has(task.id) ? undefined : own.get(task.id)
    const other = lines && newer.find(({ row, span }) => row < lines.row + lines.span && lines.row < row + span)
    return other ? { ...task, row: other.row } : task
  })
}

interface Item {
  readonly id: string | number
}

function mergeById<T extends Item>(ours: readonly T[], base: readonly T[], theirs: readonly T[]): readonly T[] {
  if (sameJson(base, theirs)) return ours
  const baseItems = new Map(base.map((item) => [item.id, item]))
  const theirItems = new Map(theirs.map((item) => [item.id, item]))
  const ourIds = new Set(ours.map((item) => item.id))
  const merged = ours.flatMap((item) => {
    const before = baseItems.get(item.id)
    const now = theirItems.get(item.id)
    if (!now) return before ? [] : [item]
    return [before ? mergeFields(item, before, now) : now]
  })
  merged.push(...theirs.filter((item) => !baseItems.has(item.id) && !ourIds.has(item.id)))
  return merged.length === ours.length && merged.every((item, at) => item === ours[at]) ? ours : merged
}

/** How the values of a field are put together. */
type PickOf = (field: string) => typeof pick

/** Of tasks and of what else a day lists. */
const pickOfItem: PickOf = (field) =>
  field === 'dt' ? pickLong : /^(?:text|title|name)$/.test(field) ? pickLine : pick

/** Field by field; fields that come out absent are dropped. */
export function mergeFields<T extends object>(ours: T, base: T, theirs: T, pickOf = pickOfItem): T {
  if (sameJson(base, theirs)) return ours
  const merged: Partial<T> = {}
  for (const name of Object.keys({ ...ours, ...base, ...theirs }) as (keyof T)[])
    merged[name] = pickOf(name as string)(ours[name], base[name], theirs[name])
  return unchangedOr(ours, present(merged as T))
}

/** Place by place, for cells and lines. */
function mergeLines<T>(
  ours: readonly T[],
  base: readonly T[],
  theirs: readonly T[],
  fill: T,
  choose: (ours: T, base: T, theirs: T) => T = pick,
): readonly T[] {
  if (sameJson(base, theirs)) return ours
  const length = Math.max(ours.length, theirs.length, base.length === theirs.length ? 0 : base.length)
  const merged = Array.from({ length }, (_, at) => choose(ours[at] ?? fill, base[at] ?? fill, theirs[at] ?? fill))
  return merged.length === ours.length && merged.every((value, at) => value === ours[at]) ? ours : merged
}

const mergeWeek: Merge<Week> = (ourWeek, baseWeek, theirWeek) => {
  if (baseWeek === theirWeek) return ourWeek
  const [ours, base, theirs] = [ourWeek, baseWeek, theirWeek].map((week) => week ?? EMPTY_WEEK) as [Week, Week, Week]
  const merged = mergeFields(ours, base, theirs, (name) =>
    name === 'review' ? pickLong : name === 'goal' ? pickLine : pick,
  )
  return theirWeek || !sameJson(merged, EMPTY_WEEK) ? merged : undefined
}

const idsOf = (items: readonly Item[], others = items) =>
  items.map(({ id }) => id).filter((id) => others.some((other) => other.id === id))

const isReordered = (before: readonly Item[], after: readonly Item[]): boolean =>
  !sameJson(idsOf(before, after), idsOf(after, before))

/** Pens and saved D-days: one that theirs changed stays, and a new order, too. */
function mergeList<T extends Item>(ours: readonly T[], base: readonly T[], theirs: readonly T[]): readonly T[] {
  if (sameJson(base, theirs)) return ours
  const before = new Map(base.map((item) => [item.id, item]))
  const merged = new Map(mergeById(ours, base, theirs).map((item) => [item.id, item]))
  for (const item of theirs) if (!merged.has(item.id) && !sameJson(before.get(item.id), item)) merged.set(item.id, item)
  // An order of ours outlasts that theirs got one more.
  const isOurs = sameJson(idsOf(base), idsOf(theirs)) || (isReordered(base, ours) && !isReordered(base, theirs))
  const order = isOurs ? [] : idsOf(theirs)
  return [...new Set([...order, ...merged.keys()])].flatMap((id) => merged.get(id) ?? [])
}

/** What a planner shows last and whether it was migrated stay ours. */
function mergePrefs(ours: Prefs, base: Prefs, theirs: Prefs): Prefs {
  if (base === theirs) return ours
  const merged = mergeFields(ours, base, theirs, (name) => (name === 'mottoText' ? pickLine : pick))
  const { lastKind, ddaysPerDay } = ours
  const ddays = mergeList(ours.ddays, base.ddays, theirs.ddays)
  const categories = mergeList(ours.categories, base.categories, theirs.categories)
  const result = { ...merged, ddays, categories, lastKind, ddaysPerDay }
  if (!result.mottoText) delete result.mottoText
  return unchangedOr(ours, result)
}

function mergeExt(ours: ExtBag, base: ExtBag, theirs: ExtBag): ExtBag {
  return mergeTable(ours, base, theirs, editedKeys(base, theirs), (ourRecords, baseRecords, theirRecords, ns) => {
    const [before = {}, now = {}] = [baseRecords, theirRecords]
    const merged = mergeTable(ourRecords ?? {}, before, now, editedKeys(before, now), mergeExtRecord(ns))
    return Object.keys(merged).length ? merged : undefined
  })
}

/** The place of a pad and its words may have been changed by two people. */
export const mergeExtRecord =
  (ns: string): Merge<ExtRecord> =>
  (ours, base, theirs) =>
    ours && base && theirs
      ? mergeFields(ours, base, theirs, (name) =>
          isLongRecordText(ns, name, theirs) ? pickLong : isLineInRecord(ns, name, theirs) ? pickLine : pick,
        )
      : pick(ours, base, theirs)
