// What a value in a file was made from, when that may be any of several values that were to be written there.
import type { PlainRecord } from '../base/json.ts'
import type { RecordKind } from './keys.ts'
import {
  changedNames,
  type FieldSchema,
  flatDistance,
  type FlatItem,
  type FlatValue,
  jsonEqual,
  sameFlat,
  schemaOf,
  valueOf,
} from './schema.ts'

/** The first of those that differ least. */
export function nearestOf(kind: RecordKind, values: readonly FlatValue[], now: FlatValue): FlatValue {
  const distances = values.map((value) => flatDistance(kind, value, now))
  return values[distances.indexOf(Math.min(...distances))]!
}

/**
 * The nearest value, but for what another one explains: a file that was saved while the engine could not store its records may hold
 * something of each. What none explains is an edit.
 */
export function madeFrom(kind: RecordKind, values: readonly FlatValue[], now: FlatValue): FlatValue {
  const nearest = nearestOf(kind, values, now)
  const others = values.filter((value) => value !== nearest)
  if (!others.length || sameFlat(kind, nearest, now)) return nearest
  const schema = schemaOf(kind)
  const c: Record<string, readonly FlatItem[]> = {}
  for (const [collection, fields] of Object.entries(schema.items)) {
    const listOf = (value: FlatValue) => value.c[collection] ?? []
    const startOf = kind === 'ext' ? whatIsLeft : (item: FlatItem) => item
    c[collection] = itemsFrom(listOf(nearest), others.map(listOf), listOf(now), { fields, startOf })
  }
  const known = others.map(({ s }) => s)
  return { s: fieldsFrom(nearest.s, known, now.s, schema), c }
}

/**
 * Several devices may make the same item of a namespace, such as a month's goals. What another one wrote there was in the file only where
 * something of it is left: else somebody began here without it, and has written over nothing.
 */
const whatIsLeft = ({ id, f }: FlatItem, now: FlatItem): FlatItem => ({
  id,
  f: Object.fromEntries(Object.entries(f).filter(([name, value]) => isMadeFrom(now.f[name], value))),
})

function isMadeFrom(now: unknown, before: unknown): boolean {
  if (typeof now !== 'string' || typeof before !== 'string' || !now || !before) return jsonEqual(now, before)
  const [words, left] = [before, now].map((text) => text.split(/\s+/))
  return now.startsWith(before) || words!.filter((word) => left!.includes(word)).length * 2 > words!.length
}

function fieldsFrom(
  nearest: PlainRecord,
  others: readonly PlainRecord[],
  now: PlainRecord,
  schema: FieldSchema,
): PlainRecord {
  const isIn = (name: string) => (other: PlainRecord) =>
    jsonEqual(valueOf(other, name, schema), valueOf(now, name, schema))
  const explained = changedNames(nearest, now, schema).filter((name) => others.some(isIn(name)))
  return { ...nearest, ...Object.fromEntries(explained.map((name) => [name, valueOf(now, name, schema)])) }
}

function itemsFrom(
  nearest: readonly FlatItem[],
  others: readonly (readonly FlatItem[])[],
  now: readonly FlatItem[],
  { fields, startOf }: { readonly fields: FieldSchema; readonly startOf: typeof whatIsLeft },
): readonly FlatItem[] {
  const byId = (items: readonly FlatItem[]) => new Map(items.map((item) => [item.id, item]))
  const [near, written, lists] = [byId(nearest), byId(now), others.map(byId)]
  const knownAs = (id: string) => lists.flatMap((items) => items.get(id) ?? [])
  const kept = nearest.filter(({ id }) => written.has(id) || knownAs(id).length === others.length)
  const added = now.flatMap((item) => {
    const [other] = near.has(item.id) ? [] : knownAs(item.id)
    return other ? [startOf(other, item)] : []
  })
  const items = [...kept, ...added].map((item) => {
    const { f } = written.get(item.id) ?? item
    const known = knownAs(item.id).map((other) => other.f)
    return { ...item, f: fieldsFrom(item.f, known, f, fields) }
  })
  // An order that one of them has is no edit either.
  const places = new Map(now.map(({ id }, at) => [id, at]))
  const placeOf = ({ id }: FlatItem) => places.get(id) ?? now.length
  const isInOrder = (those: readonly FlatItem[]) =>
    those.filter(({ id }) => places.has(id)).every((item, at, all) => !at || placeOf(all[at - 1]!) < placeOf(item))
  return others.some(isInOrder) ? items.toSorted((one, other) => placeOf(one) - placeOf(other)) : items
}
