/*
 * Drives the key machine without a browser: the clock moves only by hand, a syllable ends on call,
 * and the context's callbacks write their names into one list. Each press adds the machine's
 * answer to the same list, so one comparison shows both what was done and whether the key was left
 * to the field. The step key function keeps no state and is asked directly.
 */
import { expect, test } from 'vitest'
import { type FieldKey, type FieldKeyContext, taskKeyMachine, taskStepKey } from './key-machine.ts'

/** A field in the middle of three rows, with a clock and timers set by hand. */
function field(value = '할 일', more: Partial<FieldKeyContext> = {}) {
  let now = 0
  let whenWhole = () => {}
  const did: string[] = []
  const machine = taskKeyMachine(
    () => now,
    (run) => void (whenWhole = run),
  )
  const context: FieldKeyContext = {
    value,
    onSubmit: () => did.push('submit'),
    canMove: () => true,
    move: (down) => did.push(down ? 'down' : 'up'),
    end: () => did.push('end'),
    ...more,
  }
  return {
    did,
    press(key: string, event: Partial<FieldKey> = {}) {
      // The machine runs before its answer is pushed, so a callback's name stands in front of it:
      // a plain arrow gives 'down', then 'handled'.
      did.push(machine.keyDown({ key, composing: false, ...event }, context))
    },
    endSyllable: () => whenWhole(),
    wait: (ms: number) => void (now += ms),
  }
}

test('a syllable that is being composed is finished first, then the arrow moves once', () => {
  const one = field()
  one.press('ArrowDown', { composing: true })
  one.endSyllable()
  // The input method sends the arrow again.
  one.wait(100)
  // This comes 100 ms after the move, within the 150 of a repeat, so it adds 'handled' alone. It
  // also clears the remembered arrow, and the next press moves again.
  one.press('ArrowDown')
  expect(one.did).toEqual(['native', 'down', 'handled'])
  one.press('ArrowDown')
  expect(one.did.slice(3)).toEqual(['down', 'handled'])

  const early = field()
  early.press('ArrowDown', { composing: true })
  early.press('ArrowDown')
  // The second press has already made the waiting move, so the end of the syllable finds nothing
  // left to run.
  early.endSyllable()
  expect(early.did).toEqual(['native', 'down', 'handled'])
})

const cases: [name: string, key: string, event: Partial<FieldKey>, value: string, did: string[]][] = [
  ['Enter ends a syllable and nothing else', 'Enter', { composing: true }, '가', ['native']],
  ['Enter goes on', 'Enter', {}, '가', ['submit', 'handled']],
  ['Shift+Enter does the same in one line', 'Enter', { shift: true }, '가', ['submit', 'handled']],
  ['Enter in an empty field ends', 'Enter', {}, '', ['end', 'handled']],
  ['Escape gives up a syllable', 'Escape', { composing: true }, '가', ['native']],
  ['Escape ends', 'Escape', {}, '가', ['end', 'handled']],
  ['Shift+ArrowUp selects', 'ArrowUp', { shift: true }, '가', ['native']],
  ['Backspace is the field’s own', 'Backspace', {}, '', ['native']],
]
for (const [name, key, event, value, did] of cases)
  test(name, () => {
    const one = field(value)
    one.press(key, event)
    expect(one.did).toEqual(did)
  })

test('a task moves with Alt and Shift, or with Alt and one of Ctrl and Cmd', () => {
  const step = (event: Partial<FieldKey>) => taskStepKey({ key: 'ArrowUp', composing: false, alt: true, ...event })
  const { ctrl, meta, shift } = { ctrl: true, meta: true, shift: true }
  expect([{ shift }, { ctrl }, { meta }].map(step)).toEqual([false, false, false])
  expect([{}, { ctrl, meta }, { shift, ctrl }, { shift, composing: true }].map(step)).toEqual([null, null, null, null])
})
