// The view tipped back about its bottom edge: where paper, desk and backdrop lie at each progress of the tilt. In pixels.
import { clamp01, degToRad, smoothstep } from '../base/numbers.ts'
import { type Point, type Rect, rectCentre, type Size } from '../base/rect.ts'
import { formFactorOf, type ViewShape } from '../shelf/touch-layout.ts'
import { DESK_VIEW } from './desk-view.ts'

export type Vector3 = readonly [x: number, y: number, z: number]
/** Clockwise from the top left. */
export type Quad = readonly [Point, Point, Point, Point]

export interface TiltStage {
  readonly view: Size
  /** Before any tilt: one page, or two. */
  readonly paper: Rect
  /** The height of one page. */
  readonly pageH?: number
}

export interface TiltPose {
  readonly cls: ViewShape
  readonly theta: number
  /** The distance of the eye. */
  readonly d: number
  /** Down the screen, after the tilt. */
  readonly slide: number
  /** Towards the middle of the view, before the tilt. */
  readonly dx: number
  readonly dy: number
  readonly quad: Quad
  /** The far edge of the desk, and how far that is from where it will be at full tilt. */
  readonly edgeY: number
  readonly sceneDy: number
  /** The backdrop's horizon. */
  readonly hzY: number
  /** The opacity of the paper's controls. */
  readonly chrome: number
  readonly panel: { readonly a: number; readonly dy: number; readonly scale: number }
  /** Where the plane of the desk vanishes; a flat one has no such line. */
  readonly horizonY?: number
}

let bottomReserve = 0

/** The tilted paper stays above a band of this height at the bottom of the view. */
export function setDeskBottomReserve(px: number): void {
  bottomReserve = Number.isFinite(px) && px > 0 ? px : 0
}

export function tiltProject({ x, y }: Point, view: Size, theta: number, d: number): Point {
  const above = view.height - y
  const k = tiltScale(above, theta, d)
  return { x: view.width / 2 + (x - view.width / 2) * k, y: view.height - above * Math.cos(degToRad(theta)) * k }
}

const tiltScale = (above: number, theta: number, d: number) => d / (d + above * Math.sin(degToRad(theta)))

/** How far the desk goes on beyond the paper. */
export const deskAhead = (view: Size, paper: Size, pageH: number): number =>
  Math.max(DESK_VIEW.desk.ahead * pageH, (view.height - paper.height) / 2 + 0.2 * pageH)

export function tiltCamera({ view, paper, pageH = paper.height, p: wanted }: TiltStage & { p: number }): TiltPose {
  const cls = formFactorOf(view)
  const camera = DESK_VIEW.camera[cls]
  const p = clamp01(wanted)
  const d = camera.dk * view.height
  const centred = { x: (view.width - paper.width) / 2, y: (view.height - paper.height) / 2 }
  const [dx, dy] = [(centred.x - paper.x) * p + 0, (centred.y - paper.y) * p + 0]
  const theta = camera.theta * p

  const fullY = (y: number) => tiltProject({ x: centred.x, y }, view, camera.theta, d).y
  const toLine = camera.paperTop * view.height - fullY(centred.y)
  const overlap = fullY(centred.y + paper.height) + toLine - (view.height - bottomReserve)
  // A day on a lying phone is longer than the screen: its near end runs off it, or the shelf would have no room.
  const mostLift = camera.paperTop * view.height - DESK_VIEW.shelfRoom
  const fullSlide = toLine - (bottomReserve > 0 ? Math.max(0, Math.min(overlap, mostLift)) : 0)
  const slide = fullSlide * p + 0

  const at = (across: number, down: number): Point => {
    const { x, y } = tiltProject({ x: paper.x + dx + across, y: paper.y + dy + down }, view, theta, d)
    return { x, y: y + slide }
  }
  const ahead = deskAhead(view, paper, pageH)
  const edgeY = at(0, -ahead).y
  const { chromeOut, panelIn, panelRise, panelFrom } = DESK_VIEW.timing
  const a = smoothstep(...panelIn, p)
  return {
    cls,
    theta,
    d,
    slide,
    dx,
    dy,
    quad: [at(0, 0), at(paper.width, 0), at(paper.width, paper.height), at(0, paper.height)],
    edgeY,
    sceneDy: edgeY - (fullY(centred.y - ahead) + fullSlide),
    hzY: camera.hz * view.height,
    chrome: 1 - smoothstep(...chromeOut, p),
    panel: { a, dy: panelRise * (1 - a), scale: panelFrom + (1 - panelFrom) * a },
    ...(theta > 0 && { horizonY: view.height - d / Math.tan(degToRad(theta)) + slide }),
  }
}

