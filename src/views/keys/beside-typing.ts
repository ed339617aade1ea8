// A task can be ticked while another line is being written, and the focus stays in that line. The undo keys then mean the tick, and not
// the words that were typed before it.
import { plannerStore } from '../../store/planner-store.ts'
import { writing } from '../../ui/state/editing.ts'
import { undoKeyOf } from './key-rules.ts'

/** Heard at the window, when the page has stored the letter. */
export const noteTyped = (): void => void (writing.planner = plannerStore.getState().data)

/** Heard before the page does what was pressed. */
export const notePressed = (): void => void (writing.planner ??= plannerStore.getState().data)

/** Null where the key belongs to the field. */
export function undoWayBesideTyping(event: KeyboardEvent): 'undo' | 'redo' | null {
  const way = undoKeyOf(event)
  const { field, planner } = writing
  if (!way || !planner || field !== event.target || !(field as Element).closest('[data-page-kind]')) return null
  // Typing leaves nothing to redo.
  return way === 'redo' || plannerStore.pickedSince(planner) ? way : null
}
