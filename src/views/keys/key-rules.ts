// What keys mean in the planner window, as plain rules.
import { isComposing } from '../../ui/input/composition.ts'
import { isEditableTarget } from '../../ui/input/focus.ts'
import { combinationOf, type Key, keyCodeOf, undoKeyOf } from '../../ui/input/key-code.ts'
import { isChanged } from '../../ui/state/editing.ts'

/** Elements that hold the keyboard while they are there. */
export const MODAL_SELECTOR =
  '[role="menu"], [role="dialog"], [role="alertdialog"], [data-keep-focus], [aria-modal="true"]'

/** A panel beside the page has the letters, and closes with that page: the commands that lead elsewhere are still heard. */
const HOLDS_PAGE = '[role="menu"], [role="dialog"]:not([data-keep-focus]), [role="alertdialog"], [aria-modal="true"]'

export const isPageHeld = () => document.querySelector(HOLDS_PAGE) !== null

export const isModalOpen = () => document.querySelector(MODAL_SELECTOR) !== null

export { combinationOf, type Key, keyCodeOf, undoKeyOf }

/** In a field these keys are the field's own, as long as something that was typed there can be taken back. */
export function undoWayOf(event: KeyboardEvent): 'undo' | 'redo' | null {
  return isComposing(event) || isChanged(event.target) ? null : undoKeyOf(event)
}

/** The highlighter of a digit key, from 0; -1 for another key. */
export function penOfKey(code: string): number {
  const digit = /^(?:Digit|Numpad)([1-7])$/.exec(code)?.[1]
  return digit ? Number(digit) - 1 : -1
}

/** An empty field on a page: the arrow keys may still turn pages there. */
export function isPaperTarget(target: EventTarget | null): boolean {
  if (!(target instanceof HTMLElement) || !isEditableTarget(target)) return false
  if (!target.closest('[data-page-kind]') || target.closest('[data-keep-focus], [data-paper-pad-text]')) return false
  if (target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement) return target.value === ''
  return target.isContentEditable && !target.textContent?.trim()
}

/** F6 goes round the areas of a window, with Shift backwards; null for another key. */
export function focusCycleKey(event: Key): boolean | null {
  const cycles = (event.code === 'F6' || event.key === 'F6') && !event.ctrlKey && !event.metaKey && !event.altKey
  return cycles ? event.shiftKey : null
}
