// A day in the grid of its month.

import { memo } from 'react'
import { rectXYWH } from '../../core/base/rect.ts'
import { FONT_STACKS } from '../../core/lettering/fonts.ts'
import { handCirclePath, starPath, taskMarkPath } from '../../core/lettering/hand-shapes.ts'
import type { CellBar, CellLine, MonthCellContent } from '../../core/monthly/cell.ts'
import type { MonthCell } from '../../core/monthly/facts.ts'
import { MONTH_CELL_LAYOUT as C, monthCellRect, type MonthGrid } from '../../core/monthly/layout.ts'
import { monthText } from '../../core/monthly/texts.ts'
import { normaliseHex, paletteColour, PAPER_INK, weekdayInk } from '../../core/page/colours.ts'
import { MARK } from '../../core/tasks/marks.ts'
import { useMarksToday, usePaperColour } from '../frame/page-context.ts'
import { useHandMeasure } from '../text/use-hand-measure.ts'
import { HandText, MONTH_STAR_COLOURS, PrintText } from './art.tsx'

/**
 * The cell knows its place by `index` alone: its rectangle and the column that tilts the sticker
 * both come from it.
 */
interface MonthDayCellProps {
  readonly grid: MonthGrid
  readonly index: number
  readonly cell: MonthCell
  /** Of the planner's colour. */
  readonly tint: string
  /** False leaves the room of tasks and times to events. */
  readonly withTasks: boolean
}

/**
 * SVG paints in the order of the elements, so their order here is part of the look. The veil comes
 * after the date and the marks of today, which it fades, and before the sticker, the tasks and the
 * bar, which lie on top of it. Everything is drawn from the corner of the cell.
 */
export const MonthDayCell = memo(function MonthDayCell({ grid, index, cell, tint, withTasks }: MonthDayCellProps) {
  const { x, y, width, height } = monthCellRect(grid, index)
  // `more` counts what found no line. Its "+n" stands half a pitch below the start of the next
  // line: after 3 lines the baseline is at the top plus 3.5 pitches plus 7.
  const { lines, more, sticker, bar, diary, dayOff } = cell.layout
  // The accent follows the theme of this cell and colours its marks, ring and stamp, while `tint`
  // fills today's tile and circle.
  const { accent } = paletteColour(cell.theme)
  const { tile, today, tasks } = C
  const veiled = cell.veil !== 'none'
  // The hook stands first in the condition on purpose. Behind `cell.today` it would be skipped on
  // other days, and React needs the same hooks in each render.
  const isToday = useMarksToday() && cell.today
  // The veil is a sheet of the paper's own colour at 0.55, so it fades the date on any paper
  // without adding a hue.
  const paper = usePaperColour()
  return (
    <g transform={`translate(${x} ${y})`} data-month-day={cell.key}>
      {isToday && (
        <>
          <rect {...insetBox(width, height, tile.inset)} rx={tile.corner} fill={tint} opacity={tile.alpha} />
          <circle cx={today.x} cy={today.y} r={today.radius} fill={tint} />
          <path d={handCirclePath(today.x, today.y, today.ringRadius)} {...pen(accent, today.ringWidth)} />
        </>
      )}
      <HandText
        x={isToday ? today.x : C.date.x}
        y={C.date.baseline}
        textAnchor={isToday ? 'middle' : undefined}
        size={C.date.size}
        fill={weekdayInk(cell.weekday, PAPER_INK.text)}
        fillOpacity={cell.inMonth && cell.inBook ? 1 : 0.38}
      >
        {Number(cell.key.slice(8))}
      </HandText>
      {/* Under what somebody wrote there: that stays as easy to read as on other days. */}
      {veiled && <rect {...insetBox(width, height, 2)} fill={paper} opacity={0.55} />}
      {diary && <DiaryMark />}
      {sticker && <DDaySticker {...sticker} tilt={(index % 7) % 2 ? -3 : 4} />}
      {dayOff && <DayOffStamp cellWidth={width} accent={accent} />}
      {withTasks && lines.map((line) => <TaskLine key={line.cy} line={line} cellWidth={width} accent={accent} />)}
      {withTasks && more > 0 && (
        <PrintText
          text={`+${more}`}
          x={tasks.x}
          baseline={tasks.top + tasks.pitch * (lines.length + 0.5) + 7}
          size={17}
          fill={PAPER_INK.soft}
        />
      )}
      {/* The word of a veil stands where the time would. */}
      {withTasks && bar && <TimeBar {...bar} label={veiled ? '' : bar.label} cellWidth={width} />}
      {/* Under events the right corner is for their "+n". */}
      {veiled && (
        <PrintText
          text={veilWord(cell)}
          x={withTasks ? width - 12 : 12}
          baseline={height - 10}
          align={withTasks ? 1 : 0}
          size={13}
          fill={PAPER_INK.soft}
        />
      )}
    </g>
  )
})

