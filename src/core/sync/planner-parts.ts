// The parts of a planner's data that are records of their own: finding them, and putting other ones in their place.
import { isUuid } from '../base/ids.ts'
import { editedKeys, withMembers } from '../base/tables.ts'
import { isEmptyTask } from '../edits/tasks.ts'
import { dayText, emptyDay } from '../records/day.ts'
import type { ExtNamespace } from '../records/ext-bag.ts'
import { namespaceText } from '../records/planner.ts'
import { isWhole } from '../records/reading.ts'
import type { BookEntry, Day, Library, PlannerData, Prefs, Task, Week } from '../records/types.ts'
import { withRowsApart } from '../tasks/rows.ts'
import { extFields, flattenDay, flattenExt, flattenPrefs, flattenWeek, isWordlessTask, travelling } from './flatten.ts'
import {
  DATE_RE,
  dayKey,
  EXT_NS_RE,
  extKey,
  type PartKey,
  prefsKey,
  type RecordKey,
  validItemId,
  weekKey,
} from './keys.ts'
import { changedNames, EMPTY_FLAT, type FlatValue, jsonEqual, schemas } from './schema.ts'
import { hasAny } from './state.ts'

/** Nothing where the planner has no such day, week or namespace. */
export type Part = Day | Week | Prefs | ExtNamespace | undefined

/** Samples stay on their device. */
export const syncedBooks = (library: Library): BookEntry[] =>
  library.books.filter((book) => !book.isSample && isUuid(book.id))

export function partOf(data: PlannerData, key: PartKey): Part {
  if (key.kind === 'prefs') return data.prefs
  const [table, name] =
    key.kind === 'ext' ? [data.ext, key.ns] : [key.kind === 'day' ? data.days : data.weeks, key.date]
  return Object.hasOwn(table, name) ? table[name] : undefined
}

export function flattenPart({ kind }: PartKey, part: Part): FlatValue {
  if (part === undefined) return EMPTY_FLAT
  if (kind === 'day') return flattenDay(part as Day)
  if (kind === 'week') return flattenWeek(part as Week)
  return kind === 'prefs' ? flattenPrefs(part as Prefs) : flattenExt(part as ExtNamespace)
}

/** For a part whose flat value was made beside the window. */
export function knowFlat({ kind }: PartKey, part: Part & object, flat: FlatValue): void {
  if (kind === 'day') flattenDay.know(part as Day, flat)
  else if (kind === 'week') flattenWeek.know(part as Week, flat)
  else if (kind === 'ext') flattenExt.know(part as ExtNamespace, flat)
}

/** Ahead of the planner's file: the text is kept with the part. */
export function writePart({ kind }: PartKey, part: Part & object): void {
  if (kind === 'day') dayText(part as Day)
  else if (kind === 'ext') namespaceText(part as ExtNamespace)
}

/** Each table is copied once, however many of its parts change. The data itself comes back when none does. */
export function withParts(data: PlannerData, parts: Iterable<readonly [PartKey, Part]>): PlannerData {
  const days = new Map<string, Day | undefined>()
  const weeks = new Map<string, Week | undefined>()
  const ext = new Map<string, ExtNamespace | undefined>()
  let { prefs } = data
  for (const [key, part] of parts) {
    if (part === partOf(data, key)) continue
    if (key.kind === 'prefs') prefs = (part as Prefs | undefined) ?? prefs
    else if (key.kind === 'ext') ext.set(key.ns, part as ExtNamespace | undefined)
    else if (key.kind === 'day') days.set(key.date, part as Day | undefined)
    else weeks.set(key.date, part as Week | undefined)
  }
  if (prefs === data.prefs && !days.size && !weeks.size && !ext.size) return data
  return {
    ...data,
    prefs,
    days: withMembers(data.days, days),
    weeks: withMembers(data.weeks, weeks),
    ext: withMembers(data.ext, ext),
  }
}

/**
 * A part from other devices with what never travels left as it is here. Records that came out the same stay the very same, so that
 * nothing is drawn or worked out anew for them.
 */
export function withOwnMembers({ kind }: PartKey, built: Part, current: Part): Part {
  if (current === undefined) return built
  if (kind === 'day') return ownDay(built as Day | undefined, current as Day)
  if (kind === 'ext') return ownNamespace(built as ExtNamespace | undefined, current as ExtNamespace)
  if (kind === 'week') return built
  if (built === undefined) return current
  const { lastKind, ddaysPerDay, categories, ddays } = current as Prefs
  const prefs = built as Prefs
  const pens = jsonEqual(prefs.categories, categories) ? categories : prefs.categories
  return { ...prefs, lastKind, ddaysPerDay, categories: pens, ddays: ownItems(prefs.ddays, ddays) }
}

