// A task together with the planner and the day it stands on: what the parts of its row act on.
import type { Point } from '../../core/base/rect.ts'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import type { CarryResult } from '../../core/edits/carry.ts'
import type { DayKey, Mark, Task } from '../../core/records/types.ts'
import { taskText } from '../../core/tasks/menu-texts.ts'
import type { PlannerStore } from '../../store/planner-store.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { endTaskEditsOfDay } from '../../ui/state/editing.ts'
import { askAboutOccurrence } from '../repeats/flow.ts'
import { tellCarried } from './move/move.ts'

export interface TaskRef {
  readonly planner: PlannerStore
  readonly day: DayKey
  readonly task: Task
}

/** A task whose menu is open, and where: questions that follow from a row stand there too. */
export interface TaskMenuRef extends TaskRef {
  readonly at: Point
}

/** Marks may write a copy on the next day: a task that is being written there is finished first. */
function settleNextDay(day: DayKey): void {
  endTaskEditsOfDay(addDaysToKey(day, 1))
}

/** Where that is not the next day. */
function tellWhereItGoes({ planner, day, task }: TaskRef, { noLaterDay, laterDay }: CarryResult): void {
  if (noLaterDay) showInfo(taskText('noLaterDay'))
  else if (laterDay) tellCarried(planner, day, task.id, laterDay)
}

/** Answers whether the task was carried to the next day. */
export function setTaskMark(ref: TaskRef, mark: Mark): boolean {
  const { planner, day, task } = ref
  settleNextDay(day)
  const result = planner.setMark(day, task.id, mark)
  tellWhereItGoes(ref, result)
  return result.carried
}

export function cycleTaskMark(ref: TaskRef): void {
  const { planner, day, task } = ref
  settleNextDay(day)
  tellWhereItGoes(ref, planner.cycleMark(day, task.id))
}

export function postponeTask(ref: TaskRef): void {
  const { planner, day, task } = ref
  settleNextDay(day)
  tellWhereItGoes(ref, planner.postpone(day, task.id))
}

export function strikeTask(ref: TaskMenuRef, on: boolean): void {
  const { planner, day, task } = ref
  settleNextDay(day)
  if (!on || !askAboutOccurrence('askStrike', ref)) planner.setStrike(day, task.id, on)
}

/** Null switches the progress off. */
export function setTaskProgress({ planner, day, task }: TaskRef, percent: number | null): void {
  settleNextDay(day)
  if (percent === null) planner.clearProgress(day, task.id)
  else planner.setProgress(day, task.id, percent)
}
