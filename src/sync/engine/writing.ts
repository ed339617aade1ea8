// A long text in which two devices write at once. Each shows its own words until the typing pauses; what it sends holds the other's too.
import type { HlcStamp } from '../../core/sync/clock.ts'
import { liftDelta } from '../../core/sync/deltas.ts'
import { type EditTarget, sameEditTarget } from '../../core/sync/edit-targets.ts'
import { isSamePlace, joinTexts } from '../../core/sync/joint-text.ts'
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
const UNKNOWN_FOR_MS = 2000
const KEPT_MS = 60_000
const MOST_WRITINGS = 8
/** More letters are not on their way at once. */
const MOST_VERSIONS = 200

export interface Writing {
  readonly target: EditTarget
  readonly at: number
  /** Of the last letter. */
  readonly stamp: HlcStamp
  /** From before the first key to after the last one. */
  readonly versions: readonly string[]
}

/** Puts into an edit of a long text what others have there and this device does not show yet. */
export function joinOthers(core: EngineCore, entry: RecordEntry, delta: RecordState, shadow?: FlatValue): void {
  const { memory } = core
  const { target } = memory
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
    const isHere = sameEditTarget(place, target)
    const last = memory.writings.findLast((writing) => sameEditTarget(writing.target, place))
    const goesOn =
      isHere &&
      last?.versions.at(-1) === before &&
      (theirs !== before || isWithin(core, last, UNKNOWN_FOR_MS)) &&
      isSamePlace(last.versions, text)
    const [first, ...others] = [...(goesOn ? last.versions : [before]), text]
    // What was changed again since is not brought back.
    memory.writings = memory.writings.filter(
      (writing) =>
        !sameEditTarget(writing.target, place) ||
        (!(goesOn && writing === last) &&
          isWithin(core, writing, KEPT_MS) &&
          joinTexts(writing.versions, text) === text),
    )
    if (isHere)
      memory.writings.push({
        target: place,
        at: core.now(),
        stamp: edited[1],
        versions: [first!, ...others.slice(-MOST_VERSIONS)],
      })
    const joined = known && theirs !== before && joinAll(core, place, known)
    if (joined) fieldsOf(delta, place)![place.field!] = [joined, edited[1]]
  }
}

function joinAll(core: EngineCore, place: EditTarget, [theirs, stamp]: Field): string {
  const isSeen = (writing: Writing) => timeOf(stamp) - timeOf(writing.stamp) >= UNKNOWN_FOR_MS
  return core.memory.writings
    .filter((writing) => sameEditTarget(writing.target, place) && (isGoingOn(core, writing) || !isSeen(writing)))
    .reduce((text, { versions }) => joinTexts(versions, text), textOf(theirs))
}

/** The one that is typed just now. */
const isGoingOn = (core: EngineCore, writing: Writing) =>
  core.protectedForMs > 0 &&
  writing === core.memory.writings.at(-1) &&
  sameEditTarget(writing.target, core.memory.target)

/** The edit that brings back what was just written here, where another device's write has taken its place. */
export function lackingIn(core: EngineCore, entry: RecordEntry): RecordState | null {
  const { memory, table } = core
  memory.writings = memory.writings
    .filter((writing) => isWithin(core, writing, KEPT_MS) || isGoingOn(core, writing))
    .slice(-MOST_WRITINGS)
  const delta = emptyState()
  for (const { target } of memory.writings) {
    const there = target.key === entry.key && fieldIn(entry.state, target)
    const joined = there && joinAll(core, target, there)
    if (!there || !joined || joined === there[0]) continue
    const { coll, item = '' } = target
    if (coll !== undefined) (delta.c[coll] ??= bareTable())[item] ??= { a: '', f: bareTable() }
    fieldsOf(delta, target)![target.field!] = [joined, table.clock.next()]
  }
  if (isEmptyState(delta)) return null
  liftDelta(delta, entry.state, table.clock.node)
  return delta
}

const isWithin = ({ now }: EngineCore, { at }: Writing, ms: number) => Math.abs(now() - at) < ms

/** A peer's stamp may be anything. */
const timeOf = (stamp: HlcStamp) => parseInt(stamp.slice(0, 12), 16)

const textOf = (value: unknown) => (typeof value === 'string' ? value : '')

const fieldsOf = ({ f, c }: RecordState, { coll, item }: EditTarget): Fields | undefined =>
  coll === undefined ? f : c[coll]?.[item!]?.f

const fieldIn = (state: RecordState, target: EditTarget) => fieldsOf(state, target)?.[target.field!]

const shownIn = (shown: FlatValue | undefined, { coll, item, field = '' }: EditTarget): unknown =>
  (coll === undefined ? shown?.s : shown?.c[coll]?.find(({ id }) => id === item)?.f)?.[field]
