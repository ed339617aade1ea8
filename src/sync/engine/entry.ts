// What the engine knows of one record, and how that is stored.
import { isRecord, type PlainRecord } from '../../core/base/json.ts'
import { unreadText } from '../../core/base/unread.ts'
import { isText } from '../../core/records/reading.ts'
import { stampPaths } from '../../core/sync/deltas.ts'
import { type HlcStamp, isStamp, makeStamp } from '../../core/sync/clock.ts'
import { type KnownText, readKnownTexts } from '../../core/sync/joint-fields.ts'
import type { ShownLines } from '../../core/sync/joint-rows.ts'
import type { ParsedKey, PartKey, RecordKey } from '../../core/sync/keys.ts'
import { wasKnown } from '../../core/sync/known-words.ts'
import type { FlatItem, FlatValue } from '../../core/sync/schema.ts'
import { BESIDE, emptyState, isEmptyState, type RecordState, validateState, wireState } from '../../core/sync/state.ts'
import { fieldsOf, type ItemPlace } from '../../core/sync/written-part.ts'
import { isSeq } from './protocol.ts'

export interface RecordEntry<Key extends ParsedKey = ParsedKey> {
  readonly key: RecordKey
  readonly pk: Key
  /** The server's version that the state was last merged with or written as; 0 for none. */
  seq: number
  state: RecordState
  /** The state holds something that the server has not confirmed. */
  dirty: boolean
  /** The first edit since the server's last confirmation that no other device can have heard of. */
  unheard?: HlcStamp
  /** What was removed here since then, with words that others may have gone on from. */
  removed?: readonly LeftItem[]
  /** The state holds something that the planner does not show yet. */
  apply: boolean
  /** Grows with every change that needs a push, so that a push that was under way does not count for it. */
  ver: number
  /** Grows with every change of the state. */
  rev: number
  /** The planner's value as the state last took it in: what differs from it is an edit. Absent when it was never looked at. */
  shadow?: FlatValue
  /**
   * Every value that the file may hold, oldest first, while that is not known to be the shadow; null for one never looked at. To
   * find one of these after a kill or a failed write is no edit, and must never be sent as one.
   */
  pend?: (FlatValue | null)[]
  /**
   * The `rev` with an edit that was found in the planner and is not stored yet. Others hear of it once it is: the file may hold it, so after a
   * kill it is found again, and would come after all that they had made of it.
   */
  foundAt?: number
  /** The planner may show one of `pend` rather than the shadow. */
  unsure: boolean
  /** The versions of the long texts in its shadow and in `pend`. */
  texts?: readonly KnownText[]
  /** The lines of lists in its shadow, as they were when another device last wrote in one. */
  lines?: ShownLines
  /** The next write restores an earlier version. */
  keep: boolean
  /** The part of the state that is known only from drafts, and when each piece of it came. Its sender is to push it. */
  live?: { readonly fragment: RecordState; readonly times: Map<string, number> }
  /** The state as it was before each draft that is not stored yet, with this device's edits since. Oldest first. */
  beforeDrafts?: { readonly state: RecordState; readonly rev: number }[]
  /** Another device's text waits for the field that is being typed in. */
  held: boolean
  /** The server's version cannot be read here, so it must not be written over. */
  blocked: boolean
  /** The `ver` that was too large to send. */
  tooLarge?: number
  /** Names the text that is stored of it. */
  textId?: string
  /** Which of that text's values the file is known to hold since: its shadow, or the last of its `pend`. */
  landed?: 'shadow' | 'pend'
  /** There is a note on that text. */
  noted?: boolean
}

export type PartEntry = RecordEntry<PartKey>

/** An item that stands in a record no more. */
export interface LeftItem extends ItemPlace {
  /** That which it has left last. */
  entry: RecordEntry
  /** All that is known to be written in it. */
  readonly part: RecordState
  /** As the planner showed it when it was removed here. */
  readonly shown?: FlatItem
  readonly removedAt: number
  /** Nobody else heard of that at once: what they wrote is known once all is read that the server has. */
  readonly isApart: boolean
  /** More has come since it was looked for elsewhere; */
  isNews: boolean
  /** and since it was looked for everywhere. */
  isOpen: boolean
  /** Whoever removed it had not seen some of the words. */
  isUnseen: boolean
}

export function newEntry(key: RecordKey, pk: ParsedKey): RecordEntry {
  const flags = { dirty: false, apply: false, unsure: false, keep: false, held: false, blocked: false }
  return { key, pk, seq: 0, state: emptyState(), ver: 0, rev: 0, ...flags }
}

/** Whether the server has not confirmed what was written here then, and no device was listening. */
export const isUnheard = ({ dirty, unheard }: RecordEntry, stamp: HlcStamp): boolean =>
  dirty && unheard !== undefined && stamp >= unheard

/** The connection has ended. What was written since it last brought anything may never have got through. */
export function doubtUnheard(entry: RecordEntry, heardAt: number): void {
  entry.unheard ??= makeStamp(Math.max(0, Math.floor(heardAt)), 0, '0'.repeat(16))
}

/** Of what was written here in an item that another device has removed: whether that device had not heard of it. */
export const isNewsTo =
  (theirs: RecordState, entry: RecordEntry, coll: string, id: string) =>
  (stamp: HlcStamp): boolean =>
    entry.dirty && !(wasKnown(theirs, coll, id, stamp) ?? !isUnheard(entry, stamp))

