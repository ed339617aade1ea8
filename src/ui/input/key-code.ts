// Which key was pressed, whatever the keyboard and the input method make of it.
import { keyCodeOf } from '../../core/base/key-code.ts'

export { keyCodeOf }

export type Key = Pick<KeyboardEvent, 'key' | 'code' | 'keyCode' | 'ctrlKey' | 'metaKey' | 'altKey' | 'shiftKey'>

/** "Ctrl+Shift+KeyS"; the command key counts as Ctrl. */
export function combinationOf(event: Key): string {
  const keys = [
    (event.ctrlKey || event.metaKey) && 'Ctrl',
    event.altKey && 'Alt',
    event.shiftKey && 'Shift',
    keyCodeOf(event),
  ]
  return keys.filter(Boolean).join('+')
}

/** To the end of a whole text. */
export const asksForEnd = (event: Key): boolean => combinationOf(event) === 'Ctrl+End'

const undoKeys: Readonly<Record<string, 'undo' | 'redo'>> = {
  'Ctrl+KeyZ': 'undo',
  'Ctrl+KeyY': 'redo',
  'Ctrl+Shift+KeyZ': 'redo',
}

export const undoKeyOf = (event: Key): 'undo' | 'redo' | null => undoKeys[combinationOf(event)] ?? null

/** Ctrl with + or −. These two have their places where other keyboards have digits or brackets. */
export function zoomKeyStep(event: Key): 1 | 0 | -1 {
  if (!(event.ctrlKey || event.metaKey) || event.altKey) return 0
  const isOneOf = (...names: string[]) => names.includes(keyCodeOf(event)) || names.includes(event.key)
  if (event.key === '-') return -1
  return isOneOf('Equal', 'NumpadAdd', '+') ? 1 : isOneOf('Minus', 'NumpadSubtract') ? -1 : 0
}

/** Whether it writes a letter, a digit or a sign. An input method may hide the letter. */
export function isLetterKey(event: Pick<KeyboardEvent, 'key' | 'code' | 'keyCode' | 'ctrlKey' | 'metaKey' | 'altKey'>) {
  const { key, ctrlKey, metaKey, altKey } = event
  if (ctrlKey || metaKey || altKey || key === ' ') return false
  return key.length === 1 || /^(Key|Digit|Numpad)\w$/.test(keyCodeOf(event))
}

/** Such a key leads nowhere: it only changes what the next ones write. */
export const changesLetters = (key: string): boolean => /^(Shift|CapsLock|HangulMode)$/.test(key)

export const ARROW_DELTAS: Readonly<Record<string, readonly [dx: number, dy: number]>> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
}
