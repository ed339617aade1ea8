// Finds the place that a press means in a text whose lines the browser breaks.

/**
 * The place in `text` that a press on `shown` means, where the same words stand, though their lines may end elsewhere. Its end where they are
 * cut or no letter lies there.
 */
export function caretUnderPress(press: { clientX: number; clientY: number }, shown: Element, text: string): number {
  const at = document.caretPositionFromPoint(press.clientX, press.clientY)
  if (!at || !shown.contains(at.offsetNode)) return text.length
  const before = document.createRange()
  before.setStart(shown, 0)
  before.setEnd(at.offsetNode, at.offset)
  const pressed = before.toString()
  const words = pressed.replace(/\s/g, '').length
  // In front of a word, and not behind the one before it.
  const behind = new RegExp(`^(?:\\s*\\S){${words}}${/\s$/.test(pressed) ? '\\s*' : ''}`).exec(text)
  return behind ? behind[0].length : text.length
}
