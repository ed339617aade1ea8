// Writing tasks on the lines of a week. New ones go below the day's others, whichever free line was pressed.

import type { DayKey } from '../../core/records/types.ts'
import { withNormalisedRows } from '../../core/tasks/rows.ts'
import type { PlannerStore } from '../../store/planner-store.ts'
import { taskEditKey } from '../../store/edit-keys.ts'
import { beginEdit, editStore, endEdit } from '../../ui/state/editing.ts'

export function writeNewTask(planner: PlannerStore, day: DayKey, pen?: number, reason?: string): void {
  const key = taskEditKey(day, planner.addTaskAfterLast(day, pen))
  beginEdit(key, reason)
  // The edit was refused, as while a pen is writing.
  if (editStore.getState().key !== key) planner.cleanupTasks(day)
}

/** Enter: the next task, or a new one with the same highlighter while the column has a line for it. */
export function writeNextTask(planner: PlannerStore, day: DayKey, id: string, lines: number): void {
  const { tasks } = withNormalisedRows(planner.getState().day(day))
  const index = tasks.findIndex((task) => task.id === id)
  const task = tasks[index]
  if (!task || index + 1 >= lines) return endEdit()
  const next = tasks[index + 1]
  if (next) beginEdit(taskEditKey(day, next.id))
  else writeNewTask(planner, day, task.cat)
}

/** Shift+Tab, and Backspace in an empty line: the task above. */
export function writeTaskAbove(planner: PlannerStore, day: DayKey, id: string): void {
  const { tasks } = withNormalisedRows(planner.getState().day(day))
  const above = tasks[tasks.findIndex((task) => task.id === id) - 1]
  if (above) beginEdit(taskEditKey(day, above.id))
}
