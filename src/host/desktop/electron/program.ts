// The program as the system knows it, and its end, at which an update is installed.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { messageOf } from '../../../core/base/errors.ts'
import { addresses } from '../../../core/program/addresses.ts'
import { version, windowsAppId } from '../../../core/program/version.ts'
import { systemClock } from '../../start/clock.ts'
import { quitInOrder } from '../../start/quit.ts'
import { createUpdater } from '../../updates/updater.ts'
import type { DesktopEvents, DesktopWindow, Program } from '../contract.ts'
import type { Emitter } from '../events.ts'
import { startAgainCode } from '../launch.ts'
import { noUpdates, systemFacts } from '../system.ts'
import type { WindowsSystem } from '../win32/system.ts'
import type { Electron } from './api.ts'

/**
 * Presents the running program to the host and carries out its end. Quit requests, relaunches and
 * a closing session merely emit `quitting`; nothing is shut down until `end` is called, which runs
 * the closing steps and then exits the process. Two flags set on the way, `startsAgain` and
 * `loggingOff`, decide whether an update is installed and whether the program comes back. The
 * updater shares the same `quit` and restart flag.
 */
interface Surroundings {
  readonly events: Emitter<DesktopEvents>
  readonly server: { close(): Promise<void> }
  readonly system: WindowsSystem | null
  readonly updateFolder: string
  readonly windows: () => DesktopWindow[]
  readonly ended?: () => void
}

export function createProgram(electron: Electron, around: Surroundings) {
  const { app, net, session } = electron
  const { events, system } = around
  const { execPath, versions } = process
  const quit = () => events.emit('quitting', { reason: 'asked' })
  let ending = false
  let startsAgain = false
  let loggingOff = false

  // Updates need all of these: Windows, a packaged build, an https feed and a publisher. Otherwise
  // `updater` stays null and `noUpdates` stands in for it.
  const { updateFeed: feed, updatePublisher: publisher } = addresses
  const updater =
    system && app.isPackaged && feed?.startsWith('https://') && publisher
      ? createUpdater({
          feed,
          publisher,
          version,
          folder: around.updateFolder,
          clock: systemClock,
          // It knows the system's proxy, which Node's own does not.
          fetch: (address, how) => net.fetch(address, how),
          signatureOf: system.signatureOf,
          launch,
          quit,
          // Sets only the flag; the restart itself happens in `end`.
          startAgain: () => void (startsAgain = true),
          changed: (status) => events.emit('updateStatus', status),
        })
      : null

  // Electron's own quit is always stopped here and becomes a request. The process can still end
  // because `app.exit` in `end` does not raise this event.
  app.on('before-quit', (event) => {
    event.preventDefault()
    quit()
  })
  if (system && app.isPackaged) nameStartMenuEntry(electron)

  // Listens before destroying, so that a `closed` sent during `destroy` is not missed and the
  // promise cannot hang.
  const close = (window: DesktopWindow) =>
    new Promise((done) => {
      window.on('closed', done)
      window.destroy()
    })
  // The windows come before the server that gives them their pages, and `ended` comes last.
  const finish = quitInOrder([
    () => Promise.all(around.windows().map(close)),
    () => session.defaultSession.flushStorageData(),
    () => around.server.close(),
    // A log-off would break the installer off, and a program that starts again would be in its way.
    () => loggingOff || startsAgain || updater?.installAtEnd(),
    () => around.ended?.(),
  ])

  const program: Program = {
    facts: {
      ...systemFacts(system ? 'win32' : process.platform),
      build: import.meta.env.BUILD ?? '',
      packaged: app.isPackaged,
      engine: `Chromium ${versions.chrome}`,
      runtime: `Electron ${versions.electron}`,
      languages: app.getPreferredSystemLanguages(),
      region: app.getLocaleCountryCode(),
    },
    quit,
    relaunch() {
      startsAgain = true
      quit()
    },
    async end(code) {
      // Set before the first wait, so `isEnding` is already true while the windows close.
      ending = true
      await finish()
      // Without the arguments of this start: a tour or a link would come a second time.
      if (startsAgain && app.isPackaged) app.relaunch({ args: [] })
      // A given code wins, even 0. Without one, an unpackaged restart exits with `startAgainCode`
      // for whoever started it, while a packaged one exits with 0, its successor being arranged
      // above.
      app.exit(code ?? (startsAgain && !app.isPackaged ? startAgainCode : 0))
    },
    // Behind "--" no link can pass for a switch.
    setLinkScheme: (scheme) => app.setAsDefaultProtocolClient(scheme, execPath, ['--']),
    setTasks: (tasks) =>
      void app.setUserTasks(
        tasks.map(({ args, ...texts }) => ({
          ...texts,
          program: execPath,
          arguments: args.join(' '),
          iconPath: execPath,
          iconIndex: 0,
        })),
      ),
    loginItem: {
      get: () => app.getLoginItemSettings().openAtLogin,
      set(openAtLogin, args = []) {
        app.setLoginItemSettings({ openAtLogin, args })
        // Reads the setting back with the same arguments, since Windows compares them, and so
        // returns whether the change took hold.
        return app.getLoginItemSettings({ args }).openAtLogin === openAtLogin
      },
    },
  }

  return {
    program,
    updater: updater ?? noUpdates,
    hasUpdates: updater !== null,
    isEnding: () => ending,
    sessionEnds(): void {
      // Further calls are ignored, so the host hears of the session's end once.
      if (loggingOff) return
      loggingOff = true
      events.emit('quitting', { reason: 'session' })
    },
  }
}

async function launch(path: string, args: string[]): Promise<void> {
  const child = spawn(path, args, { cwd: dirname(path), detached: true, stdio: 'ignore' })
  // Rejects if the child reports an error instead, such as a missing file, so the caller learns of
  // a failed start.
  await once(child, 'spawn')
  // Lets this process exit while the child runs on.
  child.unref()
}

/** Notifications show only for a program whose Start menu entry bears its id, which the installer cannot write. */
function nameStartMenuEntry({ app, shell }: Electron): void {
  const entry = join(app.getPath('appData'), 'Microsoft', 'Windows', 'Start Menu', 'Programs', 'Quillmoor.lnk')
  try {
    // A missing entry is not created, and one that already bears the id is not written again.
    if (existsSync(entry) && shell.readShortcutLink(entry).appUserModelId !== windowsAppId)
      shell.writeShortcutLink(entry, 'update', { target: process.execPath, appUserModelId: windowsAppId })
  } catch (error) {
    console.warn(`[window] the Start menu entry was not named: ${messageOf(error)}`)
  }
}
