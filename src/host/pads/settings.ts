// The settings of the pads on the desktop. They are read from the app settings at each use.
import {
  fittingPatch,
  QUICK_MEMO_KEYS,
  type QuickMemoSettings,
  readQuickMemoSettings,
} from '../../core/pads/shortcut/settings.ts'
import type { Host } from '../services/host.ts'

/**
 * Reads and changes the pad settings through the app settings and keeps only one thing itself, the
 * flag for busy keys, which is not stored. A change from a window and one from the host take the
 * same way through `set`: it is stored, then the listeners hear it, then the windows get the whole
 * view.
 */
type Change = Partial<QuickMemoSettings>

export interface QuickMemoStore {
  get(): QuickMemoSettings
  set(change: Change): void
  setShortcutBusy(busy: boolean): void
  /** Hears each change before the windows do. */
  onChange(listener: (change: Change) => void): void
}

export function serveQuickMemoSettings({ bridge, settings }: Host): QuickMemoStore {
  const listeners: ((change: Change) => void)[] = []
  let shortcutBusy = false
  const get = () => readQuickMemoSettings((key) => settings.get(key))
  const view = () => ({ ...get(), shortcutBusy })
  const tell = () => bridge.broadcast('deskpads.onSettings', [view()])

  function set(change: Change): void {
    const stored = Object.entries(change).map(([name, value]) => [QUICK_MEMO_KEYS[name as keyof Change], value])
    // A patch with nothing in it ends here, so nothing is written and nobody is told.
    if (stored.length === 0) return
    void settings.set(Object.fromEntries(stored))
    for (const listener of listeners) listener(change)
    tell()
  }

  bridge.serve({
    'deskpads.settingsGet': view,
    'deskpads.settingsSet'(_, patch) {
      set(fittingPatch(patch))
      return view()
    },
  })
  return {
    get,
    set,
    setShortcutBusy(busy) {
      // Only a real change of the flag is worth telling the windows.
      if (busy === shortcutBusy) return
      shortcutBusy = busy
      tell()
    },
    onChange: (listener) => void listeners.push(listener),
  }
}
