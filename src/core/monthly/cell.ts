// What of a day fits into its cell of the month.

import { charCount } from '../base/text.ts'
import { ddayName } from '../ddays/ddays.ts'
import { thousandths } from '../page/regions.ts'
import type { Category, Mark } from '../records/types.ts'
import { MARK } from '../tasks/marks.ts'
import { MONTH_CELL_LAYOUT as C, type MonthGrid } from './layout.ts'

/**
 * Fits one day's tasks, D-day, marks and painted time into a cell of the monthly grid. The cell's
 * size and a CellInput go in; out come positions in page units, counted from the cell's top left
 * corner. Task lines, sticker and bar are worked out separately from the same input, and no state
 * is kept between calls.
 */
export interface CellTask {
  readonly text: string
  readonly mark: Mark
  readonly cat?: number
  /** Struck through. */
  readonly cancel: boolean
}

export interface CellInput {
  readonly tasks: readonly CellTask[]
  /** Painted minutes by pen. */
  readonly minutes: ReadonlyMap<number, number>
  readonly pens: readonly Category[]
  readonly ddays: readonly { readonly title: string }[]
  readonly diary: boolean
  readonly dayOff: boolean
}

export interface CellLine extends CellTask {
  /** The middle of its line. */
  readonly cy: number
  readonly faded: boolean
  /** Of its pen. */
  readonly hex?: string
}

export interface CellBar {
  readonly y: number
  readonly segments: readonly {
    readonly x: number
    readonly w: number
    readonly hex: string
    readonly faded: boolean
  }[]
  /** Empty when no painted pen counts. */
  readonly label: string
}

export interface MonthCellContent {
  /** How many lines fit. */
  readonly room: number
  readonly lines: readonly CellLine[]
  /** Tasks that are not drawn; their number takes the line below the others. */
  readonly more: number
  readonly sticker: { readonly title: string; readonly x: number; readonly w: number } | null
  readonly dayOff: boolean
  readonly diary: boolean
  readonly bar: CellBar | null
}

export function monthCellTasks(grid: Pick<MonthGrid, 'cw' | 'ch'>, input: CellInput): MonthCellContent {
  const { tasks, pens, diary, dayOff } = input
  const { top, pitch, bottom } = C.tasks
  // With five weeks a cell is 203.6 high, and (203.6 - 64 - 30) / 31 gives three lines; with six
  // weeks only two fit.
  const room = Math.floor((grid.ch - top - bottom) / pitch)
  // On overflow the last line is given up for the count: with room for three, five tasks give two
  // lines and `more` 3, while exactly three are all drawn.
  const shown = tasks.length > room ? room - 1 : tasks.length
  const lines = tasks.slice(0, shown).map((task, line): CellLine => {
    const hex = pens.find(({ id }) => id === task.cat)?.hex
    return {
      ...task,
      cy: top + pitch * (line + 0.5),
      faded: task.cancel || task.mark === MARK.missed,
      ...(hex && { hex }),
    }
  })
  return {
    room,
    lines,
    more: tasks.length - shown,
    sticker: stickerOf(grid.cw, input),
    dayOff,
    diary,
    bar: barOf(grid, input),
  }
}

function stickerOf(width: number, { ddays: [first], diary, dayOff }: CellInput): MonthCellContent['sticker'] {
  // A day off wins over the D-day, since its mark stands in the same top right corner.
  if (!first || dayOff) return null
  const { right, minLeft, diaryRoom, pad, perChar } = C.sticker
  const title = ddayName(first)
  // In a cell 198.571 wide, three characters ask for 30 + 19 * 3 = 87; long titles stop at
  // 124.571, or at 94.571 beside a diary mark.
  const w = Math.min(width - right - minLeft - (diary ? diaryRoom : 0), pad + perChar * charCount(title))
  return { title, w: thousandths(w), x: thousandths(width - right - w) }
}

/** Ten hours fill the bar; a longer day is drawn closer together. */
function barOf({ cw, ch }: Pick<MonthGrid, 'cw' | 'ch'>, { minutes, pens }: CellInput): CellBar | null {
  // Walking the pens, not the minutes, sets the order of the segments and drops minutes whose pen
  // is not in the list.
  const painted = pens.flatMap((pen) => (minutes.has(pen.id) ? [{ ...pen, minutes: minutes.get(pen.id)! }] : []))
  if (!painted.length) return null
  const { left, bottom, labelRoom, fullMinutes } = C.bar
  const sum = (list: typeof painted) => list.reduce((total, pen) => total + pen.minutes, 0)
  // Up to 600 minutes the scale is fixed, so 300 fill half the bar; at 1200 it halves, which keeps
  // the segments clear of the label.
  const scale = (cw - 2 * left - labelRoom) / Math.max(sum(painted), fullMinutes)
  return {
    y: thousandths(ch - bottom),
    segments: painted.map((pen, index) => ({
      x: thousandths(left + sum(painted.slice(0, index)) * scale),
      w: thousandths(pen.minutes * scale),
      hex: pen.hex,
      faded: !pen.counts,
    })),
    label: hoursMinutesText(sum(painted.filter((pen) => pen.counts))),
  }
}

/** "1H 30M", "2H", "40M"; nothing for no time. */
export function hoursMinutesText(minutes: number): string {
  const [hours, rest] = [Math.floor(minutes / 60), minutes % 60]
  return [hours && `${hours}H`, rest && `${rest}M`].filter(Boolean).join(' ')
}
