// What was moved to another day or month, such as a task or an event. Whoever moved it wrote nothing in it, and others may have written in it
// where it stood. So it takes along all that was written there, with what lies beside its texts, and the words of others join it where it
// stands now.
import type { PlannerData } from '../../core/records/types.ts'
import { type HlcStamp, mayBeOf, stampForAll } from '../../core/sync/clock.ts'
import { liftDelta } from '../../core/sync/deltas.ts'
import type { Origin } from '../../core/sync/diff.ts'
import type { FlatItem, FlatValue } from '../../core/sync/schema.ts'
import { BY_ITSELF, selfWritten } from '../../core/sync/self-written.ts'
import {
  bareTable,
  BESIDE,
  emptyState,
  type Field,
  hasAny,
  isAlive,
  type Item,
  itemsOf,
  mergeInto,
  type RecordState,
} from '../../core/sync/state.ts'
import { wordsAt } from '../../core/sync/text-places.ts'
import { addWritten, fieldsOf, type ItemPlace, takenIn, writtenPart } from '../../core/sync/written-part.ts'
import type { EngineCore } from './core.ts'
import { isNewsTo, isPartEntry, type PartEntry, type RecordEntry } from './entry.ts'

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

/** Hears of all that comes to stand in a record, whoever puts it there. */
export function notePlaced({ memory, table }: EngineCore, entry: RecordEntry, delta: RecordState): void {
  if (!mayMoveOut(entry) || memory.isMeeting || !table.meta.imported) return
  for (const [coll, id, { a }] of itemsOf(delta)) if (a && coll !== BESIDE) memory.placed.add(id)
}

/** An item that stands somewhere no more. */
export interface GoneItem {
  readonly entry: RecordEntry
  readonly part: RecordState
  /** As the planner showed it. */
  readonly shown: FlatItem
}

/** Only what was just edited is worth a search. */
function itemBefore(
  core: EngineCore,
  entry: RecordEntry,
  place: ItemPlace,
  { live }: { readonly live?: boolean },
): GoneItem | undefined {
  const home = live && homeOf(core, entry, place)
  const shown = home && home !== entry && home.shadow?.c[place.coll]?.find(({ id }) => id === place.id)
  if (shown) return { entry: home, part: writtenPart(home.state, place), shown }
  return core.memory.gone.get(nameOf(entry, place))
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
  { base, flat, ...how }: { readonly base: FlatValue; readonly flat: FlatValue; readonly live?: boolean },
): { readonly delta: RecordState; readonly base: FlatValue } {
  const { pk, state } = entry
  const { clock } = core.table
  const delta = emptyState()
  const c: Record<string, readonly FlatItem[]> = { ...base.c }
  for (const [coll, items] of Object.entries(flat.c)) {
    const known = new Set(base.c[coll]?.map(({ id }) => id))
    for (const { id } of items) {
      const place = { coll, id }
      const before = known.has(id) ? undefined : itemBefore(core, entry, place, how)
      if (!before) continue
      const added = emptyState()
      added.c[coll] = Object.assign(bareTable<Item>(), { [id]: { a: clock.next(), f: bareTable<Field>() } })
      liftDelta(added, state, clock.node)
      const part = partFor(entry, before.entry, before.part, place)
      mergeInto(delta, takenIn(pk, state, part, { ...place, a: added.c[coll][id]!.a }))
      const { f } = before.shown
      c[coll] = [...(c[coll] ?? []), { id, f: entry === before.entry ? f : withoutRow(f) }]
    }
  }
  return { delta, base: { ...base, c } }
}

/** What the planner itself has written in a record. */
export function originIn({ pk }: RecordEntry, data: PlannerData | undefined): Origin | undefined {
  if (pk.kind !== 'day' || !data) return undefined
  return (coll, item) => {
    const made = selfWritten(data, pk.date, coll, item)
    if (!made) return undefined
    const f = bareTable<Field>()
    for (const name in made) f[name] = [made[name], BY_ITSELF]
    return { a: BY_ITSELF, f }
  }
}

