// Types for somebody whose keys came when the page could not answer them.
import { flushSync } from 'react-dom'
import { focusables, FOR_PRESS, isEditableTarget, TYPED_AHEAD } from './focus.ts'

type Key = Pick<KeyboardEvent, 'key' | 'code' | 'keyCode' | 'shiftKey'> &
  Partial<Pick<KeyboardEvent, 'ctrlKey' | 'metaKey'>>

const ENTER: Key = { key: 'Enter', code: 'Enter', keyCode: 13, shiftKey: false }

const TAB: Key = { key: 'Tab', code: 'Tab', keyCode: 9, shiftKey: false }

/** What nobody answers does what the browser would. The page shows the answer at once. */
export function pressKey(target: Element, pressed: Key = ENTER): void {
  const { key, code, keyCode, shiftKey, ctrlKey = false, metaKey = false } = pressed
  const keys = { key, code, keyCode, shiftKey, ctrlKey, metaKey }
  const event = new KeyboardEvent('keydown', { ...keys, bubbles: true, cancelable: true })
  if (!flushSync(() => target.dispatchEvent(event)) || ctrlKey || metaKey) return
  const way = { ArrowUp: 'backward', ArrowDown: 'forward' }[key]
  if (way) getSelection()!.modify(shiftKey ? 'extend' : 'move', way, 'line')
  else if (key === 'Tab') focusBeside(target, shiftKey ? -1 : 1)
  else if (key === 'Enter' && target instanceof HTMLInputElement) target.form?.requestSubmit()
  else if (key === 'Enter' || key.length === 1) insert(key === 'Enter' ? '\n' : key)
}

function focusBeside(target: Element, way: -1 | 1): void {
  const all: readonly Element[] = focusables(document.body)
  ;(all[all.indexOf(target) + way] as HTMLElement | undefined)?.focus()
}

const insert = (text: string) => flushSync(() => document.execCommand('insertText', false, text))

/** Whether there is a field that is meant to have the letters. */
export const takesLetters = (field = document.activeElement): field is HTMLElement =>
  isEditableTarget(field) && field!.getAttribute(TYPED_AHEAD) !== FOR_PRESS

/** Where the keys are now. A line break was an Enter, which may lead to another field. */
export function typeWords(words: string): void {
  for (const [at, line] of words.split('\n').entries()) {
    if (at > 0 && takesLetters()) pressKey(document.activeElement!)
    if (line && takesLetters()) insert(line)
  }
}

/** Stands behind the letters that it ended. Nobody types it. */
export const KEPT_ESCAPE = '\u{e001b}'

const ESCAPE: Key = { key: 'Escape', code: 'Escape', keyCode: 27, shiftKey: false }

export const hasLetters = (words: string): boolean => words !== '' && words !== KEPT_ESCAPE

/** What was typed before its field was there. A tab was that key. */
export function typeKept(words: string): void {
  for (const [at, part] of words.replace(KEPT_ESCAPE, '').split('\t').entries()) {
    if (at > 0 && takesLetters()) pressKey(document.activeElement!, TAB)
    typeWords(part)
  }
  if (words.endsWith(KEPT_ESCAPE)) pressKey(document.activeElement ?? document.body, ESCAPE)
}
