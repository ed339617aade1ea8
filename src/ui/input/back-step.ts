// The system's back gesture first leaves a field, then closes a menu, then clears a selection. Only then it navigates.
import { clearNoteSelection, selectedNote } from '../state/selected-note.ts'
import { backSelections, backTargets } from './back-targets.ts'
import { isEditableTarget } from './focus.ts'

export const BACK_MENU_SELECTOR = '[role="menu"], [data-keep-focus]:not([aria-modal="true"])'
export const BACK_BLOCK_SELECTOR =
  '[role="menu"], [data-keep-focus]:not([data-back-none]), [aria-modal="true"]:not([data-back-none]), .ph-scrim, .qm-scrim'

const hasPadSelected = () => [...backSelections].some((selection) => selection.has())

const steps: readonly { applies(): boolean; take(): void }[] = [
  {
    applies: () => isEditableTarget(document.activeElement),
    take: () => (document.activeElement as HTMLElement).blur(),
  },
  {
    applies: () => document.querySelector(BACK_MENU_SELECTOR) !== null,
    take: pressEscape,
  },
  { applies: hasPadSelected, take: () => backSelections.forEach((selection) => selection.clear()) },
  { applies: () => selectedNote() !== null, take: clearNoteSelection },
]

/** Closes the newest menu or panel in its own way. */
export function pressEscape(): void {
  dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', code: 'Escape', bubbles: true }))
}

/** Closes one thing. False when there is none: the caller goes on with its own way back. */
export function backStep(): boolean {
  const step = steps.find((each) => each.applies())
  step?.take()
  return step !== undefined
}

export const hasBackTarget = (): boolean => steps.some((step) => step.applies())

/** The view wants the back gesture for itself now. */
export function isBackBlocked(page: Document = document): boolean {
  return (
    isEditableTarget(page.activeElement) ||
    page.querySelector(BACK_BLOCK_SELECTOR) !== null ||
    selectedNote() !== null ||
    hasPadSelected() ||
    [...backTargets].some((isOpen) => isOpen())
  )
}
