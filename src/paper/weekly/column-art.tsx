// The printed form of the weekly page: the frames of its head, and a column for each shown day.

import { memo } from 'react'
import { twoDecimals } from '../../core/base/numbers.ts'
import { isoWeekdayOrder, type WeekStart } from '../../core/calendar/weeks.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import { rectRight, type Rect } from '../../core/base/rect.ts'
import { WEEKLY_GEOMETRY as G, type WeekColumns } from '../../core/weekly/layout.ts'
import type { TimetableClock } from '../../core/timetable/clock.ts'
import { useTimetableClock } from '../../ui/state/timetable-clock.ts'
import { PageDrawing } from '../frame/page-drawing.tsx'
import { ruleBar, ruleColumn, ruleStrength } from '../ruling/rule-path.ts'
import { useRulePixels } from '../ruling/rule-pixels.ts'
import { PaperText } from '../text/paper-text.tsx'
import { pointRun } from '../ruling/dots.tsx'

/**
 * The arrays in here go by position in the week, hidden days included, not by position among the
 * shown ones. A missing entry in `timetables` counts as a day with a timetable, because only
 * `false` turns it off.
 */
export interface WeeklyColumnArtProps {
  readonly columns: WeekColumns
  /** By the position in the week: whether that day shows its timetable. */
  readonly timetables: readonly boolean[]
  readonly weekStart: WeekStart
  /** How many days of the week have their labels and dots by now. */
  readonly drawn?: number
}

/**
 * Later props win in JSX, so a `size` or `fill` that differs from these has to stand after the
 * spread.
 */
const label = { role: 'print', size: 12.5, weight: 700, fill: PAPER_INK.soft } as const

