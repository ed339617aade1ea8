// Where on the screen the line lies that is being written, and when to look for it again.
import { clamp } from '../../core/base/numbers.ts'
import type { Rect } from '../../core/base/rect.ts'
import { diaryEditStore } from '../../paper/diary/edit-store.ts'
import { shownPartEvents } from '../../paper/diary/shown-parts.ts'
import { isEditableTarget } from '../../ui/input/focus.ts'

const WRAPPING =
  'box-sizing width padding border-width border-style font-family font-size font-style font-weight font-kerning font-feature-settings letter-spacing word-spacing line-height text-align text-indent tab-size word-break overflow-wrap'

/** What is being written in on the paper. The field of a diary lies outside of it, and shows its caret there. */
export function writtenOn(paper: Element): Element | null {
  const field = document.activeElement
  if (!field || !isEditableTarget(field)) return null
  if (paper.contains(field)) return field
  return field.matches('.diary-field') ? paper.querySelector('.diary-caret, .diary-selection') : null
}

/** Letters smaller than this on the screen are brought closer, until they are of the other size. */
const LETTERS = { legible: 12, near: 16 }

/** How many times closer a field must come before its letters can be read; null when they can. */
export function closerToWrite(field: Element): number | null {
  if (!(field instanceof HTMLElement) || field.offsetWidth === 0) return null
  const shown = field.getBoundingClientRect().width / field.offsetWidth
  const letters = Number.parseFloat(getComputedStyle(field).fontSize) * shown
  return letters < LETTERS.legible ? LETTERS.near / letters : null
}

/** The caret on the screen, as wide as its line is high, found by laying the text before it out once more. */
export function caretRectOf(field: Element, shown: Rect): Rect | null {
  if (!(field instanceof HTMLTextAreaElement) || field.offsetWidth === 0) return null
  const look = getComputedStyle(field)
  const line = Number.parseFloat(look.lineHeight)
  if (!(line > 0)) return null
  const mirror = document.createElement('div')
  for (const name of WRAPPING.split(' ')) mirror.style.setProperty(name, look.getPropertyValue(name))
  Object.assign(mirror.style, { position: 'fixed', left: '-99999px', top: '0', whiteSpace: 'pre-wrap' })
  const marker = document.createElement('span')
  marker.append('\u200b')
  mirror.append(field.value.slice(0, field.selectionEnd), marker)
  document.body.append(mirror)
  const top = marker.offsetTop + (marker.offsetHeight - line) / 2 - field.scrollTop
  const left = marker.offsetLeft - field.scrollLeft
  mirror.remove()
  const scale = shown.height / field.offsetHeight
  const at = (start: number, offset: number, size: number) => start + clamp(offset, 0, size - line) * scale
  const [x, y] = [at(shown.x, left, field.offsetWidth), at(shown.y, top, field.offsetHeight)]
  return { x, y, width: line * scale, height: line * scale }
}

/** Where the room for what is written ends: above a diary's question about its second page, if it is asked, or else at `end`. */
export function writingEnd(end: number): number {
  const asked = document.querySelector<HTMLElement>('.diary-ask-place > [data-diary-ask]')
  return asked ? Math.min(end, asked.parentElement!.offsetTop - asked.offsetHeight) : end
}

/** Looks once a frame at most, after each key, press and step of the caret, and whenever `soon` asks for it. */
export function followWriting(look: () => void): { soon: () => void; stop: () => void } {
  let frame = 0
  const soon = () => {
    cancelAnimationFrame(frame)
    frame = requestAnimationFrame(look)
  }
  const listeners = new AbortController()
  for (const name of ['focusin', 'focusout', 'input', 'selectionchange'])
    document.addEventListener(name, soon, { capture: true, signal: listeners.signal })
  const stops = [
    diaryEditStore.subscribe(({ ask }, before) => ask !== before.ask && soon()),
    // The caret of a diary goes along to its other page without a key.
    shownPartEvents.on(soon),
  ]
  return {
    soon,
    stop() {
      cancelAnimationFrame(frame)
      for (const each of stops) each()
      listeners.abort()
    },
  }
}