function ownDay(built: Day | undefined, current: Day): Day | undefined {
  const day = built ?? emptyDay()
  const tasks = givingWay(ownItems(day.tasks, current.tasks))
  const notes = ownItems(day.notes, current.notes)
  const ddays = ownItems(day.ddays, current.ddays)
  if (!built && !tasks.length && !notes.length && !ddays.length) return undefined
  const slots = day.slots.every((slot, at) => slot === current.slots[at]) ? current.slots : day.slots
  return withRowsApart({ ...day, tasks, notes, ddays, slots })
}

/** A line that is only begun makes way for words from elsewhere, which stand on the same line everywhere. */
function givingWay(tasks: readonly Task[]): readonly Task[] {
  const taken = new Set(tasks.filter((task) => !isEmptyTask(task)).map(({ row }) => row))
  if (!tasks.some((task) => isEmptyTask(task) && taken.has(task.row))) return tasks
  /** The next row that may be free below one. */
  const below = new Map<number, number>()
  return tasks.map((task) => {
    if (task.row === undefined || !isEmptyTask(task)) return task
    let row = below.get(task.row) ?? task.row
    while (taken.has(row)) row++
    taken.add(row)
    below.set(task.row, row + 1)
    return row === task.row ? task : { ...task, row }
  })
}

function ownItems<T extends { readonly id: string }>(built: readonly T[], current: readonly T[]): readonly T[] {
  const known = new Map(current.toReversed().map((item) => [item.id, item]))
  const others = built.map((item) => (jsonEqual(known.get(item.id), item) ? known.get(item.id)! : item)).values()
  const arriving = new Set(built.map(({ id }) => id))
  // What never travels keeps its place. A task that lost its words here, as when the device was switched off before they were saved, is
  // no other task than the one that comes with them.
  const travels = travelling(current).map(
    (does, at) => does || (isWordlessTask(current[at]!) && arriving.has(current[at]!.id)),
  )
  const items = [...current.flatMap((item, at) => (travels[at] ? (others.next().value ?? []) : item)), ...others]
  return items.length === current.length && items.every((item, at) => item === current[at]) ? current : items
}

function ownNamespace(built: ExtNamespace | undefined, current: ExtNamespace): ExtNamespace | undefined {
  const records = { ...built }
  for (const [id, record] of Object.entries(current)) {
    const isSame =
      Object.hasOwn(records, id) && !changedNames(extFields(record), records[id]!, schemas.ext.items.i).length
    if (isSame || (!validItemId(id) && id !== '__proto__')) records[id] = record
  }
  return hasAny(records) ? records : undefined
}

/** Every record that the data holds. */
export function recordKeysOf(bookId: string, { days, weeks, ext }: PlannerData): RecordKey[] {
  return [prefsKey(bookId), ...keysOf(bookId, Object.keys(days), Object.keys(weeks), Object.keys(ext))]
}

/** The records that an edit touched, by the identity of their parts. */
export function changedRecordKeys(bookId: string, before: PlannerData, after: PlannerData): RecordKey[] {
  const keys = keysOf(
    bookId,
    editedKeys(after.days, before.days),
    editedKeys(after.weeks, before.weeks),
    editedKeys(after.ext, before.ext),
  )
  return before.prefs === after.prefs ? keys : [...keys, prefsKey(bookId)]
}

function keysOf(bookId: string, days: string[], weeks: string[], namespaces: string[]): RecordKey[] {
  return [
    ...days.filter((date) => DATE_RE.test(date)).map((date) => dayKey(bookId, date)),
    ...weeks.filter((date) => DATE_RE.test(date)).map((date) => weekKey(bookId, date)),
    ...namespaces.filter((ns) => EXT_NS_RE.test(ns)).map((ns) => extKey(bookId, ns)),
  ]
}

/** An earlier version of a day, with the settings that its tasks got since then switched off rather than left out. */
export function keepingNewTaskKeys(restored: Day | undefined, current: Day | undefined): Day | undefined {
  if (!restored || !current) return restored
  const known = new Map(current.tasks.map((task) => [task.id, task]))
  const tasks = restored.tasks.map((task): Task => {
    const now = known.get(task.id)
    return {
      ...(now?.fit !== undefined && { fit: 'auto' }),
      ...(isWhole(now?.pr) && now.pr >= 0 && now.pr <= 100 && { pr: -1 }),
      ...(now?.cx === true && { cx: false }),
      ...task,
    }
  })
  return { ...restored, tasks }
}
