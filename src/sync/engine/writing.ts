// A long text in which two devices write at once. Each shows its own words until the typing pauses; what it sends holds the other's too.
import type { HlcStamp } from '../../core/sync/clock.ts'
import { liftDelta } from '../../core/sync/deltas.ts'
import { type EditTarget, editTargetsOf, sameEditTarget } from '../../core/sync/edit-targets.ts'
import { changedLines, isSamePlace, joinTexts } from '../../core/sync/joint-text.ts'
import type { FlatValue } from '../../core/sync/schema.ts'
import {
  bareTable,
  emptyState,
  type Field,
  type Fields,
  isEmptyState,
  type RecordState,
} from '../../core/sync/state.ts'
import type { EngineCore } from './core.ts'
import type { RecordEntry } from './entry.ts'

/** Whoever wrote later than this after the last letter here had seen it; the write itself may arrive much later. */
export const UNKNOWN_FOR_MS = 2000
const KEPT_MS = 60_000
const MOST_WRITINGS = 32
/** More letters are not on their way at once. */
const MOST_VERSIONS = 200

/** A line counts as being written that long after its last letter: so long its writer's device takes no other words there. */
const BEING_WRITTEN_MS = 6000

/** A line that another device has begun, as it was when one of its letters came. */
export interface OthersLine {
  readonly target: EditTarget
  readonly line: string
  readonly at: number
}

export interface Writing {
  readonly target: EditTarget
  readonly at: number
  /** Of the last letter. */
  readonly stamp: HlcStamp
  /** From before the first key to after the last one. */
  readonly versions: readonly string[]
  /** The device that has shown to have all of it, by its name in stamps. What that one leaves out was taken out. */
  readonly knownTo?: string
  /** Of what stood there before. */
  readonly over: HlcStamp
  /** The newest text of each device that it was joined with since, by the device's name in stamps. An older one may come once more, with the record. */
  readonly joined: ReadonlyMap<string, HlcStamp>
  /** Other devices may have seen it. */
  isSent: boolean
}

/** Puts into an edit of a long text what others have there and this device does not show yet. */
export function joinOthers(core: EngineCore, entry: RecordEntry, delta: RecordState, shadow?: FlatValue): void {
  const { memory } = core
  const { target } = memory
  noteSent(core, entry)
  const isWriting = target?.isLong && target.key === entry.key && fieldIn(delta, target)
  const places = [...memory.writings.map((writing) => writing.target), ...(isWriting ? [target] : [])]
  for (const [at, place] of places.entries()) {
    if (places.findIndex((other) => sameEditTarget(other, place)) < at) continue
    const edited = place.key === entry.key && fieldIn(delta, place)
    if (!edited) continue
    const text = textOf(edited[0])
    const before = textOf(shownIn(shadow, place))
    const known = fieldIn(entry.state, place)
    const theirs = textOf(known?.[0])
    const last = memory.writings.findLast((writing) => sameEditTarget(writing.target, place))
    // The syllable that Escape finishes comes when the field has been left.
    const isFresh = last !== undefined && (!last.isSent || isWithin(core, last, UNKNOWN_FOR_MS))
    const isHere = sameEditTarget(place, target) || isFresh
    const goesOn =
      isHere &&
      last?.versions.at(-1) === before &&
      (!last.isSent || ((theirs !== before || isFresh) && isSamePlace(last.versions, text)))
    const [first, ...others] = [...(goesOn ? last.versions : [before]), text]
    // What was changed again since is not brought back.
    memory.writings = memory.writings.filter(
      (writing) =>
        !sameEditTarget(writing.target, place) ||
        (!(goesOn && writing === last) && isKept(core, writing) && joinTexts(writing.versions, text) === text),
    )
    if (isHere)
      memory.writings.push({
        target: place,
        at: core.now(),
        stamp: edited[1],
        versions: [first!, ...others.slice(-MOST_VERSIONS)],
        over: goesOn ? last.over : (known?.[1] ?? ''),
        joined: goesOn ? last.joined : new Map(),
        isSent: core.isListenedTo && (!goesOn || last.isSent),
      })
    // What was not typed, such as an undo, takes the place of all that stood there.
    const joined = isHere && known && theirs !== before && joinAll(core, place, known)
    if (joined) put(delta, place, [joined, edited[1]])
  }
}

/**
 * Whoever begins to write in a text that another device has just written sends it back first as it was. It shows there that all of it
 * was seen, and so that what goes was taken out; else it would be brought back. The answer is that draft.
 */
export function readBack(
  core: EngineCore,
  entry: RecordEntry,
  delta: RecordState,
  shadow?: FlatValue,
): RecordState | null {
  const { target } = core.memory
  const { clock } = core.table
  const edited = target?.isLong && target.key === entry.key && fieldIn(delta, target)
  const known = edited && fieldIn(entry.state, target)
  if (!known || !isAmongTwo(core)) return null
  const [[text, stamp], [before, since]] = [edited, known]
  const isOthers = nodeOf(since) !== clock.node && textOf(before) === textOf(shownIn(shadow, target))
  if (!isOthers || stamp <= since || timeOf(stamp) - timeOf(since) >= KEPT_MS) return null
  const seen = emptyState()
  put(seen, target, [before, stamp])
  put(delta, target, [text, clock.next()])
  return seen
}

/** Before another device's write is merged: it may have the very text that stands here. */
export function noteKnown({ memory }: EngineCore, entry: RecordEntry, incoming: RecordState): void {
  memory.writings = memory.writings.map((writing) => {
    const { target } = writing
    const [known, theirs] = [fieldIn(entry.state, target), fieldIn(incoming, target)]
    const isRead = target.key === entry.key && known && theirs && theirs[0] === known[0] && theirs[1] > known[1]
    return isRead ? { ...writing, knownTo: nodeOf(theirs[1]) } : writing
  })
}

