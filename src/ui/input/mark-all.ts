// Ctrl+A marks as much of a text as can be seen: the next letter takes the place of what is marked, and nobody is to lose words that they
// don't see.
import type { KeyboardEvent } from 'react'
import { translate } from '../../core/texts/translate.ts'
import { isEditableTarget } from './focus.ts'
import { combinationOf, type Key } from './key-code.ts'
import { tellFull } from './limits.ts'
import { wordsInSight } from './text-height.ts'

/** With AltGr the key types a letter. */
export const asksForAll = (event: Key): boolean => combinationOf(event) === 'Ctrl+KeyA'

/** `from` and `to` are what can be seen. What follows out of sight keeps its distance from the next words. */
export function markInSight(
  field: HTMLTextAreaElement,
  [from, to]: readonly [from: number, to: number],
  mark = (start: number, end: number) => field.setSelectionRange(start, end),
): void {
  const { value } = field
  const goesOn = value.slice(to).trim() !== ''
  mark(from, goesOn ? from + value.slice(from, to).trimEnd().length : value.length)
  // What the field of a pad beside the paper holds shows there.
  const isPart = (goesOn || value.slice(0, from).trim() !== '') && !field.closest('[data-unseen]')
  if (isPart) tellFull(field, translate('지금 보이는 글만 골랐어요.'))
}

export const markAllIn = (field: HTMLTextAreaElement): void => markInSight(field, wordsInSight(field))

/** For a field whose text may be longer than its place. One that only waits for a letter leaves the key to what is picked. */
export function followMarkAll(event: KeyboardEvent): void {
  const { target: area } = event
  const isForText = area instanceof HTMLTextAreaElement && isEditableTarget(area)
  if (event.defaultPrevented || !asksForAll(event) || !isForText) return
  event.preventDefault()
  markAllIn(area)
}
