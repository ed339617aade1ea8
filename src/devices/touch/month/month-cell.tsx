// A day on the upright month. It is too small for words: tasks are dots, and painted time is a bar.
import { memo } from 'react'
import { holidayOn } from '../../../core/calendar/holidays.ts'
import { type BridgeHolidayRun, bridgeTipCopy } from '../../../core/calendar/leave-tips.ts'
import { FONT_STACKS } from '../../../core/lettering/fonts.ts'
import { handCirclePath, starPath } from '../../../core/lettering/hand-shapes.ts'
import type { CellBar } from '../../../core/monthly/cell.ts'
import type { MonthCell } from '../../../core/monthly/facts.ts'
import { MONTH_CELL_LAYOUT, MONTH_PAGE_LAYOUT, PHONE_MONTH_LAYOUT as L } from '../../../core/monthly/layout.ts'
import { normaliseHex, type PaletteColour, PAPER_INK, weekdayInk } from '../../../core/page/colours.ts'
import { MARK } from '../../../core/tasks/marks.ts'
import { HandText, MONTH_STAR_COLOURS, PrintText } from '../../../paper/monthly/art.tsx'
import { LEAVE_GREEN } from '../../../paper/monthly/bridge-holidays.tsx'

/**
 * Seven equal columns. The month sheet takes this width too for its weekdays, presses and events,
 * so a change here moves them all together.
 */
export const CELL_WIDTH = L.grid.width / 7
const HEIGHT = L.grid.cellHeight
const MIDDLE = CELL_WIDTH / 2
/**
 * Stands 6 units inside the cell on each side, hence 12 less in width and height.
 */
const tile = { x: 6, y: 6, width: CELL_WIDTH - 12, height: HEIGHT - 12, rx: 22 }
/**
 * An anchor for the right end: both the small OFF and the leave tag grow leftwards from here,
 * which is why the tag is left out on a day off.
 */
const corner = { x: CELL_WIDTH - 10, y: 34 }

interface TouchMonthCellProps {
  readonly cell: MonthCell
  /**
   * Counted from 0, row by row: 9 stands in column 2 (9 % 7) of row 1, both counted from 0 as
   * well.
   */
  readonly index: number
  readonly colour: PaletteColour
  /** False leaves the room to events. */
  readonly withTasks: boolean
  /**
   * When on, the number of a holiday is red whatever its weekday; when off, the weekday alone
   * decides.
   */
  readonly bridges: boolean
  /**
   * The whole run, the same for each cell. A cell finds out by itself whether it lies within, by
   * comparing keys as strings; that works because year, month and day stand in this order with
   * leading zeros.
   */
  readonly tip: BridgeHolidayRun | undefined
}

type Dot = 'star' | 'done' | 'open'

/**
 * `memo` compares props by identity, so `cell`, `colour` and `tip` have to stay the same objects
 * while nothing has changed, or the whole grid is drawn again.
 */
