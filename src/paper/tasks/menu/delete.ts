// Deleting a task, which some tasks do not take without a question or at all.
import { taskOn } from '../../../core/edits/day.ts'
import type { DayKey, Task } from '../../../core/records/types.ts'
import { partnerDeleteLockText, partnerNameOf } from '../../../core/tasks/partner-locks.ts'
import { policyOfTask } from '../../../store/partner/device.ts'
import type { PlannerStore } from '../../../store/planner-store.ts'
import { showInfo } from '../../../ui/overlays/toast.ts'
import { sharedTasks } from '../sharing/running.ts'
import { askSharedDelete } from '../sharing/requests.ts'
import { endEditIf } from '../../../ui/state/editing.ts'
import { taskEditKey } from '../../../store/edit-keys.ts'
import { askAboutOccurrence } from '../../repeats/flow.ts'
import type { TaskMenuRef } from '../task-ref.ts'

/** A task of a linked plan cannot be deleted before it is done. */
export function isPartnerLocked(planner: PlannerStore, day: DayKey, id: string): boolean {
  const task = taskOn(planner.getState().data, day, id)
  // A task that is no longer there counts as not locked.
  return task !== undefined && isLockedTask(planner, task)
}

/**
 * For callers that already hold the task; `isPartnerLocked` looks it up by id first.
 */
export const isLockedTask = (planner: PlannerStore, task: Task): boolean =>
  !policyOfTask(planner.getState().data, task).delete

/**
 * The order matters. A locked task only brings up a message, before any edit is ended. A shared
 * task then gets its own question, and the planner deletes directly only if `askAboutOccurrence`
 * did not take the matter over.
 */
export function deleteTaskAsking(ref: TaskMenuRef): void {
  const { planner, day } = ref
  const { id } = ref.task
  if (isPartnerLocked(planner, day, id)) return showInfo(partnerDeleteLockText(partnerNameOf(planner.getState().data)))
  endEditIf(taskEditKey(day, id))
  // Without running sharing the optional call gives undefined, so the task goes the ordinary way.
  if (sharedTasks()?.isShared(day, id)) askSharedDelete(day, id)
  else if (!askAboutOccurrence('askDelete', ref)) planner.deleteTask(day, id)
}
