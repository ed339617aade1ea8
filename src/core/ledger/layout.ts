// Where things stand on the ledger's sheets, for their ruling and their writing alike, and how lists of any length fit their areas.
import { clamp } from '../base/numbers.ts'
import { type Rect, rectXYWH } from '../base/rect.ts'
import { INSERT_PAGE_METRICS as M } from '../page/regions.ts'
import { SHEET_ROWS } from './rows.ts'

const { left, right } = M
const rounded = (value: number, decimals: number) => Math.round(value * 10 ** decimals) / 10 ** decimals

const PITCH = 76.12
export const ledgerRowY = (row: number): number => rounded(444.5 + row * PITCH, 2)

export const LEDGER_COLUMNS = { kind: left, item: 165, cat: 770, amount: 975 } as const

const ledgerBand = (top: number, third: string, topRule: boolean) =>
  ({ top, bottom: top + 112, labels: ['+ INCOME', '− EXPENSE', third], cellW: (right - left) / 3, topRule }) as const
const categoryBlock = (label: number) => ({
  label,
  top: label + 14,
  rows: 2,
  rowH: 56,
  cols: 4,
  cellW: (right - left) / 4,
})
const paymentList = (label: number, rows: number) => ({ label, top: label + 14, rows, pitch: 54, totalH: 56 })

/** `label` is the baseline of an area's printed name. */
export const LEDGER_LAYOUT = {
  left,
  right,
  day: {
    head: {
      dateRule: 72,
      midRule: 219.35,
      close: 366.7,
      date: { x0: left, x1: 823.39, baseline: 182, size: 86 },
      ns: { x0: 862.59, x1: right, box: 58, boxTop: 117 },
      cells: [
        { kind: 'e', label: 'SPEND', x0: left, x1: 419.8 },
        { kind: 's', label: 'SAVE', x0: 459, x1: 823.4 },
        { kind: 'i', label: 'INCOME', x0: 862.59, x1: right },
      ],
    },
    table: { label: 430.5, top: ledgerRowY(0), pitch: PITCH, close: ledgerRowY(SHEET_ROWS), itemSize: 44 },
    total: { label: 1403.94, baseline: 1411.94, bottom: ledgerRowY(13) },
    gauge: { x0: right - 460, top: 1450.12, height: 44, cells: 10, baseline: 1486.06, bottom: ledgerRowY(14) },
    regular: { x0: left, x1: 626, top: ledgerRowY(15), bottom: ledgerRowY(19), nameSize: 38 },
    note: { x0: 656, top: ledgerRowY(15), rows: 4 },
  },
  week: {
    band: ledgerBand(112, 'BALANCE', false),
    budget: { label: 270, barTop: 286 },
    days: { label: 380, top: 394, pitch: 64, totalTop: 842, colsRight: [235.4, 565.93, 896.46, right] },
    cats: categoryBlock(990),
    subs: paymentList(1180, 10),
  },
  month: {
    end: { label: 136, baseline: 186 },
    band: ledgerBand(214, 'NET', true),
    budget: { label: 372, barTop: 388 },
    flow: { label: 466, top: 480, bottom: 680, numbers: 708 },
    cats: categoryBlock(760),
    subs: paymentList(950, 12),
  },
} as const

export type PeriodLayout = (typeof LEDGER_LAYOUT)['week' | 'month']

// A list never puts its lines closer than their smallest text is high: what has no place is counted on the last line.

const REGULAR_ROWS = 10
export const WEEK_CATEGORY_PLACES = 40
export const SUMMARY_CATEGORY_PLACES = 69

/** The line after the payments invites another one, or counts those that are not shown. */
export function regularAreaLayout(count: number) {
  const { top, bottom } = LEDGER_LAYOUT.day.regular
  const rows = clamp(count + 1, 4, REGULAR_ROWS)
  const scale = clamp(rounded((4 / rows) * 1.15, 3), 0.6, 1)
  // Lines that are close together begin below the area's printed name, which stands on its upper edge.
  const first = top + clamp((rows - 4) * 4, 0, 12)
  return { rows, first, pitch: rounded((bottom - first) / rows, 3), scale, shown: Math.min(count, rows - 1) }
}

/** Up to four stand side by side, each name above its amount. */
export function weekCategoryGrid(count: number) {
  const rows = Math.max(1, Math.ceil(count / 4))
  const pitch = rounded(170 / rows, 2)
  return { stacked: rows === 1, pitch, size: rows === 1 ? 32 : clamp(Math.round(pitch / 2), 16, 28) }
}

export function summaryCategoryLayout(count: number) {
  if (count <= 4)
    return { compact: false, columns: 1, rows: count, pitch: 92, bar: 60, name: 42, amount: 46, caption: 19 }
  const columns = count <= 7 ? 1 : count <= 24 ? 2 : 3
  const rows = Math.ceil(count / columns)
  const pitch = rounded(368 / rows, 2)
  const size = clamp(Math.round(pitch / 2), 16, columns === 1 ? 40 : 32)
  const caption = clamp(Math.round(size / 2), 13, 19)
  return { compact: true, columns, rows, pitch, bar: rounded(pitch * 0.65, 2), name: size, amount: size, caption }
}

export function fixedListLayout(count: number) {
  if (count <= 8) return { rows: count, pitch: 58, scale: 1, shown: count, width: 890, whenX: 300, nameWidth: 220 }
  const shown = count <= 20 ? count : 19
  const rows = Math.ceil(Math.min(count, 20) / 2)
  const pitch = rounded(Math.min(58, 464 / rows), 3)
  const scale = rounded(Math.min(0.8, pitch / 58), 3)
  return { rows, pitch, scale, shown, width: 430, whenX: 210, nameWidth: rounded(210 - 80 * scale, 3) }
}

/** The calendar of a month, with a column for its weeks on the right. */
export const LEDGER_MONTH_GRID = { left: 60, weeks: 1760, right: 1940, top: 318, bottom: 1240 } as const

export function ledgerMonthCell({ rows }: { readonly rows: number }, index: number): Rect {
  const { left, weeks, top, bottom } = LEDGER_MONTH_GRID
  const [width, height] = [(weeks - left) / 7, (bottom - top) / rows]
  return rectXYWH(left + (index % 7) * width, top + Math.floor(index / 7) * height, width, height)
}

const SUMMARY_BOTTOM = 1240

/** A stamp for each day, ten to a row, from `top` down. Below a long list of fixed expenses they shrink to stay on the page. */
export function stampSheetLayout(top: number, days: number) {
  const height = (Math.ceil(days / 10) - 1) * 84 + 72
  const scale = Math.min(1, (SUMMARY_BOTTOM - top) / height)
  const centreOf = (at: number) => ({ x: 104.5 + (at % 10) * 89, y: top + (36 + Math.floor(at / 10) * 84) * scale })
  return { scale, centreOf }
}