export const TouchMonthCell = memo(function TouchMonthCell(props: TouchMonthCellProps) {
  const {
    cell,
    index,
    colour: { accent, tint },
    withTasks,
    bridges,
    tip,
  } = props
  const { key, layout, tasks } = cell
  // Only done is told apart; a task with any other mark becomes an open ring.
  const marks = tasks.map(({ mark }): Dot => (mark === MARK.done ? 'done' : 'open'))
  // However many D-days there are, they share one star, and it comes first so that the cut in
  // `Dots` cannot take it. Two D-days and three tasks make four dots.
  const dots: Dot[] = !withTasks ? [] : cell.ddays.length > 0 ? ['star', ...marks] : marks
  // The large OFF stands where the dots and the diary sign would be. If the day has either, OFF
  // becomes smaller and moves to the corner.
  const crowded = dots.length > 0 || layout.diary
  return (
    <g
      data-month-day={key}
      transform={`translate(${L.grid.x + CELL_WIDTH * (index % 7)} ${L.grid.top + HEIGHT * Math.floor(index / 7)})`}
    >
      <g opacity={cell.inMonth ? 1 : 0.38}>
        {tip && tip.from <= key && key <= tip.to && <rect {...tile} fill={LEAVE_GREEN} opacity={0.1} />}
        {cell.today && (
          <>
            <rect {...tile} fill={tint} opacity={0.32} />
            <circle cx={MIDDLE} cy={L.today.y} r={L.today.radius} fill={tint} />
            <path
              d={handCirclePath(MIDDLE, L.today.y, L.today.ringRadius)}
              fill="none"
              stroke={accent}
              strokeWidth={L.today.ringWidth}
              strokeLinecap="round"
            />
          </>
        )}
        <HandText
          x={MIDDLE}
          {...L.date}
          textAnchor="middle"
          fill={bridges && holidayOn(key) ? PAPER_INK.red : weekdayInk(cell.weekday, PAPER_INK.text)}
        >
          {Number(key.slice(8))}
        </HandText>
        <Dots dots={dots} accent={accent} />
        {layout.dayOff && (
          <text
            {...(crowded
              ? { ...corner, textAnchor: 'end', fontSize: 22 }
              : { x: MIDDLE, y: 138, textAnchor: 'middle', fontSize: 26 })}
            fontFamily={FONT_STACKS.stamp}
            fontWeight={900}
            fill={accent}
          >
            OFF
          </text>
        )}
        {!layout.dayOff && tip?.leaveDays.includes(key) && (
          <PrintText
            text={bridgeTipCopy('leaveTag')}
            x={corner.x}
            baseline={corner.y}
            align={1}
            size={22}
            fill={LEAVE_GREEN}
          />
        )}
        {withTasks && layout.diary && dots.length === 0 && (
          <rect
            x={MIDDLE - 11}
            y={114}
            width={22}
            height={28}
            rx={3}
            fill="none"
            stroke={PAPER_INK.soft}
            strokeWidth={2.4}
          />
        )}
        {withTasks && layout.bar && <TimeBar segments={layout.bar.segments} />}
        {cell.veil !== 'none' && (
          <rect y={2} width={CELL_WIDTH} height={HEIGHT - 3} fill={PAPER_INK.paper} opacity={0.55} />
        )}
      </g>
      <path d={`M0 ${HEIGHT}h${CELL_WIDTH}`} stroke={PAPER_INK.rule} strokeWidth={1.6} />
    </g>
  )
})

/**
 * The row is centred on the cell. Where there are more dots than `most`, the rest are only
 * counted, as in "+2".
 */
function Dots({ dots, accent }: { dots: readonly Dot[]; accent: string }) {
  const { y, radius, step, most, starSize } = L.dots
  const shown = dots.slice(0, most)
  const extra = dots.length - shown.length
  // Half the length of the row lies left of the middle: three dots begin one step before it, so
  // the second is on it. The count after the row needs room, for which everything moves 18 to the
  // left.
  const first = MIDDLE - ((shown.length - 1) * step) / 2 - (extra > 0 ? 18 : 0)
  return (
    <>
      {shown.map((dot, at) =>
        dot === 'star' ? (
          <path key={at} d={starPath(first + at * step, y, 2 * starSize)} fill={MONTH_STAR_COLOURS.star} />
        ) : (
          <circle
            key={at}
            cx={first + at * step}
            cy={y}
            r={radius}
            fill={dot === 'done' ? accent : 'none'}
            stroke={accent}
            strokeWidth={3}
          />
        ),
      )}
      {extra > 0 && (
        <PrintText
          text={`+${extra}`}
          x={first + shown.length * step - 16}
          baseline={138}
          size={26}
          fill={PAPER_INK.soft}
        />
      )}
    </>
  )
}

/**
 * Both belong to the monthly page, whose bar keeps room for a label beside it. Here there is none,
 * so the scale below stretches the bare track over the cell between its insets.
 */
const { left, labelRoom } = MONTH_CELL_LAYOUT.bar
/** The segments are laid out for a cell of the monthly page. */
const BAR_SCALE = (CELL_WIDTH - 2 * L.bar.inset) / (MONTH_PAGE_LAYOUT.grid.width / 7 - 2 * left - labelRoom)

function TimeBar({ segments }: Pick<CellBar, 'segments'>) {
  const { y, height, inset } = L.bar
  return segments.map(({ x, w, hex, faded }) => {
    // Very short stretches are widened to 4 units so that they can still be seen. Their start is
    // not moved for it.
    const width = Math.max(4, w * BAR_SCALE)
    // A piece with x equal to `left` begins exactly at `inset`. The radius is half of the shorter
    // side, so a narrow piece is rounded by its width and not by its height.
    const shape = { x: inset + (x - left) * BAR_SCALE, y, width, height, rx: Math.min(width, height) / 2 }
    return <rect key={x} {...shape} fill={normaliseHex(hex)} opacity={faded ? 0.42 : 0.9} />
  })
}
