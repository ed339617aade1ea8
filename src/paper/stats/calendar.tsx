// The last five weeks, each day inked in its own colour as strongly as it was painted.
import { type Rect, rectXYWH } from '../../core/base/rect.ts'
import { civilOfKey } from '../../core/calendar/day-key.ts'
import { isoWeekdayOrder } from '../../core/calendar/weeks.ts'
import { ellipsePath } from '../../core/lettering/hand-shapes.ts'
import { PAPER_INK, paletteColour } from '../../core/page/colours.ts'
import type { StatsDay } from '../../core/stats/compute.ts'
import { STATS_PAGE_LAYOUT } from '../../core/stats/layout.ts'
import { HEAT_LEVELS, heatLevel, heatNeedsLightInk } from '../../core/stats/scales.ts'
import { monthDaySlash } from '../../core/texts/dates.ts'
import { measureText } from '../text/role-text.ts'
import { useHand } from '../text/use-hand-font.ts'
import {
  type ChartProps,
  dotted,
  Label,
  multiplied,
  Stamp,
  stampRuns,
  timeTexts,
  WeekdayLabel,
  Written,
} from './parts.tsx'

/**
 * Lays out the calendar section in page units: weekday heads, a cell for each day, a ring around
 * today and a legend. The index of a day in `stats.calendar` is also the index given to `dayCell`,
 * seven to a row, so the order of that list decides where a day lands. `DayCell` turns the day's
 * heat level into a layer of ink and then picks an ink for the writing that stays readable on it.
 * Cells and legend take their opacity from the same `HEAT_LEVELS`, which keeps the two in step.
 */
const { dayCell, legend } = STATS_PAGE_LAYOUT

/**
 * Moves the sides in by `across` and the top and bottom by `down`, so a cell 100 wide inset by 2
 * is 96 wide. Negative amounts enlarge: the ring around today is 14 wider and 12 higher than its
 * cell.
 */
const inset = ({ x, y, width, height }: Rect, across: number, down = across) =>
  rectXYWH(x + across, y + down, width - 2 * across, height - 2 * down)

export function StatsCalendar({ stats, colour: { accent } }: ChartProps) {
  // The calendar has to hold a day flagged `isToday`, for `findIndex` gives -1 otherwise and there
  // is no such cell.
  const today = dayCell(stats.calendar.findIndex(({ isToday }) => isToday))
  return (
    <>
      {isoWeekdayOrder(stats.weekStart).map((weekday, column) => {
        // The first seven cells serve as the columns, so a head is centred over its days as long
        // as `weekStart` is the one the calendar was computed with.
        const { x, width } = dayCell(column)
        return <WeekdayLabel key={weekday} weekday={weekday} x={x + width / 2} y={854} size={14} tracking={1.4} />
      })}
      {stats.calendar.map((day, at) => {
        // Where the index divides by 7 a row begins, and that day's date is also written in the
        // margin, ending 14 units before the cell.
        const cell = dayCell(at)
        return (
          <g key={day.key}>
            {at % 7 === 0 && (
              <Written x={cell.x - 14} y={cell.y + cell.height / 2} anchor="trailing" size={24}>
                {monthDaySlash(day.key)}
              </Written>
            )}
            <DayCell
              day={day}
              cell={cell}
              month={stats.month}
              fill={day.theme === null ? accent : paletteColour(day.theme).accent}
            />
          </g>
        )
      })}
      <path
        d={ellipsePath(inset(today, -7, -6))}
        transform={`rotate(-4.58 ${today.x + today.width / 2} ${today.y + today.height / 2})`}
        fill="none"
        stroke={accent}
        strokeWidth={3.4}
        opacity={0.9}
      />
      {HEAT_LEVELS.map(({ opacity, label }, level) => {
        // Level 0 has no ink to show, so its swatch is an empty dotted square like an unpainted
        // cell.
        const swatch = rectXYWH(legend.x, legend.top + level * legend.pitch, legend.side, legend.side)
        return (
          <g key={label}>
            {level === 0 ? (
              <rect {...inset(swatch, 1)} rx={5} {...dotted(4.6, 1.6)} />
            ) : (
              <rect {...swatch} rx={5} fill={accent} opacity={opacity} style={multiplied} />
            )}
            <Label x={swatch.x + legend.side / 2} y={swatch.y + 34} anchor="center" size={13.5}>
              {label}
            </Label>
          </g>
        )
      })}
    </>
  )
}

/**
 * Used both to write the date and to measure it for the day-off dot; the dot would drift if the
 * two sizes differed.
 */
const DATE_SIZE = 26

/**
 * Later shapes lie on earlier ones, so the order is outline, heat, veil of a skipped day, and then
 * the writing on top.
 */
function DayCell({ day, cell, month, fill }: { day: StatsDay; cell: Rect; month: number; fill: string }) {
  const hand = useHand()
  const level = heatLevel(day)
  const [, ownMonth, date] = civilOfKey(day.key)!
  // The first of a month carries its month too, which shows where one month ends within the five
  // weeks.
  const text = date === 1 ? monthDaySlash(day.key) : String(date)
  // Light ink takes precedence over `dateInk` below, so skipped days are excluded here to keep
  // their faint date.
  const light = !day.skipped && heatNeedsLightInk(fill, level)
  // Centre of the day-off dot, counted from the cell's left edge: margin, date, gap. A date 26
  // wide gives 9 + 26 + 7 = 42. The cap keeps the dot, whose radius is 4, at least 3 units inside
  // the right edge.
  const dotX = Math.min(9 + measureText(text, 'hand', DATE_SIZE, 400, 0, hand) + 7, cell.width - 7)
  return (
    <>
      <rect {...inset(cell, 1)} rx={8} {...dotted(5.4, 1.8)} />
      {level > 0 && (
        <rect {...inset(cell, 2)} rx={7} fill={fill} opacity={HEAT_LEVELS[level]!.opacity} style={multiplied} />
      )}
      {day.skipped && <rect {...inset(cell, 2)} rx={7} fill={PAPER_INK.faint} opacity={0.12} />}
      <Written
        x={cell.x + 9}
        y={cell.y + 16}
        size={DATE_SIZE}
        room={cell.width - 14}
        fill={light ? PAPER_INK.paper : dateInk(day, ownMonth === month, level)}
      >
        {text}
      </Written>
      {day.dayOff && <circle cx={cell.x + dotX} cy={cell.y + 16} r={4} fill={light ? PAPER_INK.paper : fill} />}
      {day.minutes > 0 && (
        <Stamp
          x={cell.x + 58}
          y={cell.y + 51}
          anchor="trailing"
          runs={stampRuns(timeTexts(day.minutes), 14.5, 9)}
          room={52}
          fill={light ? PAPER_INK.paper : PAPER_INK.text}
          opacity={light ? 0.9 : 0.75}
        />
      )}
    </>
  )
}

/** From this level on a cell is as dark as the soft ink. */
const STRONG_LEVEL = 4

/**
 * The order of the tests matters: a skipped day stays faint whatever its level, and so does a
 * future day with nothing recorded. A recorded future day or one of another month is soft up to
 * level 3 and gets the full text ink from level 4, where soft ink would sink into the cell.
 */
function dateInk({ skipped, isFuture, recorded }: StatsDay, inMonth: boolean, level: number): string {
  if (skipped || (isFuture && !recorded)) return PAPER_INK.faint
  return (isFuture || !inMonth) && level < STRONG_LEVEL ? PAPER_INK.soft : PAPER_INK.text
}
