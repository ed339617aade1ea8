// The painted cells of a day's timetable.

import { memo } from 'react'
import { DailyPageGeometry as P } from '../../core/page/daily.ts'
import { normaliseHex } from '../../core/page/ink.ts'
import type { Category } from '../../core/records/types.ts'
import { standardClock, type TimetableClock } from '../../core/timetable/clock.ts'
import { paintedRuns, slotCellStyle } from '../../core/timetable/slots.ts'
import { usePageScale } from '../frame/page-context.ts'

export interface PaintedCellsProps {
  /**
   * Stored cell values, matched against pen ids; a value that no pen carries has no colour here.
   */
  readonly slots: readonly number[]
  readonly pens: readonly Category[]
  /**
   * Decides how the stored slots are arranged for display; without it the standard clock is used.
   */
  readonly clock?: TimetableClock
}

/**
 * Redraws when a prop changes by identity or the page scale changes, so a slots array altered in
 * place would go unnoticed.
 */
export const PaintedCells = memo(function PaintedCells({ slots, pens, clock = standardClock }: PaintedCellsProps) {
  const colours = new Map(pens.map((pen) => [pen.id, normaliseHex(pen.hex)]))
  const { cell, hourPitch } = P
  const style = slotCellStyle(cell, hourPitch, usePageScale())
  // The slots are put in display order first, because row and first are used directly as positions
  // on the page. With six cells to a row, a run in row 2 from cell 3 to cell 5 gets key 15 and is
  // three cells wide, less the padding on both sides.
  const runs = paintedRuns(clock.toDisplay(slots), (value) => colours.has(value))
  return (
    <svg
      width={6 * cell}
      height={24 * hourPitch}
      style={{
        position: 'absolute',
        left: P.slotsLeft,
        top: P.gridTop,
        overflow: 'visible',
        pointerEvents: 'none',
        mixBlendMode: 'multiply',
      }}
    >
      {runs.map(({ row, first, last, value }) => (
        <rect
          key={row * 6 + first}
          x={twoDecimals(first * cell + style.pad)}
          y={twoDecimals((row + style.inset) * hourPitch)}
          width={twoDecimals((last - first + 1) * cell - 2 * style.pad)}
          height={twoDecimals(hourPitch * (1 - 2 * style.inset))}
          rx={twoDecimals(style.radius)}
          fill={colours.get(value)}
          fillOpacity={0.86}
        />
      ))}
    </svg>
  )
})

/**
 * Keeps two decimals, so 12.3456 becomes 12.35.
 */
const twoDecimals = (value: number) => Math.round(value * 100) / 100
