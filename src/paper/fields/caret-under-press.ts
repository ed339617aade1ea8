// Finds the place that a hand means in a text whose lines the browser breaks.
import { graphemesOf } from '../../core/lettering/breaks.ts'
import type { PressedPoint } from '../../ui/input/press.ts'

/** Each letter, without the blanks between them. */
function lettersOf(text: string): { readonly from: number; readonly end: number }[] {
  let end = 0
  return graphemesOf(text).flatMap((letter) => {
    const from = end
    end += letter.length
    return letter.trim() ? [{ from, end }] : []
  })
}

function boxesOf(shown: Element): DOMRect[] {
  const letter = document.createRange()
  const nodes = document.createTreeWalker(shown, NodeFilter.SHOW_TEXT)
  const boxes: DOMRect[] = []
  while (nodes.nextNode())
    for (const { from, end } of lettersOf(nodes.currentNode.nodeValue!)) {
      letter.setStart(nodes.currentNode, from)
      letter.setEnd(nodes.currentNode, end)
      boxes.push(letter.getBoundingClientRect())
    }
  return boxes
}

const middleOf = ({ top, height }: DOMRect) => top + height / 2

/**
 * The places in `text` that a hand means on `shown`, where the same words stand, though their lines may end elsewhere. They are measured now:
 * whoever draws over the words still aims at these when a field has taken their place.
 */
export function placesUnderHand(shown: Element, text: string): (hand: PressedPoint) => number {
  const letters = lettersOf(text)
  const boxes = boxesOf(shown)
  return ({ clientX, clientY }) => {
    const away = (box: DOMRect) => Math.abs(middleOf(box) - clientY)
    const nearest = boxes.reduce((best, box) => (away(box) < away(best) ? box : best), boxes[0]!)
    const rowOf = (box: DOMRect) => Math.round((middleOf(box) - middleOf(nearest)) / nearest.height)
    const next = boxes.findIndex((box) => rowOf(box) > 0 || (rowOf(box) === 0 && box.x + box.width / 2 > clientX))
    // Also where the words are cut.
    if (next < 0) return text.length
    const [before, behind] = [boxes[next - 1], boxes[next]!]
    const isFront =
      !before || rowOf(before) < 0 || (rowOf(behind) === 0 && behind.left - clientX < clientX - before.right)
    return (isFront ? letters[next]?.from : letters[next - 1]?.end) ?? text.length
  }
}

/** Its end where the press is on no letter of it. */
export function caretUnderPress(press: PressedPoint, shown: Element, text: string): number {
  const at = document.caretPositionFromPoint(press.clientX, press.clientY)
  return at && shown.contains(at.offsetNode) ? placesUnderHand(shown, text)(press) : text.length
}
