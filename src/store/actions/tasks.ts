// Writing tasks. Edits of one task line become one undo step while it is being written.
import { currentHandFontId } from '../../core/lettering/current-font.ts'
import {
  addTaskIn,
  cleanupTasksIn,
  deleteTasksIn,
  duplicateTaskIn,
  isBlankLine,
  isEmptyTask,
  setCategoryIn,
  setReminderIn,
  setTaskFitIn,
  setTaskTextIn,
} from '../../core/edits/tasks.ts'
import { editDayRecord } from '../../core/edits/day.ts'
import { carryTaskTo } from '../../core/edits/move.ts'
import { dailyFaceKind } from '../../core/daily/layout.ts'
import { dayFaceOf } from '../../core/page-plan/faces.ts'
import type { DayKey, PlannerData } from '../../core/records/types.ts'
import { bringTogether, groupPensOn, type LongTaskMode, partnerTaskIds } from '../../core/tasks/rows.ts'
import { usageCount } from '../../core/usage/usage.ts'
import { taskEditKey } from '../edit-keys.ts'
import { undoLabel } from '../history/labels.ts'
import { type ActionContext, openPeriod } from './context.ts'

export interface MovedTasks {
  readonly moved: number
  /** Tasks that the other day does not take. */
  readonly left: number
}

export function taskActions({ edit, stepEdit, newId, kernel }: ActionContext) {
  return {
    /** Takes tasks themselves to another day, in this order. */
    moveTasksToDay(day: DayKey, ids: readonly string[], to: DayKey): MovedTasks {
      return stepEdit(undoLabel('moveTask'), (data) => {
        const moved = ids.filter((id) => carryTaskTo(data, openPeriod(kernel), day, id, to))
        if (moved.length > 1)
          editDayRecord(data, to, (record) =>
            bringTogether(record, moved, groupPensOn(data.prefs), partnerTaskIds(data.ext)),
          )
        return { moved: moved.length, left: ids.length - moved.length }
      })
    },
    /** Repeating tasks are not written again on that day. */
    deleteTasks(day: DayKey, ids: readonly string[]): void {
      stepEdit(undoLabel('deleteTask'), (data) => deleteTasksIn(data, day, ids))
    },
    /** A new empty task on a line, or on the next free one; answers its id. */
    addTask(day: DayKey, row: number, category?: number, fit?: LongTaskMode): string {
      usageCount('task.add')
      const task = { id: newId(), ...(category !== undefined && { cat: category }) }
      edit((data) => addTaskIn(data, day, task, row, fit, dailyFaceKind(dayFaceOf(data, day)), currentHandFontId()), {
        label: undoLabel('task'),
        typing: true,
        scope: () => taskEditKey(day, task.id),
      })
      return task.id
    },
    /** The id of the copy; null when the task is not on that day. */
    duplicateTask(day: DayKey, task: string): string | null {
      const copy = newId()
      const made = edit((data) => duplicateTaskIn(data, day, task, copy), {
        label: undoLabel('duplicateTask'),
        scope: () => taskEditKey(day, copy),
      })
      return made ? copy : null
    },
    setTaskText(day: DayKey, task: string, text: string): void {
      stepEdit(undoLabel('task'), (data) => setTaskTextIn(data, day, task, text), true)
    },
    /** Removes the day's empty tasks but for the one being written. Whoever rubbed out a whole task has deleted it. */
    cleanupTasks(day: DayKey, keep: string | null = null): void {
      const { tasks } = kernel.get().day(day)
      const empty = new Set(tasks.filter((task) => task.id !== keep && isEmptyTask(task)).map(({ id }) => id))
      const hadText = ({ days }: PlannerData) =>
        Object.hasOwn(days, day) && days[day]!.tasks.some(({ id, text }) => empty.has(id) && !isBlankLine(text))
      edit((data) => cleanupTasksIn(data, day, keep), {
        label: undoLabel('tidy'),
        merge: 'previous',
        becomes: (before) => (hadText(before) ? undoLabel('deleteTask') : null),
      })
    },
    deleteTask(day: DayKey, task: string): void {
      stepEdit(undoLabel('deleteTask'), (data) => deleteTasksIn(data, day, [task]))
    },
    /** What the task does when it is longer than its line; null follows the device. */
    setTaskFit(day: DayKey, task: string, fit: LongTaskMode | null): void {
      stepEdit(undoLabel('taskFit'), (data) => void setTaskFitIn(data, day, task, fit))
    },
    setReminder(day: DayKey, task: string, reminder: string | null): void {
      stepEdit(undoLabel('reminder'), (data) => void setReminderIn(data, openPeriod(kernel), day, task, reminder))
    },
    /** The highlighter of a task; null for none. */
    setCategory(day: DayKey, task: string, category: number | null): void {
      stepEdit(undoLabel('category'), (data) => setCategoryIn(data, day, task, category))
    },
  }
}
