// Items that stand in a record no more: deleted or moved away, here or elsewhere. All that is known to be written in one is put together, also
// what comes late. It joins the item where that stands now, or brings it back when whoever removed it had not seen it.
import { isUuid } from '../../core/base/ids.ts'
import { type HlcStamp, isForAll, mayBeOf, stampForAll } from '../../core/sync/clock.ts'
import type { ParsedKey } from '../../core/sync/keys.ts'
import { tellWhatWasKnown, wasKnown } from '../../core/sync/known-words.ts'
import type { PlannerData } from '../../core/records/types.ts'
import type { FlatValue } from '../../core/sync/schema.ts'
import { BESIDE, emptyState, type Fields, hasAny, isAlive, itemsOf, type RecordState } from '../../core/sync/state.ts'
import { saidIn, wordsAt } from '../../core/sync/text-places.ts'
import { addWritten, fieldsOf, type ItemPlace, takenIn, writtenPart } from '../../core/sync/written-part.ts'
import type { EngineCore } from './core.ts'
import { isNewsTo, isPartEntry, type LeftItem, type PartEntry, type RecordEntry } from './entry.ts'
import { homeOf, mayMoveOut, movableIn, nameOf, notePlaced, partFor } from './moved-lines.ts'

/** On a day others may just be writing. Later letters come from a device that was without a line, which sees to them itself. */
const ON_THEIR_WAY_MS = 5000

/** So many may come back as they were. */
const MOST = 500

const NEWS = { isNews: true, isOpen: true, isUnseen: false }
const NO_NEWS = { isNews: false, isOpen: false, isUnseen: false }

const isCrossing = ({ now }: EngineCore, { removedAt, isApart }: LeftItem) =>
  !isApart && Math.abs(now() - removedAt) < ON_THEIR_WAY_MS

/** Whether others' words may still come that they wrote before they heard of its removal here. */
const isWaitedFor = (core: EngineCore, item: LeftItem) => item.entry.removed?.includes(item) || isCrossing(core, item)

const itemIn = ({ state }: RecordEntry, { coll, id }: ItemPlace) => state.c[coll]?.[id]

function remember({ memory: { left } }: EngineCore, item: LeftItem): void {
  const name = nameOf(item.entry, item)
  left.delete(name)
  left.set(name, item)
  if (left.size > MOST) left.delete(left.keys().next().value!)
}

/** Hears every edit made here, before it is merged. `shown` is what the planner held until then, `data` what it holds now. */
export function noteRemovals(
  core: EngineCore,
  entry: RecordEntry,
  delta: RecordState,
  { shown, data }: { readonly shown: FlatValue; readonly data: PlannerData | undefined },
): void {
  const { pk, state } = entry
  for (const [coll, id, { a, d }] of itemsOf(delta)) {
    const place = { coll, id }
    const item = itemIn(entry, place)
    const old = d && !a && coll !== BESIDE && shown.c[coll]?.find((each) => each.id === id)
    if (!item || !old || !isAlive(item) || !wordsAt(pk, { coll, item: id, state }, item.f)) continue
    const hasShown = (field: string) => saidIn(item.f[field]?.[0]) === saidIn(old.f[field])
    tellWhatWasKnown(state, delta, place, { hasShown, isMoved: mayMoveOut(entry) && !!data && movableIn(data).has(id) })
    const isUnseen = wordsAt(pk, { coll, item: id, state }, item.f, (_, __, field) => !hasShown(field)) !== ''
    const isApart = !core.isListenedTo
    const part = writtenPart(state, place)
    const news = { isNews: isUnseen, isOpen: isUnseen, isUnseen }
    const left: LeftItem = { ...place, entry, part, shown: old, removedAt: core.now(), isApart, ...news }
    remember(core, left)
    if (isApart) entry.removed = [...(entry.removed ?? []), left]
  }
}

