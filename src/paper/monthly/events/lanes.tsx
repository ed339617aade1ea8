// Events as bars over the days of a month, due tasks as dashed pills, and "+n" where a day has more than its lanes hold.

import { memo, useMemo } from 'react'
import { type Rect, rectXYWH } from '../../../core/base/rect.ts'
import { sameJson } from '../../../core/base/same.ts'
import { monthTaskDues } from '../../../core/inserts/month-tasks.ts'
import { MONTH_EVENT_COLOURS, monthEventsAround } from '../../../core/monthly/events.ts'
import { type EventBar, monthEventLanes, type MonthEventLanes } from '../../../core/monthly/lanes.ts'
import { EVENT_LANES, eventLaneGeometry, monthCellRect, type MonthGrid } from '../../../core/monthly/layout.ts'
import { eventText } from '../../../core/monthly/texts.ts'
import { PAPER_INK } from '../../../core/page/colours.ts'
import { usePlanner, usePlannerStore } from '../../../store/planner-store.ts'
import { BEGINS_WRITING } from '../../../ui/input/press.ts'
import { rectStyle } from '../../frame/page-drawing.tsx'
import { useHandMeasure } from '../../text/use-hand-measure.ts'
import { HandText, MonthDrawing, PrintText } from '../art.tsx'
import { MoreDaysList } from './day-list.tsx'
import { editMonthEvent } from './open.ts'

/** Between a bar and the edge of its cell. */
const INSET = 4

interface MonthEventsProps {
  readonly grid: MonthGrid
  /**
   * Buttons over the bars and the list behind "+n" exist only when this is true; otherwise the
   * lanes are drawing alone.
   */
  readonly live: boolean
  /** Lanes that fill their cells to the bottom have their "+n" above them. */
  readonly filling?: ReturnType<typeof eventLaneGeometry>
}

/**
 * Finding the lanes is kept apart from drawing them. This half runs again whenever `ext` is a new
 * object, and hands the result to `Lanes`, which compares its props by content and so draws only
 * when a bar or a count differs.
 */
export const MonthEvents = memo(function MonthEvents(props: MonthEventsProps) {
  return <Lanes lanes={useMonthEventLanes(props.grid)} {...props} />
})

/**
 * The memo compares `ext` and `grid` by identity, so a caller that builds a new grid on each
 * render has the lanes worked out anew each time.
 */
export function useMonthEventLanes(grid: MonthGrid, maxLanes = EVENT_LANES): MonthEventLanes {
  const ext = usePlannerStore((planner) => planner.data.ext)
  return useMemo(() => {
    const { first, last } = grid
    // Events and due tasks are gathered for the same first and last day and placed in one call, so
    // they share the lanes of a day and its "+n".
    return monthEventLanes(monthEventsAround({ ext }, first, last), monthTaskDues({ ext }, first, last), grid, maxLanes)
  }, [ext, grid, maxLanes])
}

// The plan beside the days lies in the same bag: a letter in it gives equal lanes.
const Lanes = memo(function Lanes({ lanes, grid, live, filling }: MonthEventsProps & { lanes: MonthEventLanes }) {
  const planner = usePlanner()
  // A given `filling` replaces the geometry that would follow from the cell height, for the bars,
  // the "+n" and the buttons alike.
  const { top, pitch, height, size } = filling ?? eventLaneGeometry(grid.ch)
  // A bar is placed from its first cell and widened by its span: row 2, column 3 is cell 17, and
  // three columns of 100 give a width of 292, which leaves INSET free at both ends.
  const rectOf = ({ row, col, span, lane }: EventBar): Rect => {
    const { x, y } = monthCellRect(grid, 7 * row + col)
    return rectXYWH(x + INSET, y + top + pitch * lane, grid.cw * span - 2 * INSET, height)
  }
  return (
    <>
      <MonthDrawing>
        {lanes.bars.map((bar, index) => (
          <MonthEventBar key={index} bar={bar} rect={rectOf(bar)} size={size} />
        ))}
        {grid.cells.map(({ key }, index) => {
          const { x, y, width } = monthCellRect(grid, index)
          // With a size of 10, "+n" stands 4 above the first lane when the lanes fill the cell,
          // and otherwise 8.5 below the room of all EVENT_LANES lanes, however many of them the
          // day uses.
          const baseline = y + top + (filling ? -0.4 * size : EVENT_LANES * pitch + 0.85 * size)
          // A day without an entry gives undefined, for which React draws nothing.
          const more = lanes.more[key]
          return (
            more && (
              <PrintText
                key={key}
                text={`+${more}`}
                x={x + width - 8}
                baseline={baseline}
                align={1}
                size={0.8 * size}
                fill={PAPER_INK.soft}
              />
            )
          )
        })}
      </MonthDrawing>
      {live &&
        lanes.bars.map((bar) => {
          // The button is as tall as the pitch, not the bar: with a pitch of 20 and a height of 16
          // it begins 2 higher, so the buttons of neighbouring lanes meet without a gap. Its key
          // needs the start and the row too, as one event can have several bars, by repeating or
          // by running into another week.
          const rect = rectOf(bar)
          return (
            bar.item.kind === 'event' && (
              <button
                key={`${bar.item.id} ${bar.item.s} ${bar.row}`}
                type="button"
                className="mp-press"
                {...BEGINS_WRITING}
                style={rectStyle({ ...rect, y: rect.y - (pitch - height) / 2, height: pitch })}
                aria-label={`${eventText('edit')}: ${barText(bar)}`}
                onClick={() => editMonthEvent(planner, bar.item.id)}
                onContextMenu={(event) => event.preventDefault()}
              />
            )
          )
        })}
      {live && <MoreDaysList grid={grid} more={lanes.more} />}
    </>
  )
}, sameJson)

