// The punched holes along the bound edge and the wire rings that run through them.

import type { PageKind } from '../records/types.ts'
import { rectXYWH, type Rect } from '../base/rect.ts'
import { bindingEdgeOf, PAGE_DESIGN_SIZE } from './sizes.ts'

function holesOf(kind: PageKind): readonly Rect[] {
  const side = bindingEdgeOf(kind) === 'leading'
  const [first, step, last] = side ? [120, 94.5, 1890] : [170, 41.5, 1965]
  const count = Math.floor((last - first) / step + 1e-9) + 1
  return Array.from({ length: count }, (_, index) => {
    const centre = first + index * step
    return side ? rectXYWH(9, centre - 8, 12, 16) : rectXYWH(centre - 8, 9, 16, 12)
  })
}

const holes: Readonly<Record<PageKind, readonly Rect[]>> = {
  daily: holesOf('daily'),
  weekly: holesOf('weekly'),
  monthly: holesOf('monthly'),
}

export const RING_HOLES = {
  holes: (kind: PageKind) => holes[kind],
  holeFill: 'rgba(78, 80, 87, 0.85)',
  holeStroke: 'rgba(0, 0, 0, 0.07)',
  holeRadius: 3,
}

/** The front of a leaf, or its back, where the holes lie mirrored. */
export type PageSide = 'recto' | 'verso'

export function ringHolesFor(kind: PageKind, side: PageSide): readonly Rect[] {
  if (side === 'recto') return holes[kind]
  const page = PAGE_DESIGN_SIZE[kind]
  return holes[kind].map((hole) =>
    bindingEdgeOf(kind) === 'top'
      ? { ...hole, y: page.height - hole.y - hole.height }
      : { ...hole, x: page.width - hole.x - hole.width },
  )
}

/** In design units. Depths count from the bound edge; negative ones lie outside the page. */
export const RING_STYLE = {
  /** The outermost point of the loop. */
  tip: -29,
  /** Half the height of the loop. */
  rr: 4.4,
  wire: 2.9,
  /** Each ring is two wires, this far from the middle of the hole. */
  twin: 4.8,
  dark: '#5E6168',
  mid: '#A9ACB3',
  light: '#F4F5F7',
  shadowBlur: 1.6,
  shadowLeading: { x: 1.2, y: 2.2 },
  shadowTop: { x: 1.8, y: 1.4 },
  shadowAlpha: 0.28,
}

/** How far the rings reach beyond the bound edge and over the paper. */
export const RINGS_OUTSIDE = 38
export const RINGS_INSIDE = 36

export type RingSide = 'left' | 'top'

export function ringSideOf(kind: PageKind): RingSide {
  return bindingEdgeOf(kind) === 'leading' ? 'left' : 'top'
}

/** Whole pixels; a product that is whole but for rounding noise is not raised. */
const wholePixels = (value: number) => Math.ceil(value - 1e-9)

/** The strips that the rings need beside and over a page shown `width` pixels wide. */
export function ringStripWidths(kind: PageKind, width: number): { u: number; outside: number; inside: number } {
  const u = width / PAGE_DESIGN_SIZE[kind].width
  return { u, outside: wholePixels(RINGS_OUTSIDE * u), inside: wholePixels(RINGS_INSIDE * u) }
}

export function ringStripRect(page: Rect, kind: PageKind): Rect {
  const { outside, inside } = ringStripWidths(kind, page.width)
  return ringSideOf(kind) === 'left'
    ? rectXYWH(page.x - outside, page.y, outside + inside, page.height)
    : rectXYWH(page.x, page.y - outside, page.width, outside + inside)
}

export interface WirePaths {
  /** Leaves the edge, goes out and curls round. */
  readonly back: string
  /** Comes back over the edge into the hole. */
  readonly front: string
  readonly highlight: string
}

/** One of the two wires through a hole, as path data in design units. */
export function ringWirePaths(kind: PageKind, hole: Rect, twin: -1 | 1): WirePaths {
  const leading = bindingEdgeOf(kind) === 'leading'
  const { tip, rr, wire, twin: offset } = RING_STYLE
  const depth = leading ? hole.x + hole.width / 2 : hole.y + hole.height / 2
  const along = (leading ? hole.y + hole.height / 2 : hole.x + hole.width / 2) + twin * offset
  const point = (d: number, a: number) => (leading ? `${d} ${a}` : `${a} ${d}`)
  const end = along + 0.35 * rr
  const loop = tip - 0.36 * rr
  const shine = 0.18 * wire
  return {
    back:
      `M${point(0, along - rr)}L${point(tip + rr, along - rr)}` +
      `C${point(loop, along - rr)} ${point(loop, along + rr)} ${point(tip + rr, along + rr)}`,
    front: `M${point(tip + rr, along + rr)}L${point(depth - 1, end)}`,
    highlight: `M${point(tip + rr + 1, along + rr - shine)}L${point(depth - 3, end - shine)}`,
  }
}
