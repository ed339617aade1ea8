// What is cut out of a window where the desktop cannot shine through it, as rectangles in its own pixels.
import type { Rect, Size } from '../base/rect.ts'
import { RING_HOLES, RING_STYLE, ringSideOf } from '../page/rings.ts'
import type { PageKind } from '../records/types.ts'

/** Of a window that has asked for round corners. */
export const WINDOW_CORNER_RADIUS = 4

/** A card with round corners that lies in its window. */
export function cardRegion({ x, y, width, height }: Rect, radius: number): Rect[] {
  const r = Math.min(Math.round(radius), Math.floor(height / 2), Math.floor(width / 2))
  const rows: Rect[] = []
  for (let row = 0; row < r; row++) {
    const inset = Math.round(r - Math.sqrt(r * r - (r - row - 0.5) ** 2))
    const part = { x: x + inset, width: width - 2 * inset, height: 1 }
    rows.push({ ...part, y: y + row }, { ...part, y: y + height - 1 - row })
  }
  rows.push({ x, y: y + r, width, height: height - 2 * r })
  return rows
}

export interface RingsOutline {
  readonly kind: PageKind
  /** Pixels for each unit of the page. */
  readonly u: number
  /** From the window's outer edge to the page, and from its start to that of the page. */
  readonly outside: number
  readonly along: number
}

/**
 * Nothing but the wires: both strands of each loop and the curve that joins them, row by row. Rows are pixels of the device: a strand
 * is hardly thicker than one, and would fall between those of the desktop.
 */
export function ringsRegion({ kind, u, outside, along }: RingsOutline, { width, height }: Size, scale: number): Rect[] {
  const upright = ringSideOf(kind) === 'left'
  const { tip, rr, wire, twin } = RING_STYLE
  const unit = u * scale
  const outer = (rr + wire / 2) * unit
  const inner = (rr - wire / 2) * unit
  const edge = outside * scale
  const turn = edge + (tip + rr) * unit
  const [most, across] = upright ? [height * scale, width * scale] : [width * scale, height * scale]
  const thick = 1 / scale
  const parts: Rect[] = []
  for (const hole of RING_HOLES.holes(kind))
    for (const side of [-1, 1]) {
      const middle =
        along * scale + (upright ? hole.y + hole.height / 2 : hole.x + hole.width / 2) * unit + side * twin * unit
      /** A thin strand may reach the middle of no row. */
      const strands = [middle - rr * unit, middle + rr * unit].map(Math.floor)
      for (let row = Math.floor(middle - outer); row < middle + outer; row++) {
        const isMiddle = strands.includes(row)
        const off = Math.abs(row + 0.5 - middle)
        if (off >= outer && !isMiddle) continue
        const from = Math.round(turn - Math.sqrt(Math.max(0, outer * outer - off * off)))
        const isCurve = off < inner && !isMiddle
        const to = isCurve ? Math.round(turn - Math.sqrt(inner * inner - off * off)) : Math.ceil(edge)
        const [start, length] = [Math.max(0, from), Math.max(1, to - from)]
        if (row < 0 || row >= most || start >= across) continue
        const [at, begin, long] = [row / scale, start / scale, length / scale]
        parts.push(
          upright ? { x: begin, y: at, width: long, height: thick } : { x: at, y: begin, width: thick, height: long },
        )
      }
    }
  return parts
}
