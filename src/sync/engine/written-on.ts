// Items that another device has removed while somebody here wrote in them, and did not know of these words. They come back.
import type { HlcStamp } from '../../core/sync/clock.ts'
import { liftDelta } from '../../core/sync/deltas.ts'
import { diffFlat } from '../../core/sync/diff.ts'
import { shareEdit } from '../../core/sync/joint-fields.ts'
import { BESIDE, isAlive, isEmptyState, itemsOf, type RecordState } from '../../core/sync/state.ts'
import { wordsAt } from '../../core/sync/text-places.ts'
import { type Row, unheardRows } from './cleared-rows.ts'
import type { EngineCore } from './core.ts'
import { isNewsTo, type RecordEntry } from './entry.ts'

const nameOf = (coll: string, item: string) => `${coll}/${item}`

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

/** What holds words of which another device had not heard. */
export interface Unheard {
  /** Pages, pads and events. */
  readonly names: ReadonlySet<string>
  readonly rows: readonly Row[]
}

/** Before another device's write is merged, which may remove it. */
export function unheardTexts(core: EngineCore, entry: RecordEntry, theirs: RecordState): Unheard {
  const names = new Set<string>()
  for (const [coll, id, { d }] of entry.dirty ? itemsOf(theirs) : []) {
    const item = d && entry.state.c[coll]?.[id]
    if (item && isAlive(item) && hasOwnWords(core, entry, { coll, item: id }, isNewsTo(theirs, entry, coll, id)))
      names.add(nameOf(coll, id))
  }
  return { names, rows: unheardRows(core, entry, theirs) }
}

/** After that write: the edit that brings back what holds such words, or newer ones than its removal. */
export function keepWrittenOn(
  core: EngineCore,
  entry: RecordEntry,
  theirs: RecordState,
  { names: unheard }: Unheard,
): RecordState | null {
  const { pk, state, shadow, texts = [] } = entry
  const { clock } = core.table
  const kept = new Set<string>()
  for (const [coll, id, { d }] of itemsOf(theirs)) {
    const item = d && state.c[coll]?.[id]
    if (!item || isAlive(item)) continue
    if (unheard.has(nameOf(coll, id)) || hasOwnWords(core, entry, { coll, item: id }, (stamp) => stamp >= item.d!))
      kept.add(nameOf(coll, id))
  }
  if (!kept.size || !shadow) return null
  const left = Object.entries(shadow.c).map(([coll, items]) => [
    coll,
    items.filter(({ id }) => !kept.has(nameOf(coll, id))),
  ])
  const base = { s: shadow.s, c: Object.fromEntries(left) }
  const delta = diffFlat(pk.kind, base, shadow, clock, { state })
  liftDelta(delta, state, clock.node)
  core.table.noteTexts(entry, texts, shareEdit(pk, state, delta, { base, known: texts, run: core.memory.run }))
  return isEmptyState(delta) ? null : delta
}
