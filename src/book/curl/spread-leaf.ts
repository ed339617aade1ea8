// The open book as the curl sees it, in pixels of the canvas over it, and the leaf that turns there.

import { clamp } from '../../core/base/numbers.ts'
import type { Point, Rect, Size } from '../../core/base/rect.ts'
import { turnSign, type TurnDirection } from '../../core/page/corners.ts'
import { CurlArc } from './glide.ts'
import { foldGeometryAt, type FoldGeometry } from './leaf-fold.ts'
import { HeldRegion, withinView } from './outline.ts'
import { CurlFrame } from './page-fold.ts'
import { makePoint } from './vectors.ts'

export interface CurlSpreadGeometry {
  /** The way that the hinge runs: "vertical" between pages side by side. */
  readonly axis: 'vertical' | 'horizontal'
  readonly overlaySize: Size
  readonly hinge: number
  readonly halfGutter: number
  /** From the hinge to the holes, about which a leaf swings. */
  readonly coil: number
  readonly versoRect: Rect
  readonly rectoRect: Rect
}

/** Which leaf is in hand, and how. */
export interface LeafHold {
  readonly geometry: CurlSpreadGeometry
  readonly direction: TurnDirection
  /** Held at the corner where the hinge begins: page space then lies upside down. */
  readonly holdTop: boolean
}

export const liftedRect = ({ geometry, direction }: Omit<LeafHold, 'holdTop'>): Rect =>
  direction === 'forward' ? geometry.rectoRect : geometry.versoRect

/** Between x and y, and across and along the hinge; either way. */
const turned = ({ axis }: CurlSpreadGeometry, { x, y }: Point): Point =>
  axis === 'vertical' ? makePoint(x, y) : makePoint(y, x)

function placeOf(hold: Omit<LeafHold, 'holdTop'>) {
  const rect = liftedRect(hold)
  const size = turned(hold.geometry, makePoint(rect.width, rect.height))
  return { start: turned(hold.geometry, rect).y, across: size.x, length: size.y }
}

export function spreadHalfFrame(geometry: CurlSpreadGeometry, direction: TurnDirection, stiffness = 1): CurlFrame {
  const { across, length } = placeOf({ geometry, direction })
  return CurlFrame.spread(geometry.halfGutter + across, length, geometry.halfGutter, stiffness, geometry.coil)
}

export function spreadLocalPoint(hold: LeafHold, point: Point): Point {
  const { start, length } = placeOf(hold)
  const { x, y } = turned(hold.geometry, point)
  return makePoint(
    turnSign(hold.direction) * (x - hold.geometry.hinge),
    hold.holdTop ? length - (y - start) : y - start,
  )
}

function overlayPoints(hold: LeafHold, points: readonly Point[]): Point[] {
  const { geometry, direction, holdTop } = hold
  const { start, length } = placeOf(hold)
  return points.map(({ x, y }) =>
    turned(geometry, makePoint(geometry.hinge + turnSign(direction) * x, start + (holdTop ? length - y : y))),
  )
}

function arcFinger(frame: CurlFrame, progress: number): Point {
  const x = frame.fingerX(clamp(progress, -0.1, 1.1), true)
  return makePoint(x, new CurlArc(frame).y(x))
}

/** Where the lower corner is on its way, on the canvas. */
export function spreadFingerPoint(geometry: CurlSpreadGeometry, direction: TurnDirection, progress: number): Point {
  const finger = arcFinger(spreadHalfFrame(geometry, direction), progress)
  return overlayPoints({ geometry, direction, holdTop: false }, [finger])[0]!
}

export class SpreadLeaf {
  readonly hold: LeafHold
  readonly fold: FoldGeometry

  constructor(hold: LeafHold, fold: FoldGeometry) {
    this.hold = hold
    this.fold = fold
  }

  /** At a moment of a turn, with the corner on its arc. */
  static turn(hold: LeafHold, progress: number, stiffness = 1): SpreadLeaf {
    const frame = spreadHalfFrame(hold.geometry, hold.direction, stiffness)
    return new SpreadLeaf(hold, foldGeometryAt(frame, arcFinger(frame, progress)))
  }

  /** What it covers of the canvas, leaving out so many pixels of its bound edge. */
  lifted(extra = 0): HeldRegion {
    const { hold, fold } = this
    const outline = fold.outline(hold.geometry.halfGutter + Math.max(extra, 0))
    return new HeldRegion(withinView(overlayPoints(hold, outline), hold.geometry.overlaySize))
  }
}
