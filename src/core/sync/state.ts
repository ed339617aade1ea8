// The state of one record and how two of them merge: field by field the later stamp wins, item by item the later add and delete.
// Devices that have seen the same writes hold the same state, in whatever order these came.
//
// A state is changed in place, but the values in it never are, so states and planner data may share them.
import { canonicalJson, isRecord, type PlainRecord } from '../base/json.ts'
import { sameJson } from '../base/same.ts'
import { readFree } from '../records/reading.ts'
import { DEFAULT_STAMP, type HlcStamp, isStamp, stampLimit } from './clock.ts'

/** A cleared field holds null; fields are never removed. */
export type Field = readonly [value: unknown, stamp: HlcStamp]
export type Fields = Record<string, Field>

export interface Item {
  /** When it was added; empty when this state holds no add of it. */
  a: HlcStamp
  /** When it was removed. */
  d?: HlcStamp
  f: Fields
}

export interface RecordState {
  f: Fields
  /** Collection, then item id. */
  c: Record<string, Record<string, Item>>
  /** When the whole record was deleted. It then stays deleted, and holds nothing else. */
  x?: HlcStamp
}

/**
 * The collection of what lies beside fields in which several write: an item for each, under its path. Versions of the program that do not
 * know it keep it and pass it on.
 */
export const BESIDE = 'w'

/** Inherits nothing: a name from another device, such as "constructor", is a name like any other. */
export const bareTable = <T>(): Record<string, T> => Object.create(null) as Record<string, T>

export const emptyState = (): RecordState => ({ f: bareTable(), c: bareTable() })

export const isAlive = (item: Item): boolean => item.d === undefined || item.a > item.d

/** Tells which items of a collection show. One that is only there by default gives way to an order that leaves it out. */
export function visibleIn({ f }: RecordState, collection: string): (id: string, item: Item) => boolean {
  const order = f[`o:${collection}`]?.[0]
  const listed = Array.isArray(order) ? new Set<unknown>(order) : null
  return (id, item) => isAlive(item) && (item.a !== DEFAULT_STAMP || !listed || listed.has(id))
}

export function* itemsOf(state: RecordState): Generator<[collection: string, id: string, item: Item]> {
  for (const collection in state.c)
    for (const id in state.c[collection]) yield [collection, id, state.c[collection][id]!]
}

/** The same whichever comes first: equal stamps are decided by the values. */
export function pickField(a: Field | undefined, b: Field): Field {
  if (!a) return b
  if (a[1] !== b[1]) return a[1] > b[1] ? a : b
  return a[0] === b[0] || canonicalJson(a[0]) >= canonicalJson(b[0]) ? a : b
}

function mergeFields(target: Fields, incoming: Fields, removedAt = ''): boolean {
  let changed = false
  for (const name in incoming) {
    const field = incoming[name]!
    if (field[1] <= removedAt || pickField(target[name], field) === target[name]) continue
    target[name] = field
    changed = true
  }
  return changed
}

function mergeItem(target: Item, incoming: Item): boolean {
  const isAdded = incoming.a > target.a
  const isRemoved = (incoming.d ?? '') > (target.d ?? '')
  if (isAdded) target.a = incoming.a
  if (isRemoved) {
    target.d = incoming.d!
    for (const name in target.f) if (target.f[name]![1] <= target.d) delete target.f[name]
  }
  return mergeFields(target.f, incoming.f, target.d) || isAdded || isRemoved
}

/** Whether the target changed. */
export function mergeInto(target: RecordState, incoming: RecordState): boolean {
  if ((incoming.x ?? '') > (target.x ?? '')) {
    Object.assign(target, emptyState(), { x: incoming.x })
    return true
  }
  if (target.x) return false
  let changed = mergeFields(target.f, incoming.f)
  for (const [collection, id, item] of itemsOf(incoming)) {
    const items = (target.c[collection] ??= bareTable())
    changed ||= !items[id]
    changed = mergeItem((items[id] ??= { a: '', f: bareTable() }), item) || changed
  }
  return changed
}

export function merge(...states: RecordState[]): RecordState {
  const merged = emptyState()
  for (const state of states) mergeInto(merged, state)
  return merged
}

/** As a state is stored and sent. It shares the state's tables: write it out before the state changes. */
export function wireState(state: RecordState): RecordState {
  if (state.x) return { c: {}, f: {}, x: state.x }
  return { c: Object.fromEntries(Object.entries(state.c).filter(([, items]) => hasAny(items))), f: state.f }
}

