// The outlines of placed markers: the line from a marker's badge to its end, and the frame around the cells of a sleep.

import { SLOT_COUNT } from '../records/day.ts'
import { type SlotRange, standardClock, type TimetableClock } from './clock.ts'
import { SLOTS_PER_HOUR, type SlotCellStyle } from './slots.ts'

/** Across in columns or page units, down in rows or page units. */
export type GridPoint = readonly [x: number, y: number]

export interface CellSize {
  readonly cellW: number
  readonly rowH: number
}

const places = (value: number, decimals: number) => {
  const factor = 10 ** decimals
  return Math.round(value * factor) / factor || 0
}
const at = (x: number, y: number) => `${places(x, 2)} ${places(y, 2)}`

/** For each hour row that the span touches: where it stands on the page and which columns belong to it. */
function rowsOfSpan([start, end]: SlotRange, clock: TimetableClock) {
  const [first, last] = [Math.trunc(start / SLOTS_PER_HOUR), Math.trunc(end / SLOTS_PER_HOUR)]
  return Array.from({ length: last - first + 1 }, (_, index) => ({
    row: clock.displayRow(first + index),
    from: index === 0 ? start % SLOTS_PER_HOUR : 0,
    to: first + index === last ? end % SLOTS_PER_HOUR : SLOTS_PER_HOUR - 1,
    isFirst: index === 0,
    isLast: first + index === last,
  }))
}

/** A part of an hour's row, in page units. */
export interface RowStretch {
  readonly row: number
  readonly x: number
  readonly end: number
}

/** What others leave free of a stretch, from left to right. */
export function freeStretches({ row, x, end }: RowStretch, taken: readonly RowStretch[]): RowStretch[] {
  const free: RowStretch[] = []
  let from = x
  const inTheWay = taken.filter((other) => other.row === row && other.end > x && other.x < end)
  for (const other of inTheWay.toSorted((a, b) => a.x - b.x)) {
    if (other.x > from) free.push({ row, x: from, end: other.x })
    from = Math.max(from, other.end)
  }
  return from < end ? [...free, { row, x: from, end }] : free
}

/**
 * An arrow through the rows of a marker. It turns down at the end of a row and comes down into the next one. Where words stand it is
 * broken off, so that it does not strike them through.
 */
export function markerSpanPath(
  span: SlotRange,
  { cellW, rowH }: CellSize,
  style: SlotCellStyle,
  clock: TimetableClock = standardClock,
  words: readonly RowStretch[] = [],
): { line: string; hooks: string } {
  let [line, hooks] = ['', '']
  if (span[1] <= span[0]) return { line, hooks }
  const turn = 0.28 * rowH
  for (const { row, from, to, isFirst, isLast } of rowsOfSpan(span, clock)) {
    const y = (row + 0.5) * rowH
    const x0 = isFirst ? (from + 0.5) * cellW + 0.62 * style.icon : 0.12 * cellW
    const x1 = isLast ? (to + 1) * cellW - 1.5 * style.lineWidth : (SLOTS_PER_HOUR - 0.12) * cellW
    if (x1 - x0 <= style.shortest) continue
    const free = freeStretches({ row, x: x0, end: x1 }, words)
    // What is left between two words would read as a dash.
    const drawn = free.filter(({ x, end }) => end - x > style.arrowHead / (isLast && end === x1 ? 2 : 1))
    for (const { x, end } of drawn) line += `M${at(x, y)}L${at(end, y)}`
    if (!isFirst && drawn[0]?.x === x0) hooks += `M${at(x0, y - turn)}L${at(x0, y)}`
    if (drawn.at(-1)?.end !== x1) continue
    const head = style.arrowHead
    hooks += isLast
      ? `M${at(x1 - head, y - 0.62 * head)}L${at(x1, y)}L${at(x1 - head, y + 0.62 * head)}`
      : `M${at(x1, y)}L${at(x1, y + turn)}`
  }
  return { line, hooks }
}

/** The parts of a marker that no words may take: its badge, and both ends of its line in each row. */
export function markerEnds(
  span: SlotRange,
  isSleep: boolean,
  { cellW, rowH }: CellSize,
  style: SlotCellStyle,
  clock: TimetableClock = standardClock,
): RowStretch[] {
  const edge = isSleep ? 2 * style.pad + style.lineWidth : 0.12 * cellW + style.lineWidth
  const badge = style.icon / 2
  const ends = rowsOfSpan(span, clock).flatMap(({ row, from, to, isFirst, isLast }): RowStretch[] => {
    const hasBadge = isFirst && !isSleep
    const start = { row, x: from * cellW, end: hasBadge ? (from + 0.5) * cellW + badge : from * cellW + edge }
    const right = (to + 1) * cellW
    const isAlone = hasBadge && isLast && from === to
    return isAlone
      ? [start]
      : [start, { row, x: right - (isLast && !isSleep ? 1.5 * style.arrowHead : edge), end: right }]
  })
  if (!isSleep) return ends
  const [x, y] = sleepFrameGeometry(span, clock).pillow
  const rows = [...new Set([Math.floor(y - badge / rowH), Math.floor(y + badge / rowH)])]
  return [...ends, ...rows.map((row) => ({ row, x: x * cellW - badge, end: x * cellW + badge }))]
}

/** The dashed line under the cells that a stroke will give a note or a marker. */
export function pendingSpanPath(
  span: SlotRange,
  { cellW, rowH }: CellSize,
  { pendingPad }: SlotCellStyle,
  clock: TimetableClock = standardClock,
): string {
  return rowsOfSpan(span, clock)
    .map(({ row, from, to }) => {
      const y = (row + 0.86) * rowH
      return `M${at(from * cellW + pendingPad, y)}L${at((to + 1) * cellW - pendingPad, y)}`
    })
    .join('')
}

