// The planner's records in the form in which they are compared. The result is kept with the record, so one that did not change is
// known by identity.
import { isUuid } from '../base/ids.ts'
import { isRecord, type PlainRecord } from '../base/json.ts'
import { remembered } from '../base/produce.ts'
import { keysOf } from '../base/tables.ts'
import { toIsoSeconds } from '../calendar/local-dates.ts'
import { isEmptyTask } from '../edits/tasks.ts'
import { MEMO_COUNT } from '../records/day.ts'
import type { ExtNamespace } from '../records/ext-bag.ts'
import { DEFAULT_CATEGORIES } from '../records/planner.ts'
import type { BookEntry, Category, Day, DDay, ExtRecord, Prefs, Task, Week } from '../records/types.ts'
import { validItemId } from './keys.ts'
import {
  type FieldSchema,
  type FlatItem,
  type FlatValue,
  schemas,
  SLOT_FIELDS,
  SLOTS_PER_ROW,
  valueOf,
} from './schema.ts'

/** Members that are no extra fields. Some of them have no field at all, and so stay on the device. */
export const namedMembers = {
  day: ['tasks', 'slots', 'comment', 'memoTags', 'memos', 'theme', 'notes', 'ddays', 'dayOff'],
  week: ['goal', 'review', 'stars'],
  prefs: ['categories', 'ddays', 'defaultTheme', 'mottoText', 'lastKind', 'ddaysPerDay'],
  book: ['name', 'start', 'end', 'cover', 'created', 'id', 'isSample', 'sampleKind'],
}

/**
 * Single fields go to `s` and lists of items to `c`. What equals its default is left out of `s`,
 * so a day that lacks a member and one that holds its default come out the same.
 */
export const flattenDay = remembered((day: Day): FlatValue => {
  const fields = {
    comment: day.comment,
    theme: day.theme,
    dayOff: day.dayOff,
    ...lineFields('m', day.memos),
    ...lineFields('mt', day.memoTags),
  }
  const s = unlessDefault({ ...fields, ...extrasOf(day, namedMembers.day) }, schemas.day)
  // Each row of slots is a field of its own, so changes to different rows get separate stamps.
  // Rows are added after `unlessDefault`, which compares by identity and would never drop an
  // array; a row of nothing but -1 is left out here instead.
  SLOT_FIELDS.forEach((name, row) => {
    const cells = day.slots.slice(row * SLOTS_PER_ROW, (row + 1) * SLOTS_PER_ROW)
    if (cells.some((cell) => cell !== -1)) s[name] = cells
  })
  const { tasks, notes, ddays } = schemas.day.items
  return {
    s,
    c: { tasks: flatItems(day.tasks, tasks), notes: flatItems(day.notes, notes), ddays: flatItems(day.ddays, ddays) },
  }
})

export const flattenWeek = remembered((week: Week): FlatValue => {
  const { goal, review, stars } = week
  return { s: unlessDefault({ goal, review, stars, ...extrasOf(week, namedMembers.week) }, schemas.week), c: {} }
})

export const flattenPrefs = remembered((prefs: Prefs): FlatValue => {
  // An empty motto becomes null, which `unlessDefault` drops like a missing one.
  const fields = { defaultTheme: prefs.defaultTheme, mottoText: prefs.mottoText || null }
  // Pens skip `flatItems` and with it the UUID test of `travelling`; all of them are taken, in
  // their order.
  return {
    s: unlessDefault({ ...fields, ...extrasOf(prefs, namedMembers.prefs) }, schemas.prefs),
    c: { categories: prefs.categories.map(flatPen), ddays: flatItems(prefs.ddays, schemas.prefs.items.ddays) },
  }
})

/**
 * The book's `id`, `isSample` and `sampleKind` are not picked here, and being named members they
 * do not turn up as extras either.
 */
export const flattenBook = remembered((entry: BookEntry): FlatValue => {
  const { name, start, end, created, cover } = entry
  return {
    s: unlessDefault({ name, start, end, created, cover, ...extrasOf(entry, namedMembers.book) }, schemas.book),
    c: {},
  }
})

/**
 * Ids are sorted, as are the names in `extFields`, so the result does not depend on the order in
 * which records or members were added.
 */
export const flattenExt = remembered((records: ExtNamespace): FlatValue => {
  const ids = keysOf(records).filter((id) => validItemId(id) && isRecord(records[id]))
  return { s: {}, c: { i: ids.sort().map((id) => ({ id, f: extFields(records[id]!) })) } }
})

export const extFields = remembered((record: ExtRecord): PlainRecord => {
  const names = Object.keys(record).filter((name) => name !== '__proto__' && (record[name] ?? null) !== null)
  return Object.fromEntries(names.sort().map((name) => [name, record[name]]))
})

/**
 * No member is named, so every setting that is not null becomes an "x:" field. Unlike the others
 * this is not remembered: each call builds a new value, and identity says nothing about a change.
 */
export const flattenLib = (settings: PlainRecord): FlatValue => ({ s: extrasOf(settings, []), c: {} })

