// Where the boards, page blocks and wires of a layout lie, in the desk's frame.
import type { Rect, Size } from '../base/rect.ts'
import { BOOK3D_TUNING } from './decide.ts'
import { type BookLayout, bookThickness, holePositionsCm, layoutParts, layoutSizeCm } from './layouts.ts'
import { BOOK3D_SPEC } from './measures.ts'

const { book, rings } = BOOK3D_SPEC

/** Centimetres; y grows away from the viewer. */
export type DeskBounds = readonly [x0: number, y0: number, x1: number, y1: number]
/** Near left, near right, far right, far left. */
export type CornerRadii = readonly [number, number, number, number]

/** In the order of `DeskBounds`. */
const EDGES = ['left', 'bottom', 'right', 'top'] as const
export type BindingEdge = (typeof EDGES)[number]

export interface BookSide {
  readonly slot: 'verso' | 'recto'
  readonly page: DeskBounds
  readonly board: DeskBounds
  readonly radii: CornerRadii
  readonly binding: BindingEdge
  readonly thickness: ReturnType<typeof bookThickness>
  /** Its share of one picture of the whole layout, with v upwards. */
  readonly picture: DeskBounds
}

/** One for a single page; verso and recto for a spread, of whose block `share` lies on the verso's side. */
export function bookSides(layout: BookLayout, share: number = book.spread.leftShareDefault): BookSide[] {
  const { page: sheet, spread } = layoutParts(layout)
  const [w, h] = sheet.pageCm
  const [width, height] = layoutSizeCm(layout)
  const side = (slot: BookSide['slot'], x: number, y: number, binding: BindingEdge): BookSide => {
    const page: DeskBounds = [x, y, x + w, y + h]
    const reach = (edge: number) => {
      if (EDGES[edge] !== binding) return book.coverOverhangCm
      return spread ? spread.gutterCm / 2 : book.coverOverhangBindingCm
    }
    const radius = (...edges: BindingEdge[]) => (edges.includes(binding) ? 0 : book.coverCornerRadiusCm)
    return {
      slot,
      page,
      binding,
      board: [x - reach(0), y - reach(1), x + w + reach(2), y + h + reach(3)],
      radii: [radius('left', 'bottom'), radius('bottom', 'right'), radius('right', 'top'), radius('top', 'left')],
      thickness: bookThickness(layout, slot === 'verso' ? share : 1 - share),
      picture: [x / width + 0.5, y / height + 0.5, (x + w) / width + 0.5, (y + h) / height + 0.5],
    }
  }
  if (!spread) return [side('recto', -w / 2, -h / 2, sheet.bindingEdge)]
  const gap = spread.gutterCm / 2
  return spread.axis === 'x'
    ? [side('verso', -gap - w, -h / 2, 'right'), side('recto', gap, -h / 2, 'left')]
    : [side('verso', -w / 2, gap, 'bottom'), side('recto', -w / 2, -gap - h, 'top')]
}

/** The side on which a point of the desk lies. */
export function sideAt(sides: readonly BookSide[], x: number, y: number): BookSide {
  const [first, second] = sides as [BookSide, BookSide?]
  if (!second) return first
  return (first.binding === 'right' ? x < 0 : y > 0) ? first : second
}

export const unionBounds = (a: DeskBounds, b: DeskBounds): DeskBounds => [
  Math.min(a[0], b[0]),
  Math.min(a[1], b[1]),
  Math.max(a[2], b[2]),
  Math.max(a[3], b[3]),
]

export const grownBounds = ([x0, y0, x1, y1]: DeskBounds, by: number): DeskBounds => [
  x0 - by,
  y0 - by,
  x1 + by,
  y1 + by,
]
export const boundsSize = ([x0, y0, x1, y1]: DeskBounds): Size => ({ width: x1 - x0, height: y1 - y0 })
export const footprintOf = (sides: readonly BookSide[]): DeskBounds =>
  sides.map(({ board }) => board).reduce(unionBounds)
export const shadowBoundsOf = (footprint: DeskBounds): DeskBounds =>
  grownBounds(footprint, BOOK3D_TUNING.shadowMarginCm)

/** Where `bounds` lies on a picture of `whole`, whose top row is the far side. */
export function boundsToRect(bounds: DeskBounds, whole: DeskBounds, picture: Size): Rect {
  const [across, down] = [picture.width / (whole[2] - whole[0]), picture.height / (whole[3] - whole[1])]
  return {
    x: (bounds[0] - whole[0]) * across,
    y: (whole[3] - bounds[3]) * down,
    width: (bounds[2] - bounds[0]) * across,
    height: (bounds[3] - bounds[1]) * down,
  }
}

/** The strip under a spread's gutter, where no contact shadow may show. Null for a single page. */
export function hingeStrip(layout: BookLayout): DeskBounds | null {
  const { page, spread } = layoutParts(layout)
  if (!spread) return null
  const [across, along] = [spread.gutterCm / 2 + 0.15, Math.max(...page.pageCm) / 2]
  return spread.axis === 'x' ? [-across, -along, across, along] : [-along, -across, along, across]
}

/** Each wire is turned about z by `turn`, then moved. */
export function wirePlaces(layout: BookLayout): { x: number; y: number; turn: number }[] {
  const { page, spread, kind } = layoutParts(layout)
  const [w, h] = page.pageCm
  return holePositionsCm(page.holes).flatMap((along) =>
    [-rings.pairOffsetCm, rings.pairOffsetCm].map((offset) =>
      kind === 'daily'
        ? { x: spread ? 0 : -w / 2, y: h / 2 - along + offset, turn: 0 }
        : { x: -w / 2 + along + offset, y: spread ? 0 : h / 2, turn: spread ? Math.PI / 2 : -Math.PI / 2 },
    ),
  )
}

/** At `morph` 0 the board has lost its overhang and lies exactly under the page. Answers scale and shift for x and y. */
export function boardToPage({ board, page }: Pick<BookSide, 'board' | 'page'>, morph: number) {
  const k = 1 - morph
  const along = (axis: 0 | 1) => {
    const ratio = (page[axis + 2]! - page[axis]) / (board[axis + 2]! - board[axis])
    return { scale: 1 + k * (ratio - 1), shift: k * (page[axis] - board[axis] * ratio) }
  }
  return { x: along(0), y: along(1) }
}
