// Words that had not come here when what they stand in was removed, such as a task, a page or an event: whoever removed it had not seen
// them. They bring it back, unless it stands on another day now. Only the device that removed it does so, as it knows what it showed.
import type { FlatValue } from '../../core/sync/schema.ts'
import { tellWhatWasKnown } from '../../core/sync/known-words.ts'
import { BESIDE, isAlive, itemsOf, type RecordState } from '../../core/sync/state.ts'
import { asText, wordsAt } from '../../core/sync/text-places.ts'
import { addWritten, fieldsOf, takenIn, writtenPart } from '../../core/sync/written-part.ts'
import type { EngineCore } from './core.ts'
import { isPartEntry, type PartEntry, type RecordEntry } from './entry.ts'
import { bringBack, homeOf, mayMoveOut, nameOf } from './moved-lines.ts'
import type { RemovedItem } from './removed-items.ts'

/** On a day others may just be writing. Later letters come from a device that was without a line, which sees to them itself. */
const ON_THEIR_WAY_MS = 5000

/** So many may come back as they were. */
const MOST_GONE = 500

const stillCrossing = ({ memory, now }: EngineCore) =>
  memory.removedItems.filter(({ at }) => Math.abs(now() - at) < ON_THEIR_WAY_MS)

/** Hears every edit made here, before it is merged. `shown` is what the planner held until then. */
export function noteRemovals(core: EngineCore, entry: RecordEntry, delta: RecordState, shown: FlatValue): void {
  const { pk, state } = entry
  const isApart = !core.isListenedTo
  for (const [coll, id, { a, d }] of itemsOf(delta)) {
    const item = state.c[coll]?.[id]
    const old = d && !a && coll !== BESIDE && shown.c[coll]?.find((each) => each.id === id)
    if (!item || !old || !isAlive(item) || !wordsAt(pk, { coll, item: id, state }, item.f)) continue
    const hasShown = (field: string) => asText(item.f[field]?.[0]) === asText(old.f[field])
    tellWhatWasKnown(state, delta, { coll, id }, hasShown)
    const isLate = wordsAt(pk, { coll, item: id, state }, item.f, (_, __, field) => !hasShown(field)) !== ''
    const part = writtenPart(state, { coll, id })
    const removed: RemovedItem = { entry, coll, id, at: core.now(), isApart, part, isLate }
    const { gone } = core.memory
    gone.set(nameOf(entry, removed), { entry, part, shown: old })
    if (gone.size > MOST_GONE) gone.delete(gone.keys().next().value!)
    if (mayMoveOut(entry)) core.memory.removedItems = [...stillCrossing(core), removed]
    if (isApart) entry.removed = [...(entry.removed ?? []), removed]
  }
}

/** Hears every write of another device. */
export function noteLateLetters(core: EngineCore, entry: RecordEntry, theirs: RecordState): void {
  core.memory.removedItems = stillCrossing(core)
  const { pk, state } = entry
  const ofEntry = core.memory.removedItems.filter((removed) => removed.entry === entry)
  for (const removed of new Set([...ofEntry, ...(entry.removed ?? [])])) {
    const { coll, id, part } = removed
    if (!theirs.c[coll]?.[id]?.f) continue
    const before = { ...fieldsOf(part, removed) }
    addWritten(pk, part, theirs, removed)
    const isNew = (text: string, _: string, field: string) => text.trim() !== asText(before[field]?.[0]).trim()
    removed.isLate ||= wordsAt(pk, { coll, item: id, state }, fieldsOf(part, removed), isNew) !== ''
  }
}

/** Once all that was done here is merged: the edits that bring such items back, each with its record. */
export function lateLetters(core: EngineCore, isAllRead: boolean): [PartEntry, RecordState][] {
  const { memory, table } = core
  const apart = isAllRead ? table.where(({ removed }) => removed).flatMap(({ removed }) => removed!) : []
  return [...memory.removedItems.filter(({ isApart }) => !isApart), ...apart].flatMap((removed) => {
    const { entry, coll, id, isLate } = removed
    if (!isLate || !isPartEntry(entry)) return []
    removed.isLate = false
    const { pk, state } = entry
    const item = state.c[coll]?.[id]
    // Somebody else has removed it since, who may have seen them.
    if (!item?.d?.endsWith(table.clock.node)) return []
    if (isAlive(item)) return [[entry, takenIn(pk, state, removed.part, removed)]]
    // Its letters have gone there.
    if (homeOf(core, entry, removed)) return []
    return [[entry, bringBack(entry, removed)]]
  })
}
