// The four ways in which the 3D book lies open, their sizes, and which of them a view of the paper is.
import type { Rect, Size } from '../base/rect.ts'
import { BOOK3D_SPEC } from './measures.ts'

const { layouts, book } = BOOK3D_SPEC

export type BookLayout = keyof typeof layouts

/** Which halves of a view of two pages show a live page. */
export interface OpenBookSides {
  readonly verso: boolean
  readonly recto: boolean
}

export interface BookPlacing {
  readonly layout: BookLayout
  /** The share of the paper's rectangle that the book covers; null for all of it. */
  readonly unit: Rect | null
  /** Turned by half a turn, so that its binding lies along a verso's inner edge. */
  readonly back: boolean
}

export function layoutParts(layout: BookLayout) {
  const spread = layout === 'dailySpread' || layout === 'weeklySpread' ? layouts[layout] : null
  const kind = spread?.page ?? (layout as 'daily' | 'weekly')
  return { page: layouts[kind], spread, kind }
}

export function layoutSizeCm(layout: BookLayout): [width: number, height: number] {
  const { page, spread } = layoutParts(layout)
  const [width, height] = page.pageCm
  if (!spread) return [width, height]
  return spread.axis === 'x' ? [2 * width + spread.gutterCm, height] : [width, 2 * height + spread.gutterCm]
}

/** The two layouts of a pair are each other's transpose, so the nearer shape changes at the square. */
export function layoutForAspect({ width, height }: Size, spread: boolean): BookLayout {
  if (spread) return width >= height ? 'dailySpread' : 'weeklySpread'
  return width > height ? 'weekly' : 'daily'
}

export function bookLayoutFor(rect: Size, sides?: OpenBookSides | null): BookPlacing {
  const layout = layoutForAspect(rect, Boolean(sides))
  if (!sides || sides.verso === sides.recto) return { layout, unit: null, back: false }
  const { page, spread, kind } = layoutParts(layout)
  const axis = spread!.axis === 'x' ? 0 : 1
  const share = page.pageCm[axis] / layoutSizeCm(layout)[axis]
  const start = sides.recto ? 1 - share : 0
  const unit = axis === 0 ? { x: start, y: 0, width: share, height: 1 } : { x: 0, y: start, width: 1, height: share }
  return { layout: kind, unit, back: sides.verso }
}

export function spreadUnitRect(rect: Rect, { unit }: Pick<BookPlacing, 'unit'>): Rect {
  if (!unit) return rect
  return {
    x: rect.x + unit.x * rect.width,
    y: rect.y + unit.y * rect.height,
    width: unit.width * rect.width,
    height: unit.height * rect.height,
  }
}

/** Pixels for each centimetre when the layout fills this height. */
export const layoutScale = (layout: BookLayout, height: number): number => height / layoutSizeCm(layout)[1]

/** `share`: how much of the page block lies on the side of a spread that is asked for. */
export function bookThickness(layout: BookLayout, share: number = book.spread.leftShareDefault) {
  const board = book.coverBoardCm
  if (!layoutParts(layout).spread) return { board, boards: 2, block: book.pageBlockCm, top: book.stackCm }
  const block = Math.max(book.spread.minSideCm, book.pageBlockCm * share)
  return { board, boards: 1, block, top: board + block }
}

export function holePositionsCm(holes: { count: number; firstCm: number; pitchCm: number }): number[] {
  return Array.from({ length: holes.count }, (_, index) => holes.firstCm + index * holes.pitchCm)
}
