// Where everything stands on the monthly page, in units of the page. Screen, picture and print draw from these numbers.

import { rectXYWH, type Rect } from '../base/rect.ts'
import { isDayKey, isoWeekdayOfKey } from '../calendar/day-key.ts'
import { monthWeeks } from '../calendar/months.ts'
import type { WeekStartNumber } from '../calendar/weeks.ts'
import { monthPlanLayout } from '../month-plan/plan.ts'
import { thousandths } from '../page/regions.ts'
import type { DayKey } from '../records/types.ts'

export const MONTH_PAGE_LAYOUT = {
  name: { x: 66, baseline: 150, size: 104 },
  tape: { x: 50, y: 92, width: 330, height: 50, tilt: -3 },
  /** These two stand `dx` behind the end of the name. */
  number: { dx: 22, baseline: 110, size: 30, tracking: 2 },
  year: { dx: 22, baseline: 144, size: 24, tracking: 4 },
  grid: { x: 42, y: 200, width: 1390, bottom: 1218 },
  headRule: { y: 198, thickness: 2.7 },
  weekdays: { baseline: 186, size: 13, tracking: 2.4 },
  columnLines: { width: 1.6, spacing: 6.7, inset: 8 },
  rowLines: { thickness: 1.2 },
  gutter: { x: 1446, y: 60, width: 8, height: 1170 },
  wordmark: { right: 1958, baseline: 1252, size: 21, tracking: 0.3 },
} as const

/** From the top left corner of a cell; `right` and `bottom` count from its other edges. */
export const MONTH_CELL_LAYOUT = {
  date: { x: 14, baseline: 43, size: 40 },
  today: { x: 30, y: 30, radius: 25, ringRadius: 27, ringWidth: 2.6 },
  tile: { inset: 4, corner: 12, alpha: 0.32 },
  diary: { x: 58, y: 18, width: 18, height: 22 },
  sticker: { right: 14, y: 11, height: 32, pad: 30, perChar: 19, size: 22, minLeft: 60, diaryRoom: 30 },
  dayOff: { right: 14, y: 13, width: 84, height: 26, tilt: -6 },
  tasks: { top: 64, pitch: 31, x: 22, right: 40, markRight: 20, markSize: 22, size: 24, bottom: 30 },
  stripe: { x: 12, width: 4, height: 20 },
  bar: { left: 12, bottom: 26, height: 13, labelRoom: 64, fullMinutes: 600, labelRight: 12, labelSize: 13 },
} as const

export interface MonthGridCell {
  readonly key: DayKey
  readonly inMonth: boolean
  /** 1 is Monday. */
  readonly weekday: number
}

export interface MonthGrid {
  /** "YYYY-MM". */
  readonly month: string
  readonly weekStart: WeekStartNumber
  readonly rows: number
  readonly first: DayKey
  readonly last: DayKey
  /** Width and height of a cell on the monthly page. */
  readonly cw: number
  readonly ch: number
  readonly cells: readonly MonthGridCell[]
}

/** The whole weeks that hold a month; null for a text that names none. */
export function monthGrid(month: string, weekStart: WeekStartNumber = 1): MonthGrid | null {
  if (!isDayKey(`${month}-01`)) return null
  const { y, width, bottom } = MONTH_PAGE_LAYOUT.grid
  const days = monthWeeks(`${month}-01`, weekStart)
  const rows = days.length / 7
  return {
    month,
    weekStart,
    rows,
    first: days[0]!,
    last: days.at(-1)!,
    cw: thousandths(width / 7),
    ch: thousandths((bottom - y) / rows),
    cells: days.map((key) => ({ key, inMonth: key.startsWith(month), weekday: isoWeekdayOfKey(key) })),
  }
}

export function monthCellRect({ cw, ch }: Pick<MonthGrid, 'cw' | 'ch'>, index: number): Rect {
  const { x, y } = MONTH_PAGE_LAYOUT.grid
  return rectXYWH(thousandths(x + cw * (index % 7)), thousandths(y + ch * Math.floor(index / 7)), cw, ch)
}

export const EVENT_LANES = 3

/** The lanes of events in a cell of that height: `top` is the first one's, `height` that of a bar. */
export function eventLaneGeometry(cellHeight: number) {
  const [top, size] = [58, 22]
  const room = (cellHeight - top - size) / EVENT_LANES
  return { top, size, pitch: Math.min(36, room), height: Math.min(30, room - 5) }
}

/** The upright month of a phone, which grows with its content. */
export const PHONE_MONTH_LAYOUT = {
  width: 1277,
  tape: { x: 44, y: 70, width: 470, height: 76, tilt: -3 },
  name: { x: 70, baseline: 150, size: 150 },
  /** At `x`, or `dx` behind a name that reaches further. */
  number: { x: 600, dx: 24, baseline: 92, size: 46 },
  year: { baseline: 142, size: 36 },
  grid: { x: 30, width: 1217, top: 272, cellHeight: 200 },
  weekdays: { baseline: 250, size: 30 },
  headRule: { y: 272, thickness: 3.5 },
  date: { y: 82, size: 70 },
  dots: { y: 128, radius: 11, step: 34, most: 3, starSize: 15 },
  bar: { y: 162, height: 22, inset: 16 },
  lanes: { top: 108, pitch: 29, height: 25, size: 21 },
  today: { y: 58, radius: 44, ringRadius: 47, ringWidth: 4 },
  card: { gap: 40, height: 300, corner: 36, labelSize: 36, taskSize: 52, taskPitch: 56, most: 3 },
  plan: { gap: 50, x: 60, scale: 1.75, room: 1700, below: 60 },
} as const

export function phoneMonthGridBox({ rows }: Pick<MonthGrid, 'rows'>, withTodayCard = true) {
  const { width, grid, card, plan } = PHONE_MONTH_LAYOUT
  const gridBottom = grid.top + grid.cellHeight * rows
  const todayCard = withTodayCard ? { y: gridBottom + card.gap, height: card.height } : null
  const planY = (todayCard ? todayCard.y + todayCard.height : gridBottom) + plan.gap
  const planBottom = monthPlanLayout(plan.scale, plan.x, planY, width - 2 * plan.x, planY + plan.room).bottom
  return { rows, gridBottom, todayCard, planY, planBottom, height: thousandths(planBottom + plan.below) }
}
