// The flat turn of a leaf of the open book: how far a drag has turned it, whether it lands, and how its two sides look on the
// way. A leaf's angle runs from 0, lying where it was, to 180 degrees, landed on the other side.

import type { Rect, Point } from '../../core/base/rect.ts'
import { cubicBezierEasing } from '../../core/window/motion.ts'
import { clamp, clamp01, twoDecimals } from '../../core/base/numbers.ts'

/** Seconds of a turn by itself: of paper, of a cover, and over more than one spread. */
export const TURN_DURATIONS = { paper: 0.7, board: 0.8, jump: 0.82 } as const
export const TURN_CHAIN_RATE = 1.3
export const TURN_HURRY_RATE = 1.6
export const TURN_COMMIT_PROGRESS = 0.45
export const TURN_FLING_WEIGHT = 0.5
/** The eye's distance, in lengths of the leaf. */
export const TURN_PERSPECTIVE_FACTOR = 4.6
/** A fling that would turn the leaf by this much more decides alone. */
const FLING_DECIDES = 0.14
const FLING_MS = 120
const SHORTEST_S = 0.14

/** 1 turns forward, -1 back. */
export type LeafDirection = 1 | -1
/** "h" for pages side by side at an upright hinge, "v" for pages above each other. */
export type BookAxis = 'h' | 'v'

const degrees = (radians: number) => (radians * 180) / Math.PI
const radians = (angle: number) => (angle * Math.PI) / 180

export const angleFromProgress = (progress: number): number => degrees(Math.acos(1 - 2 * clamp01(progress)))
export const progressFromAngle = (angle: number): number => (1 - Math.cos(radians(clamp(angle, 0, 180)))) / 2

export interface LeafDrag {
  readonly book: BookAxis
  /** The way of the drag, and its places on it. */
  readonly axis: 'x' | 'y'
  readonly start: number
  readonly now: number
  readonly hinge: number
  /** From the hinge to the free edge, and the length along the hinge. */
  readonly leaf: number
  readonly across: number
}

/** The way of a whole turn, in pixels of the drag. */
export function dragTravel({ book, axis, start, hinge, leaf, across }: LeafDrag, side: LeafDirection = 1): number {
  const overHinge = (book === 'h') === (axis === 'x')
  return Math.max(1, overHinge ? Math.max(2 * Math.max(0, (start - hinge) * side), leaf) : 0.9 * across)
}

export function dragProgress(drag: LeafDrag, direction: LeafDirection): number {
  return clamp01((-direction * (drag.now - drag.start)) / dragTravel(drag, direction))
}

/** Whether a leaf that is let go lands. The velocity is in pixels per millisecond along the drag. */
export function releaseCommits(progress: number, velocity: number, travel: number, direction: LeafDirection): boolean {
  const fling = (-direction * velocity * FLING_MS) / Math.max(1, travel)
  if (Math.abs(fling) >= FLING_DECIDES) return fling > 0
  return progress + TURN_FLING_WEIGHT * fling >= TURN_COMMIT_PROGRESS
}

const ease = cubicBezierEasing(0.42, 0, 0.22, 1)
export const turnEase = (time: number): number => ease(clamp01(time))

/** How long a leaf that was let go takes to one of its ends. */
export function settleSeconds(progress: number, target: 0 | 1, duration: number = TURN_DURATIONS.paper): number {
  return Math.max(SHORTEST_S, duration * (target === 1 ? 1 - progress : progress) ** 0.75)
}

export function faceAngles(axis: BookAxis, direction: LeafDirection, angle: number) {
  const turn = axis === 'h' ? -direction : direction
  return { front: turn * angle, back: turn * (angle - 180) }
}

/** Style transforms of the two sides, about the middle of the hinge. */
export function leafTransforms(axis: BookAxis, direction: LeafDirection, angle: number, perspective: number) {
  const { front, back } = faceAngles(axis, direction, angle)
  const style = (face: number) =>
    `perspective(${perspective.toFixed(1)}px) rotate${axis === 'h' ? 'Y' : 'X'}(${face.toFixed(3)}deg)`
  return { front: style(front), back: style(back) }
}

/** The corners of a turning leaf as they are seen, from the top left one clockwise. */
export function projectLeafOutline(
  axis: BookAxis,
  angle: number,
  perspective: number,
  hinge: Point,
  { x, y, width, height }: Rect,
): Point[] {
  const [cos, sin] = [Math.cos(radians(angle)), Math.sin(radians(angle))]
  const corners = [
    [x, y],
    [x + width, y],
    [x + width, y + height],
    [x, y + height],
  ] as const
  return corners.map(([left, top]) => {
    const [dx, dy] = [left - hinge.x, top - hinge.y]
    const depth = axis === 'h' ? -dx * sin : dy * sin
    const scale = Math.max(1e-6, 1 - depth / perspective)
    const [across, along] = axis === 'h' ? [dx * cos, dy] : [dx, dy * cos]
    return { x: hinge.x + across / scale, y: hinge.y + along / scale }
  })
}

/** Where the free edge is seen: over which page, and how far from the hinge. */
export function leafPerspectiveScale(angle: number, length: number, perspective: number) {
  const scale = perspective / Math.max(1, perspective - length * Math.sin(radians(angle)))
  const edge = length * Math.cos(radians(angle)) * scale
  return { side: edge >= 0 ? 'lifted' : 'landing', at: Math.abs(edge) } as const
}

/** How dark both sides are, and how dark and wide the shadow is that the leaf casts. */
export function turnShading(angle: number) {
  const lifted = Math.sin(radians(clamp(angle, 0, 180)))
  return {
    front: angle < 90 ? 0.3 * lifted : 0,
    back: angle >= 90 ? 0.34 * lifted : 0,
    cast: 0.34 * lifted,
    castWidth: 0.12 + 0.3 * lifted,
  }
}

export interface OpenBookGeometry {
  readonly axis: BookAxis
  /** The place of the hinge line. */
  readonly hinge: number
  readonly gutter: number
  readonly verso: Rect
  readonly recto: Rect
}

export function hingeMid({ axis, hinge, recto }: OpenBookGeometry): Point {
  return axis === 'h' ? { x: hinge, y: recto.y + recto.height / 2 } : { x: recto.x + recto.width / 2, y: hinge }
}

/** The page without a strip at the hinge. */
export function trimFromHinge(page: Rect, side: 'recto' | 'verso', axis: BookAxis, cut: number): Rect {
  const moved = side === 'recto' ? cut : 0
  return axis === 'h'
    ? { ...page, x: page.x + moved, width: page.width - cut }
    : { ...page, y: page.y + moved, height: page.height - cut }
}

const FAR = 100_000

/** A clip path of everything but the polygon. */
export function evenOddClip(points: readonly Point[]): string {
  const corners = points.map(({ x, y }) => `${twoDecimals(x)} ${twoDecimals(y)}`)
  return `path(evenodd, "M-${FAR} -${FAR}H${FAR}V${FAR}H-${FAR}ZM${corners.join('L')}Z")`
}

export function offsetClipPath(points: readonly Point[], offset: Point): string {
  return points.length < 3 ? '' : evenOddClip(points.map(({ x, y }) => ({ x: x + offset.x, y: y + offset.y })))
}
