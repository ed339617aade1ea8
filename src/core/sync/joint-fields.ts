// The long texts of a record. A text stays a field like any other, which every version of the program reads. Beside it lie its logs, in
// a collection of their own that versions without logs keep and pass on.
import { sha256Hex } from '../base/digest.ts'
import { sameJson } from '../base/same.ts'
import { charCount } from '../base/text.ts'
import { onlyAdds } from '../base/text-changes.ts'
import { edited, withRows } from '../joint-text/edit.ts'
import { type Joint, joined } from '../joint-text/join.ts'
import {
  covers,
  emptied,
  fitForLogs,
  isWriter,
  lettersOf,
  type Log,
  type Logs,
  readLog,
  readVersion,
  rewrittenBy,
  textOf,
  ticksOf,
  type Version,
  versionOf,
} from '../joint-text/logs.ts'
import { mergeTexts } from '../joint-text/merge-texts.ts'
import { withReturned } from '../joint-text/returned.ts'
import { isText } from '../records/reading.ts'
import type { DayKey } from '../records/types.ts'
import { DEFAULT_STAMP, type HlcStamp, isForAll, isStamp, isYielding, stampForAll } from './clock.ts'
import { GIVEN, hasBeginning, isJointLine, linesToJoin, shareLines } from './joint-lines.ts'
import { listsToJoin, shareLists } from './joint-lists.ts'
import { linesBrought, NAMES, pagesToKeep, settleRows } from './joint-rows.ts'
import { shareValues } from './joint-values.ts'
import type { ParsedKey } from './keys.ts'
import { removalsToKeep } from './known-words.ts'
import { textOnDay } from './moved-texts.ts'
import type { FlatValue } from './schema.ts'
import {
  bareTable,
  BESIDE,
  type Field,
  type Fields,
  isAlive,
  type Item,
  itemsOf,
  mergeInto,
  pickField,
  type RecordState,
} from './state.ts'
import {
  asText,
  fieldsAt,
  isLongText,
  pathOf,
  placeOf,
  textAt,
  type TextPlace,
  textsIn,
  textValue,
} from './text-places.ts'

/** Beside the writers: the version that the text shows, under the stamp of that text. A later text was written without logs. */
const SHOWN = '@'

/** The stamp of the text that goes with what lies beside it. */
export const sinceOf = (beside: Fields): HlcStamp | undefined => (beside[SHOWN] ?? beside[GIVEN])?.[1]

export const textAtPath = (flat: FlatValue, path: string): string => textAt(flat, placeOf(path))

/** What one state knows of a text. */
interface Side extends Joint {
  readonly logs: Logs
  readonly stamp: HlcStamp
  /** The stamp of the text that the logs give; empty where there are none. */
  readonly since: HlcStamp
  /** Of each log. */
  readonly stamps: Stamps
}

/** Of the item, or of its logs alone. */
function removalOf({ c }: RecordState, place: TextPlace): HlcStamp {
  const [one = '', other = ''] = [c[place.coll ?? '']?.[place.item!]?.d, c[BESIDE]?.[pathOf(place)]?.d]
  return one > other ? one : other
}

/** Of an item that came back, what is from before its removal counts no more. */
function sideOf(state: RecordState, place: TextPlace, removedAt = removalOf(state, place)): Side {
  const [value, stamp = ''] = fieldsAt(state, place)?.[place.field] ?? []
  const held = state.c[BESIDE]?.[pathOf(place)]?.f ?? {}
  const [shown, since = ''] = held[SHOWN] ?? []
  const version = since > removedAt ? readVersion(shown) : null
  const logs: Record<string, Log> = {}
  const stamps: Record<string, HlcStamp> = {}
  for (const name in version ? held : {}) {
    const [given, at] = held[name]!
    const log = at > removedAt && isWriter(name) && readLog(given)
    if (log) [logs[name], stamps[name]] = [log, at]
  }
  const text = stamp > removedAt ? { text: asText(value), stamp } : { text: '', stamp: '' }
  return { ...text, logs, stamps, version: version ?? {}, since: version ? since : '' }
}

/** A text without logs begins with one that is named after its stamp, and so the same everywhere. */
function begun(side: Side, { text, stamp }: Pick<Side, 'text' | 'stamp'> = side): Side {
  if (side.since || !text || !isStamp(stamp)) return side
  const logs: Logs = { [stamp]: [[fitForLogs(text), '', 0, 1]] }
  return { text, stamp, logs, version: versionOf(logs), since: stamp, stamps: { [stamp]: stamp } }
}

/**
 * A version of the program that knows no logs changes the text alone. Where that is the later one, it is an edit of the text that the
 * logs give; else it yields.
 */
