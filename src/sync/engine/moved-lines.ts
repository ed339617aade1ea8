// What was moved to another day or month, such as a task or an event, is the same one there. Whoever moved it wrote nothing in it, and others may
// have written in it where it stood. So it takes along all that was written there, with what lies beside its texts.
import { remembered } from '../../core/base/produce.ts'
import { LEDGER_NS } from '../../core/ledger/records.ts'
import type { PlannerData } from '../../core/records/types.ts'
import { liftDelta } from '../../core/sync/deltas.ts'
import type { Origin } from '../../core/sync/diff.ts'
import { isInNamedLine } from '../../core/sync/joint-rows.ts'
import { flattenPart, partOf } from '../../core/sync/planner-parts.ts'
import type { FlatItem, FlatValue } from '../../core/sync/schema.ts'
import { BY_ITSELF, firstCurrency, selfWritten } from '../../core/sync/self-written.ts'
import {
  bareTable,
  BESIDE,
  emptyState,
  type Field,
  isAlive,
  type Item,
  itemsOf,
  mergeInto,
  type RecordState,
} from '../../core/sync/state.ts'
import { isLongText } from '../../core/sync/text-places.ts'
import { fieldsOf, type ItemPlace, takenIn, writtenPart } from '../../core/sync/written-part.ts'
import type { EngineCore } from './core.ts'
import { isPartEntry, type LeftItem, type PartEntry, type RecordEntry } from './entry.ts'

/** Whether its items may be moved to another record and stay the same: from day to day, and events from month to month. */
export const mayMoveOut = ({ pk }: RecordEntry): boolean =>
  pk.kind === 'day' || (pk.kind === 'ext' && pk.ns.startsWith('mev-'))

/** The same wherever it stands. */
export const nameOf = (entry: RecordEntry, { coll, id }: ItemPlace): string =>
  `${isPartEntry(entry) && mayMoveOut(entry) ? `${entry.pk.bookId}/${entry.pk.kind}` : entry.key}/${coll}/${id}`

/** Where an item stands now that stood in that record. */
export function homeOf({ table }: EngineCore, from: RecordEntry, { coll, id }: ItemPlace): PartEntry | undefined {
  if (!isPartEntry(from) || !mayMoveOut(from)) return undefined
  return table.ofBook(from.pk.bookId).find((entry): entry is PartEntry => {
    const item = entry.pk.kind === from.pk.kind && mayMoveOut(entry) && entry.state.c[coll]?.[id]
    return !!item && isAlive(item)
  })
}

/** The ids of all that may stand on another day, or in another month. */
export const movableIn = remembered(({ days, ext }: PlannerData): ReadonlySet<string> => {
  const onDays = Object.values(days).flatMap(({ tasks, notes, ddays }) => [...tasks, ...notes, ...ddays])
  const events = Object.keys(ext).filter((ns) => ns.startsWith('mev-'))
  return new Set([...onDays.map(({ id }) => id), ...events.flatMap((ns) => Object.keys(ext[ns]!))])
})

/** Hears of all that comes to stand in a record, whoever puts it there. */
export function notePlaced({ memory, table }: EngineCore, entry: RecordEntry, delta: RecordState): void {
  if (!mayMoveOut(entry) || memory.isMeeting || !table.meta.imported) return
  for (const [coll, id, { a }] of itemsOf(delta)) if (a && coll !== BESIDE) memory.placed.add(id)
}

interface Seen {
  /** Only what was just edited is worth a search. */
  readonly live?: boolean
  readonly data?: PlannerData
}

function itemBefore(
  core: EngineCore,
  entry: RecordEntry,
  place: ItemPlace,
  { live, data }: Seen,
): Pick<LeftItem, 'entry' | 'part' | 'shown'> | undefined {
  const home = live && homeOf(core, entry, place)
  const isIt = ({ id }: FlatItem) => id === place.id
  const shown = home && home !== entry && home.shadow?.c[place.coll]?.find(isIt)
  // Ctrl+Z after a deletion may put it beside what others have moved on since: that was not written over.
  const isMoved = shown && !(data && flattenPart(home.pk, partOf(data, home.pk)).c[place.coll]?.some(isIt))
  if (isMoved) return { entry: home, part: writtenPart(home.state, place), shown }
  return core.memory.left.get(nameOf(entry, place))
}

