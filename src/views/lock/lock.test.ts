import { expect, test, vi } from 'vitest'
import { applyLockChange, lockCoverColor } from './lock-wiring.ts'
import { installLockKeyGuard, lockKeyAction } from './lock-keys.ts'

/**
 * A letter gets a code of its own, 'a' giving 'KeyA', and a named key such as 'Enter' keeps its
 * name. What is in more is spread last and wins.
 */
const key = (key: string, more = {}) => ({
  type: 'keydown',
  key,
  code: key.length === 1 ? `Key${key.toUpperCase()}` : key,
  keyCode: 0,
  ctrlKey: false,
  altKey: false,
  shiftKey: false,
  metaKey: false,
  repeat: false,
  ...more,
})

const cases: [name: string, event: ReturnType<typeof key>, locked: boolean, action: string][] = [
  ['Enter unlocks', key('Enter'), true, 'unlock'],
  ['a held Enter unlocks once', key('Enter', { repeat: true }), true, 'swallow'],
  ['Tab stays on the cover', key('Tab'), true, 'focus'],
  ['letters go nowhere', key('a'), true, 'swallow'],
  ['undo goes nowhere', key('z', { ctrlKey: true }), true, 'swallow'],
  ['the system keeps its own keys', key('F4', { altKey: true }), true, 'os'],
  ['Ctrl+L locks', key('l', { ctrlKey: true }), false, 'lockNow'],
  ['other keys pass while open', key('Enter'), false, 'pass'],
]
// Locking by key is enabled in each case, so the table does not cover a lock that is switched off.
for (const [name, event, locked, action] of cases)
  test(name, () => expect(lockKeyAction(event, { enabled: true, locked })).toBe(action))

test('Ctrl+L locks in mid-syllable too, but is no command where the input method has taken the key', () => {
  const view = new EventTarget()
  const lockNow = vi.fn()
  const status = () => ({ enabled: true, locked: false, form: 'pc' }) as const
  installLockKeyGuard(view as Window, { status, unlock: () => {}, lockNow })
  // Each entry is the running total after its event. Code 76 locks and makes it 1; code 229, which
  // browsers report for a key the input method is handling, adds nothing, so it stays 1.
  const times = [76, 229].map((keyCode) => {
    // The type goes to the constructor: on an Event it is read-only, and Object.assign would throw
    // on it.
    const { type, ...given } = key('l', { ctrlKey: true, isComposing: true, keyCode })
    view.dispatchEvent(Object.assign(new Event(type), given))
    return lockNow.mock.calls.length
  })
  expect(times).toEqual([1, 1])
})

test('locking hands over the typed text before it saves; a notice is shown once, after the unlock', () => {
  const calls: string[] = []
  const note = (name: string) => () => void calls.push(name)
  const deps = {
    blur: note('blur'),
    save: note('save'),
    closePanels: note('close'),
    notify: note('notify'),
    acknowledge: note('acknowledge'),
  }
  const open = { locked: false, notice: null }
  applyLockChange(open, { locked: true, notice: null }, deps)
  applyLockChange({ locked: true, notice: null }, { locked: false, notice: 'turnedOff' }, deps)
  // The same notice again adds no call, and the next line adds an acknowledgement alone. That
  // makes 3 + 2 + 0 + 1 entries.
  applyLockChange({ locked: false, notice: 'turnedOff' }, { locked: false, notice: 'turnedOff' }, deps)
  applyLockChange(open, { locked: false, notice: 'needDeviceLock' }, deps)
  expect(calls).toEqual(['blur', 'save', 'close', 'notify', 'acknowledge', 'acknowledge'])
})

test('the cover takes the colour of the planner', () => expect(lockCoverColor(4)).toBe('#3A86D4'))
