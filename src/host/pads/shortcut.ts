// The keys that work while another program is in front.
import { parseAccelerator, sameShortcut } from '../../core/pads/shortcut/keys.ts'
import type { DesktopWindow } from '../desktop/contract.ts'
import type { Host } from '../services/host.ts'
import type { QuickMemoStore } from './settings.ts'

export interface Shortcut {
  start(): void
  stop(): void
}

interface Listeners {
  readonly pressed: () => void
  /** Other keys were chosen in that window. */
  readonly changed: (window: DesktopWindow) => void
}

export function serveShortcut({ bridge, clock, desktop }: Host, settings: QuickMemoStore, hear: Listeners): Shortcut {
  if (!desktop.can.shortcuts) return { start() {}, stop() {} }
  let registered: string | null = null
  let endPause: (() => void) | null = null

  function register(keys: string | null): boolean {
    if (registered !== null) desktop.shortcuts.unregister(registered)
    registered = keys !== null && desktop.shortcuts.register(keys) ? keys : null
    return registered === keys
  }

  function registerStored(): void {
    endPause?.()
    endPause = null
    settings.setShortcutBusy(!register(settings.get().shortcut))
  }

  desktop.on(
    'shortcutPressed',
    ({ keys }) => void (registered !== null && sameShortcut(keys, registered) && hear.pressed()),
  )
  bridge.serve({
    'deskpads.shortcutTry'({ window }, keys) {
      if (keys !== null && !parseAccelerator(keys)) return { ok: false, why: 'invalid' }
      const before = settings.get().shortcut
      if (!register(keys)) {
        registerStored()
        return { ok: false, why: 'taken' }
      }
      endPause?.()
      endPause = null
      settings.setShortcutBusy(false)
      settings.set({ shortcut: keys })
      // The window has its answer before it is asked anything.
      if (keys !== null && !sameShortcut(keys, before)) clock.after(0, () => hear.changed(window))
      return { ok: true }
    },
    // While new keys are recorded the old ones must reach the window like any other.
    'deskpads.shortcutPause'({ window }, on) {
      if (!on) return void (endPause && registerStored())
      if (endPause) return
      register(null)
      const stops = [window.on('closed', registerStored), window.on('gone', registerStored)]
      endPause = () => stops.forEach((stop) => stop())
    },
  })
  return { start: registerStored, stop: () => void register(null) }
}