/** Hears every write of another device, before it is merged: that drops what was written in a removed item. */
export function noteWritten(core: EngineCore, entry: RecordEntry, theirs: RecordState): void {
  const { memory, table } = core
  const { pk, state } = entry
  notePlaced(core, entry, theirs)
  for (const [coll, id, { d = '', f }] of itemsOf(theirs)) {
    if (coll === BESIDE) continue
    const place = { coll, id }
    const held = itemIn(entry, place)
    const hasWords = (fields: Fields = {}) => wordsAt(pk, { coll, item: id, state }, fields) !== ''
    // A budget that was taken back, or a day that is skipped no more: made anew under the same name it is another one.
    if (!mayMoveOut(entry) && !isUuid(id) && !hasWords(held?.f) && !hasWords(f)) continue
    const waiting = entry.removed?.findLast((each) => each.coll === coll && each.id === id)
    const known = waiting ?? memory.left.get(nameOf(entry, place))
    const removedAt = held?.d ?? ''
    if (!d && !removedAt) {
      if (known) Object.assign(known, { isNews: true, isUnseen: false })
      continue
    }
    const blank = { ...place, entry, part: emptyState(), removedAt: -Infinity, isApart: false }
    if (!known && !mayMoveOut(entry) && !(held && !isAlive(held) && hasAny(f))) {
      // Somebody here may be writing in it, and go on.
      if (d && held && isAlive(held)) remember(core, { ...blank, part: writtenPart(state, place), ...NO_NEWS })
      continue
    }
    const item: LeftItem = known ?? { ...blank, ...NEWS }
    const { part } = item
    addWritten(pk, part, state, place)
    const before = { ...fieldsOf(part, place) }
    addWritten(pk, part, theirs, place)
    const isOther = (text: string, _: HlcStamp, field: string) => text.trim() !== saidIn(before[field]?.[0]).trim()
    const isOwn = (_: string, stamp: HlcStamp) =>
      mayBeOf(table.clock.node, stamp) && isNewsTo(theirs, entry, coll, id)(stamp)
    const leftAt = d > removedAt ? d : removedAt
    const lastLeftAt = itemIn(item.entry, item)?.d ?? ''
    // Only whoever removed it last knows what they had seen.
    const isMine = lastLeftAt >= leftAt && lastLeftAt.endsWith(table.clock.node) && isWaitedFor(core, item)
    const unseen = isMine
      ? wordsAt(pk, { coll, item: id, state }, fieldsOf(part, place), isOther)
      : unknownIn(pk, state, theirs, place)
    const isUnseen = unseen || wordsAt(pk, { coll, item: id, state }, held?.f ?? {}, isOwn)
    Object.assign(item, { ...NEWS, isUnseen: item.isUnseen || isUnseen !== '', ...(leftAt >= lastLeftAt && { entry }) })
    remember(core, item)
  }
}

/** Words that come to an item whose removal tells that nobody knew them there: the device that removed it may never get to see them. */
function unknownIn(pk: ParsedKey, state: RecordState, theirs: RecordState, place: ItemPlace): HlcStamp {
  const { coll, id } = place
  const isUnknown = (stamp: HlcStamp) => {
    const answers = [state, theirs].map((each) => wasKnown(each, coll, id, stamp))
    return !isForAll(stamp) && answers.includes(false) && !answers.includes(true)
  }
  const edits = Object.values(writtenPart(theirs, place).c[BESIDE] ?? {}).flatMap(({ f }) => Object.values(f))
  const isNews = (_: string, stamp: HlcStamp) => isUnknown(stamp)
  return (
    edits.find(([, stamp]) => isUnknown(stamp))?.[1] ??
    wordsAt(pk, { coll, item: id, state: theirs }, fieldsOf(theirs, place), isNews)
  )
}

/** After that: the edits that such words make. */
export function* lateWords(core: EngineCore, isAllRead: boolean): Generator<[PartEntry, RecordState]> {
  const { memory, table } = core
  const apart = isAllRead ? table.where(({ removed }) => removed).flatMap(({ removed }) => removed!) : []
  for (const item of new Set([...memory.left.values(), ...apart])) {
    const { coll, id, entry, part, isNews, isUnseen } = item
    if (!isPartEntry(entry) || !(isNews || (isAllRead && item.isOpen))) continue
    const { pk, state } = entry
    const held = itemIn(entry, item)
    const home = held && isAlive(held) ? entry : homeOf(core, entry, item)
    item.isNews = false
    // Whether it stands elsewhere is known once all is read.
    if (!home && !isAllRead && !isCrossing(core, item)) continue
    item.isOpen = item.isUnseen = false
    if (home) yield [home, takenIn(home.pk, home.state, partFor(home, entry, part, item), item)]
    else if (held?.d && (isUnseen || wordsAt(pk, { coll, item: id }, fieldsOf(part, item)) > held.d))
      // Several devices that do so write the same.
      yield [entry, takenIn(pk, state, part, { coll, id, a: stampForAll(held.d) })]
  }
}

export const hasUnseen = ({ memory }: EngineCore): boolean => [...memory.left.values()].some(({ isUnseen }) => isUnseen)
