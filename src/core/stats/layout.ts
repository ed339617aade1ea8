// Where everything stands on the page of statistics, in the units of a monthly page.
import { type Rect, rectXYWH } from '../base/rect.ts'

const [left, leftEnd, rightStart, right] = [48, 1208, 1256, 1952]
const weekSlot = 1084 / 12

export const STATS_PAGE_LAYOUT = {
  left,
  leftEnd,
  rightStart,
  right,
  goalBox: rectXYWH(560, 116, 648, 64),
  ddayBox: rectXYWH(rightStart, 112, 696, 72),
  /** The middle of the line with the date, the goal and the D-days. */
  headLine: 150,
  keyCell: (index: number): Rect =>
    index < 4 ? rectXYWH(left + 290 * index, 206, 290, 138) : rectXYWH(rightStart + 348 * (index - 4), 206, 348, 138),
  weeks: { axis: 104, x: 124, slot: weekSlot, base: 726, height: 264, bar: 48 },
  weekColumn: (index: number): Rect => rectXYWH(124 + index * weekSlot, 412, weekSlot, 360),
  pens: { top: 414, height: 358, barX: 1406, barLength: 400, nameWidth: 134 },
  heat: rectXYWH(left, 846, 1160, 52),
  weekdayRect: rectXYWH(left, 1030, 540, 207),
  marksRect: rectXYWH(636, 1030, 572, 207),
  dayCell: (index: number): Rect => rectXYWH(1336 + 75 * (index % 7), 874 + 75 * Math.trunc(index / 7), 64, 64),
  legend: { x: 1897, top: 874, pitch: 45.5, side: 24 },
} as const

export interface StatsSection {
  /** Printed in English in every language, like the labels of the other pages. */
  readonly title: string
  readonly from: number
  readonly to: number
  readonly headY: number
  /** What a card of the phone shows of the page. */
  readonly rect: Rect
}

const section = (title: string, from: number, to: number, headY: number, bottom: number): StatsSection => ({
  title,
  from,
  to,
  headY,
  rect: rectXYWH(from - 12, headY - 28, to - from + 24, bottom - headY + 28),
})

export const STATS_SECTIONS = {
  overview: section('OVERVIEW', left, leftEnd, 100, 362),
  dday: section('D-DAY', rightStart, right, 100, 362),
  weeks: section('LAST 12 WEEKS', left, leftEnd, 392, 782),
  highlighters: section('HIGHLIGHTERS', rightStart, right, 392, 782),
  timeOfDay: section('TIME OF DAY', left, leftEnd, 818, 970),
  calendar: section('LAST 35 DAYS', rightStart, right, 818, 1273),
  weekdays: section('WEEKDAYS', left, 588, 1006, 1273),
  marks: section('TASK MARKS', 636, leftEnd, 1006, 1273),
}

export type StatsSectionId = keyof typeof STATS_SECTIONS

export const STATS_SECTION_IDS = Object.keys(STATS_SECTIONS) as readonly StatsSectionId[]

/** A card of the phone for one section, in pixels. `scale` is that of the page on it. */
export function homeCardSize(room: number, rect: Rect) {
  const width = Math.max(240, Math.min(room - 20, 620))
  const scale = (width - 20) / rect.width
  return { width, height: rect.height * scale + 24, scale }
}
