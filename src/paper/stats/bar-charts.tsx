// The charts whose bars are strokes of a highlighter: twelve weeks, the pens of the month, and the days of the week.
import type { ComponentProps } from 'react'
import { rectXYWH } from '../../core/base/rect.ts'
import { isoWeekdayOrder } from '../../core/calendar/weeks.ts'
import { normaliseHex, PAPER_INK } from '../../core/page/colours.ts'
import type { StatsWeek } from '../../core/stats/compute.ts'
import { STATS_PAGE_LAYOUT } from '../../core/stats/layout.ts'
import { axisScale, axisValues, hintLevel, WEEK_AXIS, WEEKDAY_AXIS } from '../../core/stats/scales.ts'
import { penChartName } from '../../core/stats/texts.ts'
import { monthDaySlash } from '../../core/texts/dates.ts'
import { translate } from '../../core/texts/translate.ts'
import { measureText } from '../text/role-text.ts'
import { useHand } from '../text/use-hand-font.ts'
import {
  type ChartProps,
  Dots,
  Label,
  Rule,
  Stamp,
  stampRuns,
  StripedStroke,
  Stroke,
  timeTexts,
  WeekdayLabel,
  Written,
} from './parts.tsx'

const { leftEnd, rightStart, right, weeks, pens, weekdayRect } = STATS_PAGE_LAYOUT
/**
 * Shared by the weekly bars and the pens that count, so that a pen looks alike in both charts.
 */
const PEN_OPACITY = 0.86

/**
 * The longest week sets the axis, and all heights go through `yOf`. What is drawn later covers
 * what came before: dotted lines, then bars with their figures, then the base rule over the feet
 * of the bars. At least one week is needed, since the maximum of an empty list is -Infinity.
 */
export function StatsWeeksChart({ stats, colour }: ChartProps) {
  const most = Math.max(...stats.weeks.map(({ minutes }) => minutes))
  const axis = axisScale(most / 60, WEEK_AXIS)
  // Page y grows downwards, so hours are taken off the base: 0 stands on it, and `axis.top` stands
  // `weeks.height` above it.
  const yOf = (hours: number) => weeks.base - (hours / axis.top) * weeks.height
  return (
    <>
      {[0, ...axisValues(axis)].map((hours) => (
        <g key={hours}>
          {hours > 0 && <Dots d={`M${weeks.x} ${yOf(hours)}H${leftEnd}`} />}
          <Label x={weeks.axis} y={yOf(hours)} anchor="trailing">
            {hours ? `${hours}H` : '0'}
          </Label>
        </g>
      ))}
      {stats.weeks.map((week, at) => {
        const x = weeks.x + (at + 0.5) * weeks.slot
        const top = yOf(week.minutes / 60)
        // The last week is taken for the present one, so the list must run from oldest to newest.
        const current = at === stats.weeks.length - 1
        return (
          <g key={week.start}>
            {week.minutes > 0 && (
              <>
                <WeekBar week={week} stats={stats} x={x} top={top} />
                <StampOverDots
                  x={x}
                  y={top - 16}
                  anchor="center"
                  runs={stampRuns(timeTexts(week.minutes), current ? 21 : 17)}
                  room={weeks.slot - 6}
                  fill={current ? colour.accent : PAPER_INK.text}
                />
              </>
            )}
            {current ? (
              <ThisWeek x={x} tint={colour.tint} />
            ) : (
              <Written x={x} y={weeks.base + 28} anchor="center" size={27}>
                {monthDaySlash(week.start)}
              </Written>
            )}
          </g>
        )
      })}
      <Rule from={weeks.x - 8} to={leftEnd} y={weeks.base} />
      {most === 0 && (
        <Written x={(weeks.x + leftEnd) / 2} y={yOf(hintLevel(axis))} anchor="center">
          {translate('타임테이블을 칠하면 여기에 통계가 쌓여요')}
        </Written>
      )}
    </>
  )
}

/**
 * The stroke is centred on the outline of a digit, so 3 of its 6 units clear the paper around it.
 * Round joins keep sharp corners from sending out spikes.
 */
