// How the planner's window glides from one frame to another.
import { rectXYWH, type Rect } from '../base/rect.ts'

/** Milliseconds. */
export const MORPH_TIMINGS = {
  fadeOut: 140,
  frame: 460,
  fadeIn: 240,
  ringsOut: 120,
  ringsIn: 220,
  makeRoom: 320,
  zoom: 240,
} as const

/** A timing curve as style sheets write it. */
export function cubicBezierEasing(x1: number, y1: number, x2: number, y2: number): (progress: number) => number {
  // The curve's ends are fixed at 0 and 1, so their terms shrink to the lone `s ** 3`. The same
  // formula serves x and y; `slope` is the derivative of x alone.
  const curve = (a: number, b: number, s: number) => 3 * a * s * (1 - s) ** 2 + 3 * b * s * s * (1 - s) + s ** 3
  const slope = (s: number) => 3 * x1 * (1 - s) ** 2 + 6 * (x2 - x1) * s * (1 - s) + 3 * (1 - x2) * s * s
  return (t) => {
    if (t <= 0) return 0
    if (t >= 1) return 1
    // Newton's method looks for the `s` whose x is `t`; the answer is the y there.
    let s = t
    for (let step = 0; step < 8; step++) {
      const error = curve(x1, x2, s) - t
      if (Math.abs(error) < 1e-6) return curve(y1, y2, s)
      const steepness = slope(s)
      // Dividing by a nearly flat slope would throw `s` far off, so halving takes over from `t`.
      if (Math.abs(steepness) < 1e-6) break
      s -= error / steepness
    }
    // Halving relies on x rising with `s`, which holds while `x1` and `x2` lie within 0 to 1.
    let [low, high] = [0, 1]
    s = t
    for (let step = 0; step < 40; step++) {
      const error = curve(x1, x2, s) - t
      if (Math.abs(error) < 1e-7) break
      if (error < 0) low = s
      else high = s
      s = (low + high) / 2
    }
    return curve(y1, y2, s)
  }
}

export const MORPH_EASING = cubicBezierEasing(0.3, 0, 0.15, 1)

/**
 * Position and size are rounded separately: halfway from x 0, width 101 to x 1, width 100, the
 * right edge lands on 102, not 101.
 */
export function lerpRect(from: Rect, to: Rect, share: number): Rect {
  const between = (a: number, b: number) => Math.round(a + (b - a) * share)
  return rectXYWH(
    between(from.x, to.x),
    between(from.y, to.y),
    between(from.width, to.width),
    between(from.height, to.height),
  )
}

/** The frame of a glide at a moment; the target itself at its end. */
export function frameAt(from: Rect, to: Rect, elapsedMs: number, lengthMs: number): Rect {
  // Checking the end first also keeps a length of 0 from being divided by.
  return elapsedMs >= lengthMs ? to : lerpRect(from, to, MORPH_EASING(elapsedMs / lengthMs))
}