/** An item that was removed from a record, and may come to light in another one. */
export interface Stray extends ItemPlace {
  /** That which it was removed from last. */
  readonly entry: PartEntry
  readonly part: RecordState
  /** Something was heard of it since it was last looked for. */
  isNews: boolean
  /** Its newest words were written here, and whoever removed it may not have seen them. */
  unseen: HlcStamp
}

const MOST_STRAYS = 500

/** Before another device's write is merged, which drops what was written in a removed item. */
export function noteStrays(core: EngineCore, entry: RecordEntry, theirs: RecordState): void {
  const { memory, table } = core
  const { strays, removedItems } = memory
  const { pk, state } = entry
  if (!mayMoveOut(entry) || !isPartEntry(entry)) return
  notePlaced(core, entry, theirs)
  for (const [coll, id, item] of itemsOf(theirs)) {
    if (coll === BESIDE) continue
    const place = { coll, id }
    const name = nameOf(entry, place)
    const held = state.c[coll]?.[id]
    const known = strays.get(name)
    if (!item.d && !held?.d) {
      if (known) Object.assign(known, { isNews: true, unseen: '' })
      continue
    }
    const isOwn = (_: string, stamp: HlcStamp) =>
      mayBeOf(table.clock.node, stamp) && isNewsTo(theirs, entry, coll, id)(stamp)
    const unseen = wordsAt(pk, { coll, item: id }, held?.f ?? {}, isOwn) || (known?.unseen ?? '')
    const part = known?.part ?? emptyState()
    const own = removedItems.findLast((each) => each.entry === entry && each.coll === coll && each.id === id)
    for (const each of [own?.part, state, theirs]) if (each) addWritten(pk, part, each, place)
    strays.delete(name)
    if (hasAny(fieldsOf(part, place))) strays.set(name, { ...place, entry, part, isNews: true, unseen })
  }
  for (const name of strays.keys())
    if (strays.size > MOST_STRAYS) strays.delete(name)
    else break
}

/** After that: the edits that take such words in where their item stands now. */
export function strayFields(core: EngineCore): [PartEntry, RecordState][] {
  const edits: [PartEntry, RecordState][] = []
  for (const [name, stray] of core.memory.strays) {
    if (!stray.isNews) continue
    stray.isNews = false
    const home = homeOf(core, stray.entry, stray)
    if (!home) continue
    core.memory.strays.delete(name)
    edits.push([home, takenIn(home.pk, home.state, partFor(home, stray.entry, stray.part, stray), stray)])
  }
  return edits
}

export const hasUnseen = ({ memory }: EngineCore): boolean => [...memory.strays.values()].some(({ unseen }) => unseen)

/** Items that then stand nowhere, and in which somebody has written after they were removed, or before that was known. */
export function writtenStrays(core: EngineCore): [PartEntry, RecordState][] {
  return [...core.memory.strays].flatMap(([name, stray]) => {
    const { entry, coll, id, part, unseen } = stray
    stray.unseen = ''
    const item = entry.state.c[coll]?.[id]
    const at = wordsAt(entry.pk, { coll, item: id }, fieldsOf(part, stray))
    const isLater = !!item?.d && at > item.d
    if (!at || !item?.d || !(isLater || unseen) || isAlive(item) || homeOf(core, entry, stray)) return []
    core.memory.strays.delete(name)
    return [[entry, bringBack(entry, stray)] as [PartEntry, RecordState]]
  })
}

/** With all that it held. Several devices that do so write the same. */
export function bringBack(
  { pk, state }: PartEntry,
  { coll, id, part }: Pick<Stray, 'coll' | 'id' | 'part'>,
): RecordState {
  return takenIn(pk, state, part, { coll, id, a: stampForAll(state.c[coll]![id]!.d!) })
}
