// The measures and colours that everything on one timetable is drawn with.

import { useMemo } from 'react'
import type { TimetableClock } from '../../core/timetable/clock.ts'
import type { CellSize } from '../../core/timetable/marker-shapes.ts'
import { slotCellStyle, type SlotCellStyle } from '../../core/timetable/slots.ts'
import { useTimetableClock } from '../../ui/state/timetable-clock.ts'
import { usePageScale } from '../frame/page-context.ts'

export interface CellLook extends CellSize {
  readonly style: SlotCellStyle
  readonly accent: string
  readonly clock: TimetableClock
  /** The free paper behind the last ten minutes of an hour. */
  readonly behind: number
}

/** Stays the same object until one of its parts changes. */
export function useCellLook(cellW: number, rowH: number, accent: string, behind = 0): CellLook {
  const scale = usePageScale()
  const clock = useTimetableClock()
  return useMemo(
    () => ({ cellW, rowH, accent, clock, behind, style: slotCellStyle(cellW, rowH, scale) }),
    [cellW, rowH, accent, clock, behind, scale],
  )
}
