// How the free corner travels by itself: the arc of a whole turn, and a glide that leaves with the finger's speed.

import type { CurlFrame } from './page-fold.ts'
import { makePoint, normalizeOr, vectorOps } from './vectors.ts'
import { clamp, clamp01, smoothstep } from '../../core/base/numbers.ts'
import type { Point } from '../../core/base/rect.ts'

const { add, sub, mul, dot, len, mix } = vectorOps

export class CubicBezier {
  readonly p0: Point
  readonly p1: Point
  readonly p2: Point
  readonly p3: Point

  constructor(p0: Point, p1: Point, p2: Point, p3: Point) {
    this.p0 = p0
    this.p1 = p1
    this.p2 = p2
    this.p3 = p3
  }

  point(t: number): Point {
    const { p0, p1, p2, p3 } = this
    const u = 1 - t
    const [a, b, c, d] = [u * u * u, 3 * u * u * t, 3 * u * t * t, t * t * t]
    return makePoint(a * p0.x + b * p1.x + c * p2.x + d * p3.x, a * p0.y + b * p1.y + c * p2.y + d * p3.y)
  }

  derivative(t: number): Point {
    const { p0, p1, p2, p3 } = this
    const u = 1 - t
    return add(add(mul(sub(p1, p0), 3 * u * u), mul(sub(p2, p1), 6 * u * t)), mul(sub(p3, p2), 3 * t * t))
  }
}

const ARC_SAMPLES = 64

/** The height of the free corner at each place of its way. */
export class CurlArc {
  readonly xs: readonly number[]
  readonly ys: readonly number[]

  constructor({ K, c1, c2, E }: CurlFrame) {
    const way = new CubicBezier(K, c1, c2, E)
    const points = Array.from({ length: ARC_SAMPLES + 1 }, (_, i) => way.point((ARC_SAMPLES - i) / ARC_SAMPLES))
    this.xs = points.map(({ x }) => x)
    this.ys = points.map(({ y }) => y)
  }

  y(x: number): number {
    const { xs, ys } = this
    if (x <= xs[0]!) return ys[0]!
    if (x >= xs.at(-1)!) return ys.at(-1)!
    let [low, high] = [0, xs.length - 1]
    while (high - low > 1) {
      const middle = (low + high) >> 1
      if (xs[middle]! <= x) low = middle
      else high = middle
    }
    const t = (x - xs[low]!) / Math.max(1e-12, xs[high]! - xs[low]!)
    return ys[low]! + (ys[high]! - ys[low]!) * t
  }
}

/** The easing of a glide: it starts and ends at given slopes, without a jolt. */
export class CurlTiming {
  static readonly warp = 0.38
  static readonly maxSlope = 2.2
  static readonly minSlope = -1.5
  /** A page is still moving when it vanishes behind the binding, and settles when it falls back. */
  static readonly exitSlope = 0.6
  static readonly landingSlope = 0.3
  /** A leaf of the open book comes to lie on the other side, which is seen to its end. */
  static readonly restSlope = 0

  readonly k: number
  readonly a1: number
  readonly a3: number
  readonly a4: number
  readonly a5: number

  constructor(startSlope: number, endSlope: number) {
    this.k = CurlTiming.warp * Math.max(0, 1 - Math.abs(startSlope))
    this.a1 = clamp(startSlope / (1 + this.k), CurlTiming.minSlope, CurlTiming.maxSlope)
    const rest = 1 - this.a1
    const bend = endSlope - this.a1
    this.a3 = 10 * rest - 4 * bend
    this.a4 = 7 * bend - 15 * rest
    this.a5 = 6 * rest - 3 * bend
  }

  value(time: number): number {
    const x = this.warped(clamp01(time))
    return x * (this.a1 + x * x * (this.a3 + x * (this.a4 + x * this.a5)))
  }

  slope(time: number): number {
    const t = clamp01(time)
    const x = this.warped(t)
    const speed = this.a1 + x * x * (3 * this.a3 + x * (4 * this.a4 + x * 5 * this.a5))
    return speed * (1 + this.k * (1 - t) * (1 - 3 * t))
  }

