// The form in which values are compared: named fields, and collections of items with ids. What is missing counts as its default.
import { canonicalJson, type PlainRecord } from '../base/json.ts'
import { sameJson } from '../base/same.ts'
import { EMPTY_SLOT, knownMembers, SLOT_COUNT } from '../records/day.ts'
import { knownOptionalPrefs } from '../records/planner.ts'
import type { RecordKind } from './keys.ts'

export interface FlatItem {
  readonly id: string
  readonly f: PlainRecord
}

export interface FlatValue {
  readonly s: PlainRecord
  /** Items stand in the planner's order. */
  readonly c: Readonly<Record<string, readonly FlatItem[]>>
}

/** Of a value that is not there, or holds nothing but defaults. */
export const EMPTY_FLAT: FlatValue = Object.freeze({ s: {}, c: {} })

export interface FieldSchema {
  readonly defaults: PlainRecord
  /**
   * Members without a field of their own travel as "x:" and their name. Of those, the ones that this program knows can be taken
   * away again. Any other may only be missing because a file of ours cannot hold it, so that its absence is no change.
   */
  readonly knownExtras: readonly string[] | 'all'
}

export interface FlatSchema extends FieldSchema {
  readonly items: Readonly<Record<string, FieldSchema & { readonly ordered?: true }>>
}

export const SLOTS_PER_ROW = 6
/** An hour of the timetable is one field. */
export const SLOT_FIELDS = Array.from(
  { length: SLOT_COUNT / SLOTS_PER_ROW },
  (_, row) => `s${String(row).padStart(2, '0')}`,
)
const EMPTY_ROW = Array.from({ length: SLOTS_PER_ROW }, () => EMPTY_SLOT)

const ddays = {
  defaults: { title: '', date: null, source: null },
  knownExtras: knownMembers.dday,
  ordered: true,
} as const

export const schemas = {
  day: {
    defaults: {
      ...Object.fromEntries(SLOT_FIELDS.map((name) => [name, EMPTY_ROW])),
      m0: '',
      m1: '',
      m2: '',
      'm+': [],
      mt0: '',
      mt1: '',
      mt2: '',
      'mt+': [],
      comment: '',
      dayOff: false,
    },
    knownExtras: [],
    items: {
      tasks: {
        defaults: { text: '', mark: 0, cat: null, carriedFrom: null, row: null },
        knownExtras: knownMembers.task,
      },
      notes: { defaults: { kind: 'text', start: 0, end: 0, text: '' }, knownExtras: knownMembers.note },
      ddays,
    },
  },
  week: { defaults: { goal: '', review: '', stars: 0 }, knownExtras: [], items: {} },
  prefs: {
    defaults: { defaultTheme: 0 },
    knownExtras: knownOptionalPrefs,
    items: {
      categories: { defaults: { name: '', hex: 'CFCFD4', counts: true }, knownExtras: [], ordered: true },
      ddays,
    },
  },
  book: { defaults: { name: '', cover: 0 }, knownExtras: [], items: {} },
  lib: { defaults: {}, knownExtras: [], items: {} },
  ext: { defaults: {}, knownExtras: [], items: { i: { defaults: {}, knownExtras: 'all' } } },
} satisfies Record<RecordKind, FlatSchema>

export const schemaOf = (kind: RecordKind): FlatSchema => schemas[kind]

export function valueOf(fields: PlainRecord, name: string, { defaults }: Pick<FieldSchema, 'defaults'>): unknown {
  return (Object.hasOwn(fields, name) ? fields[name] : null) ?? (Object.hasOwn(defaults, name) ? defaults[name] : null)
}

/** Whether two values are the same once written to a file: absent is null there, and -0 is 0. */
export function jsonEqual(a: unknown, b: unknown): boolean {
  if ((a ?? null) === (b ?? null)) return true
  return typeof a === 'object' && typeof b === 'object' && (sameJson(a, b) || canonicalJson(a) === canonicalJson(b))
}

export function changedNames(one: PlainRecord, other: PlainRecord, schema: FieldSchema): string[] {
  if (one === other) return []
  const names = [...Object.keys(other), ...Object.keys(one).filter((name) => !Object.hasOwn(other, name))]
  return names.filter((name) => !jsonEqual(valueOf(one, name, schema), valueOf(other, name, schema)))
}

/** In how many places two values differ. */
export function flatDistance(kind: RecordKind, one: FlatValue, other: FlatValue): number {
  if (one === other) return 0
  const schema = schemaOf(kind)
  let distance = changedNames(one.s, other.s, schema).length
  for (const [collection, fields] of Object.entries(schema.items)) {
    const [these, those] = [one.c[collection] ?? [], other.c[collection] ?? []]
    const left = new Map(these.map((item) => [item.id, item]))
    let differences = 0
    for (const { id, f } of those) {
      const item = left.get(id)
      differences += item ? changedNames(item.f, f, fields).length : 1
      left.delete(id)
    }
    distance += differences + left.size || Number(these.some((item, at) => item.id !== those[at]?.id))
  }
  return distance
}

export function sameFlat(kind: RecordKind, one: FlatValue, other: FlatValue): boolean {
  if (one === other) return true
  // An import compares every record with an empty one, and this tells at a glance.
  for (const collection in schemaOf(kind).items)
    if ((one.c[collection]?.length ?? 0) !== (other.c[collection]?.length ?? 0)) return false
  return flatDistance(kind, one, other) === 0
}
