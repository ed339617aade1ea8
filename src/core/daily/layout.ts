// The fixed layout of the daily page, in design units of its 1277 × 2000 sheet. Whatever draws, presses, places or measures
// something on a daily page reads it here, so that a page is the same in every window, in a picture and on a printed sheet.

import { standardClock, type TimetableClock } from '../timetable/clock.ts'
import { handBaselineFactor, handLineFactor, type HandFont } from '../lettering/hand-fonts.ts'
import type { PrintWeight } from '../lettering/print-text.ts'
import { insetRect, type Rect } from '../base/rect.ts'

/** A printed word that sits on a rule of the page. */
export interface GridLabel {
  readonly text: string
  readonly weight: PrintWeight
  readonly size: number
  readonly tracking: number
  readonly x: number
  /** Shift of the baseline against the rule. */
  readonly dy: number
}

/** The form of a day: with its timetable, tasks alone, or tasks with a time strip. */
export type DailyFace = 'daily' | 'tasks' | 'tlog'

const left = 55.4
const leftEnd = 793.9
const leftWidth = 738.5
const timeLeft = 833.1
const cell = 56.27
const timeRight = timeLeft + 7 * cell
const dateRuleY = 72
const closeY = 366.7
const headerY = (dateRuleY + closeY) / 2
const gridTop = 444.5
const pitch = 76.12
const leftRows = 19
const taskCount = 15
const memoCount = 3
const memoRow = 16
const gridBottom = gridTop + leftRows * pitch
const hourPitch = (gridBottom - gridTop) / 24
const categoryX = 179.8
const boxMinX = 737.1
const boxSize = 43
const boxMidX = boxMinX + boxSize / 2
const tasksHeight = taskCount * pitch
const memoHeight = memoCount * pitch
const taskTextX = categoryX + 16
const taskTextWidth = boxMinX - 14 - taskTextX
const tasksFaceTextWidth = timeRight - (leftEnd - boxMinX) - 14 - taskTextX

const lineY = (line: number) => gridTop + line * pitch
const hourY = (row: number) => gridTop + row * hourPitch
const memoTop = lineY(memoRow)
const taskPitch = (rows: number) => tasksHeight / Math.max(rows, 1)
const memoPitch = (rows: number) => memoHeight / Math.max(rows, 1)

const light = 19.35
const bold = 19.8

export const DailyPageGeometry = {
  dateRuleY,
  headerY,
  closeY,
  gridTop,
  pitch,
  leftRows,
  taskCount,
  memoCount,
  /** The line where the block under the tasks starts. */
  memoRow,
  gridBottom,
  hourPitch,

  left,
  leftEnd,
  /** The dotted line between the highlighter cell and the text of a task. */
  categoryX,
  boxMinX,
  boxSize,
  boxMidX,
  timeLeft,
  cell,
  timeRight,
  slotsLeft: timeLeft + cell,

  commentRuleX: 173.7,
  commentLabelEnd: 160.3,
  commentMenuShift: 19,
  totalRuleX: 949.1,
  tasksRuleX: 131.2,
  memoRuleX: 134.4,
  timetableRuleX: 943.3,
  timetableLabelEnd: 927.7,
  timetableMenuShift: 19,

  heavy: 2.7,
  medium: 1.35,
  hair: 1.5,
  hourRule: 1.35,
  dot: 2.1,
  slotDot: 2.3,
  boxDot: 3.5,
  dotGap: 6.63,

  wordmark: 'quillmoor',
  wordmarkRight: 1227.2,
  wordmarkBaseline: 1932.2,
  wordmarkFont: { size: 31.5, tracking: 0.78 },

  dateBox: { x: left, y: dateRuleY, width: leftWidth, height: 147.35 },
  ddayBox: { x: timeLeft, y: dateRuleY, width: 393.89, height: 147.35 },
  commentBox: { x: left, y: headerY, width: leftWidth, height: 147.35 },
  totalBox: { x: timeLeft, y: headerY, width: 393.89, height: 147.35 },

  tasksHeight,
  memoTop,
  memoHeight,
  taskFont: 46,
  taskTextX,
  taskTextWidth,
  taskWrapWidth: taskTextWidth - 12,

  labels: {
    light,
    bold,
    /** Between the end of a label and the rule that follows it. */
    gap: 13,
    date: { text: 'DATE', weight: 'medium', size: light, tracking: 0.6, x: 56.1, dy: 0.5 },
    dday: { text: 'D-DAY', weight: 'demiBold', size: bold, tracking: -0.6, x: timeLeft, dy: -0.7 },
    comment: { text: 'COMMENT', weight: 'medium', size: light, tracking: 0.26, x: 56.1, dy: 0.5 },
    total: { text: 'TOTAL TIME', weight: 'demiBold', size: bold, tracking: -1.2, x: timeLeft, dy: -0.7 },
    tasks: { text: 'TASKS', weight: 'demiBold', size: bold, tracking: -0.9, x: 56.4, dy: -1.2 },
    timetable: { text: 'TIMETABLE', weight: 'demiBold', size: bold, tracking: -1.28, x: timeLeft, dy: -1.4 },
    memo: { text: 'MEMO', weight: 'medium', size: light, tracking: 0.6, x: left, dy: -1.7 },
  } satisfies Record<string, GridLabel | number>,

  /** The hour numbers: shifts from the middle of their column and row. */
  hours: { size: 23.1, weight: 'bold', dx: 0.6, dy: 0.7 },

  /** The top of line `line` of the left column: 0 the first grid line, 15 the end of the tasks, 19 the bottom. */
  lineY,
  /** The top of the displayed hour row. */
  hourY,
  taskRow: (row: number): Rect => ({ x: left, y: lineY(row), width: leftWidth, height: pitch }),
  memoRowRect0: (row: number): Rect => ({ x: left, y: lineY(memoRow + row), width: leftWidth, height: pitch }),
  /** The block of tasks keeps its height: more rows make each row lower. */
  taskPitch,
  memoPitch,
  taskRowRect: (row: number, rows: number): Rect => ({
    x: left,
    y: gridTop + row * taskPitch(rows),
    width: leftWidth,
    height: taskPitch(rows),
  }),
  memoRowRect: (row: number, rows: number): Rect => ({
    x: left,
    y: memoTop + row * memoPitch(rows),
    width: leftWidth,
    height: memoPitch(rows),
  }),
  /** The check box of a task row. */
  box(row: number, rows: number = taskCount): Rect {
    const side = Math.min(boxSize, taskPitch(rows) * 0.57)
    const middle = gridTop + (row + 0.5) * taskPitch(rows)
    return { x: boxMidX - side / 2, y: middle - side / 2, width: side, height: side }
  },
  taskTextWidthFor: (face: string = 'daily') => (face === 'tasks' ? tasksFaceTextWidth : taskTextWidth),
  taskWrapWidthFor: (face: string = 'daily') => (face === 'tasks' ? tasksFaceTextWidth : taskTextWidth) - 12,
  hourLabel: (row: number, clock: TimetableClock = standardClock) => clock.hourLabel(row),
} as const

