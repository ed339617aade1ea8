// The top of the page: today's date, the week's goal, today's D-days, and the six figures in their printed cells.
import { rectXYWH } from '../../core/base/rect.ts'
import { bookDateLang, dateStyleOf } from '../../core/calendar/date-style.ts'
import { dateStyleParts } from '../../core/calendar/date-texts.ts'
import { weekKeyOf } from '../../core/calendar/weeks.ts'
import { ddayLabel } from '../../core/ddays/ddays.ts'
import { flagPaths } from '../../core/lettering/hand-shapes.ts'
import { TextFit } from '../../core/lettering/text-fit.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import type { PlannerData } from '../../core/records/types.ts'
import { STATS_PAGE_LAYOUT } from '../../core/stats/layout.ts'
import { donePercent, overviewSubtitles } from '../../core/stats/texts.ts'
import { currentLanguage, translate } from '../../core/texts/translate.ts'
import { usePaperView } from '../frame/page-context.ts'
import { PaperText } from '../text/paper-text.tsx'
import { measureRuns, shrinkToFit } from '../text/role-text.ts'
import { useHand } from '../text/use-hand-font.ts'
import { type ChartProps, Dots, Label, Stamp, stampRuns, Stroke, timeTexts, Written } from './parts.tsx'

/**
 * Draws the two sections at the head of the page, which share one row of six numbered cells:
 * `StatsOverview` takes cells 0 to 3 and `StatsDDays` cells 4 and 5. Both pass their props on to
 * `KeyCells`, which looks up figures and subtitles by cell number. The date, goal and D-days come
 * from the planner's own records for `stats.today`, while the figures come from the computed
 * stats. Texts of unknown length are measured first and then scaled or cut to their box.
 */
type HeadProps = ChartProps & { readonly data: PlannerData }

const { goalBox, ddayBox, headLine, keyCell } = STATS_PAGE_LAYOUT

export function StatsOverview(props: HeadProps) {
  const { data, stats } = props
  // A week without a record gives undefined and a goal of mere spaces gives an empty string. Both
  // are falsy, so both lead to the faint placeholder below.
  const goal = data.weeks[weekKeyOf(stats.today, stats.weekStart)]?.goal.trim()
  const { pole, pennant } = flagPaths(576, 134, 30)
  return (
    <>
      <DateLine {...props} />
      <path d={pole} fill={PAPER_INK.pen} />
      <path d={pennant} fill={PAPER_INK.pen} />
      <Written x={604} y={149} size={38} room={594} least={0.85} fill={goal ? PAPER_INK.text : PAPER_INK.faint}>
        {goal || translate('이번 주 목표')}
      </Written>
      <KeyCells {...props} cells={[0, 1, 2, 3]} />
    </>
  )
}

const DATE_X = 62
const DATE_SIZE = 78

/**
 * Writes the date in the planner's style with the weekday in the accent colour, over a highlighter
 * band drawn first so that the writing lies on it.
 */
function DateLine({ data, stats, colour }: HeadProps) {
  const { pre, wd, post } = dateStyleParts(stats.today, dateStyleOf(data), bookDateLang(data) ?? currentLanguage())
  // Some styles leave a part empty; those runs are dropped before the line is measured.
  const runs = [{ text: pre }, { text: wd, fill: colour.accent }, { text: post }]
    .filter(({ text }) => text)
    .map((run) => ({ ...run, size: DATE_SIZE }))
  // Width at full scale with tracking 2, the same tracking as is drawn. If 480 units are free and
  // the date needs 600, the scale becomes 0.8; a shorter date is never enlarged.
  const natural = measureRuns(runs, 'hand', 2, 1, useHand())
  // A long style of date ends before the goal begins.
  const scale = Math.min(1, (goalBox.x - 14 - DATE_X) / natural)
  // The band reaches 10 units past the date on both sides. Its height follows the square root of
  // the scale, so it thins more slowly than the letters: at 0.64 it is 17.6 high, not 14.1.
  const band = rectXYWH(DATE_X - 10, headLine + 0.108 * DATE_SIZE * scale, natural * scale + 20, 22 * Math.sqrt(scale))
  return (
    <>
      <Stroke rect={band} fill={colour.tint} opacity={0.78} />
      <PaperText x={DATE_X} y={headLine} role="hand" runs={runs} tracking={2} scale={scale} fill={PAPER_INK.text} />
    </>
  )
}

/**
 * Shares the box evenly among today's D-days and writes each on one line, the title followed by
 * its count.
 */
