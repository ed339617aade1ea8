// The path of a ring's wire, in the plane across the binding: u runs across it, z up from the desk.
import { BOOK3D_SPEC } from './measures.ts'

const { rings, layouts } = BOOK3D_SPEC

export interface RingArc {
  readonly R: number
  readonly cs: number
  readonly cz: number
  readonly a0: number
  readonly a1: number
  /** The lower half is flattened by this, so that it stays above the desk. */
  readonly squash: number
}

/** The ring of a single page or a closed book of this height, through the hole at u = `hole`. */
export function ringArc(height: number, hole: number, radius: number = rings.ringRadiusCm): RingArc {
  const cz = height / 2
  const R = Math.max(radius, cz + 0.1)
  const cs = hole - Math.sqrt(R * R - cz * cz)
  const a0 = Math.atan2(height - cz, hole - cs)
  const squash = (cz - rings.lower.gapCm - rings.wireRadiusCm) / R
  return { R, cs, cz, a0, a1: 2 * Math.PI - a0 + rings.lower.endExtendRad, squash }
}

export function ringPoint({ R, cs, cz, squash }: RingArc, angle: number): [u: number, z: number] {
  const rise = R * Math.sin(angle)
  return [cs + R * Math.cos(angle), cz + (rise < 0 ? rise * squash : rise)]
}

/** `d` leans the wire towards the bottom of the screen, so that from above it is the flat book's coil. */
export type SpreadRingPoint = [u: number, z: number, d: number]

const SAMPLES = 400

/** The closed loop of a spread's ring in steps of equal length, from its apex to its apex. */
export function spreadRingPath(versoTop: number, rectoTop: number, segments: number): SpreadRingPoint[] {
  const a = layouts.dailySpread.gutterCm / 2 + layouts.daily.holes.insetCm
  const { cornerCm: corner, obliqueK, wireRadiusCm } = rings.spread
  const bottom = rings.lower.gapCm + wireRadiusCm
  const quarter = Math.PI / 2
  const bulge = (u: number) => Math.sqrt(Math.max(0, a * a - u * u))
  const arch = (angle: number): SpreadRingPoint => {
    const u = a * Math.cos(angle)
    return [u, versoTop + ((rectoTop - versoTop) * (u + a)) / (2 * a) + bulge(u), obliqueK * bulge(u)]
  }
  const below = (u: number, z: number): SpreadRingPoint => [u, z, -obliqueK * bulge(u)]
  const bend = (centre: number, angle: number) =>
    below(centre - corner * Math.cos(angle), bottom + corner - corner * Math.sin(angle))
  const stretches: ((t: number) => SpreadRingPoint)[] = [
    (t) => arch(quarter * (1 + t)),
    (t) => [-a, versoTop + (bottom + corner - versoTop) * t, 0],
    (t) => bend(corner - a, quarter * t),
    (t) => below((a - corner) * (2 * t - 1), bottom),
    (t) => bend(a - corner, quarter * (1 + t)),
    (t) => [a, bottom + corner + (rectoTop - bottom - corner) * t, 0],
    (t) => arch(quarter * t),
  ]
  const sampled = stretches.flatMap((at) => Array.from({ length: SAMPLES }, (_, k) => at((k + 1) / SAMPLES)))
  return evenlySpaced([arch(quarter), ...sampled], segments)
}

function evenlySpaced(points: readonly SpreadRingPoint[], segments: number): SpreadRingPoint[] {
  const lengths = [0]
  for (let i = 1; i < points.length; i++)
    lengths.push(lengths[i - 1]! + Math.hypot(...points[i]!.map((value, axis) => value - points[i - 1]![axis]!)))
  let next = 1
  return Array.from({ length: segments + 1 }, (_, k) => {
    const wanted = (lengths.at(-1)! * k) / segments
    while (next < points.length - 1 && lengths[next]! < wanted) next++
    const t = (wanted - lengths[next - 1]!) / (lengths[next]! - lengths[next - 1]! || 1e-12)
    return points[next - 1]!.map((value, axis) => value + (points[next]![axis]! - value) * t) as SpreadRingPoint
  })
}
