// What is printed on a monthly page before anything is written: its taped name, the weekdays and the lines of its grid.

import { memo } from 'react'
import { MONTHS_LONG, WEEKDAYS_UPPER } from '../../core/calendar/date-texts.ts'
import { starPath } from '../../core/lettering/hand-shapes.ts'
import { MONTH_PAGE_LAYOUT as L, type MonthGrid } from '../../core/monthly/layout.ts'
import { PAPER_INK, weekdayInk } from '../../core/page/colours.ts'
import { type DayColour, rectStyle } from '../frame/page-drawing.tsx'
import { dotRun, ruleBar, ruleStrength } from '../ruling/rule-path.ts'
import { useRulePixels } from '../ruling/rule-pixels.ts'
import { useHandMeasure } from '../text/use-hand-measure.ts'
import { HandText, MONTH_STAR_COLOURS, MonthDrawing, PlanTape, PrintText } from './art.tsx'
import { Dots } from '../ruling/dots.tsx'

/**
 * The name is measured first, and the tape, number, year and stars are all placed from where it
 * ends, so a long month pushes them to the right. The weekday headings are read from the first
 * seven cells, so they follow the week start that the grid was built with.
 */
export const MonthTitle = memo(function MonthTitle({ grid, colour }: { grid: MonthGrid; colour: DayColour }) {
  const { widthOf } = useHandMeasure()
  // For 2026-03 the number stays the text 03 and is printed with its zero.
  const [year = '', number = ''] = grid.month.split('-')
  // The list starts at 0, so 03 gives place 2. The month must lie between 01 and 12, or there
  // would be no name to measure.
  const name = MONTHS_LONG[Number(number) - 1]!
  const end = L.name.x + widthOf(name, L.name.size)
  // Taken out because the rest is spread into the text's props, while right serves as its x, with
  // the text aligned to end there.
  const { right, ...wordmark } = L.wordmark
  return (
    <>
      <div
        style={{
          ...rectStyle(L.gutter),
          background: 'linear-gradient(to right, rgba(0,0,0,0), rgba(0,0,0,0.05), rgba(0,0,0,0))',
        }}
      />
      <MonthDrawing>
        {/* It ends with a short name, or the number beside that would lie on it. */}
        <PlanTape {...L.tape} width={Math.min(L.tape.width, end - L.tape.x)} colour={colour.tint} />
        <HandText x={L.name.x} y={L.name.baseline} size={L.name.size} fill={PAPER_INK.print}>
          {name}
        </HandText>
        <PrintText text={number} x={end + L.number.dx} {...L.number} fill={colour.accent} />
        <PrintText text={year} x={end + L.year.dx} {...L.year} fill={PAPER_INK.soft} />
        <path d={starPath(end + 92, 96, 18)} fill={MONTH_STAR_COLOURS.star} />
        <path d={starPath(end + 118, 120, 12)} fill={colour.tint} />
        {grid.cells.slice(0, 7).map(({ weekday }, column) => (
          <PrintText
            key={weekday}
            text={WEEKDAYS_UPPER[weekday - 1]!}
            x={L.grid.x + grid.cw * (column + 0.5)}
            align={0.5}
            {...L.weekdays}
            fill={weekdayInk(weekday)}
          />
        ))}
        <GridLines grid={grid} />
        <PrintText text="quillmoor" x={right} align={1} weight={800} {...wordmark} />
      </MonthDrawing>
    </>
  )
})

/**
 * Solid bars under the rows, dotted lines between the columns and a stronger rule at the head.
 * Seven columns need only the six lines between them; the outer sides stay open.
 */
function GridLines({ grid: { rows, cw, ch } }: { grid: MonthGrid }) {
  const pixels = useRulePixels()
  const { x, y, width, bottom } = L.grid
  // Renamed, as width already stands for that of the whole grid.
  const { spacing, inset, width: dot } = L.columnLines
  // One bar at the bottom of each row and none at the top of the first: a grid of 5 rows has its
  // bars at 1 to 5 times ch below y.
  const under = Array.from({ length: rows }, (_, row) =>
    ruleBar(x, x + width, y + ch * (row + 1), L.rowLines.thickness, pixels),
  )
  // The dotted lines stop short of the grid by the inset at both ends, so they do not touch the
  // rules there.
  return (
    <>
      {/* One path for each line: a single one over the whole grid is drawn again for every change in it. */}
      {[1, 2, 3, 4, 5, 6].map((column) => (
        <Dots
          key={column}
          d={dotRun([x + cw * column, y + inset, x + cw * column, bottom - inset], spacing, dot, { pixels })}
          fill={PAPER_INK.dot}
        />
      ))}
      <path d={under.join('')} fill={PAPER_INK.rule} opacity={ruleStrength(L.rowLines.thickness, pixels)} />
      <path d={ruleBar(x, x + width, L.headRule.y, L.headRule.thickness, pixels)} fill={PAPER_INK.print} />
    </>
  )
}