/**
 * Counted from the corner of the cell: 100 by 80 with an inset of 2 gives a box at 2, 2 of 96 by
 * 76.
 */
const insetBox = (width: number, height: number, by: number) => rectXYWH(by, by, width - 2 * by, height - 2 * by)

/**
 * Attributes for an outline without a fill. The const assertion keeps "round" a literal, which the
 * types of SVG ask for. Spread on a group, as in DiaryMark, they are inherited by the shapes
 * inside.
 */
const pen = (stroke: string, strokeWidth: number) =>
  ({ fill: 'none', stroke, strokeWidth, strokeLinecap: 'round', strokeLinejoin: 'round' }) as const

/**
 * A skipped day is called so even at a weekend. Otherwise weekdays 6 and 7 give the word for a
 * weekend and 1 to 5 the one for a day off. It is asked for under a veil alone, so "none" needs no
 * word.
 */
const veilWord = ({ veil, weekday }: MonthCell) =>
  monthText(veil === 'skip' ? 'skipped' : weekday >= 6 ? 'weekend' : 'dayOff')

function DiaryMark() {
  // The path adds a line down the page, 4 from its left edge, and two short lines of writing to
  // the outline. All of them count from the corner in the layout, so the mark moves as one.
  const { x, y, height } = C.diary
  return (
    <g data-month-diary="" opacity={0.85} {...pen(PAPER_INK.soft, 1.6)}>
      <rect {...C.diary} rx={2.5} />
      <path d={`M${x + 4} ${y}v${height}M${x + 7} ${y + 8}h7M${x + 7} ${y + 13}h7`} />
    </g>
  )
}

/**
 * The tilt comes from the column, -3 degrees in odd ones and 4 in even ones, so stickers side by
 * side lean differently. The title begins at 27 and may fill the width less 34, which leaves 7 at
 * the round end: a sticker of 100 has 66 for its words.
 */
function DDaySticker({ title, x, w, tilt }: NonNullable<MonthCellContent['sticker']> & { tilt: number }) {
  const { cutToWidth } = useHandMeasure()
  const { y, height, size } = C.sticker
  const middle = y + height / 2
  // The shape without its height on the page, as it is drawn three times. Two faint wide outlines,
  // slightly lower, make a soft shadow, and the paper with its white edge has to come last to
  // cover their inner half.
  const pill = { x, width: w, height, rx: height / 2 }
  return (
    <g transform={`rotate(${tilt} ${x + w / 2} ${middle})`}>
      <rect {...pill} y={y + 1.5} fill="none" stroke="rgba(60,51,87,0.05)" strokeWidth={7} />
      <rect {...pill} y={y + 1} fill="none" stroke="rgba(60,51,87,0.09)" strokeWidth={4.5} />
      <rect {...pill} y={y} fill={MONTH_STAR_COLOURS.paper} stroke="#fff" strokeWidth={3} />
      <path d={starPath(x + 16, middle, 13)} fill={MONTH_STAR_COLOURS.star} />
      <HandText x={x + 27} y={middle + 7} size={size}>
        {cutToWidth(title, size, w - 34)}
      </HandText>
    </g>
  )
}

