/*
 * Feeds `keyCodeOf` the key events of several keyboard layouts and compares the answers with the
 * command each key should trigger. The rows between them reach every way it can answer: by written
 * letter, by `keyCode`, by sign, by digit, by place, and with the sign itself.
 */
import { expect, test } from 'vitest'
import { keyCodeOf } from './key-code.ts'

/** What the browser tells of a key, and the command that it is for. */
const cases: [keyboard: string, ...[key: string, code: string, keyCode: number, meant: string][]][] = [
  [
    'an English',
    ['z', 'KeyZ', 90, 'KeyZ'],
    ['Z', 'KeyZ', 90, 'KeyZ'],
    ['1', 'Numpad1', 97, 'Numpad1'],
    ['1', '', 49, 'Digit1'],
  ],
  [
    'a German',
    ['z', 'KeyY', 90, 'KeyZ'],
    ['y', 'KeyZ', 89, 'KeyY'],
    ['ü', 'BracketLeft', 186, 'BracketLeft'],
    ['+', 'BracketRight', 187, 'BracketRight'],
    ['[', 'Digit8', 56, 'BracketLeft'],
    ['»', 'KeyZ', 89, 'KeyY'],
  ],
  [
    'a French',
    ['z', 'KeyW', 90, 'KeyZ'],
    ['w', 'KeyZ', 87, 'KeyW'],
    ['à', 'Digit0', 48, 'Digit0'],
    ['-', 'Digit6', 54, 'Digit6'],
    [',', 'KeyM', 188, 'Comma'],
    ['m', 'Semicolon', 77, 'KeyM'],
  ],
  ['a Hungarian', ['0', 'Backquote', 48, 'Digit0']],
  [
    'a Dvorak',
    [';', 'KeyZ', 186, ';'],
    ['/', 'BracketLeft', 191, 'Slash'],
    ['[', 'Minus', 219, 'BracketLeft'],
    ['}', 'Equal', 221, 'BracketRight'],
  ],
  ['a Russian', ['я', 'KeyZ', 90, 'KeyZ'], ['х', 'BracketLeft', 219, 'BracketLeft'], ['б', 'Comma', 188, 'Comma']],
  ['a Korean', ['Process', 'KeyZ', 229, 'KeyZ'], ['ㅋ', 'KeyZ', 0, 'KeyZ'], ['[', 'BracketLeft', 219, 'BracketLeft']],
]
// One test for each keyboard, comparing all its answers as one list. The Russian "я" is no Latin
// letter, so its `keyCode` 90 gives KeyZ; the German "ü" with 186 falls through to its place.
for (const [keyboard, ...keys] of cases)
  test(`${keyboard} keyboard has each command where its letter is, and the others by place`, () =>
    expect(keys.map(([key, code, keyCode]) => keyCodeOf({ key, code, keyCode }))).toEqual(
      keys.map(([, , , meant]) => meant),
    ))
