// A text field that lies exactly over the handwriting it edits: how it looks, where its caret starts, and when it is left.
import { type CSSProperties, type RefObject, useLayoutEffect } from 'react'
import { PAPER_INK } from '../../core/page/colours.ts'
import { editStore, endEditIf, isForOwnWords, useEditEndsWithField, writeIn, writing } from '../../ui/state/editing.ts'
import { putCaret } from '../../ui/input/text-height.ts'
import type { TextField } from './key-machine.ts'

/** Nothing of a field shows but its writing and caret. */
export const BARE_FIELD: CSSProperties = {
  margin: 0,
  padding: 0,
  border: 0,
  outline: 0,
  resize: 'none',
  overflow: 'hidden',
  background: 'transparent',
}

export const FIELD_STYLE: CSSProperties = {
  ...BARE_FIELD,
  position: 'absolute',
  color: PAPER_INK.text,
  caretColor: PAPER_INK.text,
  whiteSpace: 'pre-wrap',
  // As the writing breaks on paper.
  wordBreak: 'normal',
  overflowWrap: 'anywhere',
  zIndex: 5,
}

const onWindows = typeof navigator !== 'undefined' && /windows/i.test(navigator.userAgent)

/** Without scrolling; a field that knows no selection keeps its own. */
export function focusField(field: TextField, caret?: number, end = caret): void {
  const came = document.activeElement !== field
  if (came) field.focus({ preventScroll: true })
  if (caret !== undefined) select(field, caret, end!)
  if (came && onWindows) refreshFieldIme(field)
}

function select(field: TextField, start: number | null, end: number | null): void {
  try {
    putCaret(field, start, end)
  } catch {
    // Fields for dates and numbers have no selection.
  }
}

/** The input method of Windows notices a field only when it becomes writable: without this the first syllable falls apart. */
export function refreshFieldIme(field: TextField): void {
  const focused = () => field.isConnected && document.activeElement === field
  setTimeout(() => {
    if (!focused() || field.readOnly || writing.composing) return
    const { selectionStart, selectionEnd } = field
    field.readOnly = true
    requestAnimationFrame(() =>
      requestAnimationFrame(() => {
        field.readOnly = false
        if (focused()) select(field, selectionStart, selectionEnd)
      }),
    )
  })
}

/**
 * Focuses a field when it appears, with the caret where the press was. The answer is its blur handler: leaving the field ends the edit.
 */
export function useFieldFocus(field: RefObject<TextField | null>, fieldKey: string): () => void {
  useLayoutEffect(() => {
    const own = field.current
    if (!own) return
    if (writing.field !== own) writeIn(own, own.value)
    const { caret } = writing
    const { length } = own.value
    const chosen = caret === 'all' ? ([0, length] as const) : typeof caret === 'object' ? caret : null
    focusField(own, ...(chosen ?? ([typeof caret === 'number' ? caret : length] as const)))
    // If it is only drawn anew, the writing goes on at the same place.
    return () => {
      const isBegun = writing.typed !== null || !isForOwnWords()
      if (editStore.getState().key === fieldKey && isBegun) writing.caret = own.selectionEnd
    }
  }, [field, fieldKey])
  useEditEndsWithField(fieldKey)
  return () =>
    void setTimeout(() => {
      // A field that is gone may have been mounted anew: then the edit goes on there.
      if (field.current?.isConnected && document.activeElement !== field.current) endEditIf(fieldKey)
    })
}

/** A field grows by whole lines up to its largest height and scrolls from there on. */
export function fieldHeight(
  content: number,
  least: number,
  line: number,
  most = least,
): { readonly height: number; readonly scrolls: boolean } {
  if (content <= least + 1 || line <= 0) return { height: least, scrolls: false }
  const wanted = Math.ceil((content - 1) / line) * line
  const limit = Math.max(least, most)
  return wanted <= limit + 0.5 ? { height: wanted, scrolls: false } : { height: limit, scrolls: true }
}