export const stateEq = (a: RecordState, b: RecordState): boolean => sameJson(wireState(a), wireState(b))

/** Whether a state holds a write that the other one lacks, of those that count. */
export function hasNews(
  state: RecordState,
  known: RecordState,
  counts: (stamp: HlcStamp) => boolean = () => true,
): boolean {
  const isLater = (fields: Fields, held: Fields = {}) =>
    Object.keys(fields).some((name) => counts(fields[name]![1]) && pickField(held[name], fields[name]!) !== held[name])
  if (state.x || known.x) return (state.x ?? '') > (known.x ?? '')
  if (isLater(state.f, known.f)) return true
  for (const [collection, id, { a, d = '', f }] of itemsOf(state)) {
    const held = known.c[collection]?.[id]
    if (a > (held?.a ?? '') || d > (held?.d ?? '') || isLater(f, held?.f)) return true
  }
  return false
}

export function isEmptyState(state: RecordState): boolean {
  return !state.x && !hasAny(state.f) && !Object.values(state.c).some(hasAny)
}

export function hasAny(table: object): boolean {
  for (const _ in table) return true
  return false
}

export function latestStamp(state: RecordState): HlcStamp | undefined {
  let latest = state.x ?? ''
  const see = (stamp = '') => void (stamp > latest && (latest = stamp))
  for (const name in state.f) see(state.f[name]![1])
  for (const [, , item] of itemsOf(state)) {
    see(item.a)
    see(item.d)
    for (const name in item.f) see(item.f[name]![1])
  }
  return latest || undefined
}

/** Whether it holds a member that its kind does not name, as a later version of the program may know it. */
export function hasExtras(state: RecordState): boolean {
  const among = (fields: Fields) =>
    Object.keys(fields).some((name) => name.startsWith('x:') && fields[name]![0] !== null)
  return among(state.f) || [...itemsOf(state)].some(([, , item]) => among(item.f))
}

/**
 * The known parts of a value from outside. Fails when it is no state, or holds what no planner file could. What bears a stamp that no clock
 * gives is left out: nothing that is written over it would outdo it.
 */
export function validateState(value: unknown, now = Date.now()): RecordState {
  if (!isRecord(value)) throw new Error('state: not a record')
  const limit = stampLimit(now)
  const state: RecordState = { f: readFields(value.f, limit), c: bareTable() }
  const collections = tableOf(value.c)
  for (const collection of namesIn(collections)) {
    const table = (state.c[collection] = bareTable<Item>())
    const items = tableOf(collections[collection])
    for (const id of namesIn(items)) {
      const item = readItem(items[id], limit)
      if (item) table[id] = item
    }
  }
  const deleted = value.x === undefined ? undefined : readStamp(value.x, limit)
  return deleted ? { ...emptyState(), x: deleted } : state
}

function readItem(value: unknown, limit: HlcStamp): Item | null {
  if (!isRecord(value)) throw new Error('state: an item is no record')
  const added = value.a === undefined || value.a === '' ? '' : readStamp(value.a, limit)
  const removed = value.d === undefined ? undefined : readStamp(value.d, limit)
  const f = readFields(value.f, limit)
  if (added === undefined && !removed && !hasAny(f)) return null
  return { a: added ?? '', f, ...(removed && { d: removed }) }
}

const NOTHING: PlainRecord = {}

function tableOf(value: unknown): PlainRecord {
  if (value === undefined) return NOTHING
  if (!isRecord(value)) throw new Error('state: a table is no record')
  return value
}

/** Thousands of records are read at a join: nothing is made on the way that does not stay. */
function namesIn(table: PlainRecord): string[] {
  const names = Object.keys(table)
  return names.includes('__proto__') ? names.filter((name) => name !== '__proto__') : names
}

function readFields(value: unknown, limit: HlcStamp): Fields {
  const fields = bareTable<Field>()
  const table = tableOf(value)
  for (const name of namesIn(table)) {
    const pair = table[name]
    if (!Array.isArray(pair) || pair.length !== 2) throw new Error('state: a field is no pair')
    // In a file the value lies one level down, inside its record.
    const fit = readFree(pair[0], 1)
    if (readStamp(pair[1], limit))
      fields[name] = fit === pair[0] ? (pair as unknown as Field) : [fit, pair[1] as HlcStamp]
  }
  return fields
}

/** Nothing for one that does not count. */
function readStamp(value: unknown, limit: HlcStamp): HlcStamp | undefined {
  if (typeof value !== 'string' || !value) throw new Error('state: a bad stamp')
  return isStamp(value) && value < limit ? value : undefined
}