export const isPartEntry = (entry: RecordEntry): entry is PartEntry =>
  entry.pk.kind !== 'lib' && entry.pk.kind !== 'book'
export const pushable = (entry: RecordEntry): boolean => entry.dirty && !entry.blocked && entry.tooLarge !== entry.ver

export function entryText({
  textId,
  seq,
  state,
  dirty,
  unheard,
  removed,
  apply,
  shadow,
  pend,
  texts,
  keep,
  live,
  held,
}: RecordEntry): string {
  const rest = JSON.stringify({
    id: textId,
    seq,
    dirty,
    apply,
    ...(dirty && unheard && { uh: unheard }),
    ...(dirty && removed?.length && { rm: storedRemovals(removed) }),
    ...(keep && { keep }),
    ...(live && { lv: wireState(live.fragment), lvt: Object.fromEntries(live.times) }),
    ...(held && { ph: 1 }),
    ...(texts?.length && { tv: texts }),
  })
  const values = [
    `"state":${unreadText(state) ?? JSON.stringify(wireState(state))}`,
    ...(shadow ? [`"shadow":${flatText(shadow)}`] : []),
    ...(pend ? [`"pend":[${pend.map(flatText).join(',')}]`] : []),
  ]
  return `${rest.slice(0, -1)},${values.join(',')}}`
}

const flatText = (flat: FlatValue | null) => (flat && unreadText(flat)) ?? JSON.stringify(flat)

/** What became of a record since its text was stored. A long one need not be stored again for that. */
export function noteOf({ textId, seq, dirty, apply, keep, landed }: RecordEntry): PlainRecord {
  return { id: textId, seq, dirty, apply, keep, landed }
}

/** Fails on a damaged text, before it has changed anything. */
export function readEntry(entry: RecordEntry, text: string, notes: readonly PlainRecord[] = []): void {
  const stored: unknown = JSON.parse(text)
  if (!isRecord(stored)) throw new Error('not a record')
  // A note on an earlier text says nothing of this one.
  const note = notes.find(({ id }) => isText(id) && id === stored.id)
  const { seq, dirty, apply, keep, landed } = note ?? stored
  const fragment = stored.lv === undefined ? emptyState() : validateState(stored.lv)
  const pend = Array.isArray(stored.pend)
    ? stored.pend.map((flat) => (flat === null ? null : readFlat(flat)))
    : undefined
  const shadow = stored.shadow === undefined ? undefined : readFlat(stored.shadow)
  const hasLanded = landed === 'shadow' || landed === 'pend'
  Object.assign(entry, {
    textId: isText(stored.id) ? stored.id : undefined,
    state: validateState(stored.state),
    seq: isSeq(seq) ? seq : 0,
    shadow: landed === 'pend' ? (pend?.at(-1) ?? undefined) : shadow,
    pend: hasLanded ? undefined : pend,
    unsure: !hasLanded && pend !== undefined,
    landed: hasLanded ? landed : undefined,
    noted: note !== undefined,
    dirty: dirty === true,
    unheard: dirty === true && isStamp(stored.uh) ? stored.uh : undefined,
    removed: dirty === true ? readRemovals(entry, stored.rm) : undefined,
    // Nobody is typing any more.
    apply: apply === true || stored.ph === 1,
    keep: keep === true,
    texts: readKnownTexts(stored.tv),
  } satisfies Partial<RecordEntry>)
  const times: PlainRecord = isRecord(stored.lvt) ? stored.lvt : {}
  if (!isEmptyState(fragment))
    entry.live = { fragment, times: new Map(stampPaths(fragment).map((path) => [path, Number(times[path]) || 0])) }
}

function readFlat(value: unknown): FlatValue {
  const isItem = (item: unknown) => isRecord(item) && isText(item.id) && isRecord(item.f)
  const isList = (items: unknown) => Array.isArray(items) && items.every(isItem)
  if (!isRecord(value) || !isRecord(value.s) || !isRecord(value.c) || !Object.values(value.c).every(isList))
    throw new Error('not a flat value')
  return value as unknown as FlatValue
}

/** Until the server has a removal, what others may have gone on from outlasts a start. */
const storedRemovals = (removed: readonly LeftItem[]): PlainRecord[] =>
  removed.map(({ coll, id, removedAt, part, isUnseen }) => ({
    coll,
    id,
    at: removedAt,
    f: fieldsOf(part, { coll, id }),
    w: part.c[BESIDE],
    ...(isUnseen && { isLate: true }),
  }))

function readRemovals(entry: RecordEntry, stored: unknown): LeftItem[] | undefined {
  if (!Array.isArray(stored)) return undefined
  return stored
    .filter((each) => isRecord(each) && each.row === undefined)
    .map(({ coll, id, at, f, w, isLate }) => {
      const part = validateState({ c: { [`${coll}`]: { [`${id}`]: { f } }, [BESIDE]: w } })
      const isUnseen = isLate === true
      const place = { coll: `${coll}`, id: `${id}` }
      return { ...place, entry, removedAt: Number(at), isApart: true, part, isNews: false, isOpen: isUnseen, isUnseen }
    })
}
