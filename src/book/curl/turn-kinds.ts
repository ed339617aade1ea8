// A page in the hand: which picture lies on top, where its free corner rests and lands, and where a pointer wants it.

import { turnSign, type TurnDirection } from '../../core/page/corners.ts'
import type { Size, Point } from '../../core/base/rect.ts'
import type { BindingEdge } from '../../core/page/sizes.ts'
import { CurlArc } from './glide.ts'
import { CurlFrame } from './page-fold.ts'
import type { PagePictures } from './types.ts'
import { makePoint, vectorOps } from './vectors.ts'
import { clamp } from '../../core/base/numbers.ts'

export interface CurlTurn<Picture> {
  readonly direction: TurnDirection
  /** The page step that a landed turn means. */
  readonly delta: number
  readonly frame: CurlFrame
  readonly arc: CurlArc
  /** The sheet that moves, and the page below it. */
  readonly top: Picture
  readonly under: Picture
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
  return { direction, delta, frame, arc: new CurlArc(frame), top, under, fromCorner, rest, land }
}

type AnyTurn = CurlTurn<unknown>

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
  if (fromCorner) return frame.toPage(point)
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