/** Another device has removed it while somebody here was writing in it, who now goes on. */
function goneOnIn(
  core: EngineCore,
  entry: RecordEntry,
  place: ItemPlace,
  shown: FlatItem,
  { f }: FlatItem,
): ReturnType<typeof itemBefore> {
  const held = entry.state.c[place.coll]?.[place.id]
  if (f === shown.f || !held || isAlive(held) || homeOf(core, entry, place)) return undefined
  const left = core.memory.left.get(nameOf(entry, place))
  const hasWords = (field: string) =>
    f[field] !== shown.f[field] && isLongText(entry.pk, { coll: place.coll, item: place.id, field }, left!.part)
  return left?.entry === entry && Object.keys(f).some(hasWords) ? { entry, part: left.part, shown } : undefined
}

/** The row is one of its day. */
function withoutRow<Value>(fields: Readonly<Record<string, Value>>): Record<string, Value> {
  const { row: _, ...f } = fields
  return f
}

export function partFor(to: RecordEntry, from: RecordEntry, part: RecordState, { coll, id }: ItemPlace): RecordState {
  if (to === from) return part
  return { ...part, c: { ...part.c, [coll]: { [id]: { a: '', f: withoutRow(fieldsOf(part, { coll, id })) } } } }
}

/**
 * What was moved to the record, or taken out and put back, as by Ctrl+Z, comes with all that it held. Answers that, and the record as the
 * planner showed it with these items: what differs is written now.
 */
export function arrivals(
  core: EngineCore,
  entry: RecordEntry,
  { base, flat, ...how }: Seen & { readonly base: FlatValue; readonly flat: FlatValue },
): { readonly delta: RecordState; readonly base: FlatValue } {
  const { pk, state } = entry
  const { clock } = core.table
  const delta = emptyState()
  const c: Record<string, readonly FlatItem[]> = { ...base.c }
  for (const [coll, items] of Object.entries(flat.c)) {
    const known = new Map(base.c[coll]?.map((item) => [item.id, item]))
    for (const item of items) {
      const { id } = item
      const place = { coll, id }
      const shown = known.get(id)
      const before = shown ? goneOnIn(core, entry, place, shown, item) : itemBefore(core, entry, place, how)
      if (!before?.shown) continue
      const added = emptyState()
      added.c[coll] = Object.assign(bareTable<Item>(), { [id]: { a: clock.next(), f: bareTable<Field>() } })
      liftDelta(added, state, clock.node)
      const part = partFor(entry, before.entry, before.part, place)
      mergeInto(delta, takenIn(pk, state, part, { ...place, a: added.c[coll][id]!.a }))
      // The lines of a list that were taken out with it are still to be brought back.
      const held = Object.entries(before.shown.f).filter(([name]) => !isInNamedLine(pk, state, id, name))
      const f = Object.fromEntries(held)
      const others = (c[coll] ?? []).filter((other) => other.id !== id)
      c[coll] = [...others, { id, f: entry === before.entry ? f : withoutRow(f) }]
    }
  }
  return { delta, base: { ...base, c } }
}

/** What the planner itself has written in a record. */
export function originIn(
  { table: { clock } }: EngineCore,
  { pk }: RecordEntry,
  data: PlannerData | undefined,
): Origin | undefined {
  if (pk.kind === 'ext' && pk.ns === LEDGER_NS)
    return (_, item) => {
      const f = firstCurrency(item, clock.moment)
      return f && { f }
    }
  if (pk.kind !== 'day' || !data) return undefined
  return (coll, item) => {
    const made = selfWritten(data, pk.date, coll, item)
    if (!made) return undefined
    const f = bareTable<Field>()
    for (const name in made) f[name] = [made[name], BY_ITSELF]
    return { a: BY_ITSELF, f }
  }
}
