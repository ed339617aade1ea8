// Runs the program from a plain Node process: with real windows where there is a display, else for any browser.
import { mkdtempSync, rmSync } from 'node:fs'
import { Socket } from 'node:net'
import { homedir, tmpdir } from 'node:os'
import { dirname, join, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'
import { findBrowser } from '../../../../scripts/browser.mjs'
import { reachableServer, serverOrigins } from '../../../core/sync/server-choice.ts'
import { catalogReach, catalogSource } from '../../../core/stickers/source.ts'
import { languageFromChoice } from '../../../core/texts/language.ts'
import { serveSources } from '../../bridge/develop.ts'
import { startPageServer } from '../../bridge/server.ts'
import { runHost } from '../../main.ts'
import { pdfTestFolder } from '../../print/self-check.ts'
import { snapFolder } from '../../snap/run.ts'
import { systemClock } from '../../start/clock.ts'
import { installLastResort } from '../../start/last-resort.ts'
import { StartFailure } from '../../start/start-failure.ts'
import { startChromiumDesktop } from './desktop.ts'

/** The start script begins anew when the host ends with this code. */
const startAgainCode = 75
const plainPort = 4180

const { env, platform, argv } = process
const views = join(dirname(fileURLToPath(import.meta.url)), '..', 'views')

function giveUp(reason: unknown): never {
  console.error(reason)
  process.exit(1)
}

function dataFolder(): string {
  if (env.QUILLMOOR_DATA_DIR) return resolve(env.QUILLMOOR_DATA_DIR)
  const places = {
    win32: env.APPDATA ?? join(homedir(), 'AppData', 'Roaming'),
    darwin: join(homedir(), 'Library', 'Application Support'),
  }
  const place = places[platform as 'win32' | 'darwin'] ?? env.XDG_DATA_HOME ?? join(homedir(), '.local', 'share')
  return join(place, 'Quillmoor')
}

const hasDisplay = platform !== 'linux' || Boolean(env.DISPLAY || env.WAYLAND_DISPLAY)
/** Pictures of the views and trial PDFs need nobody's planners and no display. */
const onlyPictures = snapFolder(argv) !== null || pdfTestFolder(argv) !== null
const headless = onlyPictures || env.QUILLMOOR_HEADLESS === '1'
const passingFolder = onlyPictures ? mkdtempSync(join(tmpdir(), 'quillmoor-snap-')) : null

/** The project's own tests act in the windows; what they started ends with them, however they end. */
const tested = env.QUILLMOOR_TEST_PORT === '1'
if (tested && process.stdin instanceof Socket)
  process.stdin
    .on('close', () => process.exit(1))
    .resume()
    .unref()

const watching = argv.includes('--watch')

installLastResort()
if (onlyPictures || (!env.QUILLMOOR_PORT && (hasDisplay || headless))) {
  const program = findBrowser() ?? giveUp('No browser was found that can show the windows. Please install Chromium.')
  const desktop = await runHost({
    dataFolder: passingFolder ?? dataFolder(),
    args: argv.slice(2),
    env,
    clock: systemClock,
    async startDesktop(folder) {
      const server = await startPageServer({
        folder: views,
        reach: [...serverOrigins(reachableServer(env.QUILLMOOR_SYNC_URL)), ...catalogReach(catalogSource(env))],
        ...(watching ? { develop: serveSources(join(views, '..', '..')) } : {}),
      })
      return startChromiumDesktop({
        program,
        server,
        profile: join(folder.session, 'browser'),
        headless,
        iconFile: join(views, '..', 'icon.ico'),
        noCurl: Boolean(env.QUILLMOOR_NO_CURL),
        testPort: tested,
        tools: watching,
        startAgainCode,
      })
    },
  }).catch((error: unknown) => giveUp(error instanceof StartFailure ? error.message : error))
  if (!desktop) console.log('Quillmoor is open already. Its window comes to the front.')
  if (passingFolder) rmSync(passingFolder, { recursive: true, force: true })
} else await serveAnyBrowser()

/** Without a display, or where a port is named: the same program in any browser, which keeps the planners itself. */
async function serveAnyBrowser(): Promise<void> {
  const port = Number(env.QUILLMOOR_PORT || plainPort)
  const server = await startPageServer({
    folder: views,
    reach: catalogReach(catalogSource()),
    port,
    hosts: (taken) => [`127.0.0.1:${taken}`, `localhost:${taken}`],
  }).catch(() => giveUp(`Port ${port} is taken. Name another one in QUILLMOOR_PORT.`))
  const language = languageFromChoice(env.QUILLMOOR_LANG)
  const address = `http://127.0.0.1:${server.port}${language ? `/?lang=${language}` : ''}`
  console.log(`${hasDisplay ? '' : 'There is no display here. '}Open the planner in a browser: ${address}`)
  console.log('That browser keeps what you write. Press Ctrl+C to end.')
  for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => void server.close())
}