// Sleep

export interface GridLoop {
  /** Clockwise from the upper left corner, in columns and rows. */
  readonly points: readonly GridPoint[]
  /** For the edge that begins at each point: the sleep goes on in the neighbouring day. */
  readonly open: readonly boolean[]
}

export interface SleepFrameGeometry {
  readonly loops: readonly GridLoop[]
  readonly pillow: GridPoint
}

export function sleepFrameGeometry(span: SlotRange, clock: TimetableClock = standardClock): SleepFrameGeometry {
  const runs = clock.displayPieces(span)
  const loops = runs.flatMap(([lo, hi]) => {
    const top = clock.storedSlot(lo) === 0 ? Math.trunc(lo / SLOTS_PER_HOUR) : null
    const bottom = clock.storedSlot(hi) === SLOT_COUNT - 1 ? Math.trunc(hi / SLOTS_PER_HOUR) + 1 : null
    return cellLoops(lo, hi).map((points): GridLoop => {
      const open = points.map(([, y], index) => {
        const [, next] = points[(index + 1) % points.length]!
        return y === next && (y === top || y === bottom)
      })
      return { points, open }
    })
  })
  const longest = runs.reduce((best, run) => (run[1] - run[0] > best[1] - best[0] ? run : best))
  return { loops, pillow: pillowOf(longest) }
}

/** The outlines of a run of cells: two where its last row ends before its first one begins. */
export function cellLoops(lo: number, hi: number): GridPoint[][] {
  const [c0, r0] = [lo % SLOTS_PER_HOUR, Math.trunc(lo / SLOTS_PER_HOUR)]
  const [c1, r1] = [hi % SLOTS_PER_HOUR, Math.trunc(hi / SLOTS_PER_HOUR)]
  const box = (x0: number, y0: number, x1: number): GridPoint[] => [
    [x0, y0],
    [x1, y0],
    [x1, y0 + 1],
    [x0, y0 + 1],
  ]
  if (r0 === r1) return [box(c0, r0, c1 + 1)]
  if (r1 === r0 + 1 && c1 + 1 <= c0) return [box(c0, r0, 6), box(0, r1, c1 + 1)]
  const around: GridPoint[] = [
    [c0, r0],
    [6, r0],
    [6, r1],
    [c1 + 1, r1],
    [c1 + 1, r1 + 1],
    [0, r1 + 1],
    [0, r0 + 1],
    [c0, r0 + 1],
  ]
  return [simplifyLoop(around)]
}

/** Without points that lie on a straight edge. */
function simplifyLoop(points: readonly GridPoint[]): GridPoint[] {
  const loop = points.filter(([x, y], index) => {
    const [px, py] = points.at(index - 1)!
    return x !== px || y !== py
  })
  for (;;) {
    const spare = loop.findIndex(([x, y], index) => {
      const [px, py] = loop.at(index - 1)!
      const [nx, ny] = loop[(index + 1) % loop.length]!
      return (x === px && x === nx) || (y === py && y === ny)
    })
    if (spare < 0 || loop.length <= 2) return loop
    loop.splice(spare, 1)
  }
}

/** The middle of the cells, or the nearest cell where that lies outside of them. */
function pillowOf([lo, hi]: SlotRange): GridPoint {
  const centres = Array.from({ length: hi - lo + 1 }, (_, index): GridPoint => {
    const slot = lo + index
    return [(slot % SLOTS_PER_HOUR) + 0.5, Math.trunc(slot / SLOTS_PER_HOUR) + 0.5]
  })
  const mean = (axis: 0 | 1) => places(centres.reduce((sum, point) => sum + point[axis], 0) / centres.length, 6)
  const [x, y] = [mean(0), mean(1)]
  const under = Math.min(Math.floor(y), 23) * SLOTS_PER_HOUR + Math.min(Math.floor(x), 5)
  if (lo <= under && under <= hi) return [x, y]
  const far = ([cx, cy]: GridPoint) => (cx - x) ** 2 + (cy - y) ** 2
  return centres.reduce((best, point) => (far(point) < far(best) - 1e-9 ? point : best))
}

/** The loop with every edge moved inwards. */
export function insetLoop(points: readonly GridPoint[], by: number): GridPoint[] {
  const inward = ([x0, y0]: GridPoint, [x1, y1]: GridPoint): GridPoint => [-Math.sign(y1 - y0), Math.sign(x1 - x0)]
  return points.map((point, index) => {
    const before = inward(points.at(index - 1)!, point)
    const after = inward(point, points[(index + 1) % points.length]!)
    return [places(point[0] + by * (before[0] + after[0]), 6), places(point[1] + by * (before[1] + after[1]), 6)]
  })
}

/** The drawn frame: solid edges, and dashed ones where the sleep goes on. */
export function sleepFramePaths(
  { loops }: SleepFrameGeometry,
  { cellW, rowH }: CellSize,
  { lineWidth, pad }: SlotCellStyle,
): { solid: string; open: string } {
  const paths = { solid: '', open: '' }
  for (const { points, open } of loops) {
    const corners = insetLoop(
      points.map(([x, y]) => [x * cellW, y * rowH]),
      lineWidth / 2 + pad,
    )
    corners.forEach((from, index) => {
      const to = corners[(index + 1) % corners.length]!
      paths[open[index] ? 'open' : 'solid'] += `M${at(...from)}L${at(...to)}`
    })
  }
  return paths
}
