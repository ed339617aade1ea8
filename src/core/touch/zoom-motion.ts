// How the tablet's paper follows a pinch, and how it glides on after a fling.
import { clamp, clamp01 } from '../base/numbers.ts'
import { type Point, rectCentre } from '../base/rect.ts'
import { clampZoomStep, ZOOM, ZOOM_EPSILON, ZOOM_FLOOR } from './zoom.ts'
import {
  clampView,
  panBounds,
  pinchView,
  settledPinchView,
  toScreenPoint,
  viewShowing,
  zoomAroundPoint,
  type ZoomFrame,
  type ZoomView,
} from './zoom-view.ts'

export interface PinchStart {
  readonly start: ZoomView
  /** Between the fingers. */
  readonly c0: Point
}

/** The view of a zoom in which the middle of the paper lies where it does at the fit. */
export function centredView(frame: ZoomFrame, z: number): ZoomView {
  const middle = rectCentre(frame.paper)
  return viewShowing(z, middle, middle)
}

/** Toward the whole page the paper leaves the fingers and finds its place, so that it does not jump at the stop. */
export function detentPinchView(frame: ZoomFrame, { start, c0 }: PinchStart, raw: number, centre: Point): ZoomView {
  const z = Math.max(1, raw)
  const [held, home] = [pinchView(start, c0, z / start.z, centre), centredView(frame, z)]
  const from = Math.min(ZOOM_FLOOR.blend, start.z)
  const share = from - 1 <= ZOOM_EPSILON ? 1 : clamp01((from - raw) / (from - 1))
  return { z, x: held.x + (home.x - held.x) * share, y: held.y + (home.y - held.y) * share }
}

/** Paper that lies on the desk shrinks toward its place, wherever the fingers are. */
const staysOnDesk = (start: ZoomView, z: number) => start.z <= 1.02 && z < 1
const wayOut = (z: number) => clamp01((1 - z) / (1 - ZOOM.min))

export function freePinchView(frame: ZoomFrame, { start, c0 }: PinchStart, ratio: number, centre: Point): ZoomView {
  const view = pinchView(start, c0, ratio, centre)
  if (!staysOnDesk(start, view.z)) return view
  const [before, now] = [wayOut(start.z), wayOut(view.z)]
  const share = before >= 0.999 ? Number(now >= 0.999) : clamp01((now - before) / (1 - before))
  const middle = rectCentre(frame.paper)
  const from = toScreenPoint(start, middle)
  return viewShowing(view.z, middle, {
    x: from.x + (middle.x - from.x) * share,
    y: from.y + (middle.y - from.y) * share,
  })
}

/** Where the paper goes when the fingers let go of it. */
export function releaseView(frame: ZoomFrame, { start, c0 }: PinchStart, view: ZoomView, centre: Point): ZoomView {
  if (!staysOnDesk(start, view.z)) return settledPinchView(frame, start, c0, view, centre)
  const middle = rectCentre(frame.paper)
  return zoomAroundPoint(frame, clampZoomStep(view.z), middle, toScreenPoint(view, middle))
}

export interface Glide {
  readonly view: ZoomView
  /** In pixels for each second; null at rest. */
  readonly speed: Point | null
}

const STIFFNESS = 260
const FRICTION_PER_MS = 0.998
const RESTING_SPEED = 6

/** One frame of a glide: friction within the bounds, a spring beyond them. */
export function glideStep(frame: ZoomFrame, view: ZoomView, speed: Point, elapsedMs: number): Glide {
  const seconds = clamp(elapsedMs / 1000, 0, 1 / 30)
  const home = clampView(frame, view)
  const slowed = (axis: 'x' | 'y') => {
    const pull = home[axis] - view[axis]
    if (Math.abs(pull) <= 0.01) return speed[axis] * FRICTION_PER_MS ** (seconds * 1000)
    // Worked out from the step's end: at 30 frames a second the spring would otherwise swing itself up.
    const damping = 2 * Math.sqrt(STIFFNESS) * seconds + STIFFNESS * seconds ** 2
    return (speed[axis] + STIFFNESS * pull * seconds) / (1 + damping)
  }
  const next = { x: slowed('x'), y: slowed('y') }
  const moved = { z: view.z, x: view.x + next.x * seconds, y: view.y + next.y * seconds }
  const held = clampView(frame, moved)
  const rests = Math.hypot(next.x, next.y) < RESTING_SPEED && Math.hypot(held.x - moved.x, held.y - moved.y) <= 0.5
  return rests ? { view: held, speed: null } : { view: moved, speed: next }
}

/** Whether a fling pushes sideways against the bound at which the paper already lay. */
export function flingsAtEdge(frame: ZoomFrame, start: ZoomView, vx: number, vy: number): boolean {
  const [low, high] = panBounds(frame, start.z).x
  return Math.abs(vx) > 1 && Math.abs(vx) > 2 * Math.abs(vy) && Math.abs(start.x - (vx < 0 ? low : high)) <= 1
}
