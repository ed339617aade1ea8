// The rounded line through the points of a stroke. The live stroke, the stored one and the test between the two all use this one curve.
import type { InkPoint } from './codec.ts'

export type CurvePoint = readonly [x: number, y: number, pressure: number]

const FULL_PRESSURE = 255
const SAMPLES = [0.25, 0.5, 0.75, 1]

const withPressure = ([x, y, pressure = FULL_PRESSURE]: InkPoint): CurvePoint => [x, y, pressure]

const middle = (a: CurvePoint, b: CurvePoint): CurvePoint => [(a[0] + b[0]) / 2, (a[1] + b[1]) / 2, (a[2] + b[2]) / 2]

/**
 * The stretch of the line that the point at `index` (from 1) steers, with its start. It bends from the middle of the leg before the
 * point to the middle of the leg after it; the last point only has a straight end. So it is final once the next point is known.
 */
export function curveAround(points: readonly InkPoint[], index: number): CurvePoint[] {
  const [before, own] = [withPressure(points[index - 1]!), withPressure(points[index]!)]
  const start = index === 1 ? before : middle(before, own)
  const next = points[index + 1]
  if (!next) return [start, own]
  const end = middle(own, withPressure(next))
  const at = (t: number, part: 0 | 1 | 2) =>
    (1 - t) ** 2 * start[part] + 2 * (1 - t) * t * own[part] + t * t * end[part]
  return [start, ...SAMPLES.map((t): CurvePoint => [at(t, 0), at(t, 1), at(t, 2)])]
}

/** The line that the points from `first` up to `last` steer. */
export function curveThrough(points: readonly InkPoint[], first = 1, last = points.length - 1): CurvePoint[] {
  if (points.length === 1) return [withPressure(points[0]!)]
  const line: CurvePoint[] = []
  for (let index = first; index <= last; index++) line.push(...curveAround(points, index).slice(line.length ? 1 : 0))
  return line
}

/** How far along the segment its point nearest to (x, y) lies, from 0 to 1. */
export function shareAlong(x: number, y: number, a: InkPoint, b: InkPoint): number {
  const [dx, dy] = [b[0] - a[0], b[1] - a[1]]
  const square = dx * dx + dy * dy
  return square ? Math.min(1, Math.max(0, ((x - a[0]) * dx + (y - a[1]) * dy) / square)) : 0
}

export function distanceToSegment(x: number, y: number, a: InkPoint, b: InkPoint): number {
  const share = shareAlong(x, y, a, b)
  return Math.sqrt((a[0] + share * (b[0] - a[0]) - x) ** 2 + (a[1] + share * (b[1] - a[1]) - y) ** 2)
}
