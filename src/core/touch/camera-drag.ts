// One finger on the phone's paper: what its way means, how far the page follows, and where it comes to rest.
import { clamp } from '../base/numbers.ts'
import { type Point, rectContains } from '../base/rect.ts'
import { DailyPageGeometry as P } from '../daily/layout.ts'
import type { CameraAims, CameraView } from './camera-aims.ts'
import { type CameraPose, designPointAt, deskBox, PAGE_BOX } from './camera-pose.ts'
import { flingStop, weekColumnAt, weekColumnNearCentre, weekColumnStops } from './camera-week.ts'

export type DragMode = 'none' | 'pan' | 'swipe' | 'turn'

export interface Drag {
  readonly way: Point
  /** Where the press was; a wheel has none. */
  readonly start: Point | null
  /** It began where the system has gestures of its own: at a side, or at the top or bottom. */
  readonly edge: boolean
  readonly edgeY: boolean
  readonly mayTurn: boolean
}

export function classifyGesture(aims: CameraAims, shown: CameraView, pose: CameraPose, drag: Drag): DragMode {
  const { way, start, edge, edgeY, mayTurn } = drag
  const [sideways, upright] = [Math.abs(way.x), Math.abs(way.y)]
  const horizontal = sideways > upright
  if (horizontal && edge) return 'none'
  const onDesk = start !== null && shown === 'free' && aims.isBelowFit(pose.u)
  if (onDesk && !rectContains(PAGE_BOX[aims.kind], designPointAt(pose, start))) {
    const { width, height } = deskBox(aims.kind)
    return width * pose.u > aims.pageArea.width + 0.5 || height * pose.u > aims.pageArea.height + 0.5 ? 'pan' : 'none'
  }
  const view = onDesk ? 'page' : shown
  if (view === 'free') return 'pan'
  if (aims.isWeek && view !== 'page') return !horizontal && edgeY ? 'none' : 'pan'

  const turn = mayTurn ? 'turn' : 'none'
  const across = sideways > (view === 'page' ? 1.2 : 1.8) * upright
  if (aims.isDay) {
    // At the end of its rows a ledger turns, too. It rests on whole pixels, which may be a little before that.
    const rows = across && aims.movesSideways(view) ? panned(aims, view, pose, way, 0).x - pose.x : 0
    if (Math.abs(rows) >= 1) return 'pan'
    if (across) return turn
    if (view === 'write') return horizontal && !mayTurn ? 'none' : 'pan'
    const height = (view === 'time' ? P.gridBottom - P.gridTop : PAGE_BOX.daily.height) * pose.u
    return !horizontal && height > aims.pageArea.height + 0.5 ? 'pan' : 'none'
  }
  if (aims.kind === 'weekly' && upright > 0.5 && upright > 1.2 * sideways) return edgeY ? 'none' : turn
  if (aims.byColumns) return 'pan'
  if (!across || !mayTurn || aims.kind === 'monthly') return 'none'
  return aims.kind === 'daily' ? 'turn' : 'swipe'
}

/** The columns of a week move only sideways. */
function alongFreeAxes(aims: CameraAims, view: CameraView, { x, y }: Point): Point {
  return { x: aims.movesSideways(view) ? x : 0, y: aims.kind === 'weekly' && view === 'page' ? 0 : y }
}

/** The pose after a way, which gives by at most `give` pixels beyond its limits. */
export function panned(
  aims: CameraAims,
  view: CameraView,
  start: CameraPose,
  way: Point,
  give: number,
  rested = start,
): CameraPose {
  const { x, y } = alongFreeAxes(aims, view, way)
  const moved = { u: start.u, x: start.x + x, y: start.y + y }
  const held = aims.clampAny(moved, view)
  // A view may lie beyond the limits, as the last column of a week does: a pan does not jump away from there.
  const along = (axis: 'x' | 'y') => {
    const limit = clamp(moved[axis], Math.min(held[axis], rested[axis]), Math.max(held[axis], rested[axis]))
    return limit + clamp(0.35 * (moved[axis] - limit), -give, give)
  }
  return { u: start.u, x: along('x'), y: along('y') }
}

/** `speed` is in pixels for each millisecond. */
const flingDistance = (speed: number) => (Math.abs(speed) < 0.05 ? 0 : speed / 0.0035 / 1.6)

interface Pan {
  readonly start: CameraPose
  /** Where it lay before, or was on its way to: paper that is caught while it springs back comes to rest no further out. */
  readonly rested: CameraPose
  readonly pose: CameraPose
  readonly speed: Point
  readonly col: number
}

export function panRest(aims: CameraAims, view: CameraView, { rested, speed, col, ...pan }: Pan) {
  // A zoom that was caught on its way goes on to its end, and takes the way of the finger along.
  const start = Math.abs(rested.u - pan.start.u) < 1e-4 ? pan.start : rested
  const pose = { u: start.u, x: start.x + pan.pose.x - pan.start.x, y: start.y + pan.pose.y - pan.start.y }
  const { sheet } = aims.shown
  const area = aims.areaFor(view)
  const flung = (share: number) => ({ x: flingDistance(speed.x) * share, y: flingDistance(speed.y) })
  if (aims.byColumns && view === 'page') {
    const rest = { ...start, x: flingStop(weekColumnStops(area, pose.u, sheet), pose.x, speed.x, start.x) }
    return { pose: rest, col: weekColumnAt(rest, area, sheet, col), ms: 340 }
  }
  const projected = (way: Point) => ({ x: pose.x - start.x + way.x, y: pose.y - start.y + way.y })
  if (!aims.byColumns || view === 'free')
    return { pose: panned(aims, view, start, projected(flung(1)), 0, rested), col, ms: 420 }
  const way = flung(0.5)
  const near = weekColumnNearCentre({ u: pose.u, x: pose.x + way.x, y: pose.y + way.y }, area, sheet)
  const target = aims.targetFor(view, pose, near)
  const y = sheet === 'diary' ? target.y : panned(aims, view, start, projected(way), 0, rested).y
  return { pose: { ...target, y }, col: near, ms: 340 }
}

/** By how many weeks a sideways swipe over a whole week turns. */
export function swipeStep({ x, y }: Point, speedX: number): -1 | 0 | 1 {
  const far = Math.abs(x)
  if (far < 1.4 * Math.abs(y) || !(far >= 64 || (far >= 24 && Math.abs(speedX) >= 0.4))) return 0
  return x < 0 ? 1 : -1
}

/** Units of the page that the curl moves for each pixel of the finger. A zoomed day turns by the same way as a whole one. */
export function turnGain(aims: CameraAims, u: number): number {
  if (aims.kind === 'daily') return 1 / Math.max(0.01, aims.fitU)
  return clamp((1277 * u) / Math.max(1, aims.geometry.screen.width * 1.15), 1, 1.4) / Math.max(0.01, u)
}
