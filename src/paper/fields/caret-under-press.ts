// Finds the place that a press means in a text whose lines the browser breaks.

/**
 * The place in `text` that a press on `shown` means, where the same words stand, though their lines may end elsewhere. Its end where they are
 * cut or no letter lies there.
 */
export function caretUnderPress(press: { clientX: number; clientY: number }, shown: Element, text: string): number {
  const at = document.caretPositionFromPoint(press.clientX, press.clientY)
  if (!at || !shown.contains(at.offsetNode)) return text.length
  const [before, behind] = [document.createRange(), document.createRange()]
  for (const range of [before, behind]) range.selectNodeContents(shown)
  before.setEnd(at.offsetNode, at.offset)
  behind.setStart(at.offsetNode, at.offset)
  const pressed = before.toString()
  const words = pressed.replace(/\s/g, '').length
  // In front of a word, and not behind the one before it, unless that ends its row.
  const next = [...behind.getClientRects()].find(({ width }) => width > 0)
  const isFront = /\s$/.test(pressed) && !(next && next.top > press.clientY)
  return new RegExp(`^(?:\\s*\\S){${words}}${isFront ? '\\s*' : ''}`).exec(text)?.[0].length ?? text.length
}
