// Presses that must not do more than they were meant for.
import { PEN_DRAWS_PX } from '../../core/timetable/strokes.ts'
import { editStore, endEdit, leaveWriting, writing } from '../state/editing.ts'
import { blurTextField } from './focus.ts'
import { goesAlong } from './type-ahead.ts'

const BUTTON = 'button, [role="button"]'
/** A list of lines is a place without a key of its own. */
const LINE = ':is([data-writing-place]:not([data-writing-place=""]), [data-free-row], [data-free-lines])'
const WRITTEN = `:is(${LINE}, [data-begins-writing])`

const answers = (target: EventTarget | null, kind: string): boolean =>
  target instanceof Element && target.closest(`${BUTTON}, ${WRITTEN}`)?.matches(kind) === true

/** Whether a press there begins to write, be it in a form that it opens. Whoever does so means it, also where the press closes something first. */
export const isWritten = (target: EventTarget | null): boolean => answers(target, WRITTEN)

/** Whether a press there only begins a line. What lies over it may let such a press through: it opens nothing that nobody has asked for. */
export const isLine = (target: EventTarget | null): boolean => answers(target, LINE)

/**
 * What lies over the page has keys of its own. The bar over a soft keyboard, the question about a diary's second page and what lies beside a text
 * belong to what is written. The notices of the touch forms lie above that keyboard, and would go from under the finger with it.
 */
const BESIDE_PAPER =
  '[role="menu"], [role="dialog"], [data-keep-focus], .qm-catch, .ph-kbar, .ph-toast, .tb-toast, [data-diary-ask], [data-beside-text]'

/**
 * Nothing else that is written lies between them, as with the highlighter of a task. A button does something else with what stands there, but
 * whoever presses an empty line twice may hit one that has come with the first press.
 */
function belongsToText(pressed: Element, field: HTMLTextAreaElement): boolean {
  if (pressed.closest(BUTTON) && field.value) return false
  let both: Element = field
  while (!both.contains(pressed)) both = both.parentElement!
  return [...both.querySelectorAll('[data-writing-place]')].every((place) => place.contains(field))
}

/**
 * Whoever presses something else has left the text on paper, also where the press itself would leave the keys there: what is typed on is no
 * part of it. A field that goes along to the next place stays until that is there.
 */
export function leaveTextFor(pressed: EventTarget | null, button: number): void {
  const field = document.activeElement
  if (editStore.getState().key === null || field !== writing.field || !(pressed instanceof Element)) return
  if (pressed.closest(BESIDE_PAPER) || belongsToText(pressed, field as HTMLTextAreaElement)) return
  leaveWriting()
  if (button !== 0 || !isWritten(pressed)) endEdit()
}

/** What is closed and only opens a menu or a panel: a press there goes on as well, since it changes nothing. */
export const opensPanel = (target: EventTarget | null): boolean =>
  target instanceof Element && target.closest('[aria-haspopup][aria-expanded="false"], [data-category-cell]') !== null

/**
 * The properties of what begins to write where it is pressed, or opens a form for it, though it is no place that one goes to by key. The field
 * that has the letters by then stays until that one is there.
 */
export const BEGINS_WRITING = {
  'data-begins-writing': '',
  onMouseDown(press: Press) {
    press.preventDefault()
    keepFocusPress(press, () => {})
  },
}

export interface PressedPoint {
  readonly clientX: number
  readonly clientY: number
}

interface Press extends PressedPoint {
  readonly button: number
  preventDefault(): void
}

/**
 * Runs the action of a press beside a field that is being written, such as a task's mark or the next line. A field that goes along is
 * never let go: an input method that hears of another one drops the letters that were typed since the press. Any other is, so that its text
 * counts, and gets the focus back unless the action began or ended an edit. `placeAt` finds letters in the text that the action opens, as it was
 * shown before: whoever holds the press selects there.
 */
export function keepFocusPress(press: Press, action: () => void, placeAt?: PlaceAt): void {
  if (press.button !== 0) return
  press.preventDefault()
  const key = editStore.getState().key
  const goesOn = !writing.composing && goesAlong.has(document.activeElement!)
  const field = goesOn ? null : blurTextField()
  action()
  if (editStore.getState().key === key) {
    if (field?.isConnected) field.focus({ preventScroll: true })
  } else if (placeAt) selectOn(press, placeAt)
}

/** The properties of a button that changes the text that somebody writes, such as the sign of an amount: they go on there. */
export const besideText = (action: () => void) => ({
  'data-beside-text': '',
  onMouseDown: (press: Press) => press.preventDefault(),
  onClick: (press: Press) => keepFocusPress(press, action),
})

/** A hand moves so far before it means more than a place. */
const SELECTS_PX = 6

type PlaceAt = (hand: PressedPoint) => number

/** The open text may be larger or break elsewhere than the one that the hand draws over. */
function selectOn(press: PressedPoint, placeAt: PlaceAt): void {
  const held = new AbortController()
  const { signal } = held
  const from = placeAt(press)
  let draws = false
  const select = (hand: PointerEvent) => {
    if (hand.buttons !== 1) return held.abort()
    const field = document.activeElement as HTMLTextAreaElement
    const selectsPx = hand.pointerType === 'pen' ? PEN_DRAWS_PX : SELECTS_PX
    draws ||= Math.hypot(hand.clientX - press.clientX, hand.clientY - press.clientY) >= selectsPx
    if (!draws || field !== writing.field) return
    const to = placeAt(hand)
    const isBack = to < from
    field.setSelectionRange(isBack ? to : from, isBack ? from : to, isBack ? 'backward' : 'forward')
  }
  addEventListener('pointermove', select, { signal })
  for (const end of ['pointerup', 'pointercancel', 'pointerdown']) addEventListener(end, () => held.abort(), { signal })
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
