// Takes one task to another day, or writes it there once more, and says so.
import { dayFaceOf } from '../../../core/page-plan/faces.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { reminderAfterMove } from '../../../core/reminders/moved.ts'
import { comingReminder } from '../../../core/reminders/texts.ts'
import { taskActionText } from '../../../core/tasks/action-texts.ts'
import { taskText } from '../../../core/tasks/menu-texts.ts'
import { carryText } from '../../../core/tasks/carry-texts.ts'
import { dayLabel } from '../../../core/texts/dates.ts'
import { timeLogEntryOf } from '../../../core/time-log/time-log.ts'
import type { PlannerStore } from '../../../store/planner-store.ts'
import { reminderNow } from '../../reminders/state.ts'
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
    ringsOnOtherDay(planner, day, [id], to) && taskText('reminderStays'),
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

/** Whether one of these tasks, or its carried copy, is still to ring on another day than the one that it came to. */
export function ringsOnOtherDay(planner: PlannerStore, from: DayKey, ids: readonly string[], to: DayKey): boolean {
  return planner
    .getState()
    .day(to)
    .tasks.some(
      (task) =>
        (ids.includes(task.id) || ids.includes(task.carriedFrom ?? '')) &&
        comingReminder(task, reminderNow()) !== null &&
        reminderAfterMove(task.rm!, to, from) === task.rm,
    )
}

export function carryTaskToDay(planner: PlannerStore, day: DayKey, id: string, to: DayKey): boolean {
  if (!planner.carryTo(day, id, to).carried) return false
  tellCarried(planner, day, id, to)
  return true
}

export function tellCarried(planner: PlannerStore, day: DayKey, id: string, to: DayKey): void {
  const said = carryText('done', { date: dayLabel(to) })
  const stays = ringsOnOtherDay(planner, day, [id], to)
  taskToast(planner, stays ? `${said} ${taskText('reminderStays')}` : said, { undo: true })
}
