// How much a field takes: as many characters as its `data-limit` says, and no more lines than its `data-lines`. Of what is typed or pasted
// it keeps as much as fits, and whoever writes is told of the rest.
import {
  charCount,
  cutCharacters,
  linesOf,
  losesWords,
  withoutBlankLines,
  withPlainBreaks,
} from '../../core/base/text.ts'
import { translate } from '../../core/texts/translate.ts'
import { informAt } from '../overlays/inform.ts'
import { isNoted } from '../overlays/note.ts'
import { takeOut } from './composition.ts'
import { showCaret } from './text-height.ts'

type LimitedField = HTMLInputElement | HTMLTextAreaElement

const limited = (target: EventTarget | null) =>
  target instanceof HTMLElement && target.dataset.limit ? (target as LimitedField) : null

const former = new WeakMap<EventTarget, number>()

/** A text may be longer since earlier days. Whoever writes other words in it has as much room as it had, until it fits its limit. */
export const leaveRoomFor = (field: EventTarget, text: string): void => void former.set(field, charCount(text))

function limitOf(field: LimitedField): number {
  const limit = Number(field.dataset.limit ?? Infinity)
  if (charCount(field.value) <= limit) former.delete(field)
  return Math.max(limit, former.get(field) ?? 0)
}

/** With lines as a page breaks them. What came is one step of the field's own undo, as it would be otherwise. */
export function takeWhatFits(event: InputEvent): void {
  const breaks = event.inputType === 'insertLineBreak' ? '\n' : ''
  const came = event.data ?? event.dataTransfer?.getData('text/plain') ?? breaks
  const lines = withPlainBreaks(came)
  if (!came || event.isComposing || (lines === came && !limited(event.target))) return
  const field = event.target as LimitedField
  const { value, selectionStart, selectionEnd } = field
  const before = value.slice(0, selectionStart ?? value.length)
  const rest = before + value.slice(selectionEnd ?? value.length)
  const part = fitLines(cutCharacters(lines, Math.max(0, limitOf(field) - charCount(rest))), before, rest, field)
  if (part === came) return
  event.preventDefault()
  event.stopImmediatePropagation()
  // Letters that were typed right before would be taken back with it, unless the caret has been elsewhere.
  if (selectionStart !== null) {
    field.setSelectionRange(0, 0)
    field.setSelectionRange(selectionStart, selectionEnd)
  }
  if (part) document.execCommand('insertText', false, part)
  if (part) showCaret(field)
  if (!part || losesWords(lines, part)) spill(field, lines.slice(part.length))
}

function fitLines(came: string, before: string, rest: string, { dataset }: LimitedField): string {
  const most = Math.max(1, Number(dataset.lines ?? Infinity) - linesOf(rest).length + 1)
  if (linesOf(came).length <= most) return came
  return linesOf(withoutBlankLines(came, before)).slice(0, most).join('\n')
}

/** What finds no room of the syllable that is being composed. */
export function excessOf({ target, data }: Pick<InputEvent, 'target' | 'data'>): number {
  const field = limited(target)
  return field ? Math.min(charCount(field.value) - limitOf(field), charCount(data ?? '')) : 0
}

/** Judged when it is whole: cut off earlier, the input method would begin it anew. */
export function fitSyllable(event: CompositionEvent): void {
  const excess = excessOf(event)
  if (excess <= 0) return
  const field = event.target as LimitedField
  const part = cutCharacters(event.data, charCount(event.data) - excess)
  const rest = event.data.slice(part.length)
  takeOut(field, rest)
  spill(field, rest)
}

/** For what a script has inserted, of which the browser does not ask before. */
export function cutInserted(event: Pick<InputEvent, 'target' | 'data' | 'isComposing'>): void {
  const excess = event.isComposing ? 0 : excessOf(event)
  if (excess <= 0) return
  const field = event.target as LimitedField
  const end = field.selectionEnd!
  const kept = cutCharacters(event.data!, charCount(event.data!) - excess)
  field.setRangeText('', end - event.data!.length + kept.length, end, 'end')
  tellFull(field)
}

/** What finds no room may go on elsewhere: whoever takes it prevents the default, which is to say that it is left out. */
export const SPILL = 'qm-spill'

function spill(field: Element, detail: string): void {
  if (field.dispatchEvent(new CustomEvent(SPILL, { detail, bubbles: true, cancelable: true }))) tellFull(field)
}

/** Words that were typed, or stood there, are in the text and out of sight. */
export const tellUnseen = (field: Element): void => tellFull(field, translate('글이 길어서 여기에 다 보이지 않아요.'))

/** Whoever types on goes on in the same line. */
export const tellNoLine = (field: Element): void => tellFull(field, translate('여기에는 더 쓸 줄이 없어요.'))

/** Enter in a text that takes no further line. What is typed next goes on in this one, and must not run into the words before it. */
export function refuseLine(field: HTMLTextAreaElement): void {
  const { value, selectionStart, selectionEnd } = field
  const above = value.slice(0, selectionStart)
  // An empty line is free.
  if (/(^|\n)$/.test(above) && /^(\n|$)/.test(value.slice(selectionEnd))) return
  tellNoLine(field)
  if (selectionStart === selectionEnd && /\S$/.test(above)) document.execCommand('insertText', false, ' ')
}

export const cutWords = () => translate('글이 길어서 들어가는 만큼만 적었어요.')

/** About any field that can be seen. */
export const isCutTold = (): boolean => isNoted(cutWords())

/**
 * It is said once for each field, where the person writes, and takes the place of what was said there before. But words that are not written
 * matter more than where the others stand. Whoever closes a form with the next key has not read it yet.
 */
export function tellFull(field: Element, reason = cutWords()): void {
  const isCut = reason === cutWords()
  if (isCut || !isNoted(cutWords(), field)) informAt(field, reason, isCut)
}