function withLogs(side: Side, other: Side): Side {
  const over = side.since ? side : other
  if (side.since === side.stamp || !over.since) return side
  const before = textOf(over.logs, over.version)
  if (side.stamp < over.since) return { ...side, text: side.since && before }
  const writer = rewrittenBy(side.stamp.slice(16), over.since.slice(0, 16))
  const logs = edited(over.logs, over.version, before, side.text, writer)
  const version = logs === over.logs ? over.version : { ...over.version, [writer]: ticksOf(logs[writer]!) }
  const { text, stamp } = side
  return { text, stamp, since: stamp, logs, version, stamps: { ...over.stamps, [writer]: stamp } }
}

/** Merges what another device has written. Whoever knows the same logs ends up with the same text. Answers whether the state changed. */
export function mergeJoining(key: ParsedKey, state: RecordState, incoming: RecordState): boolean {
  const texts = state.x || incoming.x ? [] : textsIn(key, state, incoming, isLongText)
  const pairs = texts.flatMap((place) => {
    const [one, other] = [removalOf(state, place), removalOf(incoming, place)]
    const removedAt = one > other ? one : other
    const [mine, theirs] = [state, incoming].map((each) => sideOf(each, place, removedAt)) as [Side, Side]
    const [early, late] = mine.stamp < theirs.stamp ? [mine, theirs] : [theirs, mine]
    // What a version without logs has written stays as it is until somebody goes on from there: nothing else is new.
    const isLatest = late.since !== late.stamp && covers(late.version, early.version)
    if (isLatest || !(mine.since || theirs.since)) return []
    return [[place, withLogs(mine, theirs), withLogs(theirs, mine)] as const]
  })
  const join = [linesBrought, listsToJoin, linesToJoin, pagesToKeep, removalsToKeep].map((ask) =>
    ask(key, state, incoming),
  )
  let hasChanged = mergeInto(state, incoming)
  // Deleted as a whole, it holds nothing to be joined.
  if (state.x) return hasChanged
  for (const each of join) hasChanged = each() || hasChanged
  hasChanged = settleRows(key, state, incoming) || hasChanged
  for (const [place, mine, theirs] of pairs) {
    const owner = place.coll === undefined ? undefined : state.c[place.coll]?.[place.item!]
    if (place.coll !== undefined && !(owner && isAlive(owner))) continue
    const [all, stamps] = union(mine, theirs)
    const logs = withReturning(joined(all, mine, theirs), mine, theirs)
    hasChanged = put(key, state, place, emptied(logs), stamps) || hasChanged
  }
  return hasChanged
}

/** A draft of a device without logs does not say what it was written over: its record, which does, follows soon. */
export function dropWithoutLogs(key: ParsedKey, state: RecordState, draft: RecordState): void {
  const [known, coming] = [state, draft].map(({ c }) => c[BESIDE] ?? {})
  for (const [isText, shown] of [
    [isLongText, SHOWN],
    [isJointLine, GIVEN],
  ] as const)
    for (const place of textsIn(key, state, draft, isText)) {
      const fields = fieldsAt(draft, place)
      const [, stamp] = fields?.[place.field] ?? []
      const path = pathOf(place)
      const isJoint = stamp && (known![path]?.f[shown] || (isForAll(stamp) && !isYielding(stamp)))
      if (isJoint && coming![path]?.f[shown]?.[1] !== stamp) delete fields![place.field]
    }
}

/**
 * Who came into the group anew may go on in a text that nobody there knew just then, as after the server was set back. Once the group's text is
 * there, it was written in that one.
 */
function withReturning(all: Logs, mine: Side, theirs: Side): Logs {
  // A draft has only the logs that grew, and names all.
  if (Object.keys(mine.version).some((writer) => theirs.version[writer])) return all
  const broughtBy = ({ version }: Side) => Object.keys(version).find(isYielding)
  const [returned, others] = broughtBy(mine) ? [mine, theirs] : [theirs, mine]
  const brought = broughtBy(returned)
  return brought && all[brought] ? withReturned(all, brought, returned, others) : all
}

/** When those last wrote in a text whose words are still there. */
export function writtenIn(state: RecordState, place: TextPlace): HlcStamp[] {
  const { logs, stamps } = begun(sideOf(state, place))
  const writers = new Set(
    lettersOf(logs).flatMap(({ isOut, letter, writer }) => (isOut || !letter.trim() ? [] : [writer])),
  )
  return [...writers].flatMap((writer) => stamps[writer] ?? [])
}

/** Whether all lies beside a text that it was made of. Some of that may have gone with its item, and a draft has only what is new. */
export function isWhole(fields: Fields): boolean {
  const version = readVersion(fields[SHOWN]?.[0])
  const logs = Object.entries(fields).flatMap(([name, [given]]): [string, Log][] => {
    const log = isWriter(name) && readLog(given)
    return log ? [[name, log]] : []
  })
  return version ? covers(versionOf(Object.fromEntries(logs)), version) : hasBeginning(fields)
}

