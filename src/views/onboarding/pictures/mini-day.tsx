// A day's page laid out by hand at the size of a postcard, where the real one could not be read.
import { type CSSProperties, memo } from 'react'
import { rectXYWH } from '../../../core/base/rect.ts'
import { lessonText, type LessonWord } from '../../../core/first-run/lesson-texts.ts'
import { highlightStroke } from '../../../core/lettering/hand-shapes.ts'
import { TextFit } from '../../../core/lettering/text-fit.ts'
import { currentHandFontId } from '../../../core/lettering/current-font.ts'
import { PAPER_INK as INK } from '../../../core/page/colours.ts'
import { RING_HOLES, RING_STYLE } from '../../../core/page/rings.ts'
import type { Mark } from '../../../core/records/types.ts'
import { PaperGrain } from '../../../paper/frame/paper-sheet.tsx'
import { fittedHandStyle, handTextStyle, MarkPath, penInk, printTextStyle, stampTextStyle } from '../kit/lettering.tsx'

/**
 * Draws a whole day's page as one small SVG from a sample record, and lends its dotted rule, stamp
 * and counting helper to the other pictures. The constants fix the columns and rows once, and the
 * page, its task rows and the printed grid all measure from them, so a change there moves ink and
 * print together. Order in the SVG is order of layers: highlight and time blocks lie under the
 * printed grid, the handwriting over it, and the rings on top.
 */
export type SampleTask = readonly [tag: LessonWord | null, text: LessonWord, mark: Mark, pen: number]

interface SampleDay {
  readonly date: string
  readonly weekday: string
  /**
   * Printed as it stands; nothing adds up `slots` to get it, so the two have to be kept in step by
   * hand.
   */
  readonly total: readonly [hours: string, minutes: string]
  readonly tasks: readonly SampleTask[]
  /**
   * Rows count hours from 0, and row 0 is labelled 6. `first` and `last` are cells from 0 to 5,
   * both included, so [1, 2, 5, 0] fills four cells. Two pens can share an hour, as [3, 0, 2, 0]
   * and [3, 3, 5, 1] do, but row and `first` together form the React key and must not repeat
   * within a day.
   */
  readonly slots: readonly (readonly [row: number, first: number, last: number, pen: number])[]
  /**
   * Without it the memo's heading and lines are still printed, just with nothing written on them.
   */
  readonly memo?: LessonWord
}

// oxfmt-ignore
export const SAMPLE_DAY_TUESDAY: SampleDay = {
  date: '0929', weekday: 'TUE', total: ['6', '40'], memo: 'memo',
  slots: [[1, 2, 5, 0], [2, 0, 5, 0], [3, 0, 2, 0], [3, 3, 5, 1], [4, 0, 3, 1], [6, 0, 5, 2], [7, 0, 4, 4], [9, 1, 5, 3]],
  tasks: [
    ['pen.work', 'draft', 1, 0],
    [null, 'sorting', 1, 0],
    ['pen.meeting', 'teamMeeting', 2, 1],
    ['pen.study', 'language', 1, 4],
    ['pen.personal', 'exercise', 3, 5],
  ],
}

// oxfmt-ignore
export const SAMPLE_DAY_WEDNESDAY: SampleDay = {
  date: '0930', weekday: 'WED', total: ['4', '10'],
  slots: [[1, 0, 5, 0], [2, 0, 3, 0], [4, 2, 5, 2], [5, 0, 5, 2]],
  tasks: [['pen.work', 'checks', 1, 0], ['pen.mail', 'replies', 0, 2]],
}

/** With the room for the rings at its left. */
export const MINI_PAGE_BOX = { width: 214, height: 290 }

/**
 * The task column runs from 20 to 130, with the line between tag and text at 46, and the timetable
 * from 138 to 197. Both begin at `TOP`; `PITCH` is the height of a task row and of a memo line.
 */
const [LEFT, RIGHT, TAG_X, TIME_LEFT, TIME_RIGHT, TOP, PITCH] = [20, 130, 46, 138, 197, 70, 17.2]
/**
 * Nine task rows and a gap of 16 for the heading: 70 + 154.8 + 16 = 240.8.
 */
const MEMO_TOP = TOP + 9 * PITCH + 16
/**
 * Worked out backwards so that fourteen hours end level with the second memo line: (240.8 + 34.4 -
 * 70) / 14 is about 14.66.
 */
const HOUR = (MEMO_TOP + 2 * PITCH - TOP) / 14
/**
 * The 9 units before it hold the hour numbers.
 */
const CELLS_X = TIME_LEFT + 9
/**
 * Six cells to the hour, each 50 / 6 or about 8.33 wide.
 */
const CELL = (TIME_RIGHT - CELLS_X) / 6
/**
 * From 53, where the text starts, to 116, just before the mark's box: 63 units.
 */
const TEXT_ROOM = RIGHT - 14 - (TAG_X + 7)

/**
 * Gives [0, 1, 2] for 3 and an empty list for 0. As a const it must stand above `RING_YS`, which
 * calls it while the module loads.
 */
