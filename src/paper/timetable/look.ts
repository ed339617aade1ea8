// The measures and colours that everything on one timetable is drawn with.

import { useMemo } from 'react'
import type { TimetableClock } from '../../core/timetable/clock.ts'
import type { CellSize } from '../../core/timetable/marker-shapes.ts'
import { slotCellStyle, type SlotCellStyle } from '../../core/timetable/slots.ts'
import { useTimetableClock } from '../../ui/state/timetable-clock.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { usePaperView } from '../frame/page-context.ts'

export interface CellLook extends CellSize {
  readonly style: SlotCellStyle
  readonly accent: string
  readonly clock: TimetableClock
  /** The free paper behind the last ten minutes of an hour. */
  readonly behind: number
  /** The smallest handwriting that can be read there. */
  readonly least: number
}

/** On screen. */
const LEAST_PX = 9

/** Stays the same object until one of its parts changes. */
export function useCellLook(cellW: number, rowH: number, accent: string, behind = 0): CellLook {
  const { scale, mode } = usePaperView()
  // Print is finer, and whoever has a touch screen looks closer with two fingers. Neither shows the whole words beside a pointer.
  const leastPx = mode === 'print' || isTouchForm() ? 0 : LEAST_PX
  const clock = useTimetableClock()
  return useMemo(() => {
    const style = slotCellStyle(cellW, rowH, scale)
    return { cellW, rowH, accent, clock, behind, style, least: leastPx * style.pad }
  }, [cellW, rowH, accent, clock, behind, leastPx, scale])
}
