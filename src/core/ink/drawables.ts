// A stored stroke made ready to draw, and whether a point or the way of an eraser touches it.
import { remembered } from '../base/produce.ts'
import { thousandths } from '../page/regions.ts'
import { hasPressure, type InkPoint, type InkStroke } from './codec.ts'
import { type CurvePoint, curveThrough, distanceToSegment } from './curve.ts'
import { InkLimits } from './limits.ts'

export type InkPiece = readonly [x0: number, y0: number, x1: number, y1: number, width: number]

export type InkDrawable = { readonly tool: InkStroke['tool']; readonly color: string } & (
  | { readonly dot: readonly [x: number, y: number, diameter: number] }
  | { readonly alpha: number; readonly width: number; readonly path: readonly InkPoint[] }
  | { readonly segs: readonly InkPiece[] }
)

const { quarter, scale: SCALE } = InkLimits

export function strokeSegments(stroke: InkStroke, x = 0, y = 0, scale: number = SCALE.usual): InkDrawable {
  const factor = scale / SCALE.usual
  const placed = stroke.points.map(([px, py, pressure]): InkPoint => [
    x + (px / quarter) * factor,
    y + (py / quarter) * factor,
    pressure,
  ])
  return drawableAlong(stroke, (stroke.w / quarter) * factor, hasPressure(stroke.points), curveThrough(placed))
}

/** The stroke at the origin of its group and at the usual scale: moving or scaling a group computes nothing anew. */
export const drawableOf = remembered((stroke: InkStroke) => strokeSegments(stroke))

/** A line that is already rounded, as a tool draws it. */
export function drawableAlong(
  { tool, color }: Pick<InkStroke, 'tool' | 'color'>,
  width: number,
  pressed: boolean,
  line: readonly CurvePoint[],
): InkDrawable {
  const { pressureMin, markerAlpha } = InkLimits
  const share = (at: number) => (pressed && tool === 'pen' ? pressureMin + ((1 - pressureMin) * line[at]![2]) / 255 : 1)
  const path = line.map(([x, y]) => [thousandths(x), thousandths(y)] as const)
  if (path.length === 1) return { tool, color, dot: [...path[0]!, thousandths(width * share(0))] }
  if (tool === 'marker') return { tool, color, alpha: markerAlpha, width: thousandths(width), path }
  const piece = (end: readonly [number, number], at: number): InkPiece => [
    ...path[at]!,
    ...end,
    thousandths((width * (share(at) + share(at + 1))) / 2),
  ]
  return { tool, color, segs: path.slice(1).map(piece) }
}

/** Every form as straight pieces; a dot is one without length. */
export function piecesOf(drawable: InkDrawable): readonly InkPiece[] {
  if ('segs' in drawable) return drawable.segs
  if ('dot' in drawable) return [[drawable.dot[0], drawable.dot[1], ...drawable.dot]]
  const { path, width } = drawable
  return path.slice(1).map(([x, y], at) => [path[at]![0], path[at]![1], x, y, width])
}

/** Whether a circle touches the stroke anywhere on its straight way from one point to the other. */
export function sweepHitsStroke(drawable: InkDrawable, from: InkPoint, to: InkPoint, radius: number): boolean {
  return piecesOf(drawable).some(
    ([x0, y0, x1, y1, width]) => gapBetween([x0, y0], [x1, y1], from, to) <= radius + width / 2,
  )
}

function gapBetween(a: InkPoint, b: InkPoint, c: InkPoint, d: InkPoint): number {
  if (sideOf(a, b, c) * sideOf(a, b, d) < 0 && sideOf(c, d, a) * sideOf(c, d, b) < 0) return 0
  return Math.min(
    distanceToSegment(a[0], a[1], c, d),
    distanceToSegment(b[0], b[1], c, d),
    distanceToSegment(c[0], c[1], a, b),
    distanceToSegment(d[0], d[1], a, b),
  )
}

const sideOf = (a: InkPoint, b: InkPoint, point: InkPoint) =>
  (b[0] - a[0]) * (point[1] - a[1]) - (b[1] - a[1]) * (point[0] - a[0])
