// Decides what fingers on the desk mean: a tap, a swipe, a pull at an edge, a pan or a pinch. It is told of each pointer and
// answers with a verdict; it has no timer and shows nothing.
import type { Point } from '../base/rect.ts'
import { FingerTrack, type PointerSample, type TrackAxis } from './finger-track.ts'

export type EdgeRegion = 'edge-prev' | 'edge-next' | 'edge-top' | 'edge-bottom'
export type TouchRegion = 'paper' | 'timetable' | 'desk' | EdgeRegion

/** `h`: bound at the left and turned sideways. `v`: bound at the top and turned upward. */
export type BindingAxis = 'h' | 'v'

const edgeDirections: Partial<Record<TouchRegion, 1 | -1>> = {
  'edge-next': 1,
  'edge-bottom': 1,
  'edge-prev': -1,
  'edge-top': -1,
}

/** The way that an edge turns; 0 for what is no edge. */
export const edgeDirection = (region: TouchRegion): 1 | 0 | -1 => edgeDirections[region] ?? 0

export interface SwipeTrack extends Point {
  readonly axis: TrackAxis
  readonly x0: number
  readonly y0: number
  readonly zone?: 1 | -1
}

export interface SwipeRelease {
  readonly axis: TrackAxis
  readonly d: number
  /** In pixels for each millisecond. */
  readonly v: number
}

export type GestureFeedback =
  | { readonly type: 'none' }
  | ({ readonly type: 'zoom'; readonly ratio: number; readonly begin?: true } & Point)
  | { readonly type: 'pan'; readonly dx: number; readonly dy: number; readonly begin?: true }
  | { readonly type: 'drag'; readonly dx: number; readonly track?: SwipeTrack }

export interface GestureTap extends Point {
  readonly type: 'tap'
  readonly region: TouchRegion
  readonly t: number
  /** The finger might have turned pages. */
  readonly allowed: boolean
}

export type GestureDecision =
  | GestureTap
  | { readonly type: 'flip'; readonly delta: 1 | -1; readonly via: 'swipe' | 'edge' | 'two-finger' }
  | { readonly type: 'zoomEnd' }
  | { readonly type: 'panEnd'; readonly vx: number; readonly vy: number }

export interface GestureVerdict {
  /** The page must not see the event. */
  readonly claim: boolean
  /** A pointer that the page has seen and must now give up. */
  readonly cancel?: number
  readonly feedback?: GestureFeedback
  readonly decision?: GestureDecision
  /** How a swipe ended, whether or not it turns. */
  readonly release?: SwipeRelease
}

export interface FingerRights {
  readonly turns?: boolean
  readonly pans?: boolean
  readonly twoFingerTurns?: boolean
}

interface One {
  readonly kind: 'one'
  readonly finger: FingerTrack
  readonly region: TouchRegion
  readonly binding: BindingAxis
  readonly allowed: boolean
  readonly pans: boolean
  readonly twoFingerTurns: boolean
  /** Decided once; `dead` will never swipe. */
  swipe: TrackAxis | 'undecided' | 'dead'
  panning: boolean
}

interface Two {
  readonly kind: 'two'
  readonly fingers: readonly [FingerTrack, FingerTrack]
  start: Spread
  mode: 'undecided' | 'pinch' | 'pan'
}

/** The gesture is over; what is still down is swallowed until it is lifted. */
interface Done {
  readonly kind: 'done'
  readonly ids: Set<number>
}

interface Spread extends Point {
  readonly distance: number
}

const SLOP = 12
const TAP = { ms: 350, slop: 10 }
const TURN = { far: 64, flicked: 28, speed: 0.45, twoFingers: 56 }
const PINCH_SLOP = 28

const idle = { kind: 'idle' } as const
const none = { type: 'none' } as const
const passed = { claim: false } as const
const claimed = { claim: true } as const

export class TouchGestureArbiter {
  /** A stylus is in use, so fingers do not paint: they may turn from the timetable, and either way from an edge. */
  penActive = false
  #state: typeof idle | One | Two | Done = idle

  get state() {
    return this.#state.kind
  }

  get active(): boolean {
    return this.#state !== idle
  }

  /** For the first finger of a touch. True when the end of the touch before it was never told. */
  firstFingerDown(): boolean {
    const stale = this.active
    this.#state = idle
    return stale
  }

