// The outline of a window that shows two pages: the desktop is seen through the gutter, but for the wires of the coil, and in
// place of a page that is missing.
import type { Point, Rect, Size } from '../base/rect.ts'
import { COIL_GEOMETRY, coilRadius, coilWirePositions, coilWireWidth, SPREAD_RING_CENTERS } from '../page/coil.ts'
import { type SpreadHalves, spreadHalves } from '../page/spread.ts'

/** From its start up to, but without, its end. */
export type Run = readonly [start: number, end: number]
export type Span = readonly [top: number, bottom: number, left: number, right: number]

/** In the view's own pixels. */
export interface SpreadShape extends Size {
  readonly left: boolean
  readonly right: boolean
  /** Rows in which something lies over the gutter. */
  readonly covered: readonly Run[]
  /** What else is there: a turning leaf, a menu over a missing page. */
  readonly spans: readonly Span[]
  /** False while a cover closes, and the coil would hang in the air. */
  readonly coilOnEmpty: boolean
}

const LIMITS = { side: 20_000, covered: 200, spans: 2000 }
/** A shape that is wider than its window by more was not measured in it. */
const MOST_OVERHANG = 1.02

/** What a view has sent, without entries that make no sense; null for a size that makes none. */
export function cleanSpreadShape(sent: Partial<Record<keyof SpreadShape, unknown>> | null): SpreadShape | null {
  const isSide = (side: unknown): side is number => typeof side === 'number' && side > 0 && side < LIMITS.side
  if (!sent || !isSide(sent.width) || !isSide(sent.height)) return null
  const rows = <Row>(list: unknown, length: number, most: number): Row[] =>
    (Array.isArray(list) ? list : [])
      .filter((row) => Array.isArray(row) && row.length === length && row.every(Number.isFinite))
      .slice(0, most)
  return {
    width: sent.width,
    height: sent.height,
    left: sent.left !== false,
    right: sent.right !== false,
    covered: rows<Run>(sent.covered, 2, LIMITS.covered),
    spans: rows<Span>(sent.spans, 4, LIMITS.spans),
    coilOnEmpty: sent.coilOnEmpty !== false,
  }
}

/** The shape for a window of that size, which it lags behind while that is resized; null when it does not fit there. */
export function shapeInWindow(shape: SpreadShape, { width, height }: Size): SpreadShape | null {
  const factor = height / Math.max(1, shape.height)
  if (shape.width * factor > width * MOST_OVERHANG) return null
  const scaled = <Row extends readonly number[]>(row: Row) => row.map((value) => value * factor) as unknown as Row
  return { ...shape, width, height, covered: shape.covered.map(scaled), spans: shape.spans.map(scaled) }
}

export interface RegionInput extends SpreadShape {
  /** Pixels of the answer for each pixel of the shape. */
  readonly scale?: number
  /** The radius of the outer corners. */
  readonly outer?: number
}

