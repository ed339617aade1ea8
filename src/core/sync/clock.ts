// The hybrid logical clock that orders writes across devices. A stamp is 32 hexadecimal digits: 12 of time, 4 of a counter for
// writes within one millisecond, 16 of the device. With these fixed widths stamps are compared as texts.
import { DAY_MS } from '../base/waits.ts'

export type HlcStamp = string

export interface StampSource {
  next(): HlcStamp
}

export const HLC_MAX_TIME = 2 ** 48 - 1
export const HLC_MAX_COUNTER = 0xffff
/** Below every stamp that a clock gives. */
export const DEFAULT_STAMP = '0'.repeat(32)
/** How far ahead of this device's time another device's stamp may pull the clock. */
export const MAX_DRIFT_MS = DAY_MS

export const isStamp = (value: unknown): value is HlcStamp => typeof value === 'string' && /^[0-9a-f]{32}$/.test(value)
export const isNodeId = (value: unknown): value is string => typeof value === 'string' && /^[0-9a-f]{16}$/.test(value)

export function makeStamp(time: number, counter: number, node: string): HlcStamp {
  if (!Number.isInteger(time) || time < 0 || time > HLC_MAX_TIME) throw new Error(`time out of range: ${time}`)
  if (!Number.isInteger(counter) || counter < 0 || counter > HLC_MAX_COUNTER)
    throw new Error(`counter out of range: ${counter}`)
  return time.toString(16).padStart(12, '0') + counter.toString(16).padStart(4, '0') + node
}

export function parseStamp(stamp: HlcStamp): { t: number; c: number; node: string } {
  if (!isStamp(stamp)) throw new Error(`not a stamp: ${String(stamp)}`)
  return { t: parseInt(stamp.slice(0, 12), 16), c: parseInt(stamp.slice(12, 16), 16), node: stamp.slice(16) }
}

export function stampAfter(stamp: HlcStamp, node: string): HlcStamp {
  const { t, c } = parseStamp(stamp)
  return makeStamp(...following(t, c), node)
}

/**
 * Of what was written before a removal that did not know of it: it comes right behind that. Of several such writes the later one stays the later
 * one, whoever brings them back, also of those written in the very moment of the removal.
 */
export const stampPast = (removedAt: HlcStamp, stamp: HlcStamp): HlcStamp =>
  stamp.slice(0, 16) > removedAt.slice(0, 16) ? stamp : stampAfter(removedAt, stamp.slice(0, 16))

/**
 * When that was written, also where it came back after a removal: then the time stands in place of the device. No device's name is taken for
 * one that looks like a moment of the years before.
 */
export function writtenAt(stamp: HlcStamp): HlcStamp {
  const [at, written] = [stamp.slice(0, 16), stamp.slice(16)]
  const agoMs = parseInt(at.slice(0, 12), 16) - parseInt(written.slice(0, 12), 16)
  const isTime = !isYielding(stamp) && agoMs >= 0 && agoMs < 2 ** 38 && written.slice(12, 14) === '00'
  return isTime ? written + written : stamp
}

/** Whether that device may have written it: what came back after a removal ends with the time of its writing. */
export const mayBeOf = (node: string, stamp: HlcStamp): boolean =>
  stamp.endsWith(node) || stamp.slice(16, 18) === stamp.slice(0, 2)

/** What came to a page so shortly before a press, a key or a stroke was not seen there. */
export const SEEN_MS = 1000
const timeOf = (stamp: HlcStamp) => parseInt(stamp.slice(0, 12), 16)

export const hadSeen = (stamp: HlcStamp, other: HlcStamp): boolean => timeOf(stamp) - timeOf(other) >= SEEN_MS

const NOBODY = '0'.repeat(16)
/** Of what all devices work out alike, and so is nobody's write. */
export const stampForAll = (stamp: HlcStamp): HlcStamp => (isStamp(stamp) ? stampAfter(stamp, NOBODY) : DEFAULT_STAMP)
export const isForAll = (stamp: HlcStamp): boolean => stamp.endsWith(NOBODY)