  down(
    sample: PointerSample,
    region: TouchRegion,
    editing = false,
    binding: BindingAxis = 'h',
    { turns = true, pans = false, twoFingerTurns = true }: FingerRights = {},
  ): GestureVerdict {
    const state = this.#state
    switch (state.kind) {
      case 'idle':
        this.#state = {
          kind: 'one',
          finger: new FingerTrack(sample),
          region,
          binding,
          allowed: turns && !editing && (region !== 'timetable' || this.penActive),
          pans: pans && !editing,
          twoFingerTurns,
          swipe: 'undecided',
          panning: false,
        }
        return passed
      case 'one': {
        const fingers = [state.finger, new FingerTrack(sample)] as const
        const start = spreadOf(fingers)
        const pinches = !state.twoFingerTurns || state.panning
        this.#state = { kind: 'two', fingers, start, mode: pinches ? 'pinch' : 'undecided' }
        return {
          claim: true,
          ...(!state.panning && { cancel: state.finger.id }),
          feedback: pinches ? zoomBegin(start) : none,
        }
      }
      case 'two':
        this.#state = { kind: 'done', ids: new Set([...state.fingers.map(({ id }) => id), sample.id]) }
        return endOfTwo(state)
      case 'done':
        state.ids.add(sample.id)
        return claimed
    }
  }

  move(sample: PointerSample): GestureVerdict {
    const state = this.#state
    if (state.kind === 'one' && state.finger.id === sample.id) return moveOne(state, sample)
    if (state.kind === 'two') return moveTwo(state, sample)
    return { claim: state.kind === 'done' && state.ids.has(sample.id) }
  }

  up(sample: PointerSample): GestureVerdict {
    const state = this.#state
    if (state.kind === 'done') return { claim: this.#forget(state, sample.id) }
    if (state.kind === 'two') {
      const finger = state.fingers.find(({ id }) => id === sample.id)
      if (!finger) return claimed
      finger.add(sample)
      this.#leaveOther(state, sample.id)
      const moved = spreadOf(state.fingers).x - state.start.x
      if (state.mode !== 'pan' || Math.abs(moved) < TURN.twoFingers) return endOfTwo(state)
      return { claim: true, feedback: none, decision: { type: 'flip', delta: turnOf(moved), via: 'two-finger' } }
    }
    if (state.kind === 'idle' || state.finger.id !== sample.id) return passed
    state.finger.add(sample)
    this.#state = idle
    return liftOne(state, this.penActive)
  }

  /** Without an id the whole gesture is given up. */
  cancel(id?: number): GestureVerdict {
    const state = this.#state
    if (state.kind === 'idle') return passed
    if (state.kind === 'done' && id !== undefined) {
      this.#forget(state, id)
      return { claim: true, feedback: none }
    }
    this.#state = idle
    if (state.kind === 'two') {
      if (id !== undefined) this.#leaveOther(state, id)
      return endOfTwo(state)
    }
    if (state.kind === 'done' || !state.panning) return { claim: false, feedback: none }
    return { claim: true, feedback: none, decision: { type: 'panEnd', vx: 0, vy: 0 } }
  }

  #leaveOther({ fingers }: Two, lifted: number): void {
    this.#state = { kind: 'done', ids: new Set(fingers.map(({ id }) => id).filter((id) => id !== lifted)) }
  }

  #forget({ ids }: Done, id: number): boolean {
    const known = ids.delete(id)
    if (ids.size === 0) this.#state = idle
    return known
  }
}

/** The little that paper gives way to a drag that turns nothing; it tends to 36 px. */
const dragGive = (moved: number): number => Math.sign(moved) * 36 * (1 - 1 / (Math.abs(moved) / 36 / 2.2 + 1))

/** Left and up go forward. */
export const turnOf = (moved: number): 1 | -1 => (moved < 0 ? 1 : -1)

/** A hand that holds the tablet brushes its edges, so without a stylus an edge turns only its own way. */
export const edgeRefuses = (region: TouchRegion, delta: number, penActive: boolean): boolean =>
  !penActive && edgeDirection(region) === -delta

