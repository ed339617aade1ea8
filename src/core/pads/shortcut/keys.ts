// The keys that open the memo board from any program: how they are stored and shown, and which may not be taken.
import { padText } from '../texts.ts'

export const DEFAULT_QUICK_MEMO_SHORTCUT = 'Super+Alt+N'

interface Modifiers {
  readonly ctrl: boolean
  readonly alt: boolean
  readonly shift: boolean
  readonly win: boolean
}

export interface ShortcutKeys extends Modifiers {
  readonly key: string
}

/**
 * `code` names the physical key, such as "KeyN". `altRight` comes on top of `alt`: alone it brings
 * no warning.
 */
export interface RecordedKeys extends Modifiers {
  readonly code: string
  readonly altRight: boolean
}

/**
 * Compared as whole text with what `acceleratorText` gives, so entries must keep its order of
 * words: "Shift+Ctrl+Z" would never match.
 */
export const RESERVED_SHORTCUTS: readonly string[] = [
  ...Array.from('NDZYPT012LBCXVASFWQR', (key) => `Ctrl+${key}`),
  'Ctrl+Shift+Z',
  'Ctrl+Shift+I',
]

const modifierWords = new Map<string, keyof Modifiers>([
  ['Ctrl', 'ctrl'],
  ['Control', 'ctrl'],
  ['CommandOrControl', 'ctrl'],
  ['CmdOrCtrl', 'ctrl'],
  ['Alt', 'alt'],
  ['Shift', 'shift'],
  ['Super', 'win'],
  ['Meta', 'win'],
])

/**
 * F1 to F24 without a leading zero, which is why "Ctrl+F01" is refused.
 */
const FUNCTION_KEY = /^F(?:[1-9]|1\d|2[0-4])$/

/** Any other key without one of these is needed for writing. */
const mayStand = ({ ctrl, alt, win, key }: ShortcutKeys) => ctrl || alt || win || /^F(?:1[3-9]|2\d)$/.test(key)

/**
 * The last word is the key and those before it are modifiers, in any order and with repeats
 * allowed. One unknown word, also one in the wrong case, makes the whole text null. "Ctrl+" leaves
 * an empty key and "F12" has no modifier, so both give null.
 */
export function parseAccelerator(text: string): ShortcutKeys | null {
  const words = text.split('+')
  const key = words.pop()!
  const held = words.map((word) => modifierWords.get(word))
  if (held.includes(undefined) || !(/^[A-Z\d]$/.test(key) || FUNCTION_KEY.test(key))) return null
  const has = (name: keyof Modifiers) => held.includes(name)
  const keys = { ctrl: has('ctrl'), alt: has('alt'), shift: has('shift'), win: has('win'), key }
  return mayStand(keys) ? keys : null
}

/**
 * The fixed order Ctrl, Alt, Shift, Super gives each combination one spelling; the reserved list
 * and `shortcutDisplay` rely on that.
 */
export function acceleratorText({ ctrl, alt, shift, win, key }: ShortcutKeys): string {
  return [ctrl && 'Ctrl', alt && 'Alt', shift && 'Shift', win && 'Super', key].filter(Boolean).join('+')
}

/**
 * Win is taken out and put in front: "Alt+Super+N" becomes "Win+Alt+N". Text that cannot be parsed
 * comes back unchanged, and null becomes an empty text.
 */
export function shortcutDisplay(text: string | null): string {
  const keys = parseAccelerator(text ?? '')
  return keys ? `${keys.win ? 'Win+' : ''}${acceleratorText({ ...keys, win: false })}` : (text ?? '')
}

export const shortcutKeyCaps = (text: string | null): string[] => (text ? shortcutDisplay(text).split('+') : [])

/** The same keys can be written in several ways. */
export const sameShortcut = (a: string | null, b: string | null): boolean => shortcutDisplay(a) === shortcutDisplay(b)

/** Null also for the keys of an input method. */
export function shortcutKeyName(code: string): string | null {
  return FUNCTION_KEY.test(code) ? code : /^(?:Key[A-Z]|Digit\d)$/.test(code) ? code.at(-1)! : null
}

/** As they are shown. */
const systemShortcuts = [
  /^Win\+\w+$/,
  /^Win\+Alt\+[SMRGTBDKH]$/,
  /^Win\+Shift\+[MS]$/,
  /^Win\+Ctrl\+(?:Shift\+)?(?:D|F4)$/,
  /^Win\+Ctrl\+Shift\+B$/,
  /^Ctrl\+Alt\+[A-Z]$/,
  /^Ctrl\+Shift\+M$/,
  /^(?:Ctrl|Alt)\+(?:.*\+)?F4$/,
]

export function isSystemShortcut(keys: ShortcutKeys): boolean {
  // The patterns expect Win in front, so the keys must go through the display form before they are
  // tested.
  const shown = shortcutDisplay(acceleratorText(keys))
  return systemShortcuts.some((form) => form.test(shown))
}

export type KeysCheck =
  | { readonly ok: true; readonly accel: string; readonly warn: 'ime' | null }
  | { readonly ok: false; readonly why: 'notAllowed' | 'ownKey' | 'system' }

/**
 * The order decides which reason is given: an unusable key first, then the app's own keys, then
 * those of the system. Ctrl+Alt+N passes the first two and stops at the third.
 */
export function checkShortcutKeys(pressed: RecordedKeys): KeysCheck {
  const key = shortcutKeyName(pressed.code)
  const keys = key === null ? null : { ...pressed, key }
  if (!keys || !mayStand(keys)) return { ok: false, why: 'notAllowed' }
  const accel = acceleratorText(keys)
  if (RESERVED_SHORTCUTS.includes(accel)) return { ok: false, why: 'ownKey' }
  if (isSystemShortcut(keys)) return { ok: false, why: 'system' }
  const { ctrl, alt, shift, win, altRight } = pressed
  // Right Alt always warns, left Alt only when Shift is the one other modifier: Alt+Shift+Q warns,
  // Ctrl+Alt+Shift+Q does not.
  return { ok: true, accel, warn: alt && (altRight || (shift && !ctrl && !win)) ? 'ime' : null }
}

/**
 * There is no row for `notAllowed`, since `recorderStep` answers that with waiting instead of a
 * message.
 */
export const SHORTCUT_RECORDER_TEXT = {
  ownKey: 'recorder.ownKey',
  system: 'recorder.win',
  ime: 'recorder.ime',
  taken: 'recorder.taken',
} as const

export type RecorderStep =
  | { readonly t: 'cancel' | 'wait' }
  | { readonly t: 'refuse'; readonly message: string }
  | { readonly t: 'try'; readonly accel: string; readonly warn: string | null }

/** It waits while the keys of a combination go down one after the other. */
export function recorderStep(pressed: RecordedKeys): RecorderStep {
  // Shift is left out of the test, so Shift+Escape cancels too. Ctrl+Escape goes on, finds no key
  // name and waits.
  if (pressed.code === 'Escape' && !pressed.ctrl && !pressed.alt && !pressed.win) return { t: 'cancel' }
  const check = checkShortcutKeys(pressed)
  if (check.ok) return { t: 'try', accel: check.accel, warn: check.warn && padText(SHORTCUT_RECORDER_TEXT[check.warn]) }
  // A modifier pressed alone has no key name and ends up here, as does a bare F5: neither shows a
  // message.
  return check.why === 'notAllowed'
    ? { t: 'wait' }
    : { t: 'refuse', message: padText(SHORTCUT_RECORDER_TEXT[check.why]) }
}
