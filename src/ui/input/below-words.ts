// Whoever goes below or above the words of a text means no part of them: what is written next stands apart.
import type { KeyboardEvent, MouseEvent } from 'react'
import { beginBelow, beginNext } from '../state/editing.ts'
import { isComposing } from './composition.ts'
import { pressKey } from './keyboard.ts'
import { heightOfWords, isOnTopLine } from './text-height.ts'

const DOWN = { key: 'ArrowDown', code: 'ArrowDown', keyCode: 40, shiftKey: false }

/** For a field that takes any number of lines, of which it draws none itself: the next one comes with its first letter. */
export function followBelow({ target, button, nativeEvent }: MouseEvent): void {
  const area = target as HTMLTextAreaElement
  const isBelow = button === 0 && nativeEvent.offsetY > heightOfWords(area, area.value) - area.scrollTop
  if (isBelow && !('lines' in area.dataset)) beginBelow(area)
}

/**
 * Up in the topmost line of a list or a text leads nowhere. The browser would put the caret in front of its words, and the next ones there.
 */
export function stayOnTop(event: KeyboardEvent): void {
  const isPlain = !event.shiftKey && !event.ctrlKey && !event.altKey && !event.metaKey
  if (event.key !== 'ArrowUp' || !isPlain || event.defaultPrevented || isComposing(event)) return
  if (isOnTopLine(event.target as HTMLTextAreaElement)) event.preventDefault()
}

function writtenField(): HTMLTextAreaElement | null {
  const field = document.activeElement
  return field instanceof HTMLTextAreaElement && !field.matches('.kit-line') ? field : null
}

/** For what lies around the field that is written, and leaves it the keys: a press under it does what Down does at the end of the words. */
export function pressBelowField({ clientY }: Pick<MouseEvent, 'clientY'>): void {
  const field = writtenField()
  if (!field || clientY < field.getBoundingClientRect().bottom) return
  field.setSelectionRange(field.value.length, field.value.length)
  pressKey(field, DOWN)
}

/** For the head of a pad that is being written, where no word is meant. */
export function pressHead(): void {
  const field = writtenField()
  if (field) beginNext(field)
}
