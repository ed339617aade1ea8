// Whoever has just written is still writing. When Enter or Tab has ended an edit, letters and digits are no commands until the person
// presses somewhere, presses Escape or an arrow, or pauses. Combinations with Ctrl and Alt go on working.
import { isEditableTarget, isOverlayOpen } from './focus.ts'
import { ARROW_DELTAS, isLetterKey } from './key-code.ts'
import { nowMs } from './motion.ts'

const PAUSE_MS = 2000

let lastKeyAt = -Infinity
/** Letters have gone nowhere since the edit ended: keys such as Enter belong to them. */
let typesOn = false
let sayWhy: (() => void) | null = null
/** The field that took the last letter. */
let writtenIn: { readonly field: Element; readonly at: number } | null = null

/** For an edit that ends because there is no room for more: tells so when the person types on. */
export const tellWhoTypesOn = (say: () => void): void => void (sayWhy = say)

/** Follows all keys of the window, before anything else takes them as commands. */
export function followWriting(): void {
  addEventListener('keydown', onKey, true)
  addEventListener('pointerdown', endWriting, true)
  addEventListener('blur', endWriting)
}

function endWriting(): void {
  lastKeyAt = -Infinity
  typesOn = false
  sayWhy = null
  writtenIn = null
}

function onKey(event: KeyboardEvent): void {
  const { key, target } = event
  if (key === 'Escape' || key in ARROW_DELTAS) return endWriting()
  if (isEditableTarget(target)) {
    endWriting()
    // Whoever has looked something up goes on with what was found.
    const writes = !(target as Element).matches('[type="search"]')
    if (writes && (key === 'Enter' || key === 'Tab')) lastKeyAt = nowMs()
    else if (writes && isWritingKey(event)) writtenIn = { field: target as Element, at: nowMs() }
    return
  }
  // It went from under the fingers, as when another device has deleted what it belonged to.
  if (writtenIn?.field.isConnected === false) lastKeyAt = Math.max(lastKeyAt, writtenIn.at)
  writtenIn = null
  if (nowMs() - lastKeyAt >= PAUSE_MS) return endWriting()
  // What is picked and waits for its first letter takes it; menus and dialogs have keys of their own.
  if (!isWritingKey(event) || document.querySelector('[data-waiting-field]') || isOverlayOpen()) return
  event.preventDefault()
  event.stopImmediatePropagation()
  lastKeyAt = nowMs()
  typesOn = true
  sayWhy?.()
  sayWhy = null
}

function isWritingKey(event: KeyboardEvent): boolean {
  const { key, ctrlKey, metaKey, altKey } = event
  const belongsToLetters = [' ', 'Enter', 'Tab', 'Backspace', 'Delete'].includes(key)
  return belongsToLetters ? typesOn && !ctrlKey && !metaKey && !altKey : isLetterKey(event)
}
