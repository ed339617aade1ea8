// Items that another device has removed while somebody here wrote in them, and did not know of these words. They come back.
import { type HlcStamp, mayBeOf, stampForAll } from '../../core/sync/clock.ts'
import { BESIDE, isAlive, isEmptyState, itemsOf, type RecordState } from '../../core/sync/state.ts'
import { wordsAt } from '../../core/sync/text-places.ts'
import { takenIn, writtenPart } from '../../core/sync/written-part.ts'
import type { EngineCore } from './core.ts'
import { isNewsTo, type RecordEntry } from './entry.ts'
import { mayMoveOut } from './moved-lines.ts'

/** Of the items that a change writes in. */
export function firstStamp(delta: RecordState): HlcStamp | undefined {
  const stamps = Array.from(itemsOf(delta), ([, , { f }]) => Object.values(f).map(([, stamp]) => stamp)).flat()
  return stamps.reduce<HlcStamp | undefined>((first, stamp) => (first && first < stamp ? first : stamp), undefined)
}

/** Whether the item holds words that were written here, from that stamp on. */
function hasOwnWords(
  { table }: EngineCore,
  entry: RecordEntry,
  { coll, item }: { coll: string; item: string },
  counts: (stamp: HlcStamp) => boolean,
): boolean {
  const { pk, state } = entry
  // What may have been moved is looked for once all is read.
  if (mayMoveOut(entry) || coll === BESIDE) return false
  const isOwn = (_: string, stamp: HlcStamp) => mayBeOf(table.clock.node, stamp) && counts(stamp)
  return wordsAt(pk, { coll, item, state }, state.c[coll]![item]!.f, isOwn) !== ''
}

/** What another device's write removes, though words were written in it here: pages, pads and the like. */
export type Written = readonly WrittenItem[]

interface WrittenItem {
  readonly coll: string
  readonly id: string
  /** All that was known of it: after a crash the planner may still show older words. */
  readonly part: RecordState
  /** The other device had not heard of these words. */
  readonly isNews: boolean
}

/** Before that write is merged. */
export function writtenHere(core: EngineCore, entry: RecordEntry, theirs: RecordState): Written {
  return Array.from(itemsOf(theirs)).flatMap(([coll, id, { d }]): WrittenItem[] => {
    const item = d && entry.state.c[coll]?.[id]
    if (!item || !isAlive(item) || !hasOwnWords(core, entry, { coll, item: id }, () => true)) return []
    const isNews = hasOwnWords(core, entry, { coll, item: id }, isNewsTo(theirs, entry, coll, id))
    return [{ coll, id, part: writtenPart(entry.state, { coll, id }), isNews }]
  })
}

/** After that write: the edits that bring back what holds words that are news to the other device, or newer than its removal. */
export function keepWrittenOn(core: EngineCore, entry: RecordEntry, items: Written): RecordState[] {
  const { pk, state } = entry
  return items.flatMap(({ coll, id, part, isNews }) => {
    const item = state.c[coll]![id]!
    // Somebody else may have brought it back, without these words.
    const isBack = isAlive(item)
    if (!isNews && (isBack || !hasOwnWords(core, entry, { coll, item: id }, (stamp) => stamp >= item.d!))) return []
    const delta = takenIn(pk, state, part, { coll, id, ...(!isBack && { a: stampForAll(item.d!) }) })
    return isEmptyState(delta) ? [] : [delta]
  })
}
