// The timetable inside a day's column.

import { memo } from 'react'
import { WEEKLY_GEOMETRY as G } from '../../core/page/weekly.ts'
import type { DayKey } from '../../core/records/types.ts'
import { useCellLook } from '../timetable/look.ts'
import { Timetable } from '../timetable/timetable.tsx'

export interface WeeklyTimetableProps {
  readonly day: DayKey
  readonly cellW: number
  readonly accent: string
  readonly interactive: boolean
}

export const WeeklyTimetable = memo(function WeeklyTimetable(props: WeeklyTimetableProps) {
  const { day, cellW, accent, interactive } = props
  const look = useCellLook(cellW, G.rowH, accent)
  return (
    <div style={{ position: 'absolute', left: G.cellsX, top: G.ttTop }}>
      <Timetable day={day} page="weekly" look={look} interactive={interactive} noteSize={G.rowH * 0.74} />
    </div>
  )
})
