// Where the caret goes when a press on written text opens its field.

let remembered: { key: string; offset: number } | null = null

export function setCaretOnce(key: string, offset: number): void {
  remembered = { key, offset }
}

/** The remembered place in a text of this length, else its end. It is forgotten right after. */
export function takeCaret(key: string, length: number): number {
  const caret = remembered
  if (caret?.key !== key) return length
  // Not at once: a field that is mounted twice in a row must find the same place.
  queueMicrotask(() => {
    if (remembered === caret) remembered = null
  })
  return Math.min(length, Math.max(0, caret.offset))
}
