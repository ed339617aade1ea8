// Presses that must not do more than they were meant for.
import { editStore } from '../state/editing.ts'
import { LAYERS } from '../look/layers.ts'
import { blurTextField } from './focus.ts'

interface Press {
  readonly button: number
  preventDefault(): void
}

/**
 * Runs the action of a press beside a field that is being written, such as a task's mark: the field is let go so
 * that its text counts, and gets the focus back unless the action began or ended an edit.
 */
export function keepFocusPress(press: Press, action: () => void): void {
  if (press.button !== 0) return
  press.preventDefault()
  const key = editStore.getState().key
  const field = blurTextField()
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

/**
 * Swallows what still comes of the press that closed an overlay, so that it does not also press what lay beneath:
 * until 350 ms after that pointer is released, or its click, at most 4 s.
 */
export function catchRestOfPress(press: { readonly pointerId: number }): void {
  const catcher = document.createElement('div')
  catcher.style.cssText = `position:fixed;inset:0;z-index:${LAYERS.menu + 1};touch-action:none`
  catcher.setAttribute('aria-hidden', 'true')
  const remove = () => {
    clearTimeout(limit)
    catcher.remove()
    removeEventListener('pointerup', onRelease, true)
    removeEventListener('pointercancel', onRelease, true)
  }
  const onRelease = (event: PointerEvent) => {
    if (event.pointerId === press.pointerId) setTimeout(remove, 350)
  }
  for (const type of ['pointerdown', 'pointermove', 'pointerup', 'click', 'contextmenu'])
    catcher.addEventListener(type, (event) => {
      event.preventDefault()
      event.stopPropagation()
      if (type === 'click') remove()
    })
  const limit = setTimeout(remove, 4000)
  addEventListener('pointerup', onRelease, true)
  addEventListener('pointercancel', onRelease, true)
  document.body.append(catcher)
}