function moveOne(state: One, sample: PointerSample): GestureVerdict {
  const { finger, region } = state
  finger.add(sample)
  const [dx, dy] = [finger.moved('x'), finger.moved('y')]
  if (state.pans) {
    if (state.panning) return { claim: true, feedback: { type: 'pan', dx, dy } }
    if (finger.distance <= SLOP) return passed
    state.panning = true
    return { claim: true, cancel: finger.id, feedback: { type: 'pan', dx, dy, begin: true } }
  }
  if (!state.allowed) return passed
  const zone = edgeDirection(region)
  if (state.swipe === 'undecided') state.swipe = zone ? edgeSwipe(region, dx, dy) : paperSwipe(state, dx, dy)
  const axis = state.swipe
  if (axis === 'undecided' || axis === 'dead') return passed
  const track = { axis, x0: finger.first.x, y0: finger.first.y, x: sample.x, y: sample.y, ...(zone && { zone }) }
  return { claim: false, feedback: { type: 'drag', dx: axis === 'x' ? dragGive(dx) : 0, track } }
}

function edgeSwipe(region: TouchRegion, dx: number, dy: number): One['swipe'] {
  if (Math.hypot(dx, dy) <= SLOP) return 'undecided'
  const upright = region === 'edge-top' || region === 'edge-bottom'
  const [along, across] = upright ? [dy, dx] : [dx, dy]
  if (edgeDirection(region) * along > 0 && Math.abs(along) > 1.5 * Math.abs(across)) return 'dead'
  return !upright || Math.abs(dx) > 1.2 * Math.abs(dy) ? 'x' : 'y'
}

function paperSwipe({ binding, region }: One, dx: number, dy: number): One['swipe'] {
  const [wide, high] = [Math.abs(dx), Math.abs(dy)]
  if (binding === 'v' && region !== 'desk' && high > SLOP && high > 1.2 * wide) return 'y'
  if (high > 2 * SLOP && high > wide) return 'dead'
  return wide > SLOP && wide > 1.2 * high ? 'x' : 'undecided'
}

function liftOne({ finger, region, allowed, panning, swipe: axis }: One, penActive: boolean): GestureVerdict {
  if (panning) {
    const [vx, vy] = [finger.velocity('x'), finger.velocity('y')]
    return { claim: true, feedback: none, decision: { type: 'panEnd', vx, vy } }
  }
  if (axis === 'undecided' || axis === 'dead') {
    const { x, y, t } = finger.last
    const tapped = t - finger.first.t <= TAP.ms && finger.distance <= TAP.slop
    return tapped ? { claim: false, decision: { type: 'tap', region, x, y, t, allowed } } : passed
  }
  const [d, v] = [finger.moved(axis), finger.velocity(axis)]
  const ended = { claim: false, feedback: none, release: { axis, d, v } }
  const flicked = Math.abs(d) >= TURN.flicked && v * Math.sign(d) >= TURN.speed
  if ((Math.abs(d) < TURN.far && !flicked) || edgeRefuses(region, turnOf(d), penActive)) return ended
  const via = region === 'paper' || region === 'timetable' ? 'swipe' : 'edge'
  return { ...ended, decision: { type: 'flip', delta: turnOf(d), via } }
}

function moveTwo(state: Two, sample: PointerSample): GestureVerdict {
  const finger = state.fingers.find(({ id }) => id === sample.id)
  if (!finger) return claimed
  finger.add(sample)
  const now = spreadOf(state.fingers)
  const [dx, dy] = [now.x - state.start.x, now.y - state.start.y]
  if (state.mode === 'undecided') {
    const opened = Math.abs(now.distance - state.start.distance)
    if (opened >= PINCH_SLOP && opened > Math.abs(dx)) {
      // Measured anew from here, or the paper would jump by what it took to decide.
      Object.assign(state, { mode: 'pinch', start: now })
      return { claim: true, feedback: zoomBegin(now) }
    }
    if (Math.abs(dx) <= Math.max(20, 1.2 * Math.abs(dy), opened)) return claimed
    state.mode = 'pan'
  }
  if (state.mode === 'pan') return { claim: true, feedback: { type: 'drag', dx: dragGive(dx) } }
  return { claim: true, feedback: { type: 'zoom', ratio: now.distance / state.start.distance, x: now.x, y: now.y } }
}

function spreadOf([{ last: a }, { last: b }]: Two['fingers']): Spread {
  return { distance: Math.max(1, Math.hypot(a.x - b.x, a.y - b.y)), x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 }
}

const zoomBegin = ({ x, y }: Point): GestureFeedback => ({ type: 'zoom', ratio: 1, x, y, begin: true })

const endOfTwo = ({ mode }: Two): GestureVerdict => ({
  claim: true,
  feedback: none,
  ...(mode === 'pinch' && { decision: { type: 'zoomEnd' } }),
})
