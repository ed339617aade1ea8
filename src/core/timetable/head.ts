// The heading of a timetable with its menu: the printed word, the start hour behind it and the heavy rule that begins after both.

import { DailyPageGeometry as P } from '../daily/layout.ts'
import { fitTextWidth } from '../lettering/print-text.ts'
import type { Rect } from '../base/rect.ts'

/** From where to where a heading's printed word reaches. */
export interface LabelSpan {
  readonly start: number
  readonly end: number
}

export const TIMETABLE_LABEL_SPAN: LabelSpan = { start: P.timeLeft, end: P.timetableLabelEnd }
export const TIME_OF_DAY_LABEL_WIDTH = 88.57
export const TIME_OF_DAY_LABEL_SPAN: LabelSpan = { start: 1082, end: 1082 + TIME_OF_DAY_LABEL_WIDTH }

export const TIMETABLE_MENU_GEOMETRY = {
  arrowWidth: 13,
  arrowHeight: 8,
  arrowCY: P.gridTop - 1.4,
  startTextSize: 16,
  startX: P.timetableLabelEnd + 25,
} as const

/** The width of the start hour's text at its size. */
export function startTextWidth(text: string | null): number {
  if (!text) return 0
  const em = [...text].reduce((sum, character) => sum + (fitTextWidth(character, 600) ?? 0.92), 0)
  return Math.ceil(TIMETABLE_MENU_GEOMETRY.startTextSize * em)
}

/** How far right of its usual start the heading's heavy rule begins. */
export function timetableRuleShift(startText: string | null): number {
  if (!startText) return P.timetableMenuShift
  return TIMETABLE_MENU_GEOMETRY.startX + startTextWidth(startText) + 15.6 - P.timetableRuleX
}

/** The same width on the strip of the time-log face, which writes smaller. */
export function stripStartTextWidth(text: string | null): number {
  return Math.ceil((startTextWidth(text) * 13) / 16)
}

/** The word and its arrow stand on the first line of the grid: their lower half is no cell to paint. */
const MENU_BOTTOM = TIMETABLE_MENU_GEOMETRY.arrowCY + P.labels.timetable.size / 2

export function timetableMenuHoverRect(startText: string | null, span: LabelSpan = TIMETABLE_LABEL_SPAN): Rect {
  const x = span.start - 6
  const end = startText ? TIMETABLE_MENU_GEOMETRY.startX + startTextWidth(startText) + 6 : span.end + 30
  const y = P.gridTop - 21
  return { x, y, width: end - x, height: MENU_BOTTOM - y }
}

export function timetableMenuTouchRect(startText: string | null, span: LabelSpan = TIMETABLE_LABEL_SPAN): Rect {
  const y = P.closeY + 8
  return { ...timetableMenuHoverRect(startText, span), y, height: MENU_BOTTOM - y }
}

export function timetableMenuArrowPath(span: LabelSpan = TIMETABLE_LABEL_SPAN): string {
  const { arrowWidth, arrowHeight, arrowCY } = TIMETABLE_MENU_GEOMETRY
  return arrowDownPath(span.end + 12.5, arrowCY, arrowWidth, arrowHeight)
}

/** A small filled triangle that points down: the sign of a menu in a page's heading. */
export function arrowDownPath(cx: number, cy: number, width: number, height: number): string {
  const at = (x: number, y: number) => `${Math.round(x * 100) / 100} ${Math.round(y * 100) / 100}`
  const [top, bottom] = [cy - height / 2, cy + height / 2]
  return `M${at(cx - width / 2, top)} L${at(cx + width / 2, top)} L${at(cx, bottom)} Z`
}