const clearing = { stroke: PAPER_INK.paper, strokeWidth: 6, strokeLinejoin: 'round' } as const

/** A figure that falls on a dotted line stays readable. Drawn twice, or each digit's clearing would bite into the unit before it. */
const StampOverDots = (props: ComponentProps<typeof Stamp>) => (
  <>
    <g aria-hidden>
      <Stamp {...props} fill={PAPER_INK.paper} style={clearing} />
    </g>
    <Stamp {...props} />
  </>
)

/**
 * Call it only for a week with minutes, as the chart does: `heightOf` divides by them.
 */
function WeekBar({ week, stats, x, top }: Pick<ChartProps, 'stats'> & { week: StatsWeek; x: number; top: number }) {
  const bar = rectXYWH(x - weeks.bar / 2, top, weeks.bar, weeks.base - top)
  const heightOf = (minutes: number) => (minutes / week.minutes) * bar.height
  return (
    <StripedStroke rect={bar} upright>
      {week.byCategory.map((minutes, at) => {
        // The sum up to and including this pen gives the upper edge of its part, so the parts pile
        // up from the base in pen order. In a bar 90 high for 90 minutes, pens of 60 and 30 start
        // 60 and 90 above the base. They fill the bar exactly when the pens add up to the week's
        // minutes.
        const upTo = week.byCategory.slice(0, at + 1).reduce((sum, each) => sum + each)
        // `byCategory` and `stats.pens` go by the same index. The pen is read before the minutes
        // are tested, so even an unused one must be there.
        const { id, hex } = stats.pens[at]!
        // They overlap a little, or the paper would show between them.
        const part = rectXYWH(bar.x - 4, weeks.base - heightOf(upTo) - 0.4, bar.width + 8, heightOf(minutes) + 0.8)
        // Without the test, a pen with no minutes would still leave a sliver 0.8 high, because of
        // the overlap.
        return minutes > 0 && <rect key={id} {...part} fill={normaliseHex(hex)} opacity={PEN_OPACITY} />
      })}
    </StripedStroke>
  )
}

/**
 * A component of its own, since `useHand` is a hook and may not be called under a condition inside
 * the chart's loop.
 */
function ThisWeek({ x, tint }: { x: number; tint: string }) {
  const text = translate('이번 주')
  // Capped at the slot, the same room the words are given, so the stroke under them reaches at
  // most 8 units beyond it on either side.
  const width = Math.min(weeks.slot, measureText(text, 'hand', 30, 400, 0, useHand()))
  return (
    <>
      <Stroke rect={rectXYWH(x - width / 2 - 8, weeks.base + 30, width + 16, 14)} fill={tint} opacity={0.9} />
      <Written x={x} y={weeks.base + 28} anchor="center" size={30} room={weeks.slot} fill={PAPER_INK.text}>
        {text}
      </Written>
    </>
  )
}

/**
 * Height taken from the rows when there is a line of text below them.
 */
const FOOTNOTE = 40