export const times = (count: number): number[] => Array.from({ length: count }, (_, at) => at)
/**
 * Tops of eighteen holes, from 14 to 14 + 15.2 * 17 = 272.4, within the page's height of 290.
 */
const RING_YS = times(18).map((at) => 14 + 15.2 * at)

/**
 * Drawn again only when `day` or `style` is another object, so the memo helps as long as callers
 * pass constant ones. The viewBox starts at -8, which leaves room left of the sheet's own 0 for
 * the wires of the rings.
 */
export const MiniDailyPage = memo(function MiniDailyPage({ day, style }: { day: SampleDay; style?: CSSProperties }) {
  const { date, weekday, total, tasks, slots, memo: note } = day
  // Capped at 130 - 20 - 8 = 102. The highlight and the fitting of the text both use it, so the
  // stroke keeps 3 units on either side of the date even when the text had to shrink.
  const dateWidth = Math.min(RIGHT - LEFT - 8, TextFit.width(`${date} ${weekday}`, 19, currentHandFontId()))
  return (
    <div className="ob-mini" style={{ ...MINI_PAGE_BOX, ...style }}>
      <div className="ob-mini-sheet">
        <PaperGrain opacity={0.45} />
      </div>
      <svg {...MINI_PAGE_BOX} viewBox="-8 0 214 290" dominantBaseline="central" fill={INK.text}>
        <path d={highlightStroke(rectXYWH(LEFT + 2, 40, dateWidth + 6, 9))} fill="#F7C3C5" opacity={0.8} />
        {slots.map(([row, first, last, pen]) => (
          <rect
            key={`${row} ${first}`}
            {...rectXYWH(
              CELLS_X + first * CELL + 0.5,
              TOP + row * HOUR + 2.2,
              (last - first + 1) * CELL - 1,
              HOUR - 4.4,
            )}
            rx={1.4}
            fill={penInk(pen)}
            opacity={0.86}
          />
        ))}
        <PrintedGrid />
        <text x={LEFT + 5} y={39} style={fittedHandStyle(`${date} ${weekday}`, 19, dateWidth)}>
          {date} <tspan fill={INK.red}>{weekday}</tspan>
        </text>
        <Stamp x={(TIME_LEFT + TIME_RIGHT) / 2} y={46} size={17} hours={total[0]} minutes={total[1]} />
        {tasks.map((task, row) => (
          <TaskRow key={row} task={task} y={TOP + (row + 0.5) * PITCH} />
        ))}
        {note && (
          <text x={TAG_X + 7} y={MEMO_TOP + 0.55 * PITCH} style={handTextStyle(11.5)}>
            {lessonText(note)}
          </text>
        )}
        <MiniRings />
      </svg>
    </div>
  )
})

/**
 * `y` is the middle of the row: 70 + 0.5 * 17.2 = 78.6 for the first. The highlight comes first so
 * that the text lies on it, and only mark 1 gets one. A task without a tag leaves its column
 * empty, as for a second task under the same heading.
 */
function TaskRow({ task: [tag, word, mark, pen], y }: { task: SampleTask; y: number }) {
  const text = lessonText(word)
  // The same cap as the text's own room, so a long text that is fitted to 63 does not get a stroke
  // running into the box.
  const width = Math.min(TEXT_ROOM, TextFit.width(text, 12, currentHandFontId()))
  return (
    <>
      {mark === 1 && (
        <path d={highlightStroke(rectXYWH(TAG_X + 4, y - 4.5, width + 6, 11))} fill={penInk(pen)} opacity={0.8} />
      )}
      {tag && (
        <text x={(LEFT + TAG_X) / 2} y={y + 1} textAnchor="middle" style={fittedHandStyle(lessonText(tag), 9.5, 23)}>
          {lessonText(tag)}
        </text>
      )}
      <text x={TAG_X + 7} y={y + 1} style={fittedHandStyle(text, 12, TEXT_ROOM)}>
        {text}
      </text>
      <MarkPath mark={mark} x={RIGHT - 11.5} y={y - 5} size={10} width={1.1} />
    </>
  )
}

interface StampProps {
  readonly x: number
  readonly y: number
  readonly size: number
  readonly hours: string
  /**
   * Left out, the stamp ends after the H, as the month's '128' does.
   */
  readonly minutes?: string
}

/** A total in the red digits of the page, about `x` on the baseline `y`. */
export const Stamp = ({ x, y, size, hours, minutes }: StampProps) => (
  <text x={x} y={y} textAnchor="middle" dominantBaseline="alphabetic" fill={INK.red} style={stampTextStyle(size)}>
    {hours}
    <tspan fontSize={size / 2}>H</tspan>
    {minutes}
    {minutes && <tspan fontSize={size / 2}>M</tspan>}
  </text>
)

/**
 * Dashes of length 0 become dots through their round caps, so the cap is what makes anything
 * visible. `dot` is the diameter and `gap` the distance from centre to centre.
 */
export const DottedRule = ({ d, dot = 0.8, gap = 2.6 }: { d: string; dot?: number; gap?: number }) => (
  <path d={d} fill="none" stroke={INK.dot} strokeWidth={dot} strokeDasharray={`0 ${gap}`} strokeLinecap="round" />
)

