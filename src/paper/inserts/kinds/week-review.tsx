// Looking back on a week: its times and marks day by day, its goal and stars, and a few lines about it.

import { useId, useMemo } from 'react'
import { rectXYWH } from '../../../core/base/rect.ts'
import { WEEKDAYS_UPPER } from '../../../core/calendar/date-texts.ts'
import { isoWeekdayOfKey } from '../../../core/calendar/day-key.ts'
import { DAY_COLUMN, WEEK_REVIEW_DAYS } from '../../../core/inserts/day-boxes.ts'
import { minutesText, type ReviewedDay } from '../../../core/inserts/summaries.ts'
import { insertKindName, insertText } from '../../../core/inserts/texts.ts'
import { handFontSize } from '../../../core/lettering/current-font.ts'
import { starPath } from '../../../core/lettering/hand-shapes.ts'
import { normaliseHex, PAPER_INK, weekdayInk } from '../../../core/page/colours.ts'
import { INSERT_BODY_LEFT, INSERT_BODY_WIDTH, INSERT_PAGE_METRICS as M } from '../../../core/page/regions.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { weekText } from '../../../core/weekly/texts.ts'
import { weekReviewEditKey } from '../../../store/edit-keys.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { RuledTextField } from '../../fields/ruled-field.tsx'
import { PageDrawing, rectStyle } from '../../frame/page-drawing.tsx'
import { centredBaseline } from '../../ruling/grid-label.tsx'
import { useFontsVersion } from '../../text/canvas-measurers.ts'
import { ellipsizeToWidth, measureText } from '../../text/role-text.ts'
import { useHand } from '../../text/use-hand-font.ts'
import { useHandMeasure } from '../../text/use-hand-measure.ts'
import { InsertTextField } from '../fields.tsx'
import { startsInRow, useReview } from '../review.ts'
import { LABEL_LEFT } from '../ruler.ts'
import { InsertLabel } from '../ruling.tsx'
import type { InsertProps } from '../shown-insert.ts'
import { weekOfInsert } from '../spans.tsx'
import { type InsertKindRow, regionOfField } from './kind.ts'
import '../../daily/daily.css'

/**
 * The height on which the total, the pen names and their dots are centred. centredBaseline works
 * out a baseline for each text size, 24 and 20, so that they look level with each other.
 */
const TOTAL_MIDDLE = 367
const TOP_PENS = 3
/**
 * The goal's text shares its baseline with the printed caption. starsRoom is kept free at the end
 * of the line; the five star cells need 5 × 40.5 = 202.5 of those 210, so a larger cell needs more
 * room here as well.
 */
const GOAL = { baseline: 650, size: 40, starsRoom: 210 }
const STARS = { right: M.right - 8, y: 640, size: 30, cell: 40.5 }
const REVIEW_CHARACTERS = 600

export const weekReviewKind: InsertKindRow = {
  head: 'WEEK REVIEW',
  lines(ruler, { form }) {
    ruler.across('heavy', 540)
    ruler.label('GOAL · REVIEW', LABEL_LEFT, 590)
    ruler.caption('GOAL', INSERT_BODY_LEFT, GOAL.baseline)
    // The printed rows come from the same region that WeekRecord gives its field as slots. Both
    // have to go on using it, or the writing would leave its lines.
    ruler.rows(regionOfField(form, 'review'), 2)
    ruler.across('medium', 880)
    ruler.rows(regionOfField(form, 'text'))
  },
  Body: WeekReviewInsert,
}

function WeekReviewInsert({ page }: InsertProps) {
  // Memoised so that `days` stays the same array until the page changes, and useReview is not
  // handed a new one at each render.
  const { week, days } = useMemo(() => weekOfInsert(page), [page])
  return (
    <>
      <WeekFigures days={days} />
      <WeekRecord page={page} week={week} />
      <InsertTextField
        page={page}
        field="text"
        region={regionOfField(page.form, 'text')}
        label={insertKindName('wsum')}
      />
    </>
  )
}

function WeekFigures({ days }: { days: readonly DayKey[] }) {
  useFontsVersion()
  const review = useReview(days)
  // SVG ids hold for the whole document, so each drawing takes its own from useId. With a fixed
  // id, two reviews on the screen would both refer to the first pattern.
  const hatching = `hatch${useId()}`
  const total = `TOTAL  ${minutesText(review.minutes)}`
  // Takes the first three in the order in which the review lists them; with fewer pens the row is
  // just shorter.
  const pens = review.pens.slice(0, TOP_PENS)
  // The name alone is cut to a width of 190 and the time is put on afterwards, so a long name
  // never costs the minutes. These finished strings are both measured for the starts and drawn,
  // which keeps the spacing right.
  const names = pens.map(
    ({ pen, minutes }) => `${ellipsizeToWidth(pen.name, 'print', 20, 190, 500)} ${minutesText(minutes)}`,
  )
  // Each name has a dot of 18 before it, 6 apart.
  const starts = startsInRow(startsInRow(M.left, [total], 24, 600, 22)[1]!, names, 20, 500, 22 + 24)
  // The pen row begins where an item after the total would, so a longer total pushes it to the
  // right. Each start is the left edge of a dot: the centre lies 9 further on, and the name begins
  // at 24, which is the dot's 18 and the gap of 6.
  return (
    <PageDrawing>
      <pattern id={hatching} width={10.2} height={10.2} patternUnits="userSpaceOnUse" patternTransform="rotate(45)">
        <rect width={1.2} height={10.2} fill={PAPER_INK.faint} opacity={0.7} />
      </pattern>
      <g role="group" aria-label={insertKindName('wsum')}>
        {review.days.map((day, at) => (
          <DayFigures key={day.day} {...day} x={M.left + DAY_COLUMN * at} hatching={hatching} />
        ))}
      </g>
      <InsertLabel text={total} x={M.left} baseline={centredBaseline(TOTAL_MIDDLE, 24)} size={24} weight={600} />
      {pens.map(({ pen }, at) => (
        <g key={pen.id}>
          <circle cx={starts[at]! + 9} cy={TOTAL_MIDDLE} r={9} fill={normaliseHex(pen.hex)} />
          <InsertLabel
            text={names[at]!}
            x={starts[at]! + 24}
            baseline={centredBaseline(TOTAL_MIDDLE, 20)}
            size={20}
            fill={PAPER_INK.text}
          />
        </g>
      ))}
    </PageDrawing>
  )
}

