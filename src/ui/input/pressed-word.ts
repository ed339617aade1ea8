// A double press chooses the word that its first press has met, so that the next letters take its place. The first one may have opened the text
// for writing, and by the second its lines break elsewhere. The browser would also take the blank for whoever presses the last letter of a word.
import type { Point } from '../../core/base/rect.ts'
import { wordAround } from '../../core/lettering/caret.ts'
import { movedBeyond } from '../../core/timetable/strokes.ts'
import { isEditableTarget } from './focus.ts'

type Field = HTMLInputElement | HTMLTextAreaElement

/** Where the presses before this one have put the caret. */
let met: { readonly field: Field; readonly at: number; readonly hand: Point } | null = null

const RESTS_PX = 6

const pointOf = ({ clientX: x, clientY: y }: MouseEvent): Point => ({ x, y })

function noteCaret(press: PointerEvent): void {
  const field = document.activeElement as Field
  const isText = isEditableTarget(field) && 'selectionStart' in field && field.type.startsWith('text')
  const at = isText && field.selectionStart === field.selectionEnd ? field.selectionStart : null
  met = at === null ? null : { field, at, hand: pointOf(press) }
}

/** No letter lies under the hand, but the last one of the line before it. */
function isBehindWords({ clientX, clientY }: MouseEvent, field: Field, at: number): boolean {
  const letter = parseFloat(getComputedStyle(field).fontSize) / 2
  const before = document.caretPositionFromPoint(clientX - letter, clientY)
  return before?.offsetNode === field && before.offset === at
}

function chooseWord(event: MouseEvent): void {
  // A drag has chosen more.
  if (!met || event.target !== met.field || event.shiftKey || movedBeyond(met.hand, pointOf(event), RESTS_PX)) return
  const { field, at } = met
  const [start, end] = wordAround(field.value, at)
  const chosen = field.value.slice(field.selectionStart!, field.selectionEnd!)
  if (start < end && !(at === end && isBehindWords(event, field, at))) field.setSelectionRange(start, end)
  // Nobody means to glue two words or lines together.
  else if (start < end || !chosen.trim()) field.setSelectionRange(at, at)
}

/** Before anything answers a press. */
export function followDoublePresses(): void {
  addEventListener('pointerdown', noteCaret, true)
  addEventListener('dblclick', chooseWord, true)
}
