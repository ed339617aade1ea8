// A page in the hand: which picture lies on top, where its free corner rests and lands, and where a pointer wants it.

import { turnSign, type TurnDirection } from '../../core/page/corners.ts'
import type { Size, Point } from '../../core/base/rect.ts'
import type { BindingEdge } from '../../core/page/sizes.ts'
import { TURN_DURATIONS } from '../open/leaf-turn.ts'
import { CurlArc, CurlPath } from './glide.ts'
import { foldGeometryAt } from './leaf-fold.ts'
import { CurlFrame } from './page-fold.ts'
import { type LeafHold, SpreadLeaf, spreadHalfFrame, spreadLocalPoint } from './spread-leaf.ts'
import type { CurlHost, LeafPictures, PagePictures } from './types.ts'
import { makePoint, vectorOps } from './vectors.ts'
import { clamp } from '../../core/base/numbers.ts'

export interface CurlTurn<Picture> {
  readonly direction: TurnDirection
  /** The page step that a landed turn means. */
  readonly delta: number
  readonly frame: CurlFrame
  readonly arc: CurlArc
  /** Seconds of the whole turn from rest. */
  readonly duration: number
  /** Null for a single page. */
  readonly leaf: LeafHold | null
  /** From pixels of the view to page space. */
  toPage(point: Point): Point
  draw(host: CurlHost<Picture>, corner: Point): void
  /** A page turned back comes from behind the binding and lands on its free corner. */
  readonly fromCorner: boolean
  readonly rest: Point
  readonly land: Point
}

/** Null when the page is too small to be turned. */
export function pageTurn<Picture>(
  edge: BindingEdge,
  view: Size,
  { direction, delta }: { readonly direction: TurnDirection; readonly delta: number },
  { current, neighbor }: PagePictures<Picture>,
): CurlTurn<Picture> | null {
  const frame = new CurlFrame(edge, view)
  if (!frame.isValid) return null
  const fromCorner = direction === 'forward'
  const [top, under] = fromCorner ? [current, neighbor] : [neighbor, current]
  const [rest, land] = fromCorner ? [frame.K, frame.E] : [frame.E, frame.K]
  return {
    direction,
    delta,
    frame,
    arc: new CurlArc(frame),
    duration: CurlPath.fullDuration,
    leaf: null,
    toPage: (point) => frame.toPage(point),
    draw: (host, corner) => host.draw?.(frame, frame.fold(corner), top, under),
    fromCorner,
    rest,
    land,
  }
}

/** A leaf of the open book leaves from its free corner whichever way it turns. */
export function leafTurn<Picture>(
  hold: LeafHold,
  delta: number,
  pictures: LeafPictures<Picture>,
): CurlTurn<Picture> | null {
  const frame = spreadHalfFrame(hold.geometry, hold.direction, pictures.stiffness)
  if (!frame.isValid) return null
  return {
    direction: hold.direction,
    delta,
    frame,
    arc: new CurlArc(frame),
    duration: TURN_DURATIONS[Math.abs(delta) > 1 ? 'jump' : frame.isBoard ? 'board' : 'paper'],
    leaf: hold,
    toPage: (point) => spreadLocalPoint(hold, point),
    draw: (host, corner) => host.drawLeaf?.(new SpreadLeaf(hold, foldGeometryAt(frame, corner)), pictures),
    fromCorner: true,
    rest: frame.K,
    land: frame.E,
  }
}

export type AnyTurn = Omit<CurlTurn<unknown>, 'draw'>

/** Whether a leaf whose corner is there lies under a point of the view. */
export function leafCovers(turn: AnyTurn, corner: Point, point: Point): boolean {
  return turn.leaf !== null && foldGeometryAt(turn.frame, corner).covers(turn.toPage(point))
}

export const curlProgress = ({ frame, fromCorner }: AnyTurn, point: Point): number => frame.progress(point, fromCorner)

export function curlFingerAt({ frame, arc, fromCorner }: AnyTurn, progress: number): Point {
  const x = frame.fingerX(progress, fromCorner)
  return makePoint(x, arc.y(x))
}

/** How far a corner lifts when it is pointed at. */
export function peekPoint({ frame: { W, H, edge }, fromCorner, rest }: AnyTurn): Point {
  const lift = fromCorner
    ? makePoint(-0.085 * W, -0.036 * H)
    : makePoint(0.2 * W, (edge === 'leading' ? 0.05 : -0.05) * H)
  return vectorOps.add(rest, lift)
}

/** Where a pull that began at `start` wants the corner. Both points are in pixels of the view. */
export function pointerTarget(turn: AnyTurn, point: Point, start: Point, startProgress: number): Point {
  const { frame, fromCorner } = turn
  if (fromCorner) return turn.toPage(point)
  // A page that comes back is not under the pointer yet: it follows how far the pointer moved.
  const { width } = frame.view
  const reach = 0.9 * Math.max(width - start.x, 0.25 * width)
  const progress = clamp(startProgress + ((point.x - start.x) / reach) * (1 - startProgress), -0.05, 1.04)
  const target = curlFingerAt(turn, progress)
  if (frame.edge === 'top') return target
  return makePoint(target.x, target.y + clamp(point.y - start.y, -0.25 * frame.H, 0.1 * frame.H))
}

/** Keeps a target where the paper can still follow. */
export function reachable({ frame: { E, K, W, H } }: AnyTurn, { x, y }: Point): Point {
  return makePoint(clamp(x, E.x - 0.2 * W, K.x), clamp(y, -0.25 * H, 1.5 * H))
}

export const stepOf = (direction: TurnDirection, landingOffset?: number): number => landingOffset ?? turnSign(direction)