/** Which task layout a face uses. */
export function dailyFaceKind(face: string): 'tasks' | 'daily' {
  return face === 'tasks' ? 'tasks' : 'daily'
}

/** Where a header box is written in. */
export function headerBoxInner(rect: Rect): Rect {
  return insetRect(rect, 16, 16, 10, 16)
}

/** Sizes and places of what is written into the head and foot of the page; sizes are nominal sizes of the hand font. */
export const paperHeaderGeometry = {
  commentFont: 50,
  memoFont: 46,
  memoTagFont: 34,
  dateFont: 86,
  memoTextX: categoryX + 16,
  memoTextWidth: leftEnd - 12 - (categoryX + 16),
  wordmarkLink: { x: 1037.2, y: 1896.2, width: 196, height: 48 },
} as const

/** The top of a handwritten line inside a ruled row, for a line box as high as its letters are large. */
export function entryTop(pitch: number, size: number, font: HandFont): number {
  const drawn = size * font.scale
  const room = (pitch - drawn * handLineFactor(font)) / 2 + size * (0.09 + font.rowNudge)
  return Math.max(0, room) + (font.ascender - handBaselineFactor(font)) * drawn
}

export const COMMENT_MENU_GEOMETRY = {
  area: { x: left - 6, y: headerY - 19, width: 160.3 + 30 - (left - 6), height: 34 },
  arrow: { cx: 160.3 + 12.5, cy: headerY + 0.5, width: 13, height: 8 },
} as const

const memoHeadY = 1662.42
const memoCloseY = 1890.78

/** The face with a time for every task and a strip of 144 cells: what differs from the daily face. */
export const TIME_LOG_LAYOUT = {
  tasks: { gridTop, pitch, rows: taskCount, taskTextX, leftEnd: 1042.8, boxMinX: 986, boxShift: 248.9 },
  time: {
    x0: 800,
    x1: 978,
    pill: { w: 178, dot: 3.5, gap: 6.63 },
    size: 24,
    sep: ' – ',
    textRight: 788,
    squeezeWidth: 592.2,
    minScale: 0.6,
    hit: { x0: 800, x1: 978 },
  },
  memo: {
    label: { text: 'MEMO', weight: 'medium', x: left, ruleY: memoHeadY, size: light, tracking: 0.6, dy: -1.7 },
    headRule: { x0: 134.4, x1: 1042.8, y: memoHeadY, w: 2.7 },
    lines: [1738.54, 1814.66],
    close: { y: memoCloseY, w: 2.7, x0: left, x1: 1042.8 },
    region: {
      field: 'memo',
      mode: 'sit',
      top: memoHeadY,
      pitch,
      count: 3,
      left: 63.4,
      width: 971.4,
      fs: 46,
      maxChars: 200,
    },
  },
  strip: {
    label: { text: 'TIME OF DAY', weight: 'demiBold', x: 1082, ruleY: gridTop, size: 15.4, tracking: -0.9, dy: -1.2 },
    headRule: { y: gridTop, w: 2.7, x1: 1226.99, afterLabel: 10, menuShift: 19, startTextGap: 25, startTextSize: 13 },
    close: { y: memoCloseY, w: 2.7, x0: 1082, x1: 1226.99 },
    hours: { x0: 1082, x1: 1118, top: gridTop, pitch: 60.261667, size: 19 },
    hourRules: { x0: 1082, x1: 1226.99, w: 1.5 },
    x0: 1118,
    x1: 1226.99,
    y0: gridTop,
    y1: memoCloseY,
    cell: 10.043611,
    sides: { w: 1.35 },
    paint: { insetX: 2.5, insetY: 1.2, opacity: 0.78 },
  },
} as const

/** The pill for the time of a task on the time-log face. */
export function timePillRect(top: number, rowPitch: number): Rect & { readonly r: number } {
  const height = Math.min(43, 0.57 * rowPitch)
  return { x: 800, y: top + (rowPitch - height) / 2, width: 178, height, r: height / 2 }
}
