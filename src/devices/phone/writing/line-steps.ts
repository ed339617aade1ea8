// From the line that is being written to the one above or below it.
import type { DayKey } from '../../../core/records/types.ts'
import { withNormalisedRows } from '../../../core/tasks/rows.ts'
import { WEEKLY_GEOMETRY } from '../../../core/weekly/layout.ts'
import { showsTasksSide } from '../../../core/page-plan/faces.ts'
import { writeNextTask, writeTaskAbove } from '../../../paper/weekly/writing.ts'
import { editTaskRow, taskRowBeside } from '../../../paper/tasks/row-editing.ts'
import { commentEditKey, type FieldRef } from '../../../store/edit-keys.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { sharedStore } from '../../../store/shared/view-state.ts'
import { beginEdit } from '../../../ui/state/editing.ts'

/** Null where there is no line that way. */
export function lineStep(field: FieldRef, down: boolean): (() => void) | null {
  if (field.kind === 'comment') return down ? () => editTaskRow(plannerStore, field.day, 0) : null
  if (field.kind !== 'task') return null
  const { day, id } = field
  if (sharedStore.getState().kind === 'weekly') return weekLineStep(day, id, down)
  const row = taskRowBeside(plannerStore, day, id, down)
  if (row !== null) return () => editTaskRow(plannerStore, day, row)
  return down ? null : () => beginEdit(commentEditKey(day))
}

/** A week's column has its tasks on lines without gaps, and no comment above them. */
function weekLineStep(day: DayKey, id: string, down: boolean): (() => void) | null {
  const planner = plannerStore.getState()
  const line = withNormalisedRows(planner.day(day)).tasks.findIndex((task) => task.id === id)
  const lines = WEEKLY_GEOMETRY.lines(showsTasksSide(planner.data, day))
  if (down) return line + 1 < lines ? () => writeNextTask(plannerStore, day, id, lines) : null
  return line > 0 ? () => writeTaskAbove(plannerStore, day, id) : null
}
