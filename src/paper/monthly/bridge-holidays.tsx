// Public holidays on the month, and where a few days of leave between them make a long time off.

import { memo } from 'react'
import { insetRect } from '../../core/base/rect.ts'
import { holidayLabel, holidayOn } from '../../core/calendar/holidays.ts'
import {
  type BridgeHolidayRun,
  bridgeTipA11y,
  bridgeTipCopy,
  bridgeTipsForMonth,
  bridgeTipText,
} from '../../core/calendar/leave-tips.ts'
import { monthCellRect, type MonthGrid } from '../../core/monthly/layout.ts'
import { hexWithAlpha } from '../../core/page/colours.ts'
import { useFontsVersion } from '../text/canvas-measurers.ts'
import { ellipsizeToWidth, measureText } from '../text/role-text.ts'
import { PrintText } from './art.tsx'

/**
 * Colour of leave days throughout the file: the wash, the dashed tag and the chip all take it,
 * thinned by opacity or alpha.
 */
export const LEAVE_GREEN = '#2F8A5B'
const HOLIDAY_RED = '#D2453A'
/**
 * `right` is where the row of chips ends and `left` is the limit that chips after the first may
 * not cross. `y` and `height` fix the row, so the text can change the width of a chip but not its
 * height.
 */
const CHIP = { right: 1350, left: 640, y: 112, height: 40, size: 19, pad: 16, gap: 12 }
const LEAF = 0.8 * CHIP.size
/**
 * Words begin after the padding, the leaf and a small gap: 16 + 15.2 + 6.65 = 37.85. The layout
 * counts this into the width of a chip and BridgeChip draws the text at it, so both have to use
 * the same value.
 */
const CHIP_TEXT_X = CHIP.pad + LEAF + 0.35 * CHIP.size
/** The first lane of events begins higher than the first task. */
const LIFT_OVER_LANES = 9

export const BridgeWash = memo(function BridgeWash({ grid }: { grid: MonthGrid }) {
  // Both ends of a tip belong to it. Keys are compared as strings, which works because their text
  // sorts by date. A cell in several tips still gets one rectangle, so the wash does not grow
  // darker there.
  const tips = bridgeTipsForMonth(grid.month)
  return grid.cells.map(
    ({ key }, index) =>
      tips.some(({ from, to }) => from <= key && key <= to) && (
        <rect
          key={key}
          {...insetRect(monthCellRect(grid, index), 4, 4, 4, 4)}
          rx={12}
          fill={LEAVE_GREEN}
          opacity={0.1}
        />
      ),
  )
})

export const BridgeMarks = memo(function BridgeMarks({ grid, overLanes }: { grid: MonthGrid; overLanes: boolean }) {
  useFontsVersion()
  const tips = bridgeTipsForMonth(grid.month)
  return (
    <g data-bridge-marks="">
      {grid.cells.map(({ key, inMonth }, index) => {
        // A holiday goes before a leave day: where both apply, the name of the holiday is drawn
        // and the tag is not. The name starts at 14 and is cut to the width less 22, which leaves
        // 8 free at the right.
        const holiday = holidayOn(key)
        if (!holiday && !tips.some(({ leaveDays }) => leaveDays.includes(key))) return null
        // The group is moved to the corner of its cell, so the baselines and the right edge below
        // count from there. Over event lanes it sits 9 higher.
        const { x, y, width } = monthCellRect(grid, index)
        return (
          <g
            key={key}
            transform={`translate(${x} ${y - (overLanes ? LIFT_OVER_LANES : 0)})`}
            opacity={inMonth ? 1 : 0.45}
          >
            {holiday ? (
              <PrintText
                text={ellipsizeToWidth(holidayLabel(holiday), 'print', 15, width - 22, 700)}
                x={14}
                baseline={64}
                size={15}
                fill={HOLIDAY_RED}
              />
            ) : (
              <LeaveTag right={width - 12} />
            )}
          </g>
        )
      })}
      {layoutEventTips(tips).map((chip) => (
        <BridgeChip key={chip.x} {...chip} />
      ))}
    </g>
  )
})

