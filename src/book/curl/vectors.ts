// Points of a page and the little arithmetic that its curl needs.
import type { Point } from '../../core/base/rect.ts'

/**
 * One object is shared by all who import it, so it is frozen: a write throws in a module instead
 * of moving the origin for everybody.
 */
export const zeroPoint: Point = Object.freeze({ x: 0, y: 0 })
export const makePoint = (x: number, y: number): Point => ({ x, y })

export const vectorOps = {
  add: (a: Point, b: Point): Point => ({ x: a.x + b.x, y: a.y + b.y }),
  sub: (a: Point, b: Point): Point => ({ x: a.x - b.x, y: a.y - b.y }),
  mul: (a: Point, scalar: number): Point => ({ x: a.x * scalar, y: a.y * scalar }),
  dot: (a: Point, b: Point): number => a.x * b.x + a.y * b.y,
  len: (a: Point): number => Math.hypot(a.x, a.y),
  // `t` is not held to 0..1: from 10 to 20, 0.25 gives 12.5 and 1.5 gives 25.
  mix: (a: Point, b: Point, t: number): Point => ({ x: a.x + (b.x - a.x) * t, y: a.y + (b.y - a.y) * t }),
}

export function normalizeOr(vector: Point, fallback: Point): Point {
  const length = vectorOps.len(vector)
  // Dividing a zero vector by its length would give NaN.
  return length > 1e-9 ? { x: vector.x / length, y: vector.y / length } : fallback
}
