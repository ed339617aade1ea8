// Tells what became of tasks that left their row, and how to undo it.
import { taskText } from '../../core/tasks/menu-texts.ts'
import type { PlannerStore } from '../../store/planner-store.ts'
import type { IconName } from '../../ui/icons/icon.tsx'
import { showToast } from '../../ui/overlays/toast.ts'
import { isTouchForm } from '../../ui/state/device.ts'

interface TaskToastOptions {
  /** The last step can be taken back. */
  readonly undo?: boolean
  readonly glyph?: IconName
}

/** Called right after the step that it tells of. */
export function taskToast(planner: PlannerStore, message: string, options: TaskToastOptions = {}): void {
  const { undo = false, glyph = 'calendar' } = options
  if (!isTouchForm()) {
    const notice = planner.pushNotice({
      level: 'info',
      message: undo ? taskText('undoByKey', { said: message }) : message,
    })
    if (undo) planner.tellOfNewest(notice, message)
    return
  }
  showToast(message, { glyph, undo: undo ? planner : undefined })
}
