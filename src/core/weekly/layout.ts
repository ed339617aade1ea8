// The fixed layout of the weekly page, in design units of its 2000 × 1277 sheet: a column for each shown day, and the grid of the
// weekly diary. Places inside a column count from its upper left corner.

import { clamp } from '../base/numbers.ts'
import { PAPER_INK } from '../page/colours.ts'
import { rectXYWH, type Rect } from '../base/rect.ts'

const margin = 42
const gap = 16
const columnWidth = 260
const goalTop = 60
const goalHeight = 38
const dayHeadHeight = 56
const taskHeight = 35
const columnX = (column: number) => margin + column * (columnWidth + gap)
const taskY = (line: number) => dayHeadHeight + taskHeight * line

export const WEEKLY_GEOMETRY = {
  page: { width: 2000, height: 1277 },
  margin,
  gap,
  colW: columnWidth,
  colX: columnX,

  headTop: goalTop,
  headH: goalHeight,
  goalFrame: rectXYWH(margin, goalTop, 1364, goalHeight),
  goalSplit: 172,
  goalTextX: 206,
  reviewFrame: rectXYWH(columnX(5), goalTop, 536, goalHeight),
  reviewSplit: 1690,
  starsBox: rectXYWH(1690, goalTop, 268, goalHeight),

  colTop: 116,
  dayHeadH: dayHeadHeight,
  taskH: taskHeight,
  taskLines: 10,
  noTtLines: 28,
  /** Task lines of a day, which are fewer when it shows its timetable. */
  lines: (timetable: boolean) => (timetable ? 10 : 28),
  ttTop: 422,
  rowH: 26,
  ttBottom: 1046,
  boxBottom: 1058,
  footRule: 1102,

  pad: 12,
  hourW: 26,
  cellsX: 38,
  tickX: 14,
  textX: 24,
  markSize: 19,
  taskY,
  weekdays: ['MONDAY', 'TUESDAY', 'WEDNESDAY', 'THURSDAY', 'FRIDAY', 'SATURDAY', 'SUNDAY'],
  /** By the weekday from Monday, 0 to 6. */
  weekdayColor: (weekday: number) =>
    weekday === 5 ? PAPER_INK.saturday : weekday === 6 ? PAPER_INK.red : PAPER_INK.soft,
  dayOffTagMidY: 13,
} as const

/** What depends on how wide a column is. */
export interface WeeklyColumn {
  readonly width: number
  readonly cellW: number
  readonly markMidX: number
  readonly textEnd: number
  readonly hX: number
  readonly mX: number
  readonly hourSlot: Rect
  readonly minuteSlot: Rect
  readonly countSlot: Rect
  /** The check box of a task line. */
  box(line: number): Rect
}

export function weeklyColumn(width: number): WeeklyColumn {
  const hX = width === columnWidth ? 120 : Math.round((12000 * width) / columnWidth) / 100
  const mX = width - 20
  const markMidX = width - 26
  const side = Math.round(taskHeight * 0.57)
  return {
    width,
    cellW: (width - 38 - 12) / 6,
    markMidX,
    textEnd: width - 44,
    hX,
    mX,
    hourSlot: rectXYWH(12, 1062, hX - 21, 44),
    minuteSlot: rectXYWH(hX + 9, 1062, mX - hX - 18, 44),
    countSlot: rectXYWH(12, 1062, width - 24, 44),
    box: (line) => rectXYWH(markMidX - side / 2, taskY(line) + (taskHeight - side) / 2, side, side),
  }
}

export const WEEKLY_COLUMN = weeklyColumn(columnWidth)

/** Which days of the week are shown, from its first day on. */
export type ShownDays = readonly boolean[]
export const WEEK_DAYS_SHOWN: ShownDays = Array.from({ length: 7 }, () => true)

export interface WeekColumns {
  readonly shown: ShownDays
  readonly full: boolean
  readonly g: WeeklyColumn
  /** The left edge of a day's column. */
  x(day: number): number
  /** The shown day under a page x. */
  colAt(x: number): number
}

/** The columns of a week. Days that are left out take no room; the others share the page. */
export function weekColumns(mask: ShownDays = WEEK_DAYS_SHOWN): WeekColumns {
  const shown = mask.length === 7 && mask.includes(true) ? mask : WEEK_DAYS_SHOWN
  const days = shown.flatMap((is, day) => (is ? [day] : []))
  const full = days.length === 7
  const g = full ? WEEKLY_COLUMN : weeklyColumn((2000 - 2 * margin - (days.length - 1) * gap) / days.length)
  const step = g.width + gap
  return {
    shown,
    full,
    g,
    x: (day) => margin + days.filter((other) => other < clamp(day, 0, 6)).length * step,
    colAt: (x) => days[clamp(Math.floor((x - margin + gap / 2) / step), 0, days.length - 1)]!,
  }
}

/** The weekly diary: seven cells for the days and one for the week, in two rows. */
export const WEEK_DIARY_LAYOUT = {
  margin,
  gap,
  headBaseline: 104,
  top: 132,
  bottom: 1236,
  cellW: 467,
  pad: 18,
  dateBaseline: 50,
  icon: 30,
  iconPitch: 37,
  iconsY: 92,
  linesTop: 128,
  pitch: 46,
  fs: 30,
} as const

export function weekDiaryCell(cell: number): Rect {
  const { top, bottom, cellW } = WEEK_DIARY_LAYOUT
  const height = (bottom - top - gap) / 2
  return rectXYWH(margin + (cell % 4) * (cellW + gap), top + Math.floor(cell / 4) * (height + gap), cellW, height)
}

/** Which of the week's days a point is nearest to. The week's own cell goes with the last one. */
export function weekDiaryDayAt(x: number, y: number): number {
  const { top, bottom, cellW } = WEEK_DIARY_LAYOUT
  const across = Math.min(Math.max(Math.floor((x - margin + gap / 2) / (cellW + gap)), 0), 3)
  return Math.min(across + (y < (top + bottom) / 2 ? 0 : 4), 6)
}
