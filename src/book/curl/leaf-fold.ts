// Where a leaf of the open book is folded. The coil holds it: a deep pull runs the fold up to the coil, and from there the
// leaf swings over the hinge. Points are in page space, with the hinge on x = 0.

import { clamp, clamp01, smoothstep } from '../../core/base/numbers.ts'
import type { Point } from '../../core/base/rect.ts'
import { foldedOutline } from './outline.ts'
import { CurlFrame, type CurlFold, flatFold, rollRadius } from './page-fold.ts'
import { pointInPolygon, type Polygon } from './polygons.ts'
import { makePoint, vectorOps } from './vectors.ts'

const { sub, mul, dot, len } = vectorOps
const ROLL_SAMPLES = 32

export class FoldGeometry {
  readonly frame: CurlFrame
  readonly fold: CurlFold
  /** How far the strip between gutter and coil has swung over the hinge, from 0 to π. */
  readonly theta: number
  readonly cosTheta: number
  readonly sinTheta: number
  readonly lifted: boolean

  constructor(frame: CurlFrame, fold: CurlFold, theta: number, lifted: boolean) {
    this.frame = frame
    this.fold = fold
    this.theta = theta
    this.cosTheta = Math.cos(theta)
    // Exactly, or a landed leaf would not equal its page.
    this.sinTheta = theta === Math.PI ? 0 : Math.sin(theta)
    this.lifted = lifted
  }

  /** Where a point of the paper lies in space. */
  position(point: Point): Point & { readonly z: number } {
    const { axisPoint, normal, radius } = this.fold
    const past = Math.max(0, dot(sub(point, axisPoint), normal))
    const wrap = Math.PI - this.theta
    const angle = radius > 1e-12 ? Math.min(wrap, past / radius) : wrap
    const straight = past - angle * radius
    const { x, y } = sub(point, mul(normal, past - radius * Math.sin(angle) - straight * Math.cos(angle)))
    const height = radius * (1 - Math.cos(angle)) + straight * Math.sin(angle)
    return { x: x * this.cosTheta - height * this.sinTheta, y, z: x * this.sinTheta + height * this.cosTheta }
  }

  /** What the paper from `from` to its free edge covers, seen from above. */
  outline(from = 0): Polygon {
    const { W, H, spread } = this.frame
    const lo = Math.max(from, spread?.halfGutter ?? 0)
    if (lo >= W - 1e-6 || H <= 1e-6) return []
    const { theta, fold } = this
    if (theta === 0) return foldedOutline(fold, { lo, hi: W, H }, true)
    const onRoll = (angle: number) => fold.axisPoint.x + fold.radius * angle
    const roll = Array.from({ length: ROLL_SAMPLES + 1 }, (_, step) => ((Math.PI - theta) * step) / ROLL_SAMPLES)
    const seen = [lo, W, ...[...roll, Math.max(0, Math.PI / 2 - theta)].map(onRoll)].map(
      (x) => this.position(makePoint(clamp(x, lo, W), 0)).x,
    )
    const [left, right] = [Math.min(...seen), Math.max(...seen)]
    return right - left <= 1e-9
      ? []
      : [makePoint(left, 0), makePoint(right, 0), makePoint(right, H), makePoint(left, H)]
  }

  covers(point: Point): boolean {
    return pointInPolygon(this.outline(), point)
  }
}

export function foldGeometryAt(frame: CurlFrame, finger: Point): FoldGeometry {
  const { W, H, K, E, spread } = frame
  const pull = sub(K, finger)
  const folded = (fold: CurlFold | null, theta = 0) =>
    new FoldGeometry(frame, fold ?? flatFold(K), theta, len(pull) > 0.001)
  if (!spread) return folded(frame.fold(finger))
  if (len(pull) <= 1e-6) return folded(null)

  const { coil, stiffness } = spread
  const radiusFor = (pulled: number) => rollRadius(W, clamp01(pull.x / frame.span), pulled, stiffness)
  const atCoil = (effect: number) => ({
    axisPoint: makePoint(coil, H),
    normal: makePoint(1, 0),
    radius: radiusFor(pull.x),
    effect,
  })
  if (finger.x <= E.x + 1e-9) return folded(atCoil(0), Math.PI)

  const clearsCoil = (angle: number) => {
    const fold = frame.foldToward(angle, pull, radiusFor)
    if (!fold) return true
    const depth = dot(sub(K, fold.axisPoint), fold.normal)
    return W - depth / Math.cos(angle) + Math.min(0, H * Math.tan(angle)) >= coil
  }
  const most = frame.isBoard ? CurlFrame.boardTilt : CurlFrame.maxTilt
  const tilt = clamp(Math.atan2(pull.y, pull.x), -most, most)
  if (clearsCoil(tilt)) return folded(frame.foldToward(tilt, pull, radiusFor))
  if (clearsCoil(0)) {
    const share = lastThatHolds((tried) => clearsCoil(tried * tilt), 1, 40)
    return folded(frame.foldToward(share * tilt, pull, radiusFor))
  }

  const radius = radiusFor(pull.x)
  const cornerX = (angle: number) =>
    coil * Math.cos(angle) - radius * Math.sin(angle) - (W - coil - radius * (Math.PI - angle))
  const theta = lastThatHolds((tried) => cornerX(tried) > finger.x, Math.PI, 60)
  const height = coil * Math.sin(theta) + radius * (1 + Math.cos(theta))
  return folded(atCoil(smoothstep(0, 0.05 * W, height / 2)), theta)
}

/** By halving the range from 0. */
function lastThatHolds(holds: (value: number) => boolean, end: number, rounds: number): number {
  let [low, high] = [0, end]
  for (let round = 0; round < rounds; round++) {
    const middle = (low + high) / 2
    if (holds(middle)) low = middle
    else high = middle
  }
  return low
}
