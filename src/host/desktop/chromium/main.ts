// Runs the program from a plain Node process: with real windows where there is a display, else for any browser.
import { Socket } from 'node:net'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { findBrowser } from '../../../../scripts/browser.mjs'
import { addresses } from '../../../core/program/addresses.ts'
import { catalogReach, catalogSource } from '../../../core/stickers/source.ts'
import { languageFromChoice } from '../../../core/texts/language.ts'
import { startPageServer } from '../../bridge/server.ts'
import { DataFolder } from '../../data/folder.ts'
import { stopSystemClock, systemClock } from '../../start/clock.ts'
import { claimInstance } from '../../start/instance.ts'
import { installLastResort } from '../../start/last-resort.ts'
import { mark } from '../../start/marks.ts'
import { StartFailure } from '../../start/start-failure.ts'
import { readSwitches } from '../../start/switches.ts'
import type { Desktop } from '../contract.ts'
import { dataFolderOfRun, isTrialRun, startAgainCode, startWindowPages } from '../launch.ts'
import { startChromiumDesktop } from './desktop.ts'

const plainPort = 4180

const { env, platform, argv } = process
const built = join(dirname(fileURLToPath(import.meta.url)), '..')

function giveUp(reason: unknown): never {
  console.error(reason)
  process.exit(1)
}

const hasDisplay = platform !== 'linux' || Boolean(env.DISPLAY || env.WAYLAND_DISPLAY)
const needsNoDisplay = isTrialRun(argv) || readSwitches(argv).pingTest
const headless = needsNoDisplay || env.QUILLMOOR_HEADLESS === '1'

/** The project's own tests act in the windows; what they started ends with them, however they end. */
const tested = env.QUILLMOOR_TEST_PORT === '1'
if (tested && process.stdin instanceof Socket)
  process.stdin
    .on('close', () => process.exit(1))
    .resume()
    .unref()

const watching = argv.includes('--watch')

mark('the host runs')
installLastResort()
process.once('beforeExit', stopSystemClock)
if (needsNoDisplay || (!env.QUILLMOOR_PORT && (hasDisplay || headless))) {
  const program = findBrowser() ?? giveUp('No browser was found that can show the windows. Please install Chromium.')
  const dataFolder = dataFolderOfRun(argv, env)
  const desktop = await runWithWindows(program, dataFolder.path).catch((error: unknown) =>
    giveUp(error instanceof StartFailure ? error.message : error),
  )
  if (!desktop) console.log('Quillmoor is open already. Its window comes to the front.')
  dataFolder.leave()
} else await serveAnyBrowser()

/** The browser takes longest: it starts as soon as the folder is ours, and the rest of the host loads while it comes up. */
async function runWithWindows(program: string, dataFolder: string): Promise<Desktop | null> {
  const args = argv.slice(2)
  const folder = new DataFolder(dataFolder)
  const claimed = await claimInstance(folder, args)
  if (!claimed) return null
  const server = await startWindowPages(built, env, { watching })
  let browserStarted = () => {}
  const desktop = startChromiumDesktop({
    program,
    server,
    profile: join(folder.session, 'browser'),
    headless,
    iconFile: join(built, 'icon.ico'),
    noCurl: Boolean(env.QUILLMOOR_NO_CURL),
    testPort: tested,
    tools: watching,
    startAgainCode,
    onBrowserStarted: () => browserStarted(),
  })
  await Promise.race([new Promise<void>((done) => (browserStarted = done)), desktop])
  const { runHost } = await import('../../main.ts')
  return runHost({ dataFolder, args, env, clock: systemClock, claimed, startDesktop: () => desktop })
}

/** Without a display, or where a port is named: the same program in any browser, which keeps the planners itself. */
async function serveAnyBrowser(): Promise<void> {
  const port = Number(env.QUILLMOOR_PORT || plainPort)
  const server = await startPageServer({
    folder: join(built, 'views'),
    // Without a host the page asks for the plans of partners itself.
    reach: [...catalogReach(catalogSource()), ...(addresses.partnerApi ? [addresses.partnerApi] : [])],
    port,
    hosts: (taken) => [`127.0.0.1:${taken}`, `localhost:${taken}`],
  }).catch(() => giveUp(`Port ${port} is taken. Name another one in QUILLMOOR_PORT.`))
  const language = languageFromChoice(env.QUILLMOOR_LANG)
  const address = `http://127.0.0.1:${server.port}${language ? `/?lang=${language}` : ''}`
  console.log(`${hasDisplay ? '' : 'There is no display here. '}Open the planner in a browser: ${address}`)
  console.log('That browser keeps what you write. Press Ctrl+C to end.')
  for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => void server.close())
}
