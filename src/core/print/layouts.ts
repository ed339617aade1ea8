// The four ways of laying pages onto A4 sheets. Lengths are points.
import { type Rect, rectXYWH, type Size } from '../base/rect.ts'
import { PAGE_DESIGN_SIZE } from '../page/sizes.ts'
import type { PageKind } from '../records/types.ts'

export const PRINT_LAYOUTS = ['dailyA4', 'dailyHalf', 'weekly', 'monthly'] as const
export type PrintLayout = (typeof PRINT_LAYOUTS)[number]
export type DailyLayout = Exclude<PrintLayout, PageKind>
/** As they are offered. */
export const PAPERS: readonly DailyLayout[] = ['dailyHalf', 'dailyA4']

export const A4_SHEET: Size = { width: 595.28, height: 841.89 }
export const PX_PER_PT = 96 / 72
/** Few printers reach further out. */
const MARGIN = 16

export const isPrintLayout = (value: unknown): value is PrintLayout => PRINT_LAYOUTS.includes(value as PrintLayout)
export const isLandscapeLayout = (layout: PrintLayout): boolean => layout !== 'dailyA4'
export const pagesPerSheet = (layout: PrintLayout): number => (layout === 'dailyHalf' ? 2 : 1)
export const sheetCountOf = (layout: PrintLayout, pages: number): number => Math.ceil(pages / pagesPerSheet(layout))
export const layoutKindOf = (layout: PrintLayout): PageKind =>
  layout === 'weekly' || layout === 'monthly' ? layout : 'daily'
export const printLayoutOf = (kind: PageKind, paper: DailyLayout): PrintLayout => (kind === 'daily' ? paper : kind)

export function sheetSizeOf(layout: PrintLayout): Size {
  return isLandscapeLayout(layout) ? { width: A4_SHEET.height, height: A4_SHEET.width } : A4_SHEET
}

/** The room of the page at a position of the sheet; 0 is the left one. */
export function pageFrameOf(layout: PrintLayout, position: number): Rect {
  const { width, height } = sheetSizeOf(layout)
  const share = width / pagesPerSheet(layout)
  return rectXYWH(position * share + MARGIN, MARGIN, share - 2 * MARGIN, height - 2 * MARGIN)
}

export function fitPageInFrame(kind: PageKind, frame: Rect): Rect & { readonly scale: number } {
  const page = PAGE_DESIGN_SIZE[kind]
  const scale = Math.min(frame.width / page.width, frame.height / page.height)
  const [width, height] = [page.width * scale, page.height * scale]
  return { x: frame.x + (frame.width - width) / 2, y: frame.y + (frame.height - height) / 2, width, height, scale }
}

/** The dashed line between the halves of a sheet, and a tick at each of its ends, as path data. */
export function cutLineGeometry({ width, height }: Size): { readonly dashed: string; readonly ticks: string } {
  const x = width / 2
  return { dashed: `M${x} ${height - 6}V6`, ticks: `M${x} ${height - 8}V${height}M${x} 0V8` }
}
