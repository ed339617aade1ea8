// The part of the view that a lifted page covers.

import type { Size, Point } from '../../core/base/rect.ts'
import type { BindingEdge } from '../../core/page/sizes.ts'
import { CurlArc } from './glide.ts'
import { CurlFrame, type CurlFold } from './page-fold.ts'
import { clipPolygon, pointInPolygon, polygonArea, polygonSpanAt, type Polygon } from './polygons.ts'
import { makePoint, normalizeOr, vectorOps, zeroPoint } from './vectors.ts'

const SAMPLES = 128
const ROLL_STEPS = 16

interface Band {
  readonly lo: number
  readonly hi: number
  readonly H: number
}

/** The lifted part of the band [lo, hi] × [0, H] of the page, seen from above and kept inside the view. */
export function liftedOutline(fold: CurlFold, band: Band, map: (point: Point) => Point, view: Size): Polygon {
  return withinView(foldedOutline(fold, band, false).map(map), view)
}

export function withinView(polygon: Polygon, view: Size): Polygon {
  const sides: ((point: Point) => number)[] = [
    ({ x }) => x,
    ({ x }) => view.width - x,
    ({ y }) => y,
    ({ y }) => view.height - y,
  ]
  const outline = sides.reduce<Polygon>(clipPolygon, polygon)
  return outline.length < 3 || Math.abs(polygonArea(outline)) <= 0.25 ? [] : outline
}

/** In page space; `withFlat` counts the paper that still lies where it was. */
export function foldedOutline({ axisPoint, normal, radius }: CurlFold, band: Band, withFlat: boolean): Polygon {
  const { add, sub, mul, dot } = vectorOps
  const past = normalizeOr(normal, makePoint(1, 0))
  const along = makePoint(-past.y, past.x)
  const r = Math.max(radius, 0)
  const halfRound = Math.PI * r
  const { lo, hi, H } = band
  const corners = [makePoint(lo, 0), makePoint(hi, 0), makePoint(hi, H), makePoint(lo, H)]
  const lifted = clipPolygon(
    corners.map((corner) => sub(corner, axisPoint)).map((corner) => makePoint(dot(corner, along), dot(corner, past))),
    (point) => (withFlat ? 0 : point.y),
  )
  const [min, max] = [Math.min(...lifted.map(({ x }) => x)), Math.max(...lifted.map(({ x }) => x))]
  if (lifted.length < 3 || max - min <= 1e-6) return []

  /** Where paper ends up that lay this far past the crease: on the roll, or on the flap that lies back. */
  const placed = (distance: number) => {
    if (r <= 1e-6) return -distance
    return distance <= halfRound ? r * Math.sin(distance / r) : halfRound - distance
  }
  const outer: Point[] = []
  const inner: Point[] = []
  for (const at of sampleAlong(lifted, min, max, halfRound)) {
    const span = polygonSpanAt(lifted, at)
    if (!span) continue
    const [near, far] = [Math.max(0, span[0]), Math.max(0, span[1])]
    const ends = span[1] <= 0 ? [...span] : [placed(near), placed(far), ...(span[0] < 0 ? [span[0]] : [])]
    const holdsTop = far > 0 && near <= halfRound / 2 && halfRound / 2 <= far
    outer.push(makePoint(at, holdsTop ? r : Math.max(...ends)))
    inner.push(makePoint(at, Math.min(...ends)))
  }
  if (outer.length < 2) return []
  const onPage = ({ x, y }: Point) => add(axisPoint, add(mul(along, x), mul(past, y)))
  return [...outer, ...inner.toReversed()].map(onPage)
}

/** Even places along the crease, and every place where the outline may have a corner. */
function sampleAlong(lifted: Polygon, min: number, max: number, halfRound: number): number[] {
  const places = Array.from({ length: SAMPLES + 1 }, (_, index) => min + ((max - min) * index) / SAMPLES)
  for (const [index, a] of lifted.entries()) {
    const b = lifted[(index + 1) % lifted.length]!
    places.push(a.x)
    for (let step = 0; step <= ROLL_STEPS && a.y !== b.y; step++) {
      const t = ((halfRound * step) / ROLL_STEPS - a.y) / (b.y - a.y)
      if (t > 0 && t < 1) places.push(a.x + (b.x - a.x) * t)
    }
  }
  const sorted = places.map((place) => Math.min(max, Math.max(min, place))).toSorted((a, b) => a - b)
  const kept: number[] = []
  for (const place of sorted) if (kept.length === 0 || place - kept.at(-1)! >= 1e-7) kept.push(place)
  return kept
}

export class HeldRegion {
  static readonly none = new HeldRegion([])
  readonly outline: Polygon

  constructor(outline: Polygon) {
    this.outline = outline
  }

  get isEmpty(): boolean {
    return this.outline.length < 3
  }

  contains(point: Point): boolean {
    return pointInPolygon(this.outline, point)
  }

  static of(frame: CurlFrame, fold: CurlFold): HeldRegion {
    return new HeldRegion(
      liftedOutline(fold, { lo: 0, hi: frame.W, H: frame.H }, (point) => frame.toPage(point), frame.view),
    )
  }

  /** At a moment of a turn, with the corner on its arc. */
  static turn(edge: BindingEdge, view: Size, fromCorner: boolean, progress: number): HeldRegion {
    const frame = new CurlFrame(edge, view)
    if (!frame.isValid) return HeldRegion.none
    const x = frame.fingerX(progress, fromCorner)
    return HeldRegion.of(frame, frame.fold(makePoint(x, new CurlArc(frame).y(x))))
  }

  /** With the corner held at a place given as fractions of the page. */
  static held(edge: BindingEdge, view: Size, { x, y }: Point): HeldRegion {
    const frame = new CurlFrame(edge, view)
    return frame.isValid ? HeldRegion.of(frame, frame.fold(makePoint(x * frame.W, y * frame.H))) : HeldRegion.none
  }

  /** A CSS clip path of everything but the region; empty for an empty one. */
  clipOut(origin = zeroPoint, scale = 1): string {
    if (this.isEmpty) return ''
    const far = 100_000
    const points = this.outline.map(
      ({ x, y }) => `${((x - origin.x) / scale).toFixed(2)} ${((y - origin.y) / scale).toFixed(2)}`,
    )
    const plane = `M${-far} ${-far}H${far}V${far}H${-far}Z`
    return `path(evenodd, "${plane}M${points.join('L')}Z")`
  }
}
