// Where a turning page is folded. The page rolls about a cylinder that lies on it; the finger holds its free corner.
//
// All points are in page space: the binding lies on x = 0, the free edge on x = W, and y runs along the binding to the
// corner that is lifted, (W, H). A page bound at the top is seen transposed.

import type { BindingEdge } from '../../core/page/sizes.ts'
import type { Size, Point } from '../../core/base/rect.ts'
import { makePoint, smoothstep, vectorOps } from './vectors.ts'
import { clamp, clamp01 } from '../../core/base/numbers.ts'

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

export class CurlFrame {
  /** However steep the pull, the fold leans no further. */
  static readonly maxTilt = (35 * Math.PI) / 180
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

  constructor(edge: BindingEdge, view: Size) {
    this.edge = edge
    this.view = view
    const [W, H] = edge === 'top' ? [view.height, view.width] : [view.width, view.height]
    this.W = W
    this.H = H
    this.K = makePoint(W, H)
    this.E = makePoint(-REACH * W, H)
    this.span = this.K.x - this.E.x
    this.c1 = makePoint(W - (this.span * 0.45) / 2.08, 0.75 * H)
    this.c2 = makePoint(W - (this.span * 1.35) / 2.08, 0.92 * H)
  }

  get isValid(): boolean {
    return this.view.width >= CurlFrame.smallestSide && this.view.height >= CurlFrame.smallestSide
  }

  /** From the view to the page, and back. */
  toPage({ x, y }: Point): Point {
    return this.edge === 'top' ? makePoint(y, x) : makePoint(x, y)
  }

  /** The fold that brings the free corner under the finger. */
  fold(finger: Point): CurlFold {
    const { W, K } = this
    const pull = vectorOps.sub(K, finger)
    if (vectorOps.len(pull) <= 1e-6) return flatFold(K)
    const angle = clamp(Math.atan2(pull.y, pull.x), -CurlFrame.maxTilt, CurlFrame.maxTilt)
    const normal = makePoint(Math.cos(angle), Math.sin(angle))
    const distance = vectorOps.dot(pull, normal)
    if (distance <= 1e-6) return flatFold(K)
    // The roll is widest halfway, and grows out of the flat page as the pull begins.
    const turned = clamp01((K.x - finger.x) / this.span)
    const widest = W * (0.012 + (0.1 - 0.012) * Math.sin(Math.PI * turned))
    const radius = widest * (1 - Math.exp(-distance / (Math.PI * widest)))
    return {
      axisPoint: vectorOps.sub(K, vectorOps.mul(normal, (distance + Math.PI * radius) / 2)),
      normal,
      radius,
      effect: smoothstep(0, 0.05 * W, radius),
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