export function StatsDDays(props: HeadProps) {
  const { data, stats, colour } = props
  const hand = useHand()
  // The hint to add a D-day appears in live mode alone; in other modes an empty box stays blank.
  const inviting = usePaperView().mode === 'live'
  const ddays = data.days[stats.today]?.ddays ?? []
  // At least 1, so an empty list does not divide by zero and the hint is centred in the whole box.
  const part = ddayBox.width / Math.max(1, ddays.length)
  return (
    <>
      {ddays.length === 0 && inviting && (
        <Written x={ddayBox.x + part / 2} y={headLine} anchor="center" size={48} fill={PAPER_INK.faint}>
          + D-day
        </Written>
      )}
      {ddays.map(({ id, title, date, wd }, at) => {
        const room = part - 24
        const name = { text: title || 'D-day', size: 44 }
        const count = { text: `  ${ddayLabel(date, stats.today, wd === true)}`, size: 64, fill: colour.accent }
        // Title and count shrink together by one scale, which keeps their proportion.
        const scale = shrinkToFit(room, (tried) => measureRuns([name, count], 'hand', 0, tried, hand))
        // The count is kept whole and the title gets what remains, so a long title is what ends
        // early.
        const left = room - measureRuns([count], 'hand', 0, scale, hand)
        // The title is fitted at its scaled size with a least scale of 1, so it can be cut but not
        // shrunk a second time. The extra half unit keeps a title that just fits from being cut by
        // rounding.
        const runs = [
          { ...name, text: TextFit.oneLineFit(name.text, name.size * scale, left + 0.5, 1, hand.id).line },
          count,
        ]
        // Centre of the share: in a box 600 wide, three D-days stand at 100, 300 and 500 from its
        // left edge.
        const x = ddayBox.x + (at + 0.5) * part
        return (
          <PaperText
            key={id}
            x={x}
            y={headLine}
            anchor="center"
            role="hand"
            runs={runs}
            scale={scale}
            fill={PAPER_INK.text}
          />
        )
      })}
      <KeyCells {...props} cells={[4, 5]} />
    </>
  )
}

/**
 * The position in this list is the cell number, so reordering it moves figures to other cells and
 * parts them from their subtitles. `ink` is false for a figure without a value.
 */
function figuresOf({ stats, colour: { accent } }: ChartProps) {
  const { weekMinutes, monthMinutes, dailyAverage, monthDays, daysInMonth, streak } = stats
  // Null means there is no rate at all and shows as a hinted 0, whereas a true rate of 0 is
  // written in full ink.
  const percent = donePercent(stats)
  const { text } = PAPER_INK
  return [
    { label: 'THIS WEEK', texts: timeTexts(weekMinutes), ink: weekMinutes > 0 && accent },
    { label: 'THIS MONTH', texts: timeTexts(monthMinutes), ink: monthMinutes > 0 && accent },
    { label: 'DAILY AVERAGE', texts: timeTexts(dailyAverage), ink: dailyAverage > 0 && text },
    { label: 'RECORDED DAYS', texts: [`${monthDays}`, ` / ${daysInMonth}`], ink: monthDays > 0 && text },
    { label: 'STREAK', texts: [`${streak}`, streak === 1 ? ' DAY' : ' DAYS'], ink: streak > 0 && text },
    { label: 'DONE RATE', texts: [`${percent ?? 0}`, '%'], ink: percent !== null && text },
  ]
}

/** A figure without a value is only hinted at, like the total of an unpainted day. */
function KeyCells({ cells, ...props }: ChartProps & { cells: readonly number[] }) {
  const figures = figuresOf(props)
  const subtitles = overviewSubtitles(props.stats)
  // One frame is drawn around all the cells, so `cells` must not be empty and must name neighbours
  // of equal width in one row. Half a unit of inset keeps the stroke inside them.
  const first = keyCell(cells[0]!)
  return (
    <>
      <rect
        x={first.x + 0.5}
        y={first.y + 0.5}
        width={first.width * cells.length - 1}
        height={first.height - 1}
        fill="none"
        stroke={PAPER_INK.dot}
      />
      {cells.map((cell, at) => {
        // Dotted dividers stand at the left edge of each cell but the first, where the frame
        // already has a line.
        const { x, y, width, height } = keyCell(cell)
        const { label, texts, ink } = figures[cell]!
        const room = width - 44
        return (
          <g key={cell}>
            {at > 0 && <Dots d={`M${x} ${y + 16}v${height - 32}`} />}
            <Label x={x + 24} y={y + 28} tracking={2.2}>
              {label}
            </Label>
            <Stamp
              x={x + 22}
              y={y + 72}
              runs={stampRuns(texts, 60, 30)}
              room={room}
              fill={ink || props.colour.accent}
              opacity={ink ? 1 : 0.14}
            />
            <Written x={x + 24} y={y + height - 21} size={25} room={room}>
              {subtitles[cell]!}
            </Written>
          </g>
        )
      })}
    </>
  )
}
