// How far down the words of a text field reach.
import { largestWhere } from '../../core/base/numbers.ts'

/** As if these words stood alone in it, with the room above them. */
export function heightOfWords(area: HTMLTextAreaElement, words: string): number {
  // Made lower itself, it would scroll what it lies in.
  const copy = area.cloneNode() as HTMLTextAreaElement
  copy.value = words
  copy.style.cssText += `;position:absolute;visibility:hidden;width:${area.offsetWidth}px;height:0;min-height:0;padding-bottom:0`
  area.after(copy)
  const height = copy.scrollHeight
  copy.remove()
  return height
}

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
export function showCaret(area: HTMLTextAreaElement): void {
  if (getComputedStyle(area).overflowY === 'hidden' || area.scrollHeight <= area.clientHeight) return
  const bottom = heightOfWords(area, area.value.slice(0, area.selectionEnd))
  area.scrollTop = Math.max(area.scrollTop, bottom - area.clientHeight)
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
