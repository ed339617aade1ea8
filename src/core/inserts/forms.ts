// The writing regions of each kind of inserted page.

import { DailyPageGeometry as P } from '../daily/layout.ts'
import { rectXYWH } from '../base/rect.ts'
import {
  INSERT_BODY_LEFT as left,
  INSERT_BODY_WIDTH as width,
  INSERT_GRID,
  INSERT_PAGE_METRICS as M,
  INSERT_TITLE_REGION,
  lineFontSize,
  tidyRegion,
  type WritingRegion,
} from '../page/regions.ts'

export interface PageForm {
  readonly kind: string
  /** Notes are lined, squared or blank. */
  readonly look?: 'line' | 'grid' | 'blank'
  readonly title?: typeof INSERT_TITLE_REGION
  readonly regions: readonly WritingRegion[]
}

const { pitch } = M
const bodyLines = Math.floor((M.bodyBottom - M.bodyTop) / pitch)
const listRows = 22

export const CORNELL_BODY = { bodyTop: 290, rows: 15, cueX: 405.4, sumTop: 1480, sumRows: 5 } as const

/** The grid of a month plan and its memo lines. */
export const MONTH_PLAN_GRID = { top: 340, bottom: 1690, memoTop: 1728, memoPitch: 38 } as const

/** Lines over the whole width at the standard pitch. */
const lines = (field: string, top: number, count: number, more: Partial<WritingRegion> = {}): WritingRegion => ({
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

const noteRegions: Record<'line' | 'grid' | 'blank', WritingRegion> = {
  line: lines('text', M.bodyTop, bodyLines),
  blank: lines('text', M.bodyTop, bodyLines, { mode: 'centre' }),
  grid: {
    field: 'text',
    mode: 'centre',
    top: M.bodyTop,
    pitch: 2 * M.grid,
    count: Math.floor(INSERT_GRID.rows / 2),
    left: INSERT_GRID.x0,
    width: INSERT_GRID.cols * M.grid,
    fs: Math.max(M.hand, Math.round(M.grid)),
    grid: INSERT_GRID,
    tapMakesBox: true,
  },
}

const checkList = { oneLinePerRow: true, box: { cx: 87.4, size: 40 }, mediumEvery: 5 } as const

/** The rows of the monthly task sheet. */
export const MTASK_REGIONS: readonly WritingRegion[] = [
  lines('row', 716, 15, { left: M.left + 70, width: 850 - (M.left + 70), ...checkList }),
]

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

const forms: Readonly<Record<string, readonly WritingRegion[]>> = {
  todo: [
    lines('row', M.bodyTop, listRows, {
      pitch: (M.bodyBottom - M.bodyTop) / listRows,
      left: M.left + 70,
      width: M.right - 12 - (M.left + 70),
      ...checkList,
    }),
  ],
  diary: [lines('text', 364, 17), lines('line', 1736, 1)],
  wplan: [
    lines('goal', 180, 3, { mode: 'centre', pitch: 60, fs: 46, record: 'w/' }),
    ...[0, 1, 2, 3, 4, 5, 6].map((day) =>
      lines(`day${day}`, 434 + 166 * day, 3, { pitch: 44, left: 253.4, width: 965.59, fs: 32 }),
    ),
    lines('text', 1602, 4, { pitch: 69.5, fs: lineFontSize(69.5, 36) }),
  ],
  wsum: [lines('review', 664, 3, { pitch: 72, record: 'w/' }), lines('text', 900, 12)],
  msum: [lines('text', 960, 12)],
  mplan: [
    lines('title', 200, 1, { pitch: 76, left: 175.4, width: 1041.59, fs: lineFontSize(76, 46) }),
    monthPlanCellRegion(4, 0),
    monthPlanCellRegion(5, 8),
    monthPlanCellRegion(6, 41),
    lines('text', MONTH_PLAN_GRID.memoTop, 4, { pitch: MONTH_PLAN_GRID.memoPitch, fs: 30 }),
  ],
  quote: [
    {
      field: 'text',
      mode: 'free',
      top: 768,
      pitch: 404,
      count: 1,
      left: 274.56,
      width: 766.2,
      fs: 76,
      align: 'c',
      rect: rectXYWH(274.56, 768, 766.2, 404),
    },
    { field: 'by', mode: 'free', top: 1320, pitch: 50, count: 1, left: 319.25, width: 804.51, fs: 40, align: 'r' },
  ],
  cornell: [
    lines('cue', CORNELL_BODY.bodyTop, CORNELL_BODY.rows, { width: CORNELL_BODY.cueX - 8 - left, maxChars: 1000 }),
    lines('text', CORNELL_BODY.bodyTop, CORNELL_BODY.rows, { left: 417.4, width: 801.59, maxChars: 4000 }),
    lines('sum', CORNELL_BODY.sumTop, CORNELL_BODY.sumRows, { maxChars: 600 }),
  ],
  ledger: LEDGER_DAY_REGIONS,
  mtask: MTASK_REGIONS,
}

const titled = new Set(['note', 'todo', 'diary', 'cornell'])

/** The form of a kind of page; an unknown kind has nothing to write. */
export function insertPageForm(kind: string, look: string = 'line'): PageForm {
  const title = titled.has(kind) ? { title: INSERT_TITLE_REGION } : {}
  if (kind === 'note') {
    const known = look === 'grid' || look === 'blank' ? look : 'line'
    return { kind, look: known, ...title, regions: [tidyRegion(noteRegions[known])] }
  }
  const regions = Object.hasOwn(forms, kind) ? forms[kind]! : []
  return { kind, ...title, regions: regions.map(tidyRegion) }
}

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
