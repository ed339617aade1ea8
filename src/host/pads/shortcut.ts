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
  /** Answers with the window that it leads to once that has the keyboard, if it leads to one. */
  readonly pressed: () => Promise<DesktopWindow | null> | void
  /** Other keys were chosen in that window. */
  readonly changed: (window: DesktopWindow) => void
}

export function serveShortcut({ bridge, clock, desktop }: Host, settings: QuickMemoStore, hear: Listeners): Shortcut {
  if (!desktop.can.shortcuts) return { start() {}, stop() {} }
  let registered: string | null = null
  let endPause: (() => void) | null = null
  let turn: Promise<unknown> = Promise.resolve()

  /** The desktop answers later: what is asked meanwhile waits, so that the last wish holds. */
  function register(keys: string | null): Promise<boolean> {
    const done = turn.then(async () => {
      if (registered !== null) desktop.shortcuts.unregister(registered)
      registered = null
      if (keys !== null && (await desktop.shortcuts.register(keys))) registered = keys
      return registered === keys
    })
    turn = done.catch(() => {})
    return done
  }

  async function registerStored(): Promise<void> {
    endPause?.()
    endPause = null
    settings.setShortcutBusy(!(await register(settings.get().shortcut)))
  }

  desktop.on('shortcutPressed', ({ keys, holdKeys }) => {
    const moves = registered !== null && sameShortcut(keys, registered) && hear.pressed()
    if (moves) holdKeys?.(moves)
  })
  bridge.serve({
    async 'deskpads.shortcutTry'({ window }, keys) {
      if (keys !== null && !parseAccelerator(keys)) return { ok: false, why: 'invalid' }
      // The recorder ends it as well, and the old keys would be back.
      endPause?.()
      endPause = null
      const before = settings.get().shortcut
      if (!(await register(keys))) {
        await registerStored()
        return { ok: false, why: 'taken' }
      }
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
      void register(null)
      const stops = [window.on('closed', registerStored), window.on('gone', registerStored)]
      endPause = () => stops.forEach((stop) => stop())
    },
  })
  return { start: () => void registerStored(), stop: () => void register(null) }
}
