// The extension bag of a planner: namespace, then record id, then the record. Only these functions read and write it, so
// that a name out of a file or from another device never reaches what every object inherits.

import { canonicalByteLength, deepCopy, isRecord } from '../base/json.ts'
import { sameItems } from '../base/lists.ts'
import { beforeEdit, remembered, settled } from '../base/produce.ts'
import { keysOf } from '../base/tables.ts'
import type { ExtBag, ExtRecord, PlannerDraft } from './types.ts'

/** Anything that has an extension bag. */
export interface HasExt {
  readonly ext?: ExtBag
}

export type ExtNamespace = Readonly<Record<string, ExtRecord>>

/** Canonical JSON of a month's pads, stickers or inserted pages may be this long; a fuller month takes no new record. */
export const NAMESPACE_BYTES = 716_800

/** A record without content that keeps a namespace in existence. No other record takes its id, and listings skip it. */
export const KEEP_ID = 'keep'
export const KEEP_RECORD: ExtRecord = { k: KEEP_ID }

const NOTHING: ExtNamespace = Object.freeze({})
const EMPTY_BAG: ExtBag = Object.freeze({})

/** Whether a message of another window holds records by namespace and id. */
export function isExtBag(value: unknown): value is ExtBag {
  return isRecord(value) && Object.values(value).every((ns) => isRecord(ns) && Object.values(ns).every(isRecord))
}

/** The bag itself, to keep results with it. */
export function extBagOf(data: HasExt): ExtBag {
  return data.ext ?? EMPTY_BAG
}

/** Namespaces that carry a month: "pad-2026-03". */
export function monthNamespaces(prefix: string): RegExp {
  return new RegExp(`^${prefix}-\\d{4}-(?:0[1-9]|1[0-2])$`)
}

/** The records of a namespace, empty when there is none. */
export function extNamespace(data: HasExt, ns: string): ExtNamespace {
  const records = own(data.ext, ns)
  return isRecord(records) ? (records as ExtNamespace) : NOTHING
}

export function extRecord(data: HasExt, ns: string, id: string): ExtRecord | null {
  const record = own(extNamespace(data, ns), id)
  return isRecord(record) ? record : null
}

/** Record ids and records of a namespace in the order of their ids, without the one that only keeps it. */
export function extEntries(data: HasExt, ns: string): [id: string, record: ExtRecord][] {
  const records = extNamespace(data, ns)
  return [...keysOf(records)]
    .sort()
    .filter((id) => id !== KEEP_ID && id !== '__proto__' && isRecord(records[id]))
    .map((id) => [id, records[id]!])
}

/** A record with the place where it is stored. */
export interface ExtEntry<Item = ExtRecord> {
  readonly ns: string
  readonly id: string
  readonly item: Item
}

/** Every record of the namespaces that match, in the order of their names and ids. */
export function extList(data: HasExt, pattern: RegExp): ExtEntry[] {
  return extNames(data, pattern).flatMap((ns) => extEntries(data, ns).map(([id, item]) => ({ ns, id, item })))
}

/** The names of the namespaces that match, sorted. */
export function extNames(data: HasExt, pattern: RegExp): readonly string[] {
  return namesMatching(pattern)(namesOf(extBagOf(data)))
}

const namesMatching = remembered((pattern: RegExp) =>
  remembered((all: readonly string[]) => all.filter((ns) => pattern.test(ns)).sort()),
)

let lastNames: readonly string[] = []

/** Most edits add no namespace, and a planner with ink has thousands: the same list spares matching them all again. */
const listOf = remembered((names: readonly string[]) => (sameItems(names, lastNames) ? lastNames : (lastNames = names)))
export const namesOf = remembered((bag: ExtBag) => listOf(keysOf(bag)))

/**
 * A planner that is still being built is changed in place. What was computed for its bag so far no longer holds, so the
 * changed parts become new objects.
 */
function renew(data: PlannerDraft, ns: string, id: string): void {
  if (beforeEdit(data.ext) !== data.ext) return
  data.ext = { ...data.ext }
  if (!Object.hasOwn(data.ext, ns)) return
  const records = (data.ext[ns] = { ...data.ext[ns] })
  if (Object.hasOwn(records, id)) records[id] = { ...records[id] }
}

export function extSet(data: PlannerDraft, ns: string, id: string, record: ExtRecord): void {
  if (ns === '__proto__' || id === '__proto__') return
  renew(data, ns, id)
  if (!Object.hasOwn(data.ext, ns)) data.ext[ns] = {}
  data.ext[ns]![id] = record as Record<string, unknown>
}

/** Merges fields into an existing record; one given without a value is deleted. */
export function extPatch(data: PlannerDraft, ns: string, id: string, fields: ExtRecord): void {
  renew(data, ns, id)
  const record = extRecord(data, ns, id) as Record<string, unknown> | null
  if (!record) return
  for (const [name, value] of Object.entries(fields)) {
    if (name === '__proto__') continue
    if (value === undefined) delete record[name]
    else record[name] = value
  }
}

/** Fields to merge as callers in other windows send them: null deletes a field, as messages carry no missing values. */
export function nullsRemoved(patch: ExtRecord): ExtRecord {
  return Object.fromEntries(Object.entries(patch).map(([name, value]) => [name, value === null ? undefined : value]))
}

/** So many records gone at once look like lost data to the other devices, unless the namespace itself stays. */
export const MASS_DELETE = 20

/** Deletes the record, then the namespace when nothing is left in it. */
export function extRemove(data: PlannerDraft, ns: string, id: string): void {
  if (!extRecord(data, ns, id)) return
  renew(data, ns, id)
  const records = data.ext[ns]!
  delete records[id]
  if (Object.keys(records).length) return
  if (ns !== 'skip' && Object.keys(beforeEdit(records)).length >= MASS_DELETE) records[KEEP_ID] = { ...KEEP_RECORD }
  else delete data.ext[ns]
}

/** Takes a record to another place; nothing happens where there is none. */
export function extMove(data: PlannerDraft, ns: string, id: string, toNs: string, toId: string): void {
  const record = extRecord(data, ns, id)
  if (!record) return
  extSet(data, toNs, toId, deepCopy(settled(record) as ExtRecord))
  extRemove(data, ns, id)
}

/** Whether a month still takes new records. Existing ones may always be changed. */
export function namespaceFits(data: HasExt, ns: string): boolean {
  return namespaceBytes(extNamespace(data, ns)) <= NAMESPACE_BYTES
}

const recordBytes = remembered((record: ExtRecord) => canonicalByteLength(record))

const namespaceBytes = remembered((records: ExtNamespace) => {
  const ids = Object.keys(records).filter((id) => id !== '__proto__')
  // Two braces, and for each record its id, a colon and a comma, of which there is one less than records.
  return ids.reduce((sum, id) => sum + canonicalByteLength(id) + 2 + recordBytes(records[id]!), ids.length ? 1 : 2)
})

function own(record: object | undefined, name: string): unknown {
  return record && Object.hasOwn(record, name) && name !== '__proto__'
    ? (record as Record<string, unknown>)[name]
    : undefined
}
