// What a person is just in. Whatever is told lies over none of it while there is room elsewhere.
import { isEditableTarget } from '../input/focus.ts'
import { heightOfWords } from '../input/text-height.ts'

export type Sides = Pick<DOMRect, 'left' | 'right' | 'top' | 'bottom'>

export const covers =
  (place: Sides) =>
  (each: Sides): boolean =>
    each.left < place.right && each.right > place.left && each.top < place.bottom && each.bottom > place.top

const PANELS = ['dialog', 'alertdialog', 'toolbar', 'alert'].map((role) => `[role="${role}"], `).join('') + '.sh-update'

/** Whoever has pressed hours last goes on there. */
let painted: Element | null = null

export function followPainting(): () => void {
  const onPress = ({ target }: Event) => void (painted = (target as Element).closest?.('[data-timetable]') ?? null)
  addEventListener('pointerdown', onPress, true)
  return () => removeEventListener('pointerdown', onPress, true)
}

/** Forms, tools and questions over the page, and the hours that are painted, but for what `own` lies in or holds. */
export const openPanels = (own: Element | null): Element[] =>
  [...document.querySelectorAll(PANELS), ...(painted ? [painted] : [])].filter(
    (panel) => !own?.contains(panel) && !panel.contains(own) && !panel.closest('[inert]') && panel.checkVisibility(),
  )

/** Wider things to press have words, or nobody sees them. */
const WIDEST_SIGN = 48

/** Lower letters are those of a page in miniature, which nobody reads. */
const LOWEST_WORDS = 9

/** What is read or pressed in a place. */
export function wordsIn(place: Element): Sides[] {
  const boxesOf = (selector: string) =>
    [...place.querySelectorAll(selector)].map((each) => each.getBoundingClientRect())
  const signs = boxesOf('button, [role="button"], [role="checkbox"]').filter(({ width }) => width <= WIDEST_SIGN)
  const lines = linesIn(place).filter(({ height }) => height >= LOWEST_WORDS)
  // Each is looked at for many places, and the browser's own answer slowly.
  return [...signs, ...boxesOf('input, textarea'), ...lines].map(({ left, right, top, bottom }) => ({
    left,
    right,
    top,
    bottom,
  }))
}

/** Of every text, or of those in elements that count. */
export function linesIn(place: Element, counts: (holder: Element) => boolean = () => true): DOMRect[] {
  const texts = document.createTreeWalker(place, NodeFilter.SHOW_TEXT)
  const range = document.createRange()
  const lines: DOMRect[] = []
  while (texts.nextNode()) {
    const { nodeValue, parentElement } = texts.currentNode
    if (!nodeValue!.trim() || !counts(parentElement!)) continue
    range.selectNodeContents(texts.currentNode)
    lines.push(...range.getClientRects())
  }
  return lines
}

/** A diary is written in a field that nobody sees. */
export const seenField = (field: Element): Element =>
  field.clientWidth <= 2 ? (document.querySelector('[data-caret]') ?? field) : field

/** What is written on: a line, a pad, or of a text that fills the page the line of the caret, with the one above it and the one below. */
export function writtenPart(): Sides[] {
  const field = document.activeElement
  if (!isEditableTarget(field)) return []
  const seen = seenField(field!)
  const box = seen.getBoundingClientRect()
  const rows = seen !== field && document.querySelector('[data-being-written]')?.getBoundingClientRect()
  if (rows)
    return [
      { left: rows.left, right: rows.right, top: box.top - 1.5 * box.height, bottom: box.bottom + 1.5 * box.height },
    ]
  if (!(field instanceof HTMLTextAreaElement) || box.height < innerHeight / 2) return [box]
  const [line, down] = ['', field.value.slice(0, field.selectionEnd)].map((words) => heightOfWords(field, words))
  const scale = box.height / field.offsetHeight
  const caret = box.top + (down! - field.scrollTop) * scale
  const { left, right, top, bottom } = box
  const [highest, lowest] = [caret - 2 * line! * scale, caret + line! * scale]
  return [{ left, right, top: Math.max(top, highest), bottom: Math.min(bottom, lowest) }]
}