/**
 * Words, left and right end, height, and the width kept free for the words. The rule begins after
 * that width: for 'TIMETABLE' at 138 + 35 = 173. The width is set by hand, so new words need a new
 * one.
 */
const heads = [
  ['DATE', LEFT, RIGHT, 16, 18],
  ['TOTAL TIME', TIME_LEFT, TIME_RIGHT, 16, 37],
  ['TASKS', LEFT, RIGHT, TOP - 2, 21],
  ['TIMETABLE', TIME_LEFT, TIME_RIGHT, TOP - 2, 35],
  ['MEMO', LEFT, RIGHT, MEMO_TOP - 2, 21],
] as const

/**
 * Takes no day, because the print is the same on each page. The nine small boxes are drawn for
 * rows without a task as well.
 */
function PrintedGrid() {
  // One path string for many level lines: from 20 to 130 at the heights 87.2 and 104.4 it gives
  // 'M20 87.2H130M20 104.4H130'.
  const across = (from: number, to: number, ys: readonly number[]) => ys.map((y) => `M${from} ${y}H${to}`).join('')
  // Nine task lines, two memo lines and fourteen hour lines end up in a single path and so share
  // one colour and width.
  const rules =
    across(LEFT, RIGHT, [...times(9).map((row) => TOP + (row + 1) * PITCH), MEMO_TOP + PITCH, MEMO_TOP + 2 * PITCH]) +
    across(
      TIME_LEFT,
      TIME_RIGHT,
      times(14).map((row) => TOP + (row + 1) * HOUR),
    )
  // The stronger line lies under the fifth task row, at 70 + 86 = 156. The hour labels run round a
  // twelve-hour dial: row 0 gives 6, row 6 gives 12, row 7 gives 1 and row 13 gives 7.
  return (
    <g fill={INK.print}>
      <path d={rules} stroke={INK.rule} strokeWidth={0.5} />
      <path d={across(LEFT, RIGHT, [TOP + 5 * PITCH])} stroke={INK.print} strokeWidth={0.9} opacity={0.6} />
      <path d={`M${CELLS_X} ${TOP}v${14 * HOUR}`} stroke={INK.print} strokeWidth={0.7} opacity={0.8} />
      <DottedRule d={`M${TAG_X} ${TOP + 2}V${TOP + 9 * PITCH}`} />
      <DottedRule
        d={times(5)
          .map((at) => `M${CELLS_X + (at + 1) * CELL} ${TOP + 1}v${14 * HOUR - 1}`)
          .join('')}
        dot={0.7}
      />
      <DottedRule
        d={times(9)
          .map((row) => `M${RIGHT - 11} ${TOP + (row + 0.5) * PITCH - 4.5}h9v9h-9z`)
          .join('')}
        gap={1.8}
      />
      {times(14).map((row) => (
        <text
          key={row}
          x={TIME_LEFT + 4.5}
          y={TOP + (row + 0.5) * HOUR}
          textAnchor="middle"
          style={printTextStyle(5.5, 700)}
        >
          {((row + 5) % 12) + 1}
        </text>
      ))}
      {heads.map(([text, from, to, y, taken]) => (
        <g key={text}>
          <text x={from} y={y - 1} style={printTextStyle(5.6, 600)}>
            {text}
          </text>
          <path d={across(from + taken, to, [y])} stroke={INK.print} strokeWidth={y > 16 ? 1.1 : 0.9} />
        </g>
      ))}
      <text x={TIME_RIGHT} y={282} textAnchor="end" style={printTextStyle(7.5, 700)}>
        quillmoor
      </text>
    </g>
  )
}

/**
 * Layers from the bottom up: the holes, the part of the wire that bends round the edge, a faint
 * shadow, the dark wire and a thin light line on it. In another order the shadow or the dark wire
 * would cover the shine.
 */
function MiniRings() {
  // Repeats one shape for all the rings and hands it the middle of each hole, half its height of 5
  // below the top: 16.5 for the first.
  const all = (path: (middle: number) => string) => RING_YS.map((y) => path(y + 2.5)).join('')
  // Used three times with shrinking widths, 1.8, 1.4 and 0.7, so that shadow, wire and shine
  // follow the same slant.
  const front = all((y) => `M-6.2 ${y + 1.8}L6.5 ${y + 0.6}`)
  return (
    <g fill="none" strokeLinecap="round">
      {RING_YS.map((y) => (
        <rect key={y} x={4} y={y} width={5} height={5} rx={1.2} fill={RING_HOLES.holeFill} />
      ))}
      <path d={all((y) => `M0 ${y - 1.8}H-6.2Q-9.6 ${y} -6.2 ${y + 1.8}`)} stroke={RING_STYLE.dark} strokeWidth={1.3} />
      <path d={front} stroke="#000" strokeWidth={1.8} opacity={0.18} transform="translate(.6 1)" />
      <path d={front} stroke={RING_STYLE.dark} strokeWidth={1.4} />
      <path d={front} stroke="#C4C7CD" strokeWidth={0.7} />
    </g>
  )
}
