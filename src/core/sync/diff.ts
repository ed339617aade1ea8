// An edit as other devices get it: the difference of two values, each change with a stamp of its own.
import type { PlainRecord } from '../base/json.ts'
import { DEFAULT_STAMP, type HlcStamp, type StampSource } from './clock.ts'
import { DEFAULT_CATEGORY_ITEMS } from './flatten.ts'
import type { EditTarget } from './edit-targets.ts'
import type { RecordKind } from './keys.ts'
import {
  changedNames,
  EMPTY_FLAT,
  type FieldSchema,
  type FlatItem,
  type FlatValue,
  jsonEqual,
  schemaOf,
  valueOf,
} from './schema.ts'
import {
  bareTable,
  emptyState,
  type Field,
  type Fields,
  hasAny,
  isAlive,
  type Item,
  type RecordState,
  visibleIn,
} from './state.ts'

export interface DiffOptions {
  /** The record as it stands; it says which items are gone already. */
  readonly state?: RecordState
  /** For the device that founds a group: its pens become the group's, and default pens that it lacks are removed. */
  readonly seed?: boolean
  /** The field that somebody is writing in. */
  readonly written?: EditTarget | null
  /** Whether words are written in a field. */
  readonly takesWords?: TakesWords
  readonly origin?: Origin
}

type TakesWords = (coll: string, item: string, field: string) => boolean

/** What an item that is new in the record was before, with the stamps of that: only what differs from it is written now. */
export type Origin = (collection: string, item: FlatItem) => { readonly a?: HlcStamp; readonly f: Fields } | undefined

export function diffFlat(
  kind: RecordKind,
  base: FlatValue | undefined,
  next: FlatValue,
  clock: StampSource,
  { state = emptyState(), seed = false, written, takesWords, origin }: DiffOptions = {},
): RecordState {
  const schema = schemaOf(kind)
  const { s, c } = base ?? EMPTY_FLAT
  const delta: RecordState = { f: changedFields(s, next.s, schema, clock), c: bareTable() }
  for (const [collection, fields] of Object.entries(schema.items)) {
    const after = next.c[collection] ?? []
    const start =
      collection === 'categories' ? pensToCompare(c[collection] ?? [], after, seed) : { before: c[collection] ?? [] }
    if (!start) continue
    const items = diffItems(start, after, { collection, fields, state, clock, written, takesWords, origin })
    if (hasAny(items)) delta.c[collection] = items
    if (!fields.ordered || !needsOrder(start.before, after)) continue
    const name = `o:${collection}`
    // Against an order that is there already, the lowest stamp would lose what was just arranged.
    delta.f[name] = [after.map(({ id }) => id), start.forced && !state.f[name] ? DEFAULT_STAMP : clock.next()]
  }
  return delta
}

interface Start {
  readonly before: readonly FlatItem[]
  /** Default pens that were never there on this device, and are to be removed all the same. */
  readonly lacking?: readonly FlatItem[]
  /** The default pens go out with the lowest stamp: any list that another device really wrote wins over them. */
  readonly forced?: true
}

function pensToCompare(before: readonly FlatItem[], after: readonly FlatItem[], seed: boolean): Start | null {
  if (before.length && !isDefaultCategoryList(before)) return { before }
  if (isDefaultCategoryList(after)) return null
  if (!seed) return { before: DEFAULT_CATEGORY_ITEMS, forced: true }
  return { before: [], lacking: DEFAULT_CATEGORY_ITEMS.filter((pen) => !after.some(({ id }) => id === pen.id)) }
}

const isDefaultCategoryList = (items: readonly FlatItem[]): boolean => jsonEqual(items, DEFAULT_CATEGORY_ITEMS)

interface Setting {
  readonly collection: string
  readonly fields: FieldSchema
  readonly state: RecordState
  readonly clock: StampSource
  readonly written: EditTarget | null | undefined
  readonly takesWords: TakesWords | undefined
  readonly origin: Origin | undefined
}

function diffItems(
  { before, lacking = [], forced }: Start,
  after: readonly FlatItem[],
  { collection, fields, state, clock, written, takesWords, origin }: Setting,
): Record<string, Item> {
  const held = state.c[collection] ?? bareTable<Item>()
  const isDeleted = (id: string) => held[id] !== undefined && !isAlive(held[id])
  // With every pen deleted the default ones show; to change one of those is to bring them back.
  const isVisible = visibleIn(state, collection)
  const revives = forced && !Object.entries(held).some(([id, item]) => isVisible(id, item))
  const known = new Map(before.map((item) => [item.id, item]))
  const seen = new Set<string>()
  const items = bareTable<Item>()
  for (const { id, f } of after) {
    if (seen.has(id)) continue
    seen.add(id)
    const old = known.get(id)
    const changed = old && changedFields(old.f, f, fields, clock)
    // What somebody goes on writing in is no longer deleted.
    const field = (written?.coll === collection && written.item === id && written.field) || 'text'
    const hasWords = isDeleted(id) && Object.keys(changed ?? {}).some((name) => takesWords?.(collection, id, name))
    const isKept = !forced && (hasWords || (changed?.text ?? changed?.title ?? changed?.[field]) !== undefined)
    if (!old || !changed || (isDeleted(id) && (revives || isKept))) {
      const stamp = clock.next()
      const before = old ? undefined : origin?.(collection, { id, f })
      const values = allFields(f, fields, stamp)
      for (const name in before?.f)
        if (values[name] && jsonEqual(values[name][0], before.f[name]![0])) values[name] = before.f[name]!
      items[id] = { a: before?.a ?? stamp, f: values }
      continue
    }
    if (forced) items[id] = { a: DEFAULT_STAMP, f: Object.assign(allFields(f, fields, DEFAULT_STAMP), changed) }
    else if (hasAny(changed)) items[id] = { a: '', f: changed }
  }
  for (const { id } of [...before, ...lacking])
    if (!seen.has(id) && !((forced || lacking.length) && isDeleted(id)))
      items[id] ??= { a: '', d: clock.next(), f: bareTable() }
  return items
}

/** A removal alone leaves the order of the others as it was. */
function needsOrder(before: readonly FlatItem[], after: readonly FlatItem[]): boolean {
  const ids = new Set(after.map(({ id }) => id))
  const kept = before.filter(({ id }) => ids.has(id))
  return after.some(({ id }, at) => id !== kept[at]?.id)
}

function changedFields(before: PlainRecord, after: PlainRecord, schema: FieldSchema, clock: StampSource): Fields {
  const { knownExtras } = schema
  const fields = bareTable<Field>()
  for (const name of changedNames(before, after, schema)) {
    const isUnknown = name.startsWith('x:') && knownExtras !== 'all' && !knownExtras.includes(name.slice(2))
    if (!isUnknown || Object.hasOwn(after, name)) fields[name] = [valueOf(after, name, schema), clock.next()]
  }
  return fields
}

function allFields(values: PlainRecord, schema: FieldSchema, stamp: string): Fields {
  const fields = bareTable<Field>()
  for (const name of [...Object.keys(schema.defaults), ...Object.keys(values)])
    fields[name] ??= [valueOf(values, name, schema), stamp]
  return fields
}