export const WeeklyColumnArt = memo(function WeeklyColumnArt(props: WeeklyColumnArtProps) {
  // Without `drawn` the limit is the length of the week, hidden days included, so no day is held
  // back.
  const { columns, timetables, weekStart, drawn = columns.shown.length } = props
  const clock = useTimetableClock()
  // Undefined means there are no pixels to fit, as in print. The helpers then keep exact measures,
  // and the dot groups get no dash array because their dots are already in the path data.
  const pixels = useRulePixels()
  // `flatMap` drops hidden days but keeps the original position: shown days true, false, true give
  // `day` 0 and 2, which still index `timetables` and `columns.x` correctly. ISO weekdays run from
  // 1 to 7 while `G.weekdays` is read from 0, hence the minus one.
  const shown = columns.shown.flatMap((is, day) =>
    is
      ? [
          {
            day,
            x: columns.x(day),
            timetable: timetables[day] !== false,
            weekday: isoWeekdayOrder(weekStart)[day]! - 1,
          },
        ]
      : [],
  )
  const { g } = columns
  // Compared with the position in the week, not a count of shown days: with the first day hidden,
  // `drawn` 1 begins nothing. Rules and frames use `shown` instead, so they are there before
  // labels and dots.
  const begun = shown.filter(({ day }) => day < drawn)
  // Puts the pieces of the shown days into one path string, so a kind of rule costs one element
  // for the whole week. A part returns an empty string to leave its day out.
  const all = (part: (x: number, timetable: boolean) => string) =>
    shown.map(({ x, timetable }) => part(x, timetable)).join('')
  // `ys` count from the top of the column; `G.colTop` is added here, so callers must not add it
  // themselves.
  const bars = (x: number, ys: readonly number[], thickness: number) =>
    ys.map((y) => ruleBar(x + G.pad, x + g.width - G.pad, G.colTop + y, thickness, pixels)).join('')

  return (
    <PageDrawing>
      <WeekHeadArt />
      <path d={all((x) => bars(x, [G.footRule], 1.1))} fill={PAPER_INK.dot} fillOpacity={ruleStrength(1, pixels)} />
      <path
        d={all((x, timetable) => {
          const lines = Array.from({ length: G.lines(timetable) }, (_, line) => G.taskY(line + 1))
          // 24 rows need 23 rules between them, from `ttTop + rowH` to `ttTop + 23 * rowH`. The
          // outer two edges come from the heavier timetable path further down.
          const hours = timetable ? Array.from({ length: 23 }, (_, hour) => G.ttTop + G.rowH * (hour + 1)) : []
          return bars(x, [...lines, ...hours], 1)
        })}
        fill={PAPER_INK.rule}
        fillOpacity={ruleStrength(1, pixels)}
      />
      <path
        d={all((x) => frame({ x, y: G.colTop, width: g.width, height: G.boxBottom }, 1.2, pixels))}
        fill={PAPER_INK.rule}
        fillOpacity={ruleStrength(1.2, pixels)}
      />
      <path d={all((x) => bars(x, [G.dayHeadH], 1.2))} fill={PAPER_INK.soft} fillOpacity={ruleStrength(1.2, pixels)} />
      <path
        d={all((x, timetable) =>
          timetable
            ? bars(x, [G.ttTop, G.ttBottom], 1.3) +
              ruleColumn(x + G.cellsX, G.colTop + G.ttTop, G.colTop + G.ttBottom, 1.2, pixels)
            : '',
        )}
        fill={PAPER_INK.print}
        fillOpacity={ruleStrength(1.25, pixels)}
      />
      {/* Dots are dashes without length. There are thousands: where something changes, only the lines that lie there are drawn again. */}
      <g fill="none" stroke={PAPER_INK.dot} strokeLinecap="round">
        <g strokeWidth={1.7} strokeDasharray={pixels && `0 ${boxDotStep(g.box(0).width, pixels)}`}>
          {begun.map(({ x, timetable }) =>
            Array.from({ length: G.lines(timetable) }, (_, line) => (
              <path key={`${x} ${line}`} d={boxOutline(g.box(line), x, pixels)} />
            )),
          )}
        </g>
        <g
          strokeWidth={cellDot(pixels)}
          strokeDasharray={pixels && `0 ${cellDotStep(pixels)}`}
          // Dots that grew to stay visible would make a darker line.
          strokeOpacity={twoDecimals(Math.min(1, cellDotStep(pixels) / 3.1 / cellDot(pixels)))}
        >
          {begun.map(
            ({ x, timetable }) =>
              timetable &&
              [1, 2, 3, 4, 5].map((cell) => (
                <path key={`${x} ${cell}`} d={cellLine(x + G.cellsX + cell * g.cellW, pixels)} />
              )),
          )}
        </g>
      </g>
      {begun.map(({ x, timetable, weekday }) => (
        <g key={x} transform={`translate(${x} ${G.colTop})`}>
          <PaperText
            x={g.width - 15}
            y={G.dayHeadH * 0.56}
            anchor="trailing"
            {...label}
            size={12}
            tracking={2.4}
            inkAlign
            fill={G.weekdayColor(weekday)}
          >
            {G.weekdays[weekday]!}
          </PaperText>
          {timetable && <HourLabels clock={clock} hX={g.hX} mX={g.mX} />}
        </g>
      ))}
    </PageDrawing>
  )
})

/** The frames of the goal and the stars. Goes into a `PageDrawing`. */
export function WeekHeadArt() {
  const pixels = useRulePixels()
  const { goalFrame, reviewFrame } = G
  // Both frames and both splits share one path. The titles below are centred between the left edge
  // of a frame and its split, so moving a split moves its title too: an edge at 20 and a split at
  // 120 centre it at 70.
  const frames =
    frame(goalFrame, 1, pixels) +
    frame(reviewFrame, 1, pixels) +
    [G.goalSplit, G.reviewSplit].map((x) => ruleColumn(x, G.headTop, G.headTop + G.headH, 1, pixels)).join('')
  return (
    <>
      <path d={frames} fill={PAPER_INK.dot} fillOpacity={ruleStrength(1, pixels)} />
      <PaperText x={(goalFrame.x + G.goalSplit) / 2} y={79} anchor="center" tracking={2.2} inkAlign {...label}>
        MY GOAL
      </PaperText>
      <PaperText x={(reviewFrame.x + G.reviewSplit) / 2} y={79} anchor="center" tracking={2.2} inkAlign {...label}>
        REVIEW OF THE WEEK
      </PaperText>
    </>
  )
}

/**
 * Drawn inside the translated group of a day, so its coordinates start at the top left of the
 * column. The props are a clock and two numbers; while they stay the same, `memo` spares the 24
 * labels another render.
 */
