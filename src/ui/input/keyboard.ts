// Types for somebody whose keys came when the page could not answer them.
import { flushSync } from 'react-dom'
import { focusables, isEditableTarget, TYPED_AHEAD } from './focus.ts'
import { keyCodeOf, undoKeyOf } from './key-code.ts'

type Key = Pick<KeyboardEvent, 'key' | 'code' | 'keyCode' | 'shiftKey'> &
  Partial<Pick<KeyboardEvent, 'ctrlKey' | 'metaKey'>>

const ENTER: Key = { key: 'Enter', code: 'Enter', keyCode: 13, shiftKey: false }

const TAB: Key = { key: 'Tab', code: 'Tab', keyCode: 9, shiftKey: false }

/** Which way these keys go in a text, how far, and how far with Ctrl. */
const STEPS: Readonly<Record<string, readonly [way: 'backward' | 'forward', by: string, byWithCtrl: string]>> = {
  ArrowLeft: ['backward', 'character', 'word'],
  ArrowRight: ['forward', 'character', 'word'],
  ArrowUp: ['backward', 'line', 'paragraph'],
  ArrowDown: ['forward', 'line', 'paragraph'],
  Home: ['backward', 'lineboundary', 'documentboundary'],
  End: ['forward', 'lineboundary', 'documentboundary'],
  Backspace: ['backward', 'character', 'word'],
  Delete: ['forward', 'character', 'word'],
}

const DELETES: Readonly<Record<string, string>> = { Backspace: 'delete', Delete: 'forwardDelete' }

const marksAll = (key: Key): boolean => (key.ctrlKey || key.metaKey || false) && keyCodeOf(key) === 'KeyA'

/** What nobody answers does what the browser would. The page shows the answer at once. */
export function pressKey(target: Element, pressed: Key = ENTER): void {
  const { key, code, keyCode, shiftKey, ctrlKey = false, metaKey = false } = pressed
  const keys = { key, code, keyCode, shiftKey, ctrlKey, metaKey }
  const event = new KeyboardEvent('keydown', { ...keys, bubbles: true, cancelable: true })
  if (!flushSync(() => target.dispatchEvent(event))) return
  if (key in STEPS) step(pressed)
  else if (marksAll(pressed)) document.execCommand('selectAll')
  else if (ctrlKey || metaKey) takeBack(target, undoKeyOf({ ...keys, altKey: false }))
  else if (key === 'Tab') focusBeside(target, shiftKey ? -1 : 1)
  else if (key === 'Enter' && target instanceof HTMLInputElement) target.form?.requestSubmit()
  else if (key === 'Enter' || key.length === 1) insert(key === 'Enter' ? '\n' : key)
}

/** For whoever listens to keys: the letter itself stands in the field already. */
export function pressTyped(typed: Key): void {
  const press = { key: 'Process', code: keyCodeOf(typed), keyCode: 229, shiftKey: typed.shiftKey }
  const field = document.activeElement ?? document.body
  field.dispatchEvent(new KeyboardEvent('keydown', { ...press, bubbles: true, cancelable: true }))
}

/** The browser's own steps, where the page has none for that field. */
function takeBack(target: Element, way: 'undo' | 'redo' | null): void {
  const inputType = way === 'undo' ? 'historyUndo' : 'historyRedo'
  const asks = () => target.dispatchEvent(new InputEvent('beforeinput', { inputType, bubbles: true, cancelable: true }))
  if (way && asks()) document.execCommand(way)
}

function step({ key, shiftKey, ctrlKey }: Key): void {
  const [way, by, byWithCtrl] = STEPS[key]!
  const selection = getSelection()!
  const deletes = DELETES[key]
  if (!deletes) selection.modify(shiftKey ? 'extend' : 'move', way, ctrlKey ? byWithCtrl : by)
  else if (ctrlKey && !selection.toString()) selection.modify('extend', way, byWithCtrl)
  if (deletes) flushSync(() => document.execCommand(deletes))
}

function focusBeside(target: Element, way: -1 | 1): void {
  const all: readonly Element[] = focusables(document.body)
  ;(all[all.indexOf(target) + way] as HTMLElement | undefined)?.focus()
}

const insert = (text: string) => flushSync(() => document.execCommand('insertText', false, text))

/** Whether there is a field that is meant to have the letters. */
export const takesLetters = (field = document.activeElement): field is HTMLElement =>
  isEditableTarget(field) && !field!.getAttribute(TYPED_AHEAD)

/** Where the keys are now. A line break was an Enter, which may lead to another field. */
export function typeWords(words: string): void {
  for (const [at, line] of words.split('\n').entries()) {
    if (at > 0 && takesLetters()) pressKey(document.activeElement!)
    if (line && takesLetters()) insert(line)
  }
}

/** Whether it edits a text, goes about in it or leaves it. Letters and Enter write. */
export const isEditingKey = (event: KeyboardEvent): boolean =>
  !event.altKey && (event.key in STEPS || event.key === 'Escape' || marksAll(event))

/** As from the clipboard: a list goes down the lines, and an address becomes a link. */
export function pasteWords(text: string, field: EventTarget = document.activeElement ?? document.body): void {
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/plain', text)
  const isLeft = field.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  if (isLeft) insert(text)
}

/** Keys and pasted words that wait for a field stand among its letters, each as a character that nobody types or sees. */
const [FIRST, MOST] = [0xe0200, 0xe00]
export const KEPT_KEY = /[\t\u{e0200}-\u{e0fff}]/u
const kept: (Key | string)[] = []
let count = 0

function keep(what: Key | string): string {
  const at = count++ % MOST
  kept[at] = what
  return String.fromCodePoint(FIRST + at)
}

export const keepKey = ({ key, code, keyCode, shiftKey, ctrlKey, metaKey }: Key): string =>
  keep({ key, code, keyCode, shiftKey, ctrlKey, metaKey })

export const keepPasted = (text: string): string => keep(text)

const partsOf = (words: string) => words.split(new RegExp(`(${KEPT_KEY.source})`, 'u')).filter((part) => part !== '')

const keptAs = (part: string) => (part === '\t' ? TAB : kept[part.codePointAt(0)! - FIRST])

export const hasLetters = (words: string): boolean => partsOf(words).some((part) => typeof keptAs(part) !== 'object')

/** What was typed before its field was there. */
export function typeKept(words: string): void {
  for (const part of partsOf(words)) {
    const what = keptAs(part)
    if (!what) typeWords(part)
    else if (typeof what === 'string') pasteWords(what)
    else pressKey(document.activeElement ?? document.body, what)
  }
}