function farEdgeScale(view: Size, paper: Size, pageH: number): number {
  const { theta, dk } = DESK_VIEW.camera[formFactorOf(view)]
  return tiltScale((view.height + paper.height) / 2 + deskAhead(view, paper, pageH), theta, dk * view.height)
}

/** The eye, in centimetres from the paper's middle: x to the right, y towards the viewer, z up. */
export function deskPointCm({ theta, d, dx, dy }: TiltPose, view: Size, paper: Rect, pageH = paper.height): Vector3 {
  const perCm = pageH / DESK_VIEW.pageCm
  const middle = rectCentre(paper)
  const angle = degToRad(theta)
  return [
    (view.width / 2 - dx - middle.x) / perCm,
    (view.height + d * Math.sin(angle) - dy - middle.y) / perCm,
    (d * Math.cos(angle)) / perCm,
  ]
}

/** The ray from that eye through a point of the screen. */
export function deskLightDirection({ theta, d, slide }: TiltPose, view: Size, sx: number, sy: number): Vector3 {
  const [sin, cos] = [Math.sin(degToRad(theta)), Math.cos(degToRad(theta))]
  const above = view.height - (sy - slide)
  const [x, y, z] = [sx - view.width / 2, -(above * cos + d * sin), above * sin - d * cos]
  const length = Math.sqrt(x * x + y * y + z * z) || 1
  return [x / length, y / length, z / length]
}

/** What the desk's picture must cover at the smallest zoom, in the units of the paper's camera. */
export function deskWorldRect({ paper, pageH = paper.height, view, zMin }: TiltStage & { zMin: number }): Rect {
  const margin = 0.2 * pageH
  const [halfWidth, halfHeight] = [view.width / zMin / 2, view.height / zMin / 2]
  const middle = rectCentre(paper)
  const shown = { width: paper.width * zMin, height: paper.height * zMin }
  const far = deskAhead(view, shown, pageH * zMin) / zMin
  const halfAtEdge = (halfWidth / farEdgeScale(view, shown, pageH * zMin)) * 1.02
  const x = middle.x - Math.max(halfWidth + DESK_VIEW.desk.left * pageH + margin, halfAtEdge)
  const y = Math.min(middle.y - halfHeight - margin, paper.y - far)
  const right = middle.x + Math.max(halfWidth + margin, halfAtEdge)
  return { x, y, width: right - x, height: middle.y + halfHeight + margin - y }
}

/** Device pixels for each unit of that picture. */
export const deskWorldScale = ({
  world,
  screenScale,
  zMin,
}: {
  world: Size
  screenScale: number
  zMin: number
}): number => Math.min(screenScale * zMin, Math.sqrt(DESK_VIEW.desk.maxPx / (world.width * world.height)))

/** The edges count. */
export function insideQuad(point: Point, quad: Quad): boolean {
  const sides = quad
    .map((a, index) => {
      const b = quad[(index + 1) % 4]!
      return (b.x - a.x) * (point.y - a.y) - (b.y - a.y) * (point.x - a.x)
    })
    .filter((cross) => Math.abs(cross) >= 1e-9)
  return sides.every((cross) => cross > 0) || sides.every((cross) => cross < 0)
}
