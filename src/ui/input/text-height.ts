// How far the words of a text field reach, and where its caret stands among them.
import { largestWhere } from '../../core/base/numbers.ts'

type WrittenField = HTMLInputElement | HTMLTextAreaElement

function sizeOfWords(area: WrittenField, words: string, room: number) {
  // Made smaller itself, it would scroll what it lies in.
  const copy = area.cloneNode() as WrittenField
  copy.value = words
  copy.style.cssText += `;position:absolute;visibility:hidden;width:${room}px;height:0;min-height:0;padding-bottom:0`
  area.after(copy)
  const { scrollWidth: width, scrollHeight: height } = copy
  copy.remove()
  return { width, height }
}

/** As if these words stood alone in it, with the room above them. */
export const heightOfWords = (area: WrittenField, words: string): number =>
  sizeOfWords(area, words, area.offsetWidth).height

/** Whether the caret stands in the first line, also of one that wraps. */
export function isOnTopLine(area: HTMLTextAreaElement): boolean {
  const before = area.value.slice(0, area.selectionStart)
  // Tall letters reach beyond their line.
  return !before.includes('\n') && heightOfWords(area, before) < 1.5 * heightOfWords(area, '')
}

/** Whether the caret stands in the last line, also of one that wraps. */
export function isOnBottomLine(area: HTMLTextAreaElement): boolean {
  const { value, selectionEnd } = area
  const below = heightOfWords(area, value) - heightOfWords(area, value.slice(0, selectionEnd))
  return !value.slice(selectionEnd).includes('\n') && below < 0.5 * heightOfWords(area, '')
}

/** The browser scrolls only to what the person has put in, not to what a script has. */
export function showCaret(area: WrittenField): void {
  const { scrollWidth, clientWidth, scrollHeight, clientHeight, selectionEnd } = area
  const before = area.value.slice(0, selectionEnd ?? 0)
  if (scrollWidth > clientWidth) {
    const right = sizeOfWords(area, before, 0).width
    area.scrollLeft = Math.min(right, Math.max(area.scrollLeft, right - clientWidth))
  }
  if (scrollHeight <= clientHeight) return
  const { lineHeight, paddingTop } = getComputedStyle(area)
  const least = heightOfWords(area, '')
  // Tall letters reach beyond their line, which is no reason to scroll.
  const row = parseFloat(lineHeight) + parseFloat(paddingTop) || least
  const top = heightOfWords(area, before) - least
  area.scrollTop = Math.min(top, Math.max(area.scrollTop, top + row - clientHeight))
}

/** Whoever types or rubs out next sees where: a text may be longer than what shows of it. */
export function putCaret(field: WrittenField, at: number | null, end = at): void {
  field.setSelectionRange(at, end)
  // Whatever opens the field gives it its size first.
  queueMicrotask(() => field.isConnected && showCaret(field))
}

/** Where the words begin and end that show in a field whose text may be longer than its place. */
export function wordsInSight(area: HTMLTextAreaElement): readonly [from: number, to: number] {
  const { value, scrollTop, scrollHeight, clientHeight, clientWidth } = area
  if (scrollHeight <= clientHeight) return [0, value.length]
  // A field tells of no line where it stands.
  const copy = document.createElement('div')
  const look = getComputedStyle(area)
  for (const name of look) copy.style.setProperty(name, look.getPropertyValue(name))
  copy.style.cssText += `;position:fixed;top:0;left:0;transform:none;visibility:hidden;transition:none;box-sizing:border-box;border:0;height:auto;min-height:0;max-height:none;width:${clientWidth}px`
  copy.textContent = value
  document.body.append(copy)
  const letter = document.createRange()
  const countAbove = (edge: number) =>
    largestWhere(value.length, (count) => {
      letter.setStart(copy.firstChild!, count - 1)
      letter.setEnd(copy.firstChild!, count)
      const { top, bottom } = letter.getBoundingClientRect()
      return (top + bottom) / 2 < edge
    })
  const seen = [countAbove(scrollTop), countAbove(scrollTop + clientHeight)] as const
  copy.remove()
  return seen
}
