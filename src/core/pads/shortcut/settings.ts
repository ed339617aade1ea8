// What this computer remembers about pads on the desktop, the memo board and its key.
import { isFlag } from '../../records/reading.ts'
import { PAD_SIZES, type PadSize } from '../geometry.ts'
import { DEFAULT_QUICK_MEMO_SHORTCUT, parseAccelerator } from './keys.ts'

/**
 * A null `shortcut` means that there is none, which is a valid choice and differs from nothing
 * being stored.
 */
export interface QuickMemoSettings {
  readonly shortcut: string | null
  readonly keepAlive: boolean
  readonly openAtLogin: boolean
  readonly askedKeepAlive: boolean
  readonly toldTray: boolean
  readonly askedLoginOnChange: boolean
  readonly askedReminderKeepAlive: boolean
  readonly side: 'l' | 'r'
  readonly hidden: boolean
  readonly lastLook: string | null
  readonly lastSize: PadSize | null
}

export interface QuickMemoSettingsView extends QuickMemoSettings {
  /** Another program holds the stored keys. */
  readonly shortcutBusy: boolean
}

/** Their names in the app settings. */
export const QUICK_MEMO_KEYS: Readonly<Record<keyof QuickMemoSettings, string>> = {
  shortcut: 'quickMemoShortcut',
  keepAlive: 'quickMemoKeepAlive',
  openAtLogin: 'quickMemoOpenAtLogin',
  askedKeepAlive: 'quickMemoAskedKeepAlive',
  toldTray: 'quickMemoToldTray',
  askedLoginOnChange: 'quickMemoAskedLoginOnChange',
  askedReminderKeepAlive: 'reminderAskedKeepAlive',
  side: 'padNewSide',
  hidden: 'padHidden',
  lastLook: 'padLastLook',
  lastSize: 'padLastSize',
}

/**
 * No stored value makes this fail: each field of the wrong kind falls back by itself. Flags count
 * only when exactly true, and `side` is left unless "r" is stored.
 */
export function readQuickMemoSettings(stored: (key: string) => unknown): QuickMemoSettings {
  const get = (name: keyof QuickMemoSettings) => stored(QUICK_MEMO_KEYS[name])
  const [shortcut, lastLook] = [get('shortcut'), get('lastLook')]
  // Null is kept, while undefined, a number or keys such as "F12" give way to the default
  // shortcut.
  const isUsable = shortcut === null || (typeof shortcut === 'string' && parseAccelerator(shortcut) !== null)
  return {
    shortcut: isUsable ? (shortcut as string | null) : DEFAULT_QUICK_MEMO_SHORTCUT,
    keepAlive: get('keepAlive') === true,
    openAtLogin: get('openAtLogin') === true,
    askedKeepAlive: get('askedKeepAlive') === true,
    toldTray: get('toldTray') === true,
    askedLoginOnChange: get('askedLoginOnChange') === true,
    askedReminderKeepAlive: get('askedReminderKeepAlive') === true,
    side: get('side') === 'r' ? 'r' : 'l',
    hidden: get('hidden') === true,
    lastLook: typeof lastLook === 'string' ? lastLook : null,
    lastSize: PAD_SIZES.find((size) => size === get('lastSize')) ?? null,
  }
}

/**
 * Made by reading an empty store, so the defaults cannot drift from the fallbacks above: the usual
 * shortcut, flags off, side "l", no look or size.
 */
export const QUICK_MEMO_DEFAULTS: QuickMemoSettingsView = {
  ...readQuickMemoSettings(() => undefined),
  shortcutBusy: false,
}

/**
 * This table is both the list of names a window may change and the test for each. `shortcut`,
 * `toldTray`, `askedKeepAlive` and `askedLoginOnChange` are absent, so a patch cannot carry them;
 * a name added here also widens `QuickMemoPatch`.
 */
const settable = {
  side: (value) => value === 'l' || value === 'r',
  hidden: isFlag,
  keepAlive: isFlag,
  openAtLogin: isFlag,
  // Can only be set this way, not taken back.
  askedReminderKeepAlive: (value) => value === true,
  // Null does not pass, here or for `lastSize`, so a patch can replace these two but not clear
  // them.
  lastLook: (value) => typeof value === 'string' && value.length <= 200,
  lastSize: (value) => PAD_SIZES.some((size) => size === value),
} satisfies Partial<Record<keyof QuickMemoSettings, (value: unknown) => boolean>>

export type QuickMemoPatch = Partial<Pick<QuickMemoSettings, keyof typeof settable>>

/** What of a window's wish may be stored. */
export function fittingPatch(wanted: Readonly<Record<string, unknown>>): QuickMemoPatch {
  // Goes through the names of the table, not those of the wish, so unknown names are dropped. A
  // value that does not fit is left out without spoiling the others: side "x" goes, a valid
  // `lastLook` beside it stays.
  const names = Object.entries(settable).flatMap(([name, fits]) => (fits(wanted[name]) ? name : []))
  return Object.fromEntries(names.map((name) => [name, wanted[name]]))
}
