// Where the caret goes when a press on written text opens its field, or a key leads there.

let remembered: { key: string; offset: number; whole?: boolean } | null = null

export function setCaretOnce(key: string, offset: number): void {
  remembered = { key, offset }
}

/** For a field that goes away while it is written: if it is only drawn anew, the writing goes on at the same place. */
export function keepCaret(key: string, offset: number): void {
  const caret = (remembered = { key, offset })
  queueMicrotask(() => {
    if (remembered === caret) remembered = null
  })
}

/** For a text that is typed over, not typed on: all of it is selected. */
export const selectOnce = (key: string): void => void (remembered = { key, offset: 0, whole: true })

/** The remembered selection in a text of this length, else its end. It is forgotten right after. */
export function takeCaret(key: string, length: number): readonly [start: number, end: number] {
  const caret = remembered
  if (caret?.key !== key) return [length, length]
  // Not at once: a field that is mounted twice in a row must find the same place.
  queueMicrotask(() => {
    if (remembered === caret) remembered = null
  })
  const start = Math.min(length, Math.max(0, caret.offset))
  return [start, caret.whole ? length : start]
}
