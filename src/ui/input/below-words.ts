// Whoever goes below the words of a text, by a press or by Down, means a line of its own there.
import type { KeyboardEvent, MouseEvent } from 'react'
import { beginBelow, beginNext } from '../state/editing.ts'
import { pressKey } from './keyboard.ts'
import { heightOfWords } from './text-height.ts'

const DOWN = { key: 'ArrowDown', code: 'ArrowDown', keyCode: 40, shiftKey: false }

/** For a field that takes any number of lines, of which it draws none itself: the next one comes with its first letter. */
export function followBelow(event: KeyboardEvent | MouseEvent): void {
  const area = event.target as HTMLTextAreaElement
  const isBelow =
    'key' in event
      ? event.key === 'ArrowDown' && area.selectionStart === area.value.length
      : event.button === 0 && event.nativeEvent.offsetY > heightOfWords(area, area.value) - area.scrollTop
  if (isBelow && !('lines' in area.dataset)) beginBelow(area)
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