/** From top to bottom; rows that are alike make one rectangle. */
export function regionRects({
  left,
  right,
  covered,
  spans,
  coilOnEmpty,
  scale = 1,
  outer = 0,
  ...size
}: RegionInput): Rect[] {
  const whole = { width: Math.round(size.width), height: Math.round(size.height) }
  if (whole.width <= 0 || whole.height <= 0) return []
  const [width, height] = [Math.round(whole.width * scale), Math.round(whole.height * scale)]
  const halves = spreadHalves(whole)
  const [versoEnd, rectoStart] = [Math.round(halves.verso.width * scale), Math.round(halves.recto.x * scale)]
  const seen: Run = [!left && coilOnEmpty ? 0 : versoEnd, !right && coilOnEmpty ? width : rectoStart]
  const coil = coilHoleMap(halves, scale, seen)

  const more = new Map<number, Run[]>()
  const add = (top: number, bottom: number, runAt: (y: number) => Run) => {
    for (let y = Math.max(0, Math.floor(top * scale)); y < Math.min(height, Math.ceil(bottom * scale)); y++)
      more.set(y, [...(more.get(y) ?? []), runAt(y)])
  }
  const insetAt = (y: number) => cornerInset(Math.min(y + 0.5, height - y - 0.5), outer * scale)
  for (const [top, bottom] of covered) add(top, bottom, (y) => [insetAt(y), width - insetAt(y)])
  for (const [top, bottom, from, to] of spans)
    add(top, bottom, () => [Math.max(0, Math.floor(from * scale)), Math.min(width, Math.ceil(to * scale))])

  const rects: Rect[] = []
  let band: { top: number; runs: readonly Run[] } = { top: 0, runs: [] }
  const close = (bottom: number) => {
    for (const [start, end] of band.runs)
      rects.push({ x: start, y: band.top, width: end - start, height: bottom - band.top })
  }
  let wasPlain = false
  for (let y = 0; y < height; y++) {
    const inset = insetAt(y)
    // Most rows lie between two rings, and are like the one before.
    const isPlain = inset === 0 && !coil.has(y) && !more.has(y)
    if (isPlain && wasPlain) continue
    wasPlain = isPlain
    const pages: Run[] = [
      [inset, left ? versoEnd : 0],
      [rectoStart, right ? width - inset : 0],
    ]
    const runs = merged(pages.concat(coil.get(y) ?? [], more.get(y) ?? []))
    const same =
      runs.length === band.runs.length && runs.every(([a, b], at) => a === band.runs[at]![0] && b === band.runs[at]![1])
    if (same) continue
    close(y)
    band = { top: y, runs }
  }
  close(height)
  return rects
}

function cornerInset(fromEnd: number, radius: number): number {
  return fromEnd >= radius
    ? 0
    : Math.max(0, Math.ceil(radius - Math.sqrt(radius ** 2 - (radius - fromEnd) ** 2) - 0.35))
}

function merged(runs: Run[]): Run[] {
  const joined: Run[] = []
  for (const run of runs.sort((a, b) => a[0] - b[0])) {
    const last = joined.at(-1)
    if (run[1] <= run[0]) continue
    if (last && run[0] <= last[1]) joined[joined.length - 1] = [last[0], Math.max(last[1], run[1])]
    else joined.push(run)
  }
  return joined
}

const KEPT_MAPS = 4
const coilMaps = new Map<string, ReadonlyMap<number, readonly Run[]>>()

/** For each row of pixels, the runs of those columns within `seen` that a wire covers. A turn asks for it with every frame. */
export function coilHoleMap(
  { hinge, gutter, u }: SpreadHalves,
  scale: number,
  seen: Run,
): ReadonlyMap<number, readonly Run[]> {
  const key = [hinge, gutter, scale, ...seen].join()
  const kept = coilMaps.get(key)
  if (kept) return kept
  const radius = coilRadius(gutter, u) * scale
  const reach = (coilWireWidth(u) / 2 + 0.3) * scale
  const count = Math.max(64, Math.ceil((2 * Math.PI * radius) / 0.35))
  const loop = Array.from({ length: count }, (_, index): Point => {
    const angle = (2 * Math.PI * index) / count
    return { x: hinge * scale + radius * Math.cos(angle), y: COIL_GEOMETRY.oblique * radius * Math.sin(angle) }
  }).filter(({ x }) => x + reach > seen[0] && x - reach < seen[1])

  const map = new Map<number, Run[]>()
  for (const wire of coilWirePositions(SPREAD_RING_CENTERS, u * scale))
    for (const { x, y } of loop)
      for (let row = Math.ceil(wire + y - reach - 0.5); row + 0.5 <= wire + y + reach; row++) {
        const half = Math.sqrt(Math.max(0, reach ** 2 - (row + 0.5 - wire - y) ** 2))
        const [start, end] = [
          Math.max(seen[0], Math.ceil(x - half - 0.5)),
          Math.min(seen[1], Math.floor(x + half + 0.5)),
        ]
        if (end <= start) continue
        const runs = map.get(row)
        const last = runs?.at(-1)
        if (!runs) map.set(row, [[start, end]])
        else if (start > last![1] || end < last![0]) runs.push([start, end])
        else if (start < last![0] || end > last![1])
          runs[runs.length - 1] = [Math.min(start, last![0]), Math.max(end, last![1])]
      }
  if (coilMaps.size >= KEPT_MAPS) coilMaps.clear()
  coilMaps.set(key, map)
  return map
}
