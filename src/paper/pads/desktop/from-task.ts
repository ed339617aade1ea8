// A task becomes a pad beside its day.
import { isUuid, taskPadId } from '../../../core/base/ids.ts'
import { taskOn } from '../../../core/edits/day.ts'
import { deleteOccurrenceIn } from '../../../core/edits/repeats.ts'
import { PAD_DEFAULTS, padNamespaceOfDay } from '../../../core/pads/records.ts'
import { padText } from '../../../core/pads/texts.ts'
import { dayFaceOf } from '../../../core/page-plan/faces.ts'
import { namespaceFits } from '../../../core/records/ext-bag.ts'
import type { DayKey, PlannerDraft } from '../../../core/records/types.ts'
import { parseReminder } from '../../../core/reminders/reminders.ts'
import { partnerDeleteLockText, partnerNameOf } from '../../../core/tasks/partner-locks.ts'
import { timeLogEntryOf } from '../../../core/time-log/time-log.ts'
import { deviceChoice } from '../../../store/device/device-choice.ts'
import { taskEditKey } from '../../../store/edit-keys.ts'
import { todayKey } from '../../../store/nav/moves.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { showInfo } from '../../../ui/overlays/toast.ts'
import { endEditIf } from '../../../ui/state/editing.ts'
import { askAboutOccurrence } from '../../repeats/flow.ts'
import { isPartnerLocked } from '../../tasks/menu/delete.ts'
import { sharedTasks } from '../../tasks/sharing/running.ts'
import { askSharedDelete } from '../../tasks/sharing/requests.ts'
import type { TaskMenuRef } from '../../tasks/task-ref.ts'
import { deskLink, touchDesk } from '../desk-link.ts'
import { deskPadPrefs } from '../desk-prefs.ts'
import { memoViewEvent } from '../desk/memo-view.ts'
import { markBackToDesk, showPutBeside } from '../desk/requests.ts'
import { queuePadFx } from '../motion/queue.ts'
import { tellUndoable, warnOnce } from '../notices.ts'
import { readyBookId } from '../page-in-front.ts'

/**
 * Whether this device has shown the first notice about where such a pad goes. True is stored as
 * '1', and any other text reads as false.
 */
const toldWhere = deviceChoice('quillmoor.padFromTaskTold', {
  read: (text) => text === '1',
  write: (told) => (told ? '1' : null),
})

/** The task leaves its page, so it is asked what deleting it would ask. */
export function askTaskToPad(ref: TaskMenuRef): void {
  const { planner, day } = ref
  const { id } = ref.task
  // Both refusals come before any question, so nobody answers one only to hear that it cannot be
  // done.
  if (isPartnerLocked(planner, day, id)) return showInfo(partnerDeleteLockText(partnerNameOf(planner.getState().data)))
  if (!namespaceFits(planner.getState().data, padNamespaceOfDay(day))) return warnOnce('monthFull')
  // A text field still open on this task is closed first, for the task is about to leave the page.
  endEditIf(taskEditKey(day, id))
  // When the shared task is to go everywhere, making the pad is handed along as the callback.
  // Otherwise only this planner's task turns into a pad.
  const fromShared = (everywhere: boolean) =>
    everywhere ? sharedTasks()?.deleteEverywhere(day, id, () => taskToPad(day, id)) : taskToPad(day, id)
  // Brings its own way to remove the task, so that one occurrence or all of them go in the same
  // step that makes the pad.
  const fromRepeating = (all: boolean) =>
    taskToPad(day, id, (data) => deleteOccurrenceIn(data, day, id, all, todayKey()))
  // Sharing is asked about before repeating, and only one of the questions is put. The task
  // becomes a pad at once only if neither applies.
  if (sharedTasks()?.isShared(day, id)) askSharedDelete(day, id, fromShared)
  else if (!askAboutOccurrence('askDelete', ref, fromRepeating)) void taskToPad(day, id)
}

/**
 * Finds a place first and then makes the pad and removes the task in one plan, so one undo brings
 * both back. False means that no book was ready, or that there was no plan or a refused one; the
 * later steps are then skipped.
 */
export async function taskToPad(
  day: DayKey,
  taskId: string,
  removeTask?: (data: PlannerDraft) => void,
): Promise<boolean> {
  // Read before the wait for a place and handed to the plan, which thus names the book that was
  // ready at the press.
  const bookId = readyBookId()
  if (!bookId) return false
  const { data } = plannerStore.getState()
  // Must be read before the plan removes the task. A time counts only if the day's face is 'tlog'.
  const hasTime = dayFaceOf(data, day) === 'tlog' && timeLogEntryOf(data, day, taskId) !== null
  const leavesSome = hasTime || parseReminder(taskOn(data, day, taskId)?.rm) !== null
  const { lastLook: look, lastSize } = deskPadPrefs.getState()
  const [at, sz, desk] = [`d:${day}`, lastSize ?? PAD_DEFAULTS.deskSize, deskLink()]
  // The host is asked under the id derived from the task's when that is a UUID, and under the
  // task's own id otherwise.
  const free = await desk?.placeFor({ bookId, id: isUuid(taskId) ? taskPadId(taskId) : taskId, sz, at })
  const spot = free?.loc ?? touchDesk().spot?.(at, sz)
  // A tablet that shows no memo page of this day offers a pinned place; the pad stays with its day all the same.
  const loc = spot?.at === at ? spot : undefined
  // Without a loc the plan has to find the place itself. A removeTask that is undefined leaves the
  // removal to it as well.
  const plan = plannerStore.pads.fromTask(bookId, day, taskId, { last: { look, sz }, loc, removeTask })
  if (plan?.refused) warnOnce('monthFull')
  if (!plan || plan.refused) return false
  markBackToDesk(plan.id)
  if (!desk) queuePadFx(plan.id, { move: 'appear' })
  showPutBeside(at, free?.unseen)
  // What the pad could not take along matters more than where it went. The mark for the first
  // notice is not set here, so that notice still comes with a later task.
  if (leavesSome) tellUndoable(padText('fromTaskWithout'), 'noteText')
  else if (!desk) tellUndoable(padText('fromTaskMobile'), 'noteText')
  else if (!toldWhere.get()) {
    toldWhere.set(true)
    tellUndoable(padText('fromTaskFirst'), 'noteText')
  }
  if (touchDesk().tablet) memoViewEvent('taskToPad')
  return true
}
