// Polygons as lists of corners: what lies inside, and how they are cut.

import type { Point } from '../../core/base/rect.ts'

export type Polygon = readonly Point[]

/** From each corner to the next, the last one back to the first. */
const edgesOf = (polygon: Polygon): readonly (readonly [Point, Point])[] =>
  polygon.map((corner, index) => [corner, polygon[(index + 1) % polygon.length]!])

/** The lowest and the highest y at which the polygon meets the upright line at x. */
export function polygonSpanAt(polygon: Polygon, x: number): readonly [low: number, high: number] | null {
  let [low, high] = [Infinity, -Infinity]
  const meet = (y: number) => {
    low = Math.min(low, y)
    high = Math.max(high, y)
  }
  for (const [a, b] of edgesOf(polygon)) {
    if (Math.abs(a.x - x) <= 1e-9) meet(a.y)
    if ((a.x < x && b.x > x) || (a.x > x && b.x < x)) meet(a.y + ((b.y - a.y) * (x - a.x)) / (b.x - a.x))
  }
  return low <= high ? [low, high] : null
}

export function pointInPolygon(polygon: Polygon, { x, y }: Point): boolean {
  if (polygon.length < 3) return false
  const crossed = edgesOf(polygon).filter(
    ([a, b]) => a.y > y !== b.y > y && x < ((b.x - a.x) * (y - a.y)) / (b.y - a.y) + a.x,
  )
  return crossed.length % 2 === 1
}

/** The part of the polygon on which the signed distance is not below 0. */
export function clipPolygon(polygon: Polygon, distance: (point: Point) => number): Point[] {
  const kept: Point[] = []
  for (const [a, b] of edgesOf(polygon)) {
    const [fromA, fromB] = [distance(a), distance(b)]
    if (fromA >= 0) kept.push(a)
    if (fromA >= 0 === fromB >= 0) continue
    const t = fromA / (fromA - fromB)
    kept.push({ x: a.x + (b.x - a.x) * t, y: a.y + (b.y - a.y) * t })
  }
  return kept
}

/** Negative when the corners go round the other way. */
export function polygonArea(polygon: Polygon): number {
  return edgesOf(polygon).reduce((sum, [a, b]) => sum + (a.x * b.y - b.x * a.y), 0) / 2
}