/** Among more, a device may have gone on from the text of another, who had not seen all of it. */
const isAmongTwo = ({ presence }: EngineCore) => presence?.peers === 1 && presence.live === 1

function joinAll(core: EngineCore, place: EditTarget, [theirs, stamp]: Field): string {
  const isSeen = (writing: Writing) => timeOf(stamp) - timeOf(writing.stamp) >= UNKNOWN_FOR_MS
  const isTakenOut = ({ knownTo }: Writing) => isAmongTwo(core) && knownTo === nodeOf(stamp)
  return core.memory.writings
    .filter((writing) => sameEditTarget(writing.target, place) && !isTakenOut(writing))
    .filter((writing) => isGoingOn(core, writing) || !writing.isSent || !isSeen(writing))
    .reduce((text, { versions }) => joinTexts(versions, text), textOf(theirs))
}

/** The one that is typed just now. */
const isGoingOn = (core: EngineCore, writing: Writing) =>
  core.protectedForMs > 0 &&
  writing === core.memory.writings.at(-1) &&
  sameEditTarget(writing.target, core.memory.target)

/** What the server has taken is no news to the others. */
function noteSent({ memory }: EngineCore, { key, dirty }: RecordEntry): void {
  if (!dirty) for (const writing of memory.writings) if (writing.target.key === key) writing.isSent = true
}

const isKept = (core: EngineCore, writing: Writing) =>
  !writing.isSent || isWithin(core, writing, KEPT_MS) || isGoingOn(core, writing)

/** The edit that brings back what was just written here, where another device's write has taken its place; or what they wrote there
 * while neither could know of the other. */
export function lackingIn(core: EngineCore, entry: RecordEntry, theirs: RecordState): RecordState | null {
  const { memory, table } = core
  noteSent(core, entry)
  memory.writings = memory.writings.filter((writing) => isKept(core, writing)).slice(-MOST_WRITINGS)
  const delta = emptyState()
  for (const writing of memory.writings) {
    const { target } = writing
    const there = target.key === entry.key && fieldIn(entry.state, target)
    if (!there) continue
    const known = fieldIn(theirs, target)
    const joined = joinAll(core, target, known && isNews(core, writing, known[1]) ? known : there)
    if (joined && joined !== there[0]) put(delta, target, [joined, table.clock.next()])
  }
  memory.writings = memory.writings.map((writing) => {
    const known = writing.target.key === entry.key && fieldIn(theirs, writing.target)
    return known && isNewest(writing, known[1])
      ? { ...writing, joined: new Map([...writing.joined, [nodeOf(known[1]), known[1]]]) }
      : writing
  })
  if (isEmptyState(delta)) return null
  liftDelta(delta, entry.state, table.clock.node)
  return delta
}

/** Whether neither could know of the other. */
const isNews = ({ table }: EngineCore, writing: Writing, stamp: HlcStamp) =>
  !writing.isSent && stamp > writing.over && !stamp.endsWith(table.clock.node) && isNewest(writing, stamp)

const isNewest = ({ joined }: Writing, stamp: HlcStamp) => stamp > (joined.get(nodeOf(stamp)) ?? '')

/** Before another device's draft is merged. What it corrects in an older line is no line of its own. */
export function noteOthersLines(core: EngineCore, { key, state }: RecordEntry, delta: RecordState): void {
  const others = core.memory.othersLines.filter((line) => isWithin(core, line, BEING_WRITTEN_MS))
  for (const target of editTargetsOf(key, delta)) {
    const [before, text] = [state, delta].map((each) => textOf(fieldIn(each, target)?.[0])) as [string, string]
    const { from, to } = changedLines(before, text)
    if (!from.every((line) => !line.trim() || isAmong(others, target, line))) continue
    for (const line of to) if (line.trim()) others.push({ target, line, at: core.now() })
  }
  core.memory.othersLines = others
}

const isAmong = (others: readonly OthersLine[], target: EditTarget, line: string) =>
  others.some((other) => other.line === line && sameEditTarget(other.target, target))

/** Whether somebody else has begun this line, and is likely to be writing on in it. */
export function isWrittenByOthers(core: EngineCore, target: EditTarget, line: string): boolean {
  const others = core.memory.othersLines.filter((each) => isWithin(core, each, BEING_WRITTEN_MS))
  return isAmong(others, target, line)
}

const isWithin = ({ now }: EngineCore, { at }: { readonly at: number }, ms: number) => Math.abs(now() - at) < ms

/** A peer's stamp may be anything. */
export const timeOf = (stamp: HlcStamp) => parseInt(stamp.slice(0, 12), 16)

const nodeOf = (stamp: HlcStamp) => stamp.slice(16)

const textOf = (value: unknown) => (typeof value === 'string' ? value : '')

const fieldsOf = ({ f, c }: RecordState, { coll, item }: EditTarget): Fields | undefined =>
  coll === undefined ? f : c[coll]?.[item!]?.f

const fieldIn = (state: RecordState, target: EditTarget) => fieldsOf(state, target)?.[target.field!]

function put(delta: RecordState, target: EditTarget, field: Field): void {
  const { coll, item = '' } = target
  if (coll !== undefined) (delta.c[coll] ??= bareTable())[item] ??= { a: '', f: bareTable() }
  fieldsOf(delta, target)![target.field!] = field
}

const shownIn = (shown: FlatValue | undefined, { coll, item, field = '' }: EditTarget): unknown =>
  (coll === undefined ? shown?.s : shown?.c[coll]?.find(({ id }) => id === item)?.f)?.[field]
