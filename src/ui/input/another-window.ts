// Another window in front is no end of writing: its person comes back to the same word. The field keeps its caret, and nobody hears that it has
// lost the focus, so that nothing is taken, closed or selected by it. What is typed is saved meanwhile like after any pause.
import { isEditableTarget } from './focus.ts'

/** It has the caret while another window is in front. */
let kept: EventTarget | null = null

function hear(event: FocusEvent): void {
  const { type, target } = event
  if (target === window) return type === 'focus' ? tellIfLeft() : undefined
  if (type === 'blur' || type === 'focusout') {
    const isLeft = target !== document.activeElement || document.hasFocus()
    kept = isLeft || !isEditableTarget(target) ? null : target
  }
  if (target !== kept) return
  event.stopImmediatePropagation()
  if (type === 'focusin') kept = null
}

/** The browser tells of nothing that happens to the focus while the window has none. */
function tellIfLeft(): void {
  const left = kept
  if (!left || left === document.activeElement) return
  left.dispatchEvent(new FocusEvent('blur'))
  left.dispatchEvent(new FocusEvent('focusout', { bubbles: true }))
}

/** Heard before anything else that follows the focus. */
export function keepFieldBehindWindow(): void {
  for (const type of ['blur', 'focusout', 'focus', 'focusin'] as const) addEventListener(type, hear, true)
}