type Stamps = Readonly<Record<string, HlcStamp>>

/** Of two forms of one log the later counts, as of any field. */
function union(mine: Side, theirs: Side): [logs: Logs, stamps: Stamps] {
  const fields = bareTable<Field>()
  for (const { logs, stamps } of [mine, theirs])
    for (const writer in logs) fields[writer] = pickField(fields[writer], [logs[writer], stamps[writer]!])
  const each = <T>(part: (field: Field) => T) =>
    Object.fromEntries(Object.entries(fields).map(([writer, field]) => [writer, part(field)]))
  return [each(([log]) => log as Log), each(([, stamp]) => stamp)]
}

function put(key: ParsedKey, state: RecordState, place: TextPlace, logs: Logs, stamps: Stamps): boolean {
  const fields = fieldsAt(state, place)!
  const { f } = ((state.c[BESIDE] ??= bareTable<Item>())[pathOf(place)] ??= { a: DEFAULT_STAMP, f: bareTable<Field>() })
  let hasChanged = false
  for (const writer in logs) {
    const known = f[writer]
    if (known && sameJson(known[0], logs[writer])) continue
    f[writer] = [logs[writer], stamps[writer] ?? repairStamp(state, place)]
    hasChanged = true
  }
  const [text, version] = [textOf(logs), versionOf(logs)]
  const [value, stamp = ''] = fields[place.field] ?? []
  const [shown, since] = f[SHOWN] ?? []
  const isSame = asText(value) === text
  if (isSame && since === stamp && sameJson(shown, version)) return hasChanged
  // A draft may bring the letters without the text that they make.
  const latest = since !== undefined && since > stamp ? since : stamp
  const joint = isSame && since !== stamp ? latest : stampForAll(latest)
  fields[place.field] = [isSame ? value : textValue(key, place, text), joint]
  f[SHOWN] = [version, joint]
  return true
}

/** The same on every device. */
function repairStamp(state: RecordState, place: TextPlace): HlcStamp {
  const removedAt = removalOf(state, place)
  return removedAt ? stampForAll(removedAt) : DEFAULT_STAMP
}

/** A text that the planner may show, and what its version is. */
export interface KnownText {
  readonly path: string
  readonly text: string
  readonly version: Version
}

export const readKnownTexts = (stored: unknown): KnownText[] =>
  Array.isArray(stored)
    ? stored.filter(({ path, text, version }) => isText(path) && isText(text) && readVersion(version) !== null)
    : []

/** The texts that a change is about to move on. */
export function textsBefore(key: ParsedKey, state: RecordState, delta: RecordState): KnownText[] {
  return textsIn(key, state, delta, isLongText).flatMap((place) => {
    const path = pathOf(place)
    const [value, stamp] = fieldsAt(state, place)?.[place.field] ?? []
    const [shown, since] = state.c[BESIDE]?.[path]?.f[SHOWN] ?? []
    const version = since === stamp && readVersion(shown)
    return version ? [{ path, text: asText(value), version }] : []
  })
}

/**
 * An edit made here goes on in the log of this run, from the version that `base` shows, and gets what others have written in its texts.
 * Answers what the planner shows of them now.
 */
