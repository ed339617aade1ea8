// The timetable of the daily page, over its printed grid.

import { memo } from 'react'
import { DailyPageGeometry as P } from '../../core/daily/layout.ts'
import { ringHolesFor } from '../../core/page/rings.ts'
import type { DayKey } from '../../core/records/types.ts'
import { useCellLook } from './look.ts'
import { timetableNoteFontSize, useTimetableNoteSettings } from './note-settings.ts'
import { Timetable } from './timetable.tsx'

export interface DailyTimetableProps {
  readonly day: DayKey
  readonly accent: string
  readonly interactive: boolean
}

/** On the back of a leaf the holes of the rings lie there. */
const beforeHoles = ringHolesFor('daily', 'verso')[0]!.x - P.timeRight - 6

export const DailyTimetable = memo(function DailyTimetable({ day, accent, interactive }: DailyTimetableProps) {
  const look = useCellLook(P.cell, P.hourPitch, accent, beforeHoles)
  const { size, wrap } = useTimetableNoteSettings()
  return (
    <div style={{ position: 'absolute', left: P.slotsLeft, top: P.gridTop }}>
      <Timetable
        day={day}
        page="daily"
        look={look}
        interactive={interactive}
        noteSize={timetableNoteFontSize(P.hourPitch, size)}
        wrapNotes={wrap}
      />
    </div>
  )
})
