// Korean, Japanese and Chinese text is composed from several keys. While that goes on, Enter and Escape
// belong to the input method and not to the field.

interface KeyLike {
  readonly key?: string
  readonly keyCode?: number
  readonly isComposing?: boolean
  readonly nativeEvent?: { readonly isComposing?: boolean; readonly keyCode?: number }
}

/** It has taken the key. Any other is the person's, also in mid-syllable. */
export const isInputMethods = (event: KeyLike): boolean => event.keyCode === 229 || event.nativeEvent?.keyCode === 229

export const isComposing = (event: KeyLike): boolean =>
  Boolean(event.isComposing || event.nativeEvent?.isComposing) || isInputMethods(event)

export const isEnterKey = (event: KeyLike) => event.key === 'Enter' && !isComposing(event)

export const isEscapeKey = (event: KeyLike) => event.key === 'Escape' && !isComposing(event)

/** What an input method has not put in yet. */
export const syllable = { isOpen: false }

/** It stays as far as it is. The input method begins anew. */
export function endSyllable(field: HTMLElement): void {
  field.blur()
  field.focus({ preventScroll: true })
}

/** Of what stands right before the caret. The browser's own undo would take more: it joins a syllable with what was pasted before it. */
export function takeOut(field: HTMLInputElement | HTMLTextAreaElement, { length }: string): void {
  const end = field.selectionEnd!
  field.setSelectionRange(end - length, end)
  document.execCommand('delete')
}
