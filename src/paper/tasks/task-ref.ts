// A task together with the planner and the day it stands on: what the parts of its row act on.
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import type { DayKey, Mark, Task } from '../../core/records/types.ts'
import type { PlannerStore } from '../../store/planner-store.ts'
import { endTaskEditsOfDay } from '../../ui/state/editing.ts'

export interface TaskRef {
  readonly planner: PlannerStore
  readonly day: DayKey
  readonly task: Task
}

/** Marks may write a copy on the next day: a task that is being written there is finished first. */
function settleNextDay(day: DayKey): void {
  endTaskEditsOfDay(addDaysToKey(day, 1))
}

export function setTaskMark({ planner, day, task }: TaskRef, mark: Mark): void {
  settleNextDay(day)
  planner.setMark(day, task.id, mark)
}

export function cycleTaskMark({ planner, day, task }: TaskRef): void {
  settleNextDay(day)
  planner.cycleMark(day, task.id)
}

export function postponeTask({ planner, day, task }: TaskRef): void {
  settleNextDay(day)
  planner.postpone(day, task.id)
}

export function strikeTask({ planner, day, task }: TaskRef, on: boolean): void {
  settleNextDay(day)
  planner.setStrike(day, task.id, on)
}

/** Null switches the progress off. */
export function setTaskProgress({ planner, day, task }: TaskRef, percent: number | null): void {
  settleNextDay(day)
  if (percent === null) planner.clearProgress(day, task.id)
  else planner.setProgress(day, task.id, percent)
}
