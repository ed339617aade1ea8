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
    c[collection] = itemsFrom(listOf(nearest), others.map(listOf), listOf(now), fields)
  }
  const known = others.map(({ s }) => s)
  return { s: fieldsFrom(nearest.s, known, now.s, schema), c }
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
  schema: FieldSchema,
): readonly FlatItem[] {
  const byId = (items: readonly FlatItem[]) => new Map(items.map((item) => [item.id, item]))
  const [near, written, known] = [byId(nearest), byId(now), others.map(byId)]
  const knownAs = (id: string) => known.flatMap((items) => items.get(id) ?? [])
  const kept = nearest.filter(({ id }) => written.has(id) || knownAs(id).length === others.length)
  const added = now.flatMap(({ id }) => (near.has(id) ? [] : knownAs(id).slice(0, 1)))
  const items = [...kept, ...added].map((item) => {
    const { f } = written.get(item.id) ?? item
    const fields = knownAs(item.id).map((other) => other.f)
    return { ...item, f: fieldsFrom(item.f, fields, f, schema) }
  })
  // An order that one of them has is no edit either.
  const places = new Map(now.map(({ id }, at) => [id, at]))
  const placeOf = ({ id }: FlatItem) => places.get(id) ?? now.length
  const isInOrder = (those: readonly FlatItem[]) =>
    those.filter(({ id }) => places.has(id)).every((item, at, all) => !at || placeOf(all[at - 1]!) < placeOf(item))
  return others.some(isInOrder) ? items.toSorted((one, other) => placeOf(one) - placeOf(other)) : items
}
