// From Electron's start to the running host.
import { mkdirSync } from 'node:fs'
import { homedir } from 'node:os'
import { dirname, join } from 'node:path'
import { messageOf } from '../../../core/base/errors.ts'
import { windowsAppId } from '../../../core/program/version.ts'
import { ownFolder } from '../../data/disk-files.ts'
import { DataFolder } from '../../data/folder.ts'
import { runHost } from '../../main.ts'
import { systemClock } from '../../start/clock.ts'
import { argsOfStart } from '../../start/switches.ts'
import type { Desktop } from '../contract.ts'
import { dataFolderOfRun, engineSwitches } from '../launch.ts'
import type { WindowsSystem } from '../win32/system.ts'
import { startWindowPages } from '../window-pages.ts'
import type { Electron } from './api.ts'
import { createElectronDesktop } from './desktop.ts'

export interface Launch {
  readonly argv: readonly string[]
  readonly env: Readonly<Record<string, string | undefined>>
  /** The folder of the build. */
  readonly built: string
  readonly preload: string
  /** Null on any other system than Windows. */
  readonly openSystem: () => WindowsSystem | null
}

/**
 * Ends when all is said that Electron has to know before it gets ready, which it only does after the entry module has ended:
 * so `running` must not be waited for there.
 */
export async function launchInElectron(
  electron: Electron,
  launch: Launch,
): Promise<{ running: Promise<Desktop | null> }> {
  const { app, dialog, Menu } = electron
  const { env, built, preload } = launch
  const packaged = app.isPackaged
  const args = argsOfStart(launch.argv.slice(packaged ? 1 : 2))
  const watching = !packaged && args.includes('--watch')
  const folder = dataFolderOfRun(args, env)
  // Whatever is opened from here inherits the working folder, and would keep an update from replacing it.
  if (packaged && process.cwd() === dirname(process.execPath)) process.chdir(homedir())

  function giveUp(error: unknown): null {
    console.error(error)
    dialog.showErrorBox('Quillmoor', messageOf(error))
    app.exit(1)
    return null
  }

  try {
    const dataFolder = new DataFolder(folder.path)
    // Left alone, it would put its caches among the planners.
    const profile = join(dataFolder.session, 'electron')
    makeIfPossible(profile, () => (['userData', 'sessionData'] as const).forEach((name) => app.setPath(name, profile)))
    const server = await startWindowPages(built, env, { watching, packaged })
    for (const [name, value] of Object.entries(engineSwitches(server.port, Boolean(env.QUILLMOOR_NO_CURL))))
      app.commandLine.appendSwitch(name, value)
    Menu.setApplicationMenu(null)
    // Unheard, it ends the program before the host has written what is left.
    app.on('window-all-closed', () => {})

    const running = runHost({
      dataFolder: folder.path,
      args,
      env,
      clock: systemClock,
      async startDesktop({ session }) {
        await app.whenReady()
        const system = launch.openSystem()
        if (system) app.setAppUserModelId(packaged ? windowsAppId : process.execPath)
        return createElectronDesktop(electron, {
          server,
          system,
          preload,
          iconFile: join(built, 'icon.ico'),
          updateFolder: join(session, 'update'),
          tools: watching,
          ended: folder.leave,
        })
      },
    }).then((desktop) => {
      // The host that runs on this folder has the arguments now.
      if (!desktop) app.exit(0)
      return desktop
    }, giveUp)
    return { running }
  } catch (error) {
    return { running: Promise.resolve(giveUp(error)) }
  }
}

function makeIfPossible(path: string, then: () => void): void {
  try {
    mkdirSync(path, ownFolder)
  } catch {
    // The host says what is wrong with its folder.
    return
  }
  then()
}