  private warped(t: number): number {
    return t + this.k * t * (1 - t) * (1 - t)
  }
}

const SHORTEST_S = 0.16

export class CurlPath {
  /** Seconds of a whole turn from rest. */
  static readonly fullDuration = 0.66

  readonly path: CubicBezier
  readonly duration: number
  readonly timing: CurlTiming

  constructor(path: CubicBezier, duration: number, timing: CurlTiming) {
    this.path = path
    this.duration = duration
    this.timing = timing
  }

  point(time: number): Point {
    if (time <= 0) return this.path.p0
    return time >= 1 ? this.path.p3 : this.path.point(this.timing.value(time))
  }

  /** In pixels per second. */
  velocity(time: number): Point {
    return mul(this.path.derivative(this.timing.value(time)), this.timing.slope(time) / this.duration)
  }

  /** From the finger to an end of the arc: the landing point or the free corner. Null when it is there already. */
  static make(
    frame: CurlFrame,
    finger: Point,
    velocity: Point,
    toLanding: boolean,
    extraSlope = 0,
    fullDuration = CurlPath.fullDuration,
  ): CurlPath | null {
    const { W, K, E, c1, c2, span } = frame
    const [target, origin] = toLanding ? [E, K] : [K, E]
    const way = sub(target, finger)
    const length = len(way)
    if (length <= 0.25) return null
    const straight = mul(way, 1 / length)
    const leaving = toLanding ? normalizeOr(sub(c1, K), makePoint(-1, 0)) : normalizeOr(sub(c2, E), makePoint(1, 0))
    const arriving = toLanding ? normalizeOr(sub(E, c2), makePoint(-1, 0)) : normalizeOr(sub(K, c1), makePoint(1, 0))

    // Near its origin the corner leaves along the arc, further on it heads for the target; a quick finger keeps its way.
    const nearOrigin = 1 - smoothstep(0, 0.35 * W, len(sub(finger, origin)))
    let heading = normalizeOr(mix(straight, leaving, nearOrigin), straight)
    const speed = len(velocity)
    if (speed > 1e-6) {
      const ownWay = mul(velocity, 1 / speed)
      const weight = smoothstep(0.03 * W, 0.5 * W, speed) * smoothstep(-0.2, 0.5, dot(ownWay, straight))
      heading = normalizeOr(mix(heading, ownWay, weight), heading)
    }

    let duration = fullDuration * (0.34 + 0.66 * Math.min(length / span, 1.15))
    const speedAhead = dot(velocity, heading)
    let arm = 0.288 * length
    if (speedAhead > 0) {
      arm = Math.max(arm, Math.min((speedAhead * duration) / (3 * CurlTiming.maxSlope), 0.6 * length))
      const keepsSpeed = (CurlTiming.maxSlope * 3 * arm) / speedAhead
      if (duration > keepsSpeed) duration = Math.max(SHORTEST_S, keepsSpeed)
    }
    const path = new CubicBezier(
      finger,
      add(finger, mul(heading, arm)),
      sub(target, mul(arriving, 0.356 * length)),
      target,
    )
    const startSlope = (speedAhead * duration) / (3 * arm) + extraSlope
    const { exitSlope, landingSlope, restSlope } = CurlTiming
    const endSlope = !toLanding ? landingSlope : frame.spread ? restSlope : exitSlope
    return new CurlPath(path, duration, new CurlTiming(startSlope, endSlope))
  }

  /** A whole turn from rest. */
  static canonical(frame: CurlFrame, forward: boolean): CurlPath | null {
    const still = makePoint(0, 0)
    return forward
      ? CurlPath.make(frame, frame.K, still, true)
      : CurlPath.make(frame, frame.E, still, false, CurlTiming.exitSlope)
  }
}

/** Points of a whole turn at even times, the last one landed. */
export function turnFingers(frame: CurlFrame, forward: boolean, count: number): Point[] {
  const path = CurlPath.canonical(frame, forward)
  if (!path || count <= 0) return []
  return Array.from({ length: count }, (_, index) => path.point(count === 1 ? 1 : index / (count - 1)))
}