export function StatsPensChart({ stats: { categories } }: ChartProps) {
  if (categories.length === 0) return null
  // Relies on the list being sorted with the longest first: a longer one further down would run
  // past `barLength`. If this is 0, no row has minutes and the division by it is never reached.
  // Very short bars are kept 14 long, to remain visible.
  const longest = categories[0]!.minutes
  // The hint for an empty month goes before the note on the asterisk. If every pen counts, this is
  // false, and both the text and its room fall away.
  const footnote =
    longest === 0
      ? translate('이번 달에 칠한 형광펜이 여기에 모여요')
      : categories.some(({ pen }) => !pen.counts) && translate('* 흐린 형광펜은 TOTAL TIME 에 넣지 않아요')
  // Rows share the height but grow no taller than 46. With 400 units, a footnote and 12 pens, each
  // gets 360 / 12 = 30, and its bar is 0.66 of that, 19.8 thick. Text sizes follow the pitch too,
  // so a long list shrinks as a whole.
  const pitch = Math.min(46, (pens.height - (footnote ? FOOTNOTE : 0)) / categories.length)
  const thickness = Math.min(30, 0.66 * pitch)
  return (
    <>
      {categories.map(({ pen, minutes }, row) => {
        const y = pens.top + (row + 0.5) * pitch
        const ink = pen.counts ? PAPER_INK.text : PAPER_INK.soft
        return (
          <g key={pen.id}>
            <Rule from={rightStart} to={right} y={y + pitch / 2} fill={PAPER_INK.rule} height={1.2} />
            <Written
              x={rightStart + 6}
              y={y}
              size={Math.min(31, 0.74 * pitch)}
              room={pens.nameWidth}
              least={0.6}
              fill={ink}
            >
              {penChartName(pen) + (pen.counts ? '' : ' *')}
            </Written>
            {minutes > 0 ? (
              <Stroke
                rect={rectXYWH(
                  pens.barX,
                  y - thickness / 2,
                  Math.max(14, (minutes / longest) * pens.barLength),
                  thickness,
                )}
                fill={normaliseHex(pen.hex)}
                opacity={pen.counts ? PEN_OPACITY : 0.42}
              />
            ) : (
              <Dots d={`M${pens.barX + 2} ${y}h${pens.barLength - 2}`} />
            )}
            <StampOverDots
              x={right - 4}
              y={y}
              anchor="trailing"
              runs={stampRuns(timeTexts(minutes), Math.min(21, 0.5 * pitch))}
              fill={minutes ? ink : PAPER_INK.faint}
            />
          </g>
        )
      })}
      {footnote && (
        <Written x={rightStart + 6} y={756} size={24.5} room={right - rightStart - 12}>
          {footnote}
        </Written>
      )}
    </>
  )
}

const weekdays = { base: 1195, height: 125, column: weekdayRect.width / 7, bar: 42 }

/**
 * Works like the chart of the weeks, with its own base and height, but each bar is one colour and
 * the axis has no figures, as every bar carries its own.
 */
export function StatsWeekdaysChart({ stats, colour }: ChartProps) {
  const { base, height, column, bar } = weekdays
  const most = Math.max(...stats.weekdayAverage)
  const axis = axisScale(most / 60, WEEKDAY_AXIS)
  const yOf = (hours: number) => base - (hours / axis.top) * height
  const { x: from, width } = weekdayRect
  return (
    <>
      {axisValues(axis).map((hours) => (
        <Dots key={hours} d={`M${from} ${yOf(hours)}h${width}`} />
      ))}
      {isoWeekdayOrder(stats.weekStart).map((weekday, at) => {
        // Read by place in the row, not by weekday number: the averages must already be in the
        // order that begins with `weekStart`, or they would stand over the wrong names.
        const minutes = stats.weekdayAverage[at]!
        const x = from + (at + 0.5) * column
        const top = yOf(minutes / 60)
        // Days that tie for the highest average are all set off in the accent colour. When every
        // average is 0 they all tie, but then no bar or figure is drawn.
        const [fill, opacity, ink] =
          minutes === most ? [colour.accent, 0.55, colour.accent] : [colour.tint, 0.9, PAPER_INK.text]
        return (
          <g key={weekday}>
            {minutes > 0 && (
              <>
                <Stroke rect={rectXYWH(x - bar / 2, top, bar, base - top)} upright fill={fill} opacity={opacity} />
                <Stamp
                  x={x}
                  y={top - 14}
                  anchor="center"
                  runs={stampRuns(timeTexts(minutes), 16.5)}
                  room={column - 4}
                  fill={ink}
                />
              </>
            )}
            <WeekdayLabel weekday={weekday} x={x} y={base + 22} tracking={1.6} />
          </g>
        )
      })}
      <Rule from={from} to={from + width} y={base} />
      {most === 0 && (
        <Written x={from + width / 2} y={yOf(hintLevel(axis))} anchor="center" size={26} room={width}>
          {translate('요일마다 평균 몇 시간인지 보여요')}
        </Written>
      )}
    </>
  )
}
