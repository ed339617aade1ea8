// Tasks and other lines of a day that stand on another one now. Whoever moved them wrote nothing in them, and others may have written in
// them where they stood: of each field the later value counts, on whichever day it was written.
import { sha256Hex } from '../../core/base/digest.ts'
import type { PlannerData } from '../../core/records/types.ts'
import type { Origin } from '../../core/sync/diff.ts'
import { type HlcStamp, mayBeOf, stampForAll, stampPast } from '../../core/sync/clock.ts'
import { shareEdit } from '../../core/sync/joint-fields.ts'
import { BY_ITSELF, selfWritten } from '../../core/sync/self-written.ts'
import {
  bareTable,
  BESIDE,
  emptyState,
  type Field,
  type Fields,
  hasAny,
  isAlive,
  type Item,
  itemsOf,
  pickField,
  type RecordState,
} from '../../core/sync/state.ts'
import { wordsAt } from '../../core/sync/text-places.ts'
import { addWritten, fieldsOf, takenIn } from '../../core/sync/written-part.ts'
import type { EngineCore } from './core.ts'
import { isNewsTo, isPartEntry, type PartEntry, type RecordEntry } from './entry.ts'

/** A line that was removed from a day, and may come to light on another one. */
export interface Stray {
  readonly bookId: string
  readonly coll: string
  readonly id: string
  /** Of the day that it was removed from last. */
  readonly entry: PartEntry
  /** The latest of each, for another day, where its texts have begun anew. */
  readonly fields: Fields
  /** With all that lies beside them, for that day itself. */
  readonly part: RecordState
  /** Something was heard of it since it was last looked for. */
  isNews: boolean
  /** Its newest words were written here, and whoever removed it may not have seen them. */
  unseen: HlcStamp
}

const MOST_STRAYS = 500

/** Where a line of a day stands now. */
export function homeOf({ table }: EngineCore, { bookId, coll, id }: Pick<Stray, 'bookId' | 'coll' | 'id'>) {
  return table.ofBook(bookId).find((entry): entry is PartEntry => {
    const item = entry.pk.kind === 'day' && entry.state.c[coll]?.[id]
    return !!item && isAlive(item)
  })
}

/** Where a new line of the record comes from: another day, or the planner itself. Only in what was just edited is the former worth a search. */
export function originIn(
  core: EngineCore,
  { pk }: RecordEntry,
  { data, live }: { readonly data?: PlannerData; readonly live?: boolean },
): Origin | undefined {
  if (pk.kind !== 'day') return undefined
  const { bookId, date } = pk
  return (coll, item) => {
    const { id } = item
    const made = data && selfWritten(data, date, coll, item)
    if (made) {
      const f = bareTable<Field>()
      for (const name in made) f[name] = [made[name], BY_ITSELF]
      return { a: BY_ITSELF, f }
    }
    const removed = core.memory.removedItems.findLast((each) => each.id === id && each.coll === coll)
    const before =
      (removed && fieldsOf(removed.part, removed)) ??
      (live && homeOf(core, { bookId, coll, id })?.state.c[coll]![id]!.f)
    return before ? { f: before } : undefined
  }
}

/** Before another device's write is merged, which drops what was written in a removed line. */
export function noteStrays({ memory, table }: EngineCore, entry: RecordEntry, theirs: RecordState): void {
  const { strays, removedItems } = memory
  const { pk, state } = entry
  if (pk.kind !== 'day' || !isPartEntry(entry)) return
  for (const [coll, id, item] of itemsOf(theirs)) {
    if (coll === BESIDE) continue
    const { bookId } = pk
    const name = `${bookId}/${coll}/${id}`
    const held = state.c[coll]?.[id]
    const [added, removed] = [item.a, item.d ?? '']
    const isGone = [removed, held?.d ?? ''].some((d) => d && d >= added && d >= (held?.a ?? ''))
    const known = strays.get(name)
    const isOwn = (_: string, stamp: HlcStamp) =>
      mayBeOf(table.clock.node, stamp) && isNewsTo(theirs, entry, coll, id)(stamp)
    const unseen = wordsAt(pk, { coll, item: id }, held?.f ?? {}, isOwn) || (known?.unseen ?? '')
    // Somebody else has brought it back without these words.
    const isCut = unseen !== '' && unseen <= removed
    if (!isGone && !isCut) {
      if (known) Object.assign(known, { isNews: true, unseen: '' })
      continue
    }
    const fields = Object.assign(bareTable<Field>(), known?.fields)
    for (const { f } of held ? [held, item] : [item])
      for (const field in f) fields[field] = pickField(fields[field], f[field]!)
    strays.delete(name)
    if (!hasAny(fields)) continue
    const part = known?.part ?? emptyState()
    const own = removedItems.findLast((each) => each.entry === entry && each.coll === coll && each.id === id)
    for (const each of [own?.part, state, theirs]) if (each) addWritten(pk, part, each, { coll, id })
    strays.set(name, { bookId, coll, id, entry, fields, part, isNews: true, unseen })
  }
  for (const name of strays.keys())
    if (strays.size > MOST_STRAYS) strays.delete(name)
    else break
}

/** After that: the edits that take such words in where their line stands now. */
export function strayFields(core: EngineCore): [PartEntry, RecordState][] {
  const edits: [PartEntry, RecordState][] = []
  for (const [name, stray] of core.memory.strays) {
    if (!stray.isNews) continue
    stray.isNews = false
    const home = homeOf(core, stray)
    if (!home) continue
    core.memory.strays.delete(name)
    edits.push([
      home,
      home === stray.entry ? takenIn(home.pk, home.state, stray.part, stray) : laterFields(home, stray),
    ])
  }
  return edits
}

function laterFields({ pk, state }: PartEntry, { coll, id, fields }: Stray): RecordState {
  const { f: known, d = '' } = state.c[coll]![id]!
  const delta = emptyState()
  const f = bareTable<Field>()
  for (const field in fields) {
    const written: Field = [fields[field]![0], stampPast(d, fields[field]![1])]
    if (field !== 'row' && pickField(known[field], written) !== known[field]) f[field] = written
  }
  if (!hasAny(f)) return delta
  delta.c[coll] = Object.assign(bareTable<Item>(), { [id]: { a: '', f } })
  const shown = { id, f: Object.fromEntries(Object.entries(known).map(([field, [value]]) => [field, value])) }
  // Several devices may make it, and its letters are to be the same.
  const run = sha256Hex(JSON.stringify(f)).slice(0, 8)
  shareEdit(pk, state, delta, { base: { s: {}, c: { [coll]: [shown] } }, known: [], run })
  return delta
}

export const hasUnseen = ({ memory }: EngineCore): boolean => [...memory.strays.values()].some(({ unseen }) => unseen)

/** Lines that then stand nowhere, and in which somebody has written after they were removed, or before that was known. */
export function writtenStrays(core: EngineCore): [PartEntry, RecordState][] {
  return [...core.memory.strays].flatMap(([name, stray]) => {
    const { entry, coll, id, fields, unseen } = stray
    stray.unseen = ''
    const item = entry.state.c[coll]?.[id]
    const at = wordsAt(entry.pk, { coll, item: id }, fields)
    const isLater = !!item?.d && at > item.d
    if (!at || !item?.d || !(isLater || unseen) || isAlive(item) || homeOf(core, stray)) return []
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