function DayOffStamp({ cellWidth, accent }: { cellWidth: number; accent: string }) {
  const { right, y, width, height, tilt } = C.dayOff
  // Centre of the stamp, measured from the right edge of the cell. With a cell of 180, a margin of
  // 10 and a stamp of 70 it lies at 135. The stamp turns about this point, and its words are
  // anchored there.
  const middle = cellWidth - right - width / 2
  return (
    <g transform={`rotate(${tilt} ${middle} ${y + height / 2})`}>
      <rect x={middle - width / 2} y={y} width={width} height={height} rx={5} {...pen(accent, 2.2)} />
      <text
        x={middle}
        y={y + 18.5}
        textAnchor="middle"
        fontFamily={FONT_STACKS.stamp}
        fontWeight={900}
        fontSize={14}
        letterSpacing={0.6}
        fill={accent}
      >
        DAY OFF
      </text>
    </g>
  )
}

function TaskLine({ line, cellWidth, accent }: { line: CellLine; cellWidth: number; accent: string }) {
  const { widthOf, cutToWidth } = useHandMeasure()
  const { cy, hex, faded, mark } = line
  const { x, right, size, markRight, markSize } = C.tasks
  // The text is cut before anything is measured. The line through a cancelled task takes the width
  // of the cut text plus 4, so it reaches 2 beyond the visible words on each side and not as far
  // as the full title would.
  const text = cutToWidth(line.text, size, cellWidth - x - right)
  // The box has its centre `markRight` from the right edge and on the middle of the line. A mark
  // is drawn into the whole box, and an open task gets a dotted square that is 4 smaller on each
  // side.
  const box = rectXYWH(cellWidth - markRight - markSize / 2, cy - markSize / 2, markSize, markSize)
  return (
    <>
      {hex && (
        <rect {...C.stripe} y={cy - C.stripe.height / 2} rx={2} fill={normaliseHex(hex)} opacity={faded ? 0.5 : 1} />
      )}
      <HandText x={x} y={cy + 8} size={size} fillOpacity={faded ? 0.45 : 1}>
        {text}
      </HandText>
      {line.cancel && <path d={`M${x - 2} ${cy + 1}h${widthOf(text, size) + 4}`} {...pen(accent, 2)} />}
      {mark === MARK.none ? (
        <rect
          {...rectXYWH(box.x + 4, box.y + 4, markSize - 8, markSize - 8)}
          fill="none"
          stroke={PAPER_INK.dot}
          strokeWidth={1.4}
          strokeDasharray="2 3"
        />
      ) : (
        <path d={taskMarkPath(mark, box)} {...pen(accent, 2.4)} />
      )}
    </>
  )
}

/**
 * An empty label leaves the bar without words, which MonthDayCell uses when the word of a veil
 * takes that place. Segments are keyed by `x`, so no two of them may begin at the same point.
 */
function TimeBar({ y, segments, label, cellWidth }: CellBar & { cellWidth: number }) {
  const { height, labelRight, labelSize } = C.bar
  return (
    <>
      {segments.map(({ x, w, hex, faded }) => {
        // A very short time would be thinner than a hair, so it gets at least 2.
        const width = Math.max(2, w)
        // Half of the smaller side, so narrow segments stay rounded: at a height of 8 a width of
        // 40 gives 4, and a width of 2 gives 1.
        const rx = Math.min(width, height) / 2
        return <rect key={x} {...{ x, y, width, height, rx }} fill={normaliseHex(hex)} opacity={faded ? 0.42 : 0.9} />
      })}
      {label && (
        <PrintText
          text={label}
          x={cellWidth - labelRight}
          baseline={y + 11}
          align={1}
          size={labelSize}
          weight={500}
          fill={PAPER_INK.soft}
        />
      )}
    </>
  )
}
