// Who asks for something new to write on types at once. Until its field is there, one that nobody sees takes the keys, with the
// syllables that an input method composes, and hands the words over.
import { isEditableTarget } from './focus.ts'

/** Nothing that was asked for takes longer, unless it does not come. */
const LONGEST_MS = 3000

let waiting: { readonly field: HTMLTextAreaElement; readonly end: () => void } | null = null

export const typesAhead = (): boolean => waiting !== null

/** `gaveUp` hears that no field has come. */
export function typeAhead(gaveUp: () => void = () => {}): void {
  takeTypedAhead()
  const field = document.createElement('textarea')
  field.style.cssText = 'position: fixed; top: 0; left: 0; width: 1px; height: 1px; opacity: 0; pointer-events: none'
  field.ariaHidden = 'true'
  field.tabIndex = -1
  document.body.append(field)
  field.focus({ preventScroll: true })

  const listening = new AbortController()
  const { signal } = listening
  const timer = setTimeout(() => {
    takeTypedAhead()
    gaveUp()
  }, LONGEST_MS)
  const end = () => {
    clearTimeout(timer)
    listening.abort()
    field.remove()
  }
  waiting = { field, end }
  const onFocus = ({ target }: FocusEvent) => {
    if (target === field || !isEditableTarget(target)) return
    const words = takeTypedAhead()
    // Its own view has to have the field first.
    if (words) queueMicrotask(() => document.execCommand('insertText', false, words))
  }
  addEventListener('focusin', onFocus, { signal })
  addEventListener('pointerdown', takeTypedAhead, { capture: true, signal })
}

/** For a field in another window. */
export function takeTypedAhead(): string {
  const words = waiting?.field.value ?? ''
  waiting?.end()
  waiting = null
  return words
}
