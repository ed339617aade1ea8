// Presses that must not do more than they were meant for.
import { editStore, leaveWriting, writing } from '../state/editing.ts'
import { blurTextField } from './focus.ts'
import { goesAlong } from './type-ahead.ts'

/** Whether a press there begins to write, be it in a form that it opens. Whoever does so means it, also where the press closes something first. */
export const isWritten = (target: EventTarget | null): boolean =>
  target instanceof Element &&
  !target.closest('button:not([data-begins-writing])') &&
  target.closest('[data-writing-place], [data-free-row], [data-begins-writing]') !== null

/** What is closed and only opens a menu or a panel: a press there goes on as well, since it changes nothing. */
export const opensPanel = (target: EventTarget | null): boolean =>
  target instanceof Element && target.closest('[aria-haspopup][aria-expanded="false"]') !== null

/**
 * The properties of what begins to write where it is pressed, or opens a form for it, though it is no place that one goes to by key. The field
 * that has the letters by then stays until that one is there.
 */
export const BEGINS_WRITING = {
  'data-begins-writing': '',
  onMouseDown(press: Press) {
    press.preventDefault()
    if (press.button === 0) leaveWriting()
    keepFocusPress(press, () => {})
  },
}

interface Press {
  readonly button: number
  preventDefault(): void
}

/**
 * Runs the action of a press beside a field that is being written, such as a task's mark or the next line. A field that goes along is
 * never let go: an input method that hears of another one drops the letters that were typed since the press. Any other is, so that its text
 * counts, and gets the focus back unless the action began or ended an edit.
 */
export function keepFocusPress(press: Press, action: () => void): void {
  if (press.button !== 0) return
  press.preventDefault()
  const key = editStore.getState().key
  const goesOn = !writing.composing && goesAlong.has(document.activeElement!)
  const field = goesOn ? null : blurTextField()
  action()
  if (field?.isConnected && editStore.getState().key === key) field.focus({ preventScroll: true })
}

/**
 * For the clicks and menus of a page or of what lies beside it: a button there that a pointer pressed must not keep the focus. Space would press it
 * again, and with the next key it would get a frame.
 */
export function releasePressedButton({ target, currentTarget, detail, button }: PressOnPage): void {
  // What was pressed may be a drawing on it, or stand in a dialog that was only opened from here.
  const pressed = target instanceof Element ? target.closest('button') : null
  if ((detail > 0 || button === 2) && pressed && currentTarget.contains(pressed)) pressed.blur()
}

interface PressOnPage {
  readonly target: EventTarget
  readonly currentTarget: Element
  readonly detail: number
  readonly button: number
}
