/*
 * Checks which key combinations may become the shortcut, how the recorder reacts to Escape and
 * what becomes of stored keys that cannot be used. Combinations are written as words joined by
 * "+", which `pressed` turns into the record the recorder takes.
 */
import { expect, test } from 'vitest'
import { checkShortcutKeys, parseAccelerator, recorderStep, sameShortcut, shortcutDisplay } from './keys.ts'
import { readQuickMemoSettings } from './settings.ts'

function pressed(keys: string) {
  const held = keys.split('+')
  const has = (name: string) => held.includes(name)
  // The right Alt key sets `alt` as well as `altRight`, because the warning about input methods
  // needs both.
  const altRight = has('AltRight')
  return {
    code: held.at(-1)!,
    ctrl: has('Ctrl'),
    alt: has('Alt') || altRight,
    shift: has('Shift'),
    win: has('Win'),
    altRight,
  }
}

// `toMatchObject` compares just the fields a row names, so the two `ime` rows leave `accel` open.
test.each([
  ['Win+Alt+KeyN', { accel: 'Alt+Super+N', warn: null }],
  ['Ctrl+Shift+KeyK', { accel: 'Ctrl+Shift+K', warn: null }],
  ['F13', { accel: 'F13' }],
  ['Alt+Shift+KeyQ', { warn: 'ime' }],
  ['AltRight+KeyQ', { warn: 'ime' }],
  ['F5', { why: 'notAllowed' }],
  ['Shift+KeyA', { why: 'notAllowed' }],
  ['Ctrl+Lang1', { why: 'notAllowed' }],
  ['Ctrl+KeyN', { why: 'ownKey' }],
  ['Ctrl+Shift+KeyI', { why: 'ownKey' }],
  ['Ctrl+Alt+KeyN', { why: 'system' }],
  ['Win+KeyD', { why: 'system' }],
  ['Alt+Shift+F4', { why: 'system' }],
])('recording %s', (keys, outcome) => {
  expect(checkShortcutKeys(pressed(keys))).toMatchObject(outcome)
})

test('Escape ends the recording unless it is part of a combination', () => {
  const steps = ['Escape', 'Shift+Escape', 'Ctrl+Escape'].map((keys) => recorderStep(pressed(keys)).t)
  expect(steps).toEqual(['cancel', 'cancel', 'wait'])
})

test('stored keys are read in any order of their words, and unusable ones give way to the usual', () => {
  expect([sameShortcut('Super+Alt+N', 'Alt+Super+N'), shortcutDisplay('Alt+Meta+N')]).toEqual([true, 'Win+Alt+N'])
  expect(['super+alt+n', 'Ctrl+', 'F12', 'Ctrl+F01'].map(parseAccelerator)).toEqual([null, null, null, null])
  // The stored value answers for every setting here, and only the shortcut is looked at.
  const read = [null, 'F12', 7, 'F13'].map((stored) => readQuickMemoSettings(() => stored).shortcut)
  expect(read).toEqual([null, 'Super+Alt+N', 'Super+Alt+N', 'F13'])
})
