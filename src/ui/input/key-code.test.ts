/*
 * Puts each press of a table to both undoKeyOf and zoomKeyStep, so that a shortcut is found by
 * what the layout writes, and a press meant for one of them gives nothing in the other.
 */
import { expect, test } from 'vitest'
import { type Key, undoKeyOf, zoomKeyStep } from './key-code.ts'

const pressed = (key: string, code: string, held: Partial<Key> = {}): Key => {
  // Ctrl is held unless `held`, which is spread last, says otherwise. keyCode 0 leaves just `key`
  // and `code` to go by.
  const none = { ctrlKey: true, metaKey: false, altKey: false, shiftKey: false }
  return { ...none, key, code, keyCode: 0, ...held }
}

const cases: [name: string, key: Key, undo: 'undo' | 'redo' | null, zoom: -1 | 0 | 1][] = [
  ['Z on a German keyboard', pressed('z', 'KeyY'), 'undo', 0],
  ['Y on a German keyboard', pressed('y', 'KeyZ'), 'redo', 0],
  ['Shift and Z on a French keyboard', pressed('Z', 'KeyW', { shiftKey: true }), 'redo', 0],
  ['W on a French keyboard', pressed('w', 'KeyZ'), null, 0],
  ['; on a Dvorak keyboard', pressed(';', 'KeyZ'), null, 0],
  ['я on a Russian keyboard', pressed('я', 'KeyZ'), 'undo', 0],
  ['+ on a German keyboard', pressed('+', 'BracketRight'), null, 1],
  ['- on a French keyboard, above the 6', pressed('-', 'Digit6'), null, -1],
  ['= on a Czech keyboard', pressed('=', 'Minus'), null, 1],
  ['[ on a Dvorak keyboard', pressed('[', 'Minus'), null, 0],
]
for (const [name, key, undo, zoom] of cases)
  test(`Ctrl with ${name}`, () => expect([undoKeyOf(key), zoomKeyStep(key)]).toEqual([undo, zoom]))
