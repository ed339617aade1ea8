// Tells of the step that was just made, and how it is taken back.
import { redateText } from '../../core/page-work/redate-texts.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { showToast, showUndoable } from '../../ui/overlays/toast.ts'
import { isTouchForm } from '../../ui/state/device.ts'

/** Null where there is no keyboard. */
export const undoKeyText = (): string | null =>
  isTouchForm() ? null : /Mac|iPhone|iPad/.test(navigator.platform) ? '⌘Z' : 'Ctrl+Z'

export function tellStep(said: string, namesKey = true): void {
  const key = undoKeyText()
  if (key) showUndoable(namesKey ? redateText('withUndo', { said, key }) : said, said)
  else showToast(said, { undo: plannerStore })
}
