// Which key was pressed, whatever the input method makes of it.

/** The code of the physical key; input methods and remote desktops may leave it out. */
export function keyCodeOf({ code, keyCode }: Pick<KeyboardEvent, 'code' | 'keyCode'>): string {
  if (code) return code
  if (keyCode >= 65 && keyCode <= 90) return `Key${String.fromCharCode(keyCode)}`
  return keyCode >= 48 && keyCode <= 57 ? `Digit${keyCode - 48}` : ''
}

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

const undoKeys: Readonly<Record<string, 'undo' | 'redo'>> = {
  'Ctrl+KeyZ': 'undo',
  'Ctrl+KeyY': 'redo',
  'Ctrl+Shift+KeyZ': 'redo',
}

export const undoKeyOf = (event: Key): 'undo' | 'redo' | null => undoKeys[combinationOf(event)] ?? null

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
