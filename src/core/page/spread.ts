// Two daily pages side by side, with the gutter between them.
import { rectXYWH, type Rect, type Size } from '../base/rect.ts'
import { MIN_WINDOW_SIZE, PAGE_DESIGN_SIZE } from './sizes.ts'

const page = PAGE_DESIGN_SIZE.daily
export const SPREAD_GUTTER = 28
export const SPREAD_DESIGN_SIZE: Size = { width: 2 * page.width + SPREAD_GUTTER, height: page.height }
export const SPREAD_ASPECT = SPREAD_DESIGN_SIZE.width / SPREAD_DESIGN_SIZE.height

/** Both pages of a spread, measured from its corner. */
export interface SpreadHalves {
  readonly verso: Rect
  readonly recto: Rect
  /** Whole pixels between the pages. */
  readonly gutter: number
  /** The middle of the gutter. */
  readonly hinge: number
  /** Pixels for each unit of a page. */
  readonly u: number
}

const gutterFor = (share: number) => Math.max(2, Math.round(SPREAD_GUTTER * share))

export function spreadHalves({ width, height }: Size): SpreadHalves {
  const pageWidth = Math.floor((width - gutterFor(width / SPREAD_DESIGN_SIZE.width)) / 2)
  // An odd pixel goes to the gutter: both pages are equally wide.
  const gutter = width - 2 * pageWidth
  return {
    verso: rectXYWH(0, 0, pageWidth, Math.round(height)),
    recto: rectXYWH(pageWidth + gutter, 0, pageWidth, Math.round(height)),
    gutter,
    hinge: pageWidth + gutter / 2,
    u: pageWidth / page.width,
  }
}

/** The spread of two pages of that size. */
export function spreadSizeOf({ width, height }: Size): Size {
  return { width: Math.round(2 * width + gutterFor(width / page.width)), height: Math.round(height) }
}

export const spreadPageWidth = (spreadWidth: number) => (spreadWidth * page.width) / SPREAD_DESIGN_SIZE.width

/** Whether the area holds two pages that can still be written on. */
export function spreadFits({ width, height }: Size): boolean {
  return spreadPageWidth(Math.min(width, height * SPREAD_ASPECT)) >= MIN_WINDOW_SIZE.daily.width - 0.5
}