export function shareEdit(
  key: ParsedKey,
  state: RecordState,
  delta: RecordState,
  {
    base,
    known: texts,
    run,
    isApart,
    unheard,
    came,
  }: {
    readonly base: FlatValue
    readonly known: readonly KnownText[]
    readonly run: string
    /** No other device hears of it at once. */
    readonly isApart?: boolean
    /** The first write that no other device can have heard of. */
    readonly unheard?: HlcStamp | undefined
    /** From where that text was moved here. */
    readonly came?: (field: string, text: string) => Left | undefined
  },
): KnownText[] {
  shareLists(key, state, delta, base)
  shareValues(key, state, delta, base)
  for (const [coll, id, { d }] of Array.from(itemsOf(delta))) if (d) removeLogs(state, delta, `${coll}/${id}/`, d)
  shareLines(key, state, delta, { base, run, unheard })
  return textsIn(key, state, delta, isLongText).flatMap((place) => {
    const fields = fieldsAt(delta, place)!
    const [value, stamp] = fields[place.field] ?? []
    if (stamp === undefined) return []
    const path = pathOf(place)
    const text = asText(value)
    const { side: known, removedAt } = sideBefore(state, place, textAt(base, place), stamp)
    const moved = text && !textAt(base, place) && withMoved(key, place, known, came?.(place.field, text))
    const side = moved || known
    const before = moved ? side.text : textAt(base, place)
    const isWhole = !side.text && !side.since && charCount(text.trim()) > 1
    const writer = isWhole ? writerOfWhole(text) : writerOf(side.logs, run)
    const there = versionOf(side.logs)
    const written = Object.fromEntries(Object.entries(there).filter(([name]) => name.startsWith(run)))
    // What others wrote may read the same, and yet be other letters: what was written here is in it. Those of a text that was deleted since are gone.
    const shown = (moved ? [] : texts).findLast(
      ({ path: at, text, version }) =>
        at === path && text === before && covers(there, version) && covers(version, written),
    )
    const seen = shown?.version ?? (before === side.text ? side.version : undefined)
    const from = seen && withRows({ logs: side.logs, version: seen, text: before }, text)
    const own = from
      ? edited(from.logs, from.version, from.text, text, writer, isApart)
      : edited(side.logs, side.version, side.text, mergeTexts(side.text, before, text), writer)
    const version = { ...(from ?? side).version, ...(own[writer] && { [writer]: ticksOf(own[writer]) }) }
    // Most keys add a letter to what is all there is: a long text is not read once more for that.
    const isAlone = from !== undefined && covers(version, versionOf(own))
    const all = isAlone ? own : joined(own, side, { version, text: from ? text : textOf(own) })
    const logs = isAlone && onlyAdds(before, text) ? all : emptied(all)
    const held = state.c[BESIDE]?.[path]?.f
    const f = bareTable<Field>()
    const stamps: Stamps = { ...side.stamps, [writer]: stamp }
    for (const name in logs)
      if (held?.[name]?.[0] !== logs[name]) f[name] = [logs[name], stamps[name] ?? repairStamp(state, place)]
    f[SHOWN] = [versionOf(logs), stamp]
    ;(delta.c[BESIDE] ??= bareTable<Item>())[path] = { a: DEFAULT_STAMP, f, ...(removedAt && { d: removedAt }) }
    fields[place.field] = [textValue(key, place, isAlone ? fitForLogs(text) : textOf(logs)), stamp]
    return from ? [{ path, text, version }] : []
  })
}

/**
 * What is written on in an item that was removed elsewhere begins anew with what still shows of it: the same for all who do that. Of what
 * was written there before the removal was known, the logs are left without those that they go on from, and are removed, too.
 */
function sideBefore(
  state: RecordState,
  place: TextPlace,
  before: string,
  now: HlcStamp,
): { readonly side: Side; readonly removedAt?: HlcStamp } {
  const side = sideOf(state, place)
  const removedAt = removalOf(state, place)
  if (removedAt && !covers(versionOf(side.logs), side.version)) {
    const { text, stamp } = side
    const { logs, version } = begun({ text, stamp, logs: {}, version: {}, since: '', stamps: {} })
    return { side: { text, stamp, logs, version, since: stamp, stamps: { [stamp]: now } }, removedAt: stamp }
  }
  const shown = side.text || !removedAt ? side : { text: before, stamp: stampForAll(removedAt) }
  return { side: begun(withLogs(side, side), shown) }
}

/** A day from which a text has gone with its page, and its record while that was there. */
export interface Left {
  readonly day: DayKey
  readonly state: RecordState
}

/** A text that has come with its page is the one that it was there. */
function withMoved(key: ParsedKey, place: TextPlace, side: Side, from: Left | undefined): Side | null {
  if (key.kind !== 'day' || place.coll !== undefined || !from || side.text) return null
  const text = sideOf(from.state, place)
  const moved = textOnDay(begun(withLogs(text, text)), from.day, key.date)
  if (!moved) return null
  const logs = { ...side.logs, ...moved.logs }
  return { ...side, logs, version: versionOf(logs), text: textOf(logs), stamps: { ...side.stamps, ...moved.stamps } }
}

/** A draft carries the logs that grew, and must stay small. */
const MOST_TICKS_IN_DRAFTS = 1000

/** What was not typed, such as the note of a task that is carried on, several devices may write alike. It stands there once. */
const writerOfWhole = (text: string): string => sha256Hex(text).slice(0, 32)

function writerOf(logs: Logs, run: string): string {
  for (let count = 0; ; count++) {
    const writer = run + count.toString(16)
    if (!logs[writer] || ticksOf(logs[writer]) < MOST_TICKS_IN_DRAFTS) return writer
  }
}

function removeLogs(state: RecordState, delta: RecordState, start: string, d: HlcStamp): void {
  for (const path in state.c[BESIDE])
    if (path.startsWith(start) && !path.endsWith(NAMES))
      (delta.c[BESIDE] ??= bareTable<Item>())[path] = { a: '', d, f: bareTable<Field>() }
}