function DayFigures({
  day,
  minutes,
  done,
  marked,
  hidden,
  x,
  hatching,
}: ReviewedDay & { x: number; hatching: string }) {
  const weekday = isoWeekdayOfKey(day)
  // Centres a text in the day's column, with its baseline counted from the top of the day boxes.
  // The weekday, date, time and marks follow at 32, 63, 104 and 140, so they line up across all
  // columns.
  const line = (baseline: number) => ({ x: x + DAY_COLUMN / 2, align: 0.5, baseline: WEEK_REVIEW_DAYS.top + baseline })
  // SVG paints in the order of the elements, so the hatching of a hidden day comes first and its
  // figures stay readable on top. With 4 of 6 marks done the last line reads "○ 4/6"; with no
  // marks at all it is a dash and not 0/0.
  return (
    <>
      {hidden && (
        <rect {...rectXYWH(x, WEEK_REVIEW_DAYS.top, DAY_COLUMN, WEEK_REVIEW_DAYS.height)} fill={`url(#${hatching})`} />
      )}
      <InsertLabel
        text={WEEKDAYS_UPPER[weekday - 1]!}
        {...line(32)}
        size={19}
        weight={600}
        fill={weekdayInk(weekday)}
      />
      <InsertLabel text={String(Number(day.slice(8)))} {...line(63)} size={18} fill={PAPER_INK.soft} />
      <InsertLabel text={minutesText(minutes)} {...line(104)} size={26} weight={600} fill={PAPER_INK.text} />
      <InsertLabel text={marked ? `○ ${done}/${marked}` : '–'} {...line(140)} size={19} fill={PAPER_INK.soft} />
    </>
  )
}

/** Goal, stars and review are the week's own, as on its weekly page. */
function WeekRecord({ page, week }: InsertProps & { week: DayKey }) {
  const hand = useHand()
  const { cutToWidth } = useHandMeasure()
  // The three are treated differently here: the goal is only shown, the stars are set through
  // rateWeek, and the review is edited in its field and saved through editWeek.
  const { goal, stars, review } = usePlannerStore((planner) => planner.week(week))
  // The goal starts behind its printed caption, so the word is measured and 16 added as a gap. The
  // caption itself is drawn in lines() of the kind's row; if its wording changes there, it has to
  // change here too.
  const indent = measureText('GOAL', 'print', 17, 500) + 16
  // The middle of a star's cell, counted back from the right edge. Star 5 lies 0.5 × 40.5 = 20.25
  // before it and star 1 lies 4.5 × 40.5 = 182.25 before it. Drawing and buttons both use this, so
  // a press meets the star that is seen.
  const starX = (star: number) => STARS.right - (5.5 - star) * STARS.cell
  // The goal is a single SVG text, so its line breaks become spaces before it is cut to the room
  // left by the caption and the stars. The stars are drawn on each page, but the buttons over them
  // exist only on a live one. Each button fills its 40.5 cell, so neighbours touch without a gap
  // although a star is drawn at size 27. All stars up to the rating count as pressed, not just the
  // last.
  return (
    <>
      <PageDrawing>
        <text
          x={INSERT_BODY_LEFT + indent}
          y={GOAL.baseline}
          fontFamily={hand.stack}
          fontSize={handFontSize(GOAL.size, hand)}
          fill={PAPER_INK.text}
        >
          {cutToWidth(goal.replaceAll('\n', ' '), GOAL.size, INSERT_BODY_WIDTH - indent - GOAL.starsRoom)}
        </text>
        {[1, 2, 3, 4, 5].map((star) => (
          <path
            key={star}
            d={starPath(starX(star), STARS.y, 0.9 * STARS.size)}
            fill={star <= stars ? PAPER_INK.pen : 'none'}
            stroke={star <= stars ? PAPER_INK.pen : PAPER_INK.faint}
            strokeWidth={2}
            strokeLinejoin="round"
          />
        ))}
      </PageDrawing>
      {page.live &&
        [1, 2, 3, 4, 5].map((star) => (
          <button
            key={star}
            type="button"
            className="dp-press"
            style={rectStyle(rectXYWH(starX(star) - STARS.cell / 2, STARS.y - STARS.cell / 2, STARS.cell, STARS.cell))}
            aria-label={weekText('stars', { i: star })}
            aria-pressed={star <= stars}
            onClick={() => page.planner.rateWeek(week, star)}
          />
        ))}
      <RuledTextField
        value={review}
        fieldKey={weekReviewEditKey(week)}
        slots={regionOfField(page.form, 'review')}
        max={REVIEW_CHARACTERS}
        interactive={page.live}
        ellipsis
        label={insertText('weekReview')}
        onChange={(text) => page.planner.editWeek(week, (record) => void (record.review = text))}
      />
    </>
  )
}
