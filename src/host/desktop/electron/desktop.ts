// The desktop of the installed program. It adds no rule of its own: it says to Electron what the host asks.
import type { PageServer } from '../../bridge/server.ts'
import { type Ability, abilities, type Desktop, type DesktopEvents, type ViewService } from '../contract.ts'
import { createEmitter } from '../events.ts'
import { shrinkThroughPage } from '../page-pictures.ts'
import type { WindowsSystem } from '../win32/system.ts'
import { type Electron, startChannel } from './api.ts'
import { createProgram } from './program.ts'
import { createDevice, screensOf } from './screens.ts'
import { clipboardOf, filesOf, notificationsOf, outsideOf, secretsOf, shortcutsOf, trayOf } from './services.ts'
import { signInOf } from './sign-in.ts'
import { type ElectronWindow, openWindow } from './window.ts'

/**
 * The whole object is spread into what `createProgram` and each `openWindow` get, so a field added
 * here reaches both.
 */
export interface ElectronOptions {
  readonly server: PageServer
  /** Null on any other system than Windows. */
  readonly system: WindowsSystem | null
  readonly preload: string
  readonly iconFile: string
  readonly updateFolder: string
  /** For development: F12 and F5 work. */
  readonly tools?: boolean
  /** The last thing that runs. */
  readonly ended?: () => void
}

/**
 * Without a `WindowsSystem` these are answered with false; the other abilities do not depend on
 * it.
 */
const onlyOnWindows: readonly Ability[] = ['tasks', 'signIn', 'secretClipboard', 'systemPrintDialog']

/** Electron has to be ready. */
export function createElectronDesktop(electron: Electron, options: ElectronOptions): Desktop {
  const { ipcMain, powerMonitor, screen, systemPreferences } = electron
  const { system, iconFile } = options
  const events = createEmitter<DesktopEvents>()
  // Kept in the order of opening. `all` hands out a copy, so a loop over it stays sound while
  // windows are closed and leave the set.
  const windows = new Set<ElectronWindow>()
  const all = () => Array.from(windows)
  const device = system && createDevice(electron, system.glue)
  const life = createProgram(electron, { ...options, events, windows: all })
  // Windows get a function that reads this variable when they need it, not its value now.
  // `serveViews` has to fill it before then, as `service!` does not check.
  let service: ViewService | null = null

  ipcMain.on(startChannel, (event) => {
    // The asking page is recognised by its `webContents`, not by anything it says; a sender that
    // belongs to no window in the set gets an empty script.
    const asker = all().find((window) => window.native()?.webContents === event.sender)
    // The page waits for the answer, whatever happens here.
    let script = ''
    try {
      script = asker?.startScript() ?? ''
    } finally {
      // The page's synchronous request blocks until this is set, so it is set even when
      // `startScript` throws.
      event.returnValue = script
    }
  })
  const screensChanged = () => events.emit('screensChanged', screensOf(electron))
  screen.on('display-added', screensChanged)
  screen.on('display-removed', screensChanged)
  screen.on('display-metrics-changed', screensChanged)
  powerMonitor.on('suspend', () => events.emit('suspend', null))
  powerMonitor.on('resume', () => events.emit('resume', null))
  powerMonitor.on('lock-screen', () => events.emit('screenLocked', null))
  powerMonitor.on('unlock-screen', () => events.emit('screenUnlocked', null))

  // The window leaves the set first, so that `size` counts only the others. Its children are then
  // destroyed, since they may not outlive it. While the program is ending, `windowsGone` is held
  // back.
  function forget(window: ElectronWindow): void {
    windows.delete(window)
    for (const child of all()) if (child.parent === window) child.destroy()
    if (windows.size === 0 && !life.isEnding()) events.emit('windowsGone', null)
  }

  // With `system` null, `tasks` becomes false and `tray` true. `notifications` and `updates` are
  // overwritten below with what Electron and `life` report.
  const can = Object.fromEntries(abilities.map((name) => [name, system !== null || !onlyOnWindows.includes(name)]))
  return {
    on: events.on,
    can: { ...(can as Desktop['can']), notifications: electron.Notification.isSupported(), updates: life.hasUpdates },
    program: life.program,
    updater: life.updater,
    windows: {
      async open(wanted) {
        const window = openWindow(electron, wanted, {
          ...options,
          device,
          service: () => service!,
          linkAsked: (address) => events.emit('linkAsked', { address }),
          sessionEnds: life.sessionEnds,
          closed: forget,
        })
        // Added before loading starts, or the start script's handler could not find the window
        // when its page asks. The load is not awaited: the caller gets the window at once and can
        // still listen for `loaded` or `loadFailed`.
        windows.add(window)
        void window.load(wanted.view)
        return window
      },
      all,
      focused: () => all().find((window) => window.state().focused) ?? null,
      moveTogether: (moves) => moves.forEach(({ window, bounds }) => window.setBounds(bounds)),
      ...(device && { device }),
    },
    serveViews: (given) => void (service = given),
    screens: () => screensOf(electron),
    pointer: () => screen.getCursorScreenPoint(),
    // `??` lets false through as "not pressed"; null is left for a desktop without `system`.
    mouseButtonDown: () => system?.primaryButtonDown() ?? null,
    reducedMotion: () => systemPreferences.getAnimationSettings().prefersReducedMotion,
    clipboard: clipboardOf(electron),
    files: filesOf(electron),
    outside: outsideOf(electron, system !== null),
    tray: trayOf(electron, events, iconFile),
    shortcuts: shortcutsOf(electron, events),
    power: { idleSeconds: () => powerMonitor.getSystemIdleTime() },
    signIn: signInOf(system, all),
    secrets: secretsOf(electron),
    notify: notificationsOf(electron, events),
    // Borrows the page of the window that has been open longest. With no window open the script
    // yields undefined, and a script that fails yields null instead of rejecting.
    shrinkPicture: (bytes, width) =>
      shrinkThroughPage(
        async (script) =>
          all()[0]
            ?.run(script)
            .catch(() => null),
        bytes,
        width,
      ),
  }
}
