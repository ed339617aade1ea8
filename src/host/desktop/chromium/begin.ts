// The first steps of a start from a plain Node process. The browser takes longest: it is on its way before the rest of the
// program is even loaded.
import { join } from 'node:path'
import { findBrowser } from '../../../../scripts/browser.mjs'
import { listen, type Listening } from '../../bridge/listen.ts'
import { DataFolder } from '../../data/folder.ts'
import { claimInstance, type Instance } from '../../start/instance.ts'
import { mark } from '../../start/marks.ts'
import { StartFailure } from '../../start/start-failure.ts'
import { readSwitches } from '../../start/switches.ts'
import { dataFolderOfRun, isTrialRun } from '../launch.ts'
import { type BegunBrowser, beginBrowser, type BrowserOptions } from './browser.ts'

export interface Beginning {
  /** Another one runs already, and knows what this start was for. */
  readonly isOpenAlready?: boolean
  /** Runs the program; ends once it is open. */
  run(): Promise<void>
  /** Leaves everything to a start that comes after this one. */
  giveWay(): Promise<void>
}

export interface BegunWindows {
  readonly claimed: Instance
  readonly listening: Listening
  readonly browser: BegunBrowser
  readonly how: Omit<BrowserOptions, 'port'>
}

const { env, platform, argv } = process

export const hasDisplay = platform !== 'linux' || Boolean(env.DISPLAY || env.WAYLAND_DISPLAY)
/** The project's own tests act in the windows; what they started ends with them, however they end. */
export const isTested = env.QUILLMOOR_TEST_PORT === '1'
const needsNoDisplay = isTrialRun(argv) || readSwitches(argv).pingTest
const headless = needsNoDisplay || env.QUILLMOOR_HEADLESS === '1'

/** What fails here is said by `run`. */
export async function beginProgram(): Promise<Beginning> {
  mark('the host runs')
  const nothingBegun = async () => {}
  const hasWindows = needsNoDisplay || (!env.QUILLMOOR_PORT && (hasDisplay || headless))
  if (!hasWindows) return { run: async () => (await import('./run.ts')).serveAnyBrowser(), giveWay: nothingBegun }
  const dataFolder = dataFolderOfRun(argv, env)
  try {
    const begun = await beginWindows(new DataFolder(dataFolder.path))
    return {
      isOpenAlready: begun === null,
      async run() {
        if (begun) await (await import('./run.ts')).runWithWindows(dataFolder.path, begun).catch(giveUp)
        else console.log('Quillmoor is open already. Its window comes to the front.')
        dataFolder.leave()
      },
      async giveWay() {
        begun?.listening.server.close()
        begun?.browser.process.kill('SIGKILL')
        await begun?.browser.ended
        await begun?.claimed.release()
        dataFolder.leave()
      },
    }
  } catch (error) {
    return { run: async () => giveUp(error), giveWay: nothingBegun }
  }
}

/** Null when a host runs on this folder already; it knows then what this start was for. */
async function beginWindows(folder: DataFolder): Promise<BegunWindows | null> {
  const program = findBrowser()
  if (!program) throw new StartFailure('No browser was found that can show the windows. Please install Chromium.')
  const claimed = await claimInstance(folder, argv.slice(2))
  if (!claimed) return null
  const listening = await listen()
  const how = {
    program,
    profile: join(folder.session, 'browser'),
    headless,
    noCurl: Boolean(env.QUILLMOOR_NO_CURL),
    testPort: isTested,
  }
  return { claimed, listening, how, browser: await beginBrowser({ ...how, port: listening.port }) }
}

function giveUp(reason: unknown): never {
  console.error(reason instanceof StartFailure ? reason.message : reason)
  process.exit(1)
}