/**
 * An event without a time loses that part before the join, so its text has no leading space. The
 * button's label uses the same words, uncut.
 */
const barText = ({ item }: EventBar) =>
  [item.kind === 'due' ? eventText('due') : item.tm, item.text].filter(Boolean).join(' ')

function MonthEventBar({ bar, rect, size }: { bar: EventBar; rect: Rect; size: number }) {
  const { widthOf, cutToWidth } = useHandMeasure()
  const { item, head, tail } = bar
  const { x, y, width, height: h } = rect
  // The padding grows with the bar but never falls below 6: a height of 20 gives 7, a height of 10
  // gives 6.
  const pad = Math.max(6, 0.35 * h)
  const baseline = y + 0.72 * h
  if (item.kind === 'due') {
    // A whole height is kept free on the right for the circle, whose left edge lies 0.81 of the
    // height from the end. The line through a done task measures this cut text, so it ends where
    // the visible words do.
    const text = cutToWidth(barText(bar), size, width - pad - h)
    return (
      <g data-month-bar="due" opacity={item.done ? 0.55 : 1}>
        <rect
          {...rect}
          rx={h / 2}
          fill="#fff"
          stroke={PAPER_INK.soft}
          strokeWidth={Math.max(1.4, 0.07 * h)}
          strokeDasharray={0.14 * h}
        />
        <circle
          cx={x + width - h / 2}
          cy={y + h / 2}
          r={0.31 * h}
          fill={item.done ? 'none' : PAPER_INK.red}
          stroke={PAPER_INK.red}
          strokeWidth={Math.max(1.4, 0.08 * h)}
        />
        <HandText x={x + pad} y={baseline} size={size} fillOpacity={item.done ? 0.45 : 1}>
          {text}
        </HandText>
        {item.done && (
          <path d={`M${x + pad} ${y + h / 2}h${widthOf(text, size)}`} stroke={PAPER_INK.soft} strokeWidth={1.6} />
        )}
      </g>
    )
  }
  // The colour must be an index into the table; destructuring an absent entry would throw.
  const { fill, ink } = MONTH_EVENT_COLOURS[item.c]!
  const r = h / 2
  // An end that goes on in another week is square, and reaches the edge of its cell.
  const right = tail ? `H${x + width - r}a${r} ${r} 0 0 1 0 ${h}` : `H${x + width + INSET}v${h}`
  // The outline runs clockwise from the top left, so this half comes back along the bottom and
  // then up. A bar at x = 104 that began in an earlier week reaches back to 100, the edge of its
  // cell.
  const left = head ? `H${x + r}a${r} ${r} 0 0 1 0 ${-h}` : `H${x - INSET}V${y}`
  // The first piece of an event has a tick at its left, so its text starts 2 further in. At a
  // height of 20 the tick covers 3 to 5.4 and the text begins at 9.
  const inset = pad + (head ? 2 : 0)
  const tick = Math.max(2, 0.12 * h)
  return (
    <g data-month-bar="event">
      <path d={`M${x + r} ${y}${right}${left}Z`} fill={fill} />
      {head && <rect x={x + 3} y={y + 0.2 * h} width={tick} height={0.6 * h} rx={tick / 2} fill={ink} opacity={0.75} />}
      <HandText x={x + inset} y={baseline} size={size} fill={ink}>
        {cutToWidth(barText(bar), size, width - 2 * inset)}
      </HandText>
    </g>
  )
}