/**
 * Runs while the module loads, which works because `flatPen` is a hoisted function declaration; as
 * a const further down it would not be ready yet.
 */
export const DEFAULT_CATEGORY_ITEMS: readonly FlatItem[] = DEFAULT_CATEGORIES.map(flatPen)

export const extItemCount = (flat: FlatValue): number => flat.c.i?.length ?? 0

/**
 * Defaults are gone from `s` already, but the overflow field of `lineFields` is an array and stays
 * even when all its lines are empty. Such arrays count as blank; a row of slots does not, since
 * its cells are numbers.
 */
export function flatDayIsBlank({ s, c }: FlatValue): boolean {
  const isBlank = (value: unknown) => Array.isArray(value) && value.every((line) => line === '')
  return Object.values(s).every(isBlank) && Object.values(c).every((items) => items.length === 0)
}

/**
 * Having a `mark` is what tells a task from the notes and D-days that pass through the same list.
 */
export const isWordlessTask = (item: Listed): boolean => 'mark' in item && isEmptyTask(item as unknown as Task)

interface Listed {
  readonly id: string
  readonly date?: DDay['date']
}

/**
 * For each item whether it travels. What other devices could not build stays here: items of old files without a UUID or a readable date,
 * and a repeated id. So does a task without words: two people may have pressed the same free line, and neither is to write into the
 * other's.
 */
export function travelling(items: readonly Listed[]): boolean[] {
  // An id is noted before the other tests, so a later item with the same id stays behind even when
  // the first one did not travel.
  const seen = new Set<string>()
  return items.map((item) => {
    const { id, date } = item
    if (seen.has(id)) return false
    seen.add(id)
    return !isWordlessTask(item) && isUuid(id) && (date === undefined || isoTime(date) !== undefined)
  })
}

const MOMENT =
  /^\d{4}-(?:0[1-9]|1[0-2])-(?:0[1-9]|[12]\d|3[01])T(?:(?:[01]\d|2[0-3]):[0-5]\d:[0-5]\d|24:00:00)(\.\d+)?(Z|[+-]\d\d:?\d\d)$/

/** A moment in UTC to the whole second; nothing for a text that names none. */
export function isoTime(value: unknown): string | undefined {
  const parts = typeof value === 'string' ? MOMENT.exec(value) : null
  if (!parts) return undefined
  // Already in the wanted form, so the text is returned untouched.
  if (parts[1] === undefined && parts[2] === 'Z') return parts[0]
  // Date texts need a colon in the offset, so "+0900" becomes "+09:00". 2024-03-01T08:30:00+0900
  // is then 23:30 on 29 February in UTC.
  const date = new Date(parts[0].replace(/([+-]\d\d)(\d\d)$/, '$1:$2'))
  const year = date.getUTCFullYear()
  // An offset can push a moment out of the four-digit years: the first hour of year 0000 at +09:00
  // lies in year -1. An invalid date has NaN as its year, which fails both comparisons.
  return year >= 0 && year <= 9999 ? toIsoSeconds(date) : undefined
}

function flatItems(items: readonly Listed[], schema: FieldSchema): FlatItem[] {
  const names = Object.keys(schema.defaults)
  const named = ['id', ...names]
  // Worked out for the whole list at once, because a repeated id shows only beside the earlier
  // items; the filter then goes by position.
  const travels = travelling(items)
  return items
    .filter((_, at) => travels[at])
    .map((item) => {
      const f = extrasOf(item, named)
      // Every field of the schema is set here, defaults included, unlike in `s`.
      for (const name of names) f[name] = valueOf(item as unknown as PlainRecord, name, schema)
      return { id: item.id.toUpperCase(), f }
    })
}

function flatPen({ id, name, hex, counts }: Category): FlatItem {
  return { id: String(id), f: { name, hex, counts } }
}

function lineFields(prefix: string, lines: readonly string[]): PlainRecord {
  const fields: Record<string, unknown> = {}
  for (let at = 0; at < MEMO_COUNT; at++) fields[prefix + at] = lines[at]
  // Lines beyond the fixed ones share a single field, so a change to any of them replaces them
  // all. Two lines too many give "m+" with those two.
  if (lines.length > MEMO_COUNT) fields[`${prefix}+`] = lines.slice(MEMO_COUNT)
  return fields
}

/**
 * The prefix keeps members that the schema does not know apart from its own fields;
 * `changedFields` in diff.ts recognises them by it. Null and undefined are skipped, but 0, false
 * and empty texts are kept.
 */
function extrasOf(record: object, named: readonly string[]): Record<string, unknown> {
  const extras: Record<string, unknown> = {}
  for (const [name, value] of Object.entries(record))
    if ((value ?? null) !== null && name !== '__proto__' && !named.includes(name)) extras[`x:${name}`] = value
  return extras
}

function unlessDefault(fields: PlainRecord, { defaults }: FieldSchema): Record<string, unknown> {
  const kept: Record<string, unknown> = {}
  for (const [name, value] of Object.entries(fields))
    if ((value ?? null) !== null && value !== defaults[name]) kept[name] = value
  return kept
}