/** For what stays as it was first written: of such stamps the earliest counts. Any other write comes later. */
export function stampOfFirst(stamp: HlcStamp): HlcStamp {
  const { t, node } = parseStamp(stamp)
  return makeStamp(Math.max(0, 2 ** 32 - Math.floor(t / 1000)), 999 - (t % 1000), node)
}

/**
 * Drafts leave before their stamps are stored. A clock is stored that far ahead, so that what is written after a kill outdoes them, and is
 * stored again when it gets there.
 */
const STORED_AHEAD_MS = 2000

export function clockToStore(last: HlcStamp, stored: HlcStamp | null): HlcStamp {
  if (stored !== null && last <= stored) return stored
  const { t, c, node } = parseStamp(last)
  return makeStamp(Math.min(t + STORED_AHEAD_MS, HLC_MAX_TIME), c, node)
}

/**
 * A clock may be wrong by decades, and what was written by it still counts. What claims to be from later than that would in the end leave
 * no later stamp for whoever writes over it.
 */
const FURTHEST_AHEAD_MS = 100 * 365 * DAY_MS

/** Above all stamps that count. */
export const stampLimit = (now: number): HlcStamp =>
  makeStamp(Math.min(Math.max(Math.floor(now), 0) + FURTHEST_AHEAD_MS, HLC_MAX_TIME), 0, '0'.repeat(16))

function following(time: number, counter: number): [time: number, counter: number] {
  if (counter < HLC_MAX_COUNTER) return [time, counter + 1]
  return time < HLC_MAX_TIME ? [time + 1, 0] : [time, counter]
}

export class Hlc implements StampSource {
  readonly node: string
  readonly #wall: () => number
  #time = 0
  #counter = 0
  /** How far another device's clock was seen to run ahead of this one. */
  #behindMs = 0

  constructor(node: string, last: HlcStamp | null, wall: () => number) {
    if (!isNodeId(node)) throw new Error(`not a node id: ${String(node)}`)
    this.node = node
    this.#wall = wall
    this.observe(last)
    this.#behindMs = Math.max(0, this.#behindMs - STORED_AHEAD_MS)
  }

  /** This moment by the clock of the group that runs furthest ahead: who was first does not go by whose clock is right. */
  get moment(): HlcStamp {
    return makeStamp(Math.min(this.#now() + this.#behindMs, HLC_MAX_TIME), 0, this.node)
  }

  /** The latest stamp that was given or seen, as this device's. */
  get last(): HlcStamp {
    return makeStamp(this.#time, this.#counter, this.node)
  }

  next(): HlcStamp {
    const now = this.#now()
    ;[this.#time, this.#counter] = now > this.#time ? [now, 0] : following(this.#time, this.#counter)
    return this.last
  }

  /** Later stamps come after this one. True when it lay too far ahead to be followed all the way. */
  observe(stamp: unknown): boolean {
    if (!isStamp(stamp)) return false
    const now = this.#now()
    const limit = Math.min(now + MAX_DRIFT_MS, HLC_MAX_TIME)
    const seen = parseStamp(stamp)
    const isAhead = seen.t > limit
    const { t, c } = isAhead ? { t: limit, c: 0 } : seen
    this.#behindMs = Math.max(this.#behindMs, t - now)
    if (t > this.#time || (t === this.#time && c > this.#counter)) [this.#time, this.#counter] = [t, c]
    return isAhead
  }

  #now(): number {
    return Math.min(Math.max(Math.floor(this.#wall()), 0), HLC_MAX_TIME)
  }
}

/** Counts from time zero, so that its stamps lose against all real ones: for data that must yield to a group's. */
export class ZeroClock extends Hlc {
  constructor(node: string) {
    super(node, null, () => 0)
  }
}

/** Of what a device had when it came into the group. */
export const isYielding = (stamp: HlcStamp): boolean => stamp.startsWith('0'.repeat(12))
