// Looking back on a month: the days that were painted, its totals, the pens that it went to, and a memo.

import { useMemo } from 'react'
import { WEEKDAYS_UPPER } from '../../../core/calendar/date-texts.ts'
import { DAY_COLUMN, MONTH_REVIEW_DAYS } from '../../../core/inserts/day-boxes.ts'
import { minutesText, type Review, type ReviewedDay } from '../../../core/inserts/summaries.ts'
import { insertKindName } from '../../../core/inserts/texts.ts'
import type { MonthGrid } from '../../../core/monthly/layout.ts'
import { normaliseHex, paletteColour, PAPER_INK } from '../../../core/page/colours.ts'
import { INSERT_PAGE_METRICS as M } from '../../../core/page/regions.ts'
import { PageDrawing } from '../../frame/page-drawing.tsx'
import { centredBaseline } from '../../ruling/grid-label.tsx'
import { useFontsVersion } from '../../text/canvas-measurers.ts'
import { ellipsizeToWidth } from '../../text/role-text.ts'
import { InsertTextField } from '../fields.tsx'
import { startsInRow, useReview } from '../review.ts'
import { InsertLabel } from '../ruling.tsx'
import type { InsertProps } from '../shown-insert.ts'
import { monthOfInsert } from '../spans.tsx'
import { type InsertKindRow, regionOfField } from './kind.ts'

/**
 * Draws the figures of a month from a computed review: a calendar with a mark per day, a row of
 * totals and bars for the pens, followed by a memo field. MonthReviewInsert builds the grid once
 * per page, and MonthFigures turns its days into the keys that useReview works from. The totals
 * start below the last week row and the bars below the totals, so both move down when the month
 * needs more weeks. Positions inside the calendar follow from a cell index, seven to a row.
 */
const BARS = { most: 5, pitch: 28, name: 160, gap: 10, height: 16, longest: 760, shortest: 6 }

export const monthReviewKind: InsertKindRow = {
  head: 'MONTH REVIEW',
  lines(ruler, { form }) {
    ruler.across('heavy', 940)
    ruler.rows(regionOfField(form, 'text'))
  },
  Body: MonthReviewInsert,
}

function MonthReviewInsert({ page }: InsertProps) {
  // Keeping the grid for as long as the page object is the same also keeps the list of day keys
  // that MonthFigures derives from it.
  const grid = useMemo(() => monthOfInsert(page), [page])
  return (
    <>
      <MonthFigures grid={grid} />
      <InsertTextField
        page={page}
        field="text"
        region={regionOfField(page.form, 'text')}
        label={insertKindName('msum')}
      />
    </>
  )
}

/**
 * Takes an index into the whole grid, not a column: cell 9 has remainder 2 and lands 2.5 columns
 * right of the margin.
 */
const columnMiddle = (cell: number) => M.left + DAY_COLUMN * ((cell % 7) + 0.5)

function MonthFigures({ grid }: { grid: MonthGrid }) {
  useFontsVersion()
  // Only days of the month are reviewed. The key list is memoised so that useReview gets the same
  // array until the grid changes.
  const review = useReview(useMemo(() => grid.cells.filter(({ inMonth }) => inMonth).map(({ key }) => key), [grid]))
  // Shifts from review order to grid position. If the month begins in the fourth column, leading
  // is 3, so the first day goes to cell 3 and the fifth to cell 7, the start of the second row.
  // This needs review.days to follow the order of the keys, one entry for each.
  const leading = grid.cells.findIndex(({ inMonth }) => inMonth)
  const totalsTop = MONTH_REVIEW_DAYS.top + MONTH_REVIEW_DAYS.pitch * grid.rows + 8
  const totals = [
    `DAYS ${review.painted}`,
    `TOTAL ${minutesText(review.minutes)}`,
    `AVG ${minutesText(review.average)}`,
    review.marked ? `○ ${review.done}/${review.marked}` : '○ –',
  ]
  // Size 22 and weight 600 repeat what the total labels are drawn with below; change them
  // together, or the starts no longer fit the text.
  const starts = startsInRow(M.left, totals, 22, 600, 26)
  return (
    <PageDrawing>
      <g role="group" aria-label={insertKindName('msum')}>
        {grid.cells.slice(0, 7).map(({ weekday }, at) => (
          <InsertLabel
            key={at}
            text={WEEKDAYS_UPPER[weekday - 1]![0]!}
            x={columnMiddle(at)}
            align={0.5}
            baseline={148}
            size={18}
            weight={600}
            fill={PAPER_INK.soft}
          />
        ))}
        {review.days.map((day, at) => (
          <CalendarDay key={day.day} {...day} cell={leading + at} />
        ))}
        {totals.map((text, at) => (
          <InsertLabel key={at} text={text} x={starts[at]!} baseline={totalsTop + 22} size={22} weight={600} />
        ))}
        <PenBars pens={review.pens.slice(0, BARS.most)} top={totalsTop + 40} />
      </g>
    </PageDrawing>
  )
}

/**
 * A day off shows OFF in place of the dot even if it was painted. Being hidden only makes the
 * number fainter and leaves the mark alone.
 */
function CalendarDay({ day, painted, hidden, dayOff, theme, cell }: ReviewedDay & { cell: number }) {
  const x = columnMiddle(cell)
  const top = MONTH_REVIEW_DAYS.top + MONTH_REVIEW_DAYS.pitch * Math.floor(cell / 7)
  const colour = theme === undefined ? PAPER_INK.print : paletteColour(theme).accent
  return (
    <>
      <InsertLabel
        text={String(Number(day.slice(8)))}
        x={x}
        align={0.5}
        baseline={top + 27}
        size={20}
        fill={hidden ? PAPER_INK.faint : PAPER_INK.text}
      />
      {dayOff ? (
        <InsertLabel text="OFF" x={x} align={0.5} baseline={top + 46} size={12} weight={600} fill={PAPER_INK.soft} />
      ) : (
        painted && <circle cx={x} cy={top + 42} r={5} fill={colour} />
      )}
    </>
  )
}

function PenBars({ pens, top }: { pens: Review['pens']; top: number }) {
  const { pitch, name, gap, height, longest, shortest } = BARS
  const x = M.left + name + gap
  return pens.map(({ pen, minutes }, at) => {
    // The 11 puts the first bar's centre below top: with a height of 16 it spans 3 to 19, and the
    // pitch of 28 leaves 12 between bars.
    const middle = top + pitch * at + 11
    // The first pen sets the scale, so the list has to arrive with the most used pen first, or a
    // bar would outgrow 760. With 120 minutes in front, 90 minutes gives 570. Against 240 minutes,
    // 1 minute would give about 3 and is raised to 6 to stay visible. An empty list never reaches
    // this line.
    const width = Math.max(shortest, (longest * minutes) / pens[0]!.minutes)
    const line = { baseline: centredBaseline(middle, 18), size: 18 }
    return (
      <g key={pen.id}>
        <InsertLabel
          text={ellipsizeToWidth(pen.name, 'print', 18, name, 500)}
          x={M.left}
          {...line}
          fill={PAPER_INK.text}
        />
        <rect
          x={x}
          y={middle - height / 2}
          width={width}
          height={height}
          rx={Math.min(width, height) / 2}
          fill={normaliseHex(pen.hex)}
        />
        <InsertLabel text={minutesText(minutes)} x={x + width + gap} {...line} fill={PAPER_INK.soft} />
      </g>
    )
  })
}
