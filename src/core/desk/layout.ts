// Where paper and bars lie on the desk when the view is at rest, in pixels. The desk is painted for this alone.
import { type Rect, rectCentre, type Size, unionOfRects } from '../base/rect.ts'
import { DESK_VIEW } from './desk-view.ts'
import type { DeskPlace } from './scene-pictures.ts'

export interface DeskLayout extends Size {
  readonly insets: { readonly top: number; readonly right: number; readonly bottom: number; readonly left: number }
  /** With its rings. */
  readonly paper: readonly Rect[]
  readonly bars: readonly Rect[]
  readonly book?: Rect
  readonly pageH?: number
}

export interface DeskBook {
  readonly book: Rect
  readonly pageH: number
}

const tenths = (...values: number[]) => values.map((value) => Math.round(value * 10) / 10).join()
export const rectKey = ({ x, y, width, height }: Rect): string => tenths(x, y, width, height)

export function deskLayoutKey({ width, height, insets, paper, bars, book, pageH }: DeskLayout): string {
  const edges = tenths(insets.top, insets.right, insets.bottom, insets.left)
  const rects = [paper, bars, book ? [book] : []].map((list) => list.map(rectKey).join(';'))
  return [`${tenths(width)}x${tenths(height)}`, edges, ...rects, pageH === undefined ? '' : tenths(pageH)].join('|')
}

export function deskBookRect({ paper, book = unionOfRects(paper), pageH = book.height }: DeskLayout): DeskBook {
  return { book, pageH }
}

/** False while the window has no size yet, or no room for a page. */
export function hasDesk(layout: DeskLayout): boolean {
  const { book, pageH } = deskBookRect(layout)
  return [layout.width, layout.height, book.width, book.height, pageH].every((size) => size > 0 && size < Infinity)
}

export function deskPlaceOf({ book, pageH }: DeskBook): DeskPlace {
  const { x, y } = rectCentre(book)
  return { cx: x, cy: y, k: pageH / DESK_VIEW.pageCm }
}
