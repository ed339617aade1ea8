// Items that another device has removed while somebody here wrote in them, and did not know of these words. They come back.
import type { HlcStamp } from '../../core/sync/clock.ts'
import { liftDelta } from '../../core/sync/deltas.ts'
import { shareEdit } from '../../core/sync/joint-fields.ts'
import { leaveRows } from '../../core/sync/joint-rows.ts'
import { EMPTY_FLAT } from '../../core/sync/schema.ts'
import {
  bareTable,
  BESIDE,
  emptyState,
  type Field,
  type Fields,
  isAlive,
  isEmptyState,
  type Item,
  itemsOf,
  pickField,
  type RecordState,
} from '../../core/sync/state.ts'
import { wordsAt } from '../../core/sync/text-places.ts'
import type { EngineCore } from './core.ts'
import { isNewsTo, type RecordEntry } from './entry.ts'

/** Of the items that a change writes in. */
export function firstStamp(delta: RecordState): HlcStamp | undefined {
  const stamps = Array.from(itemsOf(delta), ([, , { f }]) => Object.values(f).map(([, stamp]) => stamp)).flat()
  return stamps.reduce<HlcStamp | undefined>((first, stamp) => (first && first < stamp ? first : stamp), undefined)
}

/** Whether the item holds words that were written here, from that stamp on. */
function hasOwnWords(
  { table }: EngineCore,
  { pk, state }: RecordEntry,
  { coll, item }: { coll: string; item: string },
  counts: (stamp: HlcStamp) => boolean,
): boolean {
  // Tasks and the like may have been moved: they are looked for once all is read.
  if (pk.kind === 'day' || coll === BESIDE) return false
  const isOwn = (_: string, stamp: HlcStamp) => stamp.endsWith(table.clock.node) && counts(stamp)
  return wordsAt(pk, { coll, item, state }, state.c[coll]![item]!.f, isOwn) !== ''
}

/** What another device's write removes, though words were written in it here: pages, pads and events. */
export type Written = readonly WrittenItem[]

interface WrittenItem {
  readonly coll: string
  readonly id: string
  /** All that was known of it: after a crash the planner may still show older words. */
  readonly fields: Fields
  /** The other device had not heard of these words. */
  readonly isNews: boolean
}

/** Before that write is merged. */
export function writtenHere(core: EngineCore, entry: RecordEntry, theirs: RecordState): Written {
  return Array.from(itemsOf(theirs)).flatMap(([coll, id, { d }]): WrittenItem[] => {
    const item = d && entry.state.c[coll]?.[id]
    if (!item || !isAlive(item) || !hasOwnWords(core, entry, { coll, item: id }, () => true)) return []
    const isNews = hasOwnWords(core, entry, { coll, item: id }, isNewsTo(theirs, entry, coll, id))
    return [{ coll, id, fields: { ...item.f }, isNews }]
  })
}

/** After that write: the edit that brings back what holds words that are news to the other device, or newer than its removal. */
export function keepWrittenOn(core: EngineCore, entry: RecordEntry, items: Written): RecordState | null {
  const { pk, state, texts = [] } = entry
  const { clock } = core.table
  const delta = emptyState()
  for (const { coll, id, fields, isNews } of items) {
    const item = state.c[coll]![id]!
    if (isAlive(item) || !(isNews || hasOwnWords(core, entry, { coll, item: id }, (stamp) => stamp >= item.d!)))
      continue
    const a = clock.next()
    const f = bareTable<Field>()
    for (const name in { ...fields, ...item.f })
      f[name] = [pickField(fields[name], item.f[name] ?? fields[name]!)[0], a]
    ;(delta.c[coll] ??= bareTable<Item>())[id] = { a, f }
  }
  if (isEmptyState(delta)) return null
  leaveRows(pk, state, delta)
  liftDelta(delta, state, clock.node)
  core.table.noteTexts(
    entry,
    texts,
    shareEdit(pk, state, delta, { base: EMPTY_FLAT, known: texts, run: core.memory.run }),
  )
  return delta
}
