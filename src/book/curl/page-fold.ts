// Where a turning page is folded. The page rolls about a cylinder that lies on it; the finger holds its free corner.
//
// All points are in page space: the binding lies on x = 0, the free edge on x = W, and y runs along the binding to the
// corner that is lifted, (W, H). A page bound at the top is seen transposed.

import type { BindingEdge } from '../../core/page/sizes.ts'
import type { Size, Point } from '../../core/base/rect.ts'
import { makePoint, vectorOps } from './vectors.ts'
import { clamp, clamp01, smoothstep } from '../../core/base/numbers.ts'

export interface CurlFold {
  /** A point of the crease. */
  readonly axisPoint: Point
  /** Stands on the crease and points toward the free edge; what lies beyond the crease that way is lifted. */
  readonly normal: Point
  /** Of the cylinder. */
  readonly radius: number
  /** How strong the shading of a lifted sheet is, from 0 to 1. */
  readonly effect: number
}

export const flatFold = (point: Point): CurlFold => ({
  axisPoint: point,
  normal: makePoint(1, 0),
  radius: 0,
  effect: 0,
})

/** A page vanishes behind its binding, a little beyond its own mirror image. */
const REACH = 1.08

/** The roll is widest halfway, and grows out of the flat page as the pull begins. */
export function rollRadius(W: number, turned: number, pulled: number, stiffness = 1): number {
  const widest = W * Math.min(stiffness * (0.012 + (0.1 - 0.012) * Math.sin(Math.PI * turned)), 0.25)
  return widest * (1 - Math.exp(-pulled / (Math.PI * widest)))
}

/** A leaf of the open book: x = 0 is the hinge, and its paper begins half a gutter from there. */
export interface LeafBinding {
  readonly halfGutter: number
  /** 1 for paper, more for a cover. */
  readonly stiffness: number
  readonly coil: number
}

export class CurlFrame {
  /** However steep the pull, the fold leans no further. */
  static readonly maxTilt = (35 * Math.PI) / 180
  static readonly boardTilt = (12 * Math.PI) / 180
  /** A page smaller than this cannot be turned. */
  static readonly smallestSide = 8

  readonly edge: BindingEdge
  /** The page as it is seen. */
  readonly view: Size
  readonly W: number
  readonly H: number
  /** The free corner, and where it lands. */
  readonly K: Point
  readonly E: Point
  readonly span: number
  /** The way of the corner bends toward these. */
  readonly c1: Point
  readonly c2: Point
  readonly spread: LeafBinding | null

  static spread(W: number, H: number, halfGutter: number, stiffness: number, coil: number): CurlFrame {
    const binding = { halfGutter, stiffness, coil: clamp(coil, halfGutter, Math.max(halfGutter, W - 1)) }
    return new CurlFrame('leading', { width: W, height: H }, binding)
  }

  constructor(edge: BindingEdge, view: Size, spread: LeafBinding | null = null) {
    this.spread = spread
    this.edge = edge
    this.view = view
    const [W, H] = edge === 'top' ? [view.height, view.width] : [view.width, view.height]
    this.W = W
    this.H = H
    this.K = makePoint(W, H)
    this.E = makePoint(spread ? -W : -REACH * W, H)
    this.span = this.K.x - this.E.x
    this.c1 = makePoint(W - (this.span * 0.45) / 2.08, 0.75 * H)
    this.c2 = makePoint(W - (this.span * 1.35) / 2.08, 0.92 * H)
  }

  get isValid(): boolean {
    return Math.min(this.W - (this.spread?.halfGutter ?? 0), this.H) >= CurlFrame.smallestSide
  }

  get isBoard(): boolean {
    return (this.spread?.stiffness ?? 1) > 1.01
  }

  /** From the view to the page, and back. */
  toPage({ x, y }: Point): Point {
    return this.edge === 'top' ? makePoint(y, x) : makePoint(x, y)
  }

  /** The fold of a single page that brings the free corner under the finger. */
  fold(finger: Point): CurlFold {
    const { W, K } = this
    const pull = vectorOps.sub(K, finger)
    const angle = clamp(Math.atan2(pull.y, pull.x), -CurlFrame.maxTilt, CurlFrame.maxTilt)
    const turned = clamp01(pull.x / this.span)
    return this.foldToward(angle, pull, (pulled) => rollRadius(W, turned, pulled)) ?? flatFold(K)
  }

  /** Null when the corner is not pulled that way at all. */
  foldToward(angle: number, pull: Point, radiusFor: (pulled: number) => number): CurlFold | null {
    const normal = makePoint(Math.cos(angle), Math.sin(angle))
    const distance = vectorOps.dot(pull, normal)
    if (distance <= 1e-6) return null
    const radius = radiusFor(distance)
    return {
      axisPoint: vectorOps.sub(this.K, vectorOps.mul(normal, (distance + Math.PI * radius) / 2)),
      normal,
      radius,
      effect: smoothstep(0, 0.05 * this.W, radius),
    }
  }

  /** From 0 at rest to 1 landed, for a turn that begins at the free corner or at its landing point. */
  progress({ x }: Point, fromCorner: boolean): number {
    return (fromCorner ? this.K.x - x : x - this.E.x) / this.span
  }

  fingerX(progress: number, fromCorner: boolean): number {
    return fromCorner ? this.K.x - progress * this.span : this.E.x + progress * this.span
  }
}
