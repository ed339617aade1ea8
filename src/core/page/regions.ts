// Where text is written on inserted pages and pads. The same region draws the ruled lines, lays out the text and tells on which line a
// press or a caret falls.

import type { Rect } from '../base/rect.ts'

export interface WritingRegion {
  /** The stored field that the region writes. */
  readonly field: string
  /** On ruled lines, in the middle of rows, or anywhere in a rectangle. */
  readonly mode: 'sit' | 'centre' | 'free'
  /** The top of the first row. */
  readonly top: number
  readonly pitch: number
  readonly count: number
  readonly left: number
  readonly width: number
  readonly fs: number
  /** How a caret or text box snaps on a pad. */
  readonly snap?: 'line' | 'grid' | 'none'
  /** A squared region: where it begins, the side of a square, and the squares that may be used. */
  readonly grid?: SquaredGrid
  /** Each row is an item of a list. */
  readonly oneLinePerRow?: true
  /** A column of check boxes. */
  readonly box?: { readonly cx: number; readonly size: number }
  /** Every so many rules is drawn darker. */
  readonly mediumEvery?: number
  readonly tapMakesBox?: true
  /** "w/": the text belongs to the week and not to the page. */
  readonly record?: 'w/'
  readonly maxChars?: number
  readonly align?: 'c' | 'r'
  /** The cell or row that the region lies in, with the boxes and labels beside it: a press on those begins to write, too. */
  readonly cell?: Rect
  readonly rect?: Rect
}

export interface SquaredGrid {
  readonly x0: number
  readonly y0: number
  readonly cell: number
  readonly cols: number
  readonly rows: number
  readonly first: number
  readonly last: number
}

export const INSERT_PAGE_METRICS = {
  left: 55.4,
  right: 1226.99,
  headRuleY: 92,
  titleTop: 130,
  titleRuleY: 226,
  bodyTop: 268,
  bodyBottom: 1880,
  pitch: 76.12,
  grid: 50.3,
  /** The smallest size that is written in. */
  hand: 40,
} as const

const M = INSERT_PAGE_METRICS
export const INSERT_BODY_LEFT = M.left + 8
export const INSERT_BODY_WIDTH = M.right - M.left - 16

const gridColumns = Math.floor((M.right - M.left) / M.grid + 1e-9)

/** The squares of a squared note, centred between the margins. */
export const INSERT_GRID: SquaredGrid = {
  x0: M.left + (M.right - M.left - gridColumns * M.grid) / 2,
  y0: M.bodyTop,
  cell: M.grid,
  cols: gridColumns,
  rows: Math.floor((M.bodyBottom - M.bodyTop) / M.grid + 1e-9),
  first: 0,
  last: gridColumns,
}

/** Text on ruled lines is as large as its rows allow. */
export function lineFontSize(pitch: number, smallest: number = M.hand): number {
  return Math.max(smallest, Math.round(0.66 * pitch))
}

export const INSERT_TITLE_REGION = {
  field: 'title',
  left: M.left + 140,
  width: M.right - M.left - 150,
  maxLines: 2,
  maxChars: 40,
  one: { mode: 'sit', top: 92, pitch: 134, count: 1, fs: 80, smallest: 60, step: 0.5 },
  two: { mode: 'sit', top: 92, pitch: 67, count: 2, fs: 48 },
  minScale: 0.6,
  scaleStep: 0.05,
} as const

export interface TitleFit {
  readonly mode: 'one' | 'two'
  readonly fs: number
  readonly placeholder?: true
  /** Even the smallest size takes more than two lines. */
  readonly ellipsis?: true
}

/** The size of a page's title. `width` is its width at size 80; `linesAt` counts its lines at a size. */
export function fitTitle(text: string, width: number, linesAt: (size: number) => number): TitleFit {
  const T = INSERT_TITLE_REGION
  if (!text) return { mode: 'one', fs: T.one.fs, placeholder: true }
  if (!/[\r\n]/.test(text)) {
    if (width <= T.width) return { mode: 'one', fs: T.one.fs }
    const fs = Math.floor((T.width * T.one.fs) / width / T.one.step) * T.one.step
    if (fs >= T.one.smallest) return { mode: 'one', fs }
  }
  const steps = Math.round((1 - T.minScale) / T.scaleStep)
  for (let step = 0; step <= steps; step++) {
    const fs = thousandths(T.two.fs * thousandths(1 - T.scaleStep * step))
    if (linesAt(fs) <= T.maxLines) return { mode: 'two', fs }
  }
  return { mode: 'two', fs: thousandths(T.two.fs * T.minScale), ellipsis: true }
}

/** Three decimals, halves upwards, never a negative zero. */
export const thousandths = (value: number) => Math.floor(value * 1000 + 0.5) / 1000 + 0

/** The region with all its numbers kept to three decimals. */
export function tidyRegion(region: WritingRegion): WritingRegion {
  return tidy(region) as WritingRegion
}

function tidy(value: unknown): unknown {
  if (typeof value === 'number') return thousandths(value)
  if (typeof value !== 'object' || value === null) return value
  return Object.fromEntries(Object.entries(value).map(([name, inner]) => [name, tidy(inner)]))
}
