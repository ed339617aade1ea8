// What the forms of inserted pages are put together from: ruled lines, and the layouts that drawings need too.

import { rectXYWH } from '../base/rect.ts'
import { DailyPageGeometry as P } from '../daily/layout.ts'
import {
  INSERT_BODY_LEFT as left,
  INSERT_BODY_WIDTH as width,
  INSERT_PAGE_METRICS as M,
  lineFontSize,
  tidyRegion,
  type WritingRegion,
} from '../page/regions.ts'

const { pitch } = M
export const BODY_LINES = Math.floor((M.bodyBottom - M.bodyTop) / pitch)

export const CORNELL_BODY = { bodyTop: 290, rows: 15, cueX: 405.4, sumTop: 1480, sumRows: 5 } as const

/** The grid of a month plan and its memo lines. */
export const MONTH_PLAN_GRID = { top: 340, bottom: 1690, memoTop: 1728, memoPitch: 38 } as const

/** Lines over the whole width at the standard pitch. */
export const lines = (field: string, top: number, count: number, more: Partial<WritingRegion> = {}): WritingRegion => ({
  field,
  mode: 'sit',
  top,
  pitch,
  count,
  left,
  width,
  fs: lineFontSize(more.pitch ?? pitch),
  ...more,
})

/** The column of check boxes before a list. */
export const checkList = { oneLinePerRow: true, box: { cx: 87.4, size: 40 }, mediumEvery: 5 } as const

/** The written columns of a day in the household ledger. */
export const LEDGER_DAY_REGIONS: readonly WritingRegion[] = [
  ...[
    { field: 'li', from: 165, to: 770, inset: 12 },
    { field: 'lc', from: 770, to: 975, inset: 12 },
    { field: 'la', from: 975, to: M.right, inset: 8, align: 'r' as const },
  ].map(({ field, from, to, inset, align }) =>
    lines(field, P.gridTop, 12, {
      left: from + 12,
      width: to - inset - from - 12,
      fs: 44,
      oneLinePerRow: true,
      ...(align && { align }),
    }),
  ),
  lines('text', P.lineY(15), 4, { left: 668, width: M.right - 12 - 668, fs: 42 }),
]

/** A day of a month plan whose grid has that many weeks; days count from its first cell. */
export function monthPlanCellRegion(weeks: number, day: number): WritingRegion {
  const cellWidth = (M.right - M.left) / 7
  const cellHeight = (MONTH_PLAN_GRID.bottom - MONTH_PLAN_GRID.top) / weeks
  const x = M.left + (day % 7) * cellWidth
  const y = MONTH_PLAN_GRID.top + Math.floor(day / 7) * cellHeight
  const rowPitch = Math.min(64, (cellHeight - 52) / 2)
  return tidyRegion({
    field: 'c',
    mode: 'centre',
    top: y + 44,
    pitch: rowPitch,
    count: 2,
    left: x + 6,
    width: cellWidth - 14,
    fs: Math.min(30, rowPitch * 0.62),
    cell: rectXYWH(x, y, cellWidth, cellHeight),
  })
}
