// Writing tasks on the lines of a week. New ones go behind the day's others, whichever free line was pressed.

import type { DayKey } from '../../core/records/types.ts'
import { withNormalisedRows } from '../../core/tasks/rows.ts'
import { weekText } from '../../core/weekly/texts.ts'
import type { PlannerStore } from '../../store/planner-store.ts'
import { editedTaskId, taskEditKey } from '../../store/edit-keys.ts'
import { tellWhoTypesOn } from '../../ui/input/still-writing.ts'
import { beginEdit, editStore, endEdit, wasWritten } from '../../ui/state/editing.ts'
import { penOfTask, writeTaskAfterLast } from '../tasks/row-editing.ts'
import { hasFilledNewLine } from '../../ui/controls/paper-field.tsx'
import { ownWritingPlace } from '../fields/reading-order.ts'

const tasksOf = (planner: PlannerStore, day: DayKey) => withNormalisedRows(planner.getState().day(day)).tasks

/** Enter: from a written task to the next, from a new one to another with the same highlighter while the column has a line for it. */
export function writeNextTask(planner: PlannerStore, day: DayKey, id: string, lines: number): void {
  if (wasWritten() && writeTaskBelow(planner, day, id, lines)) return
  if (writeAnotherTask(planner, day, taskEditKey(day, id), lines)) return
  // What comes behind a Tab is for this day, too.
  tellWhoTypesOn(weekText('dayFull'), true)
  endEdit()
}

/** A new one with the highlighter of the task `after` which it is written; false where the column has no line for it. */
export function writeAnotherTask(planner: PlannerStore, day: DayKey, after: string | null, lines: number): boolean {
  if (tasksOf(planner, day).length >= lines) return false
  writeTaskAfterLast(planner, day, undefined, penOfTask(planner, day, after))
  return true
}

/** False where the column has no line for it. */
function writeTaskBelow(planner: PlannerStore, day: DayKey, id: string, lines: number): boolean {
  const tasks = tasksOf(planner, day)
  const index = tasks.findIndex((task) => task.id === id)
  const task = tasks[index]
  if (!task || index + 1 >= lines) return false
  const next = tasks[index + 1]
  if (next) beginEdit(taskEditKey(day, next.id))
  else writeTaskAfterLast(planner, day, undefined, task.cat)
  return true
}

/** Backspace in an empty line: the task above. False when there is none. */
export function writeTaskAbove(planner: PlannerStore, day: DayKey, id: string): boolean {
  const tasks = tasksOf(planner, day)
  const above = tasks[tasks.findIndex((task) => task.id === id) - 1]
  if (above) beginEdit(taskEditKey(day, above.id))
  return above !== undefined
}

/** Whether a line of the column lies above or below the task. Below the last one a new task begins, but not below an empty one. */
function hasLineBeside(planner: PlannerStore, day: DayKey, id: string, lines: number, down: boolean): boolean {
  const tasks = tasksOf(planner, day)
  const index = tasks.findIndex((task) => task.id === id)
  if (!down) return index > 0
  return index + 1 < lines && (index + 1 < tasks.length || tasks[index]?.text !== '')
}

/** Up and down lead from line to line, as on the day's own page. */
export const weekLineArrows = (planner: PlannerStore, day: DayKey, id: string, lines: number) => ({
  canMove: (down: boolean) => hasLineBeside(planner, day, id, lines, down),
  move: (down: boolean) => void (down ? writeTaskBelow(planner, day, id, lines) : writeTaskAbove(planner, day, id)),
})

/** The lines of a day as one place of the week: Tab goes through its tasks and a new one, then on to the next day. */
export const weekLinesPlace = (planner: PlannerStore, day: DayKey, lines: number) =>
  ownWritingPlace({
    open(down, isNew) {
      const tasks = tasksOf(planner, day).slice(0, lines)
      const isFree = isNew && tasks.length < lines
      const task = isFree ? undefined : down ? tasks[0] : tasks.at(-1)
      if (task) beginEdit(taskEditKey(day, task.id))
      else writeTaskAfterLast(planner, day)
    },
    step(down, left) {
      const written = left ?? editStore.getState().key
      if (down && (left !== undefined || hasFilledNewLine())) return writeAnotherTask(planner, day, written, lines)
      const id = editedTaskId(day, written)
      // Behind a line that stayed empty comes the next day, also where it had room only above others.
      if (id === null || (down && !wasWritten())) return false
      if (!down) return writeTaskAbove(planner, day, id)
      return hasLineBeside(planner, day, id, lines, down) && writeTaskBelow(planner, day, id, lines)
    },
  })