function LeaveTag({ right }: { right: number }) {
  const text = bridgeTipCopy('leaveTag')
  // The 16 is 8 of room on each side of the word. The right edge is fixed and the tag grows to the
  // left: a word of 40 gives a width of 56, and with `right` at 100 the box begins at 44 and its
  // text is centred on 72.
  const width = measureText(text, 'print', 14, 700) + 16
  return (
    <>
      <rect
        x={right - width}
        y={45}
        width={width}
        height={20}
        rx={10}
        fill={hexWithAlpha(LEAVE_GREEN, 0.12)}
        stroke={hexWithAlpha(LEAVE_GREEN, 0.7)}
        strokeWidth={1.2}
        strokeDasharray="3.6 2.4"
      />
      <PrintText text={text} x={right - width / 2} baseline={60} align={0.5} size={14} fill={LEAVE_GREEN} />
    </>
  )
}

/** The month's first tip alone, larger, ending at a point. */
export function FirstTipChip({ tip, x, y, size }: { tip: BridgeHolidayRun; x: number; y: number; size: number }) {
  useFontsVersion()
  // The transform is read from its end: the top right corner of the chip goes to the origin, is
  // scaled there and then moves to `x`, `y`. A size of 38 doubles the chip. The first place exists
  // because the layout takes the first tip whatever its width.
  return (
    <g transform={`translate(${x} ${y}) scale(${size / CHIP.size}) translate(${-CHIP.right} ${-CHIP.y})`}>
      <BridgeChip {...layoutEventTips([tip])[0]!} />
    </g>
  )
}

/**
 * `x` is the left edge and `width` the whole chip with its padding. The object is spread into
 * BridgeChip, so the names must match its props.
 */
interface PlacedTip {
  readonly tip: BridgeHolidayRun
  readonly x: number
  readonly width: number
}

/** From the right. The first is always shown, the others while they keep clear of the month's name. */
function layoutEventTips(tips: readonly BridgeHolidayRun[]): PlacedTip[] {
  const placed: PlacedTip[] = []
  // Right edge of the next chip. It moves left as chips are placed.
  let right = CHIP.right
  for (const tip of tips) {
    const width = CHIP_TEXT_X + measureText(bridgeTipText(tip), 'print', CHIP.size, 700) + CHIP.pad
    // The loop stops at the first tip that does not fit, even if a later one is shorter, so the
    // order has no holes. With chips of 300, the first begins at 1050, the second at 738, and the
    // third would begin at 426, left of 640, so it is dropped.
    if (placed.length && right - width < CHIP.left) break
    placed.push({ tip, x: right - width, width })
    right -= width + CHIP.gap
  }
  return placed
}

function BridgeChip({ tip, x, width }: PlacedTip) {
  const { y, height, size, pad } = CHIP
  // The pill, the leaf and the words share this line at 112 + 20 = 132. The leaf is two curves
  // between its lower left and its upper right point, and the text has its baseline 6.7 lower to
  // look centred.
  const middle = y + height / 2
  return (
    <g>
      <title>{bridgeTipA11y(tip)}</title>
      <rect
        {...{ x, y, width, height }}
        rx={height / 2}
        fill={hexWithAlpha(LEAVE_GREEN, 0.1)}
        stroke={hexWithAlpha(LEAVE_GREEN, 0.55)}
        strokeWidth={1.6}
      />
      <path
        d={`M${x + pad} ${middle + LEAF / 2}q-1 ${-LEAF - 1} ${LEAF} ${-LEAF}q1 ${LEAF + 1} ${-LEAF} ${LEAF}Z`}
        fill={LEAVE_GREEN}
      />
      <PrintText text={bridgeTipText(tip)} x={x + CHIP_TEXT_X} baseline={middle + 6.7} size={size} fill={LEAVE_GREEN} />
    </g>
  )
}
