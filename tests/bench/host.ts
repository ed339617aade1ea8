// The program inside the measurement itself. Whoever watches its windows from outside is told all that they send, which takes
// longer than what is measured.
import { setTimeout as sleep } from 'node:timers/promises'
import { findBrowser } from '../../scripts/browser.mjs'
import { startPageServer } from '../../src/host/bridge/server.ts'
import type { Desktop } from '../../src/host/desktop/contract.ts'
import { startChromiumDesktop } from '../../src/host/desktop/chromium/desktop.ts'
import type { ChromiumWindow } from '../../src/host/desktop/chromium/window.ts'
import { runHost } from '../../src/host/main.ts'
import { systemClock } from '../../src/host/start/clock.ts'
import { markIntroductionsSeen } from '../program.ts'

export interface RunningHost {
  /** The first one shows the planner. */
  windows(): readonly ChromiumWindow[]
  open: Desktop['windows']['open']
  end(): Promise<void>
}

export async function startHost(dataFolder: string, { headless = false } = {}): Promise<RunningHost> {
  const startDesktop = async (): Promise<Desktop> => {
    const server = await startPageServer({ folder: 'dist/views' })
    return startChromiumDesktop({
      program: findBrowser()!,
      server,
      headless,
      iconFile: 'dist/icon.ico',
      startAgainCode: 0,
    })
  }
  markIntroductionsSeen(dataFolder)
  const desktop = await runHost({
    dataFolder,
    args: [],
    env: { QUILLMOOR_NO_NEWS: '1' },
    clock: systemClock,
    startDesktop,
  })
  const windows = () => desktop!.windows.all() as ChromiumWindow[]
  return {
    windows,
    open: (options) => desktop!.windows.open(options),
    async end() {
      desktop!.program.quit()
      while (windows().length > 0) await sleep(50)
      await sleep(300)
    },
  }
}

/** Waits until the script in the window says yes. */
export async function until(window: ChromiumWindow, script: string): Promise<void> {
  for (const end = performance.now() + 60_000; !(await window.run(script).catch(() => false)); await sleep(10))
    if (performance.now() > end) throw new Error(`The window does not come to: ${script}`)
}
