// Takes one task to another day, or writes it there once more, and says so.
import { dayFaceOf } from '../../../core/page-plan/faces.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { taskActionText } from '../../../core/tasks/action-texts.ts'
import { taskText } from '../../../core/tasks/menu-texts.ts'
import { carryText } from '../../../core/tasks/carry-texts.ts'
import { dayLabel } from '../../../core/texts/dates.ts'
import { timeLogEntryOf } from '../../../core/time-log/time-log.ts'
import type { PlannerStore } from '../../../store/planner-store.ts'
import { sharedTasks } from '../sharing/running.ts'
import { taskToast } from '../task-toast.ts'

/** False when the day does not take it. */
export function moveTaskToDay(planner: PlannerStore, day: DayKey, id: string, to: DayKey): boolean {
  const { dataOf } = planner.getState()
  const wasShared = sharedTasks()?.isShared(day, id)
  if (dataOf === null || !planner.inserts.moveTask(dataOf, day, id, to)) return false
  const said = [
    taskActionText('moved', { date: dayLabel(to) }),
    wasShared && taskText('unlinked'),
    losesSightOfTimes(planner, day, [id], to) && taskText('timeUnseen'),
  ]
  taskToast(planner, said.filter(Boolean).join(' '), { undo: true })
  return true
}

/** Whether the page of the other day does not show the times that these tasks have brought. */
export function losesSightOfTimes(planner: PlannerStore, from: DayKey, ids: readonly string[], to: DayKey): boolean {
  const { data } = planner.getState()
  const hides = dayFaceOf(data, from) === 'tlog' && dayFaceOf(data, to) !== 'tlog'
  return hides && ids.some((id) => timeLogEntryOf(data, to, id) !== null)
}

export function carryTaskToDay(planner: PlannerStore, day: DayKey, id: string, to: DayKey): boolean {
  if (!planner.carryTo(day, id, to).carried) return false
  taskToast(planner, carryText('done', { date: dayLabel(to) }), { undo: true })
  return true
}