const HourLabels = memo(function HourLabels({ clock, hX, mX }: { clock: TimetableClock; hX: number; mX: number }) {
  const x = G.pad + G.hourW / 2
  return (
    <>
      {Array.from({ length: 24 }, (_, row) => (
        <PaperText
          key={row}
          x={x}
          y={G.ttTop + (row + 0.5) * G.rowH}
          anchor="center"
          role="print"
          size={12}
          weight={700}
          fill={PAPER_INK.print}
        >
          {clock.hourLabel(row)}
        </PaperText>
      ))}
      {(['H', 'M'] as const).map((unit) => (
        <PaperText key={unit} x={unit === 'H' ? hX : mX} y={1092.5} anchor="center" {...label} size={12}>
          {unit}
        </PaperText>
      ))}
    </>
  )
})

/**
 * The horizontal bars reach half a thickness past both sides, which closes the corners for
 * verticals centred on the edges. At thickness 1.2 they run from `x - 0.6` to `right + 0.6`.
 */
function frame(rect: Rect, thickness: number, pixels?: number): string {
  const [right, bottom] = [rectRight(rect), rect.y + rect.height]
  const half = thickness / 2
  return (
    [rect.y, bottom].map((y) => ruleBar(rect.x - half, right + half, y, thickness, pixels)).join('') +
    [rect.x, right].map((x) => ruleColumn(x, rect.y, bottom, thickness, pixels)).join('')
  )
}

/**
 * Moves a value to the middle of the pixel it falls in, so a thin stroke does not straddle two.
 * With 2 pixels to the unit, 10.3 becomes 20.6, then 20.5, then 10.25. Without pixels it is only
 * rounded.
 */
const snapped = (value: number, pixels?: number) =>
  twoDecimals(pixels ? (Math.floor(value * pixels) + 0.5) / pixels : value)

/** Seven dots on each side of a check box, fewer where they would run together. */
function boxDotStep(side: number, pixels?: number): number {
  // A gap gets about two pixels or more, until the lower limit of two gaps takes over. A side of
  // 12 at 0.75 pixels to the unit is 9 pixels, so 4 gaps with a step of 3.
  const gaps = pixels ? Math.min(6, Math.max(2, Math.floor((side * pixels) / 2))) : 6
  // A whole number of gaps puts a dot on each corner. This relies on square boxes, and on boxes of
  // one width, since the step of the first box serves the whole dash pattern.
  return side / gaps
}

/**
 * A whole number of pixels, at least two, so the dots meet the pixel grid alike. At 0.5 pixels to
 * the unit, 1.55 rounds to 2 pixels, a step of 4 units. With the dot of 2.5 that goes with it, the
 * stroke opacity becomes 4 / 3.1 / 2.5, about 0.52.
 */
const cellDotStep = (pixels?: number) => (pixels ? Math.max(2, Math.round(3.1 * pixels)) / pixels : 3.1)

/** At least a pixel and a quarter across, in steps of an eighth of a unit. */
const cellDot = (pixels?: number) => (pixels ? Math.max(1, Math.ceil((1.25 / pixels) * 8) / 8) : 1)

/** Without pixels, in print, it is the dots themselves: a PDF would keep each dash as curves. */
function boxOutline(box: Rect, x: number, pixels?: number): string {
  const { width, height } = box
  if (!pixels) {
    const [x0, y0, step] = [x + box.x, G.colTop + box.y, boxDotStep(width)]
    const [x1, y1] = [x0 + width, y0 + height]
    // The runs go round the box, each starting at the corner where the one before it ended.
    return (
      pointRun(x0, y0, x1, y0, step) +
      pointRun(x1, y0, x1, y1, step) +
      pointRun(x1, y1, x0, y1, step) +
      pointRun(x0, y1, x0, y0, step)
    )
  }
  // Only the start is snapped. The sides keep their exact length, because the dash step divides
  // that length; snapping the corners one by one would push dots off them.
  return `M${snapped(x + box.x, pixels)} ${snapped(G.colTop + box.y, pixels)}h${width}v${height}h${-width}z`
}

function cellLine(x: number, pixels?: number): string {
  // Two units short at both ends, which keeps the dots off the heavier rules of the timetable.
  const [top, bottom] = [G.colTop + G.ttTop + 2, G.colTop + G.ttBottom - 2]
  // The start is snapped and the step is whole pixels, so the dots below it sit in their pixels
  // the same way. The end only limits the run and needs no snapping.
  return pixels
    ? `M${snapped(x, pixels)} ${snapped(top, pixels)}V${bottom}`
    : pointRun(x, top, x, bottom, cellDotStep())
}
