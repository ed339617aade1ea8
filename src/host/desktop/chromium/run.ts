// Runs the program from a plain Node process: with real windows where there is a display, else for any browser.
import { Socket } from 'node:net'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { addresses } from '../../../core/program/addresses.ts'
import { catalogReach, catalogSource } from '../../../core/stickers/source.ts'
import { languageFromChoice } from '../../../core/texts/language.ts'
import { startPageServer } from '../../bridge/server.ts'
import { stopSystemClock, systemClock } from '../../start/clock.ts'
import { installLastResort } from '../../start/last-resort.ts'
import { leaveSilentDrives } from '../../start/quit.ts'
import { startAgainCode } from '../launch.ts'
import { startWindowPages } from '../window-pages.ts'
import { type BegunWindows, hasDisplay, isTested } from './begin.ts'
import { startChromiumDesktop } from './desktop.ts'

const plainPort = 4180

const { env, argv } = process
const built = join(dirname(fileURLToPath(import.meta.url)), '..')
const watching = argv.includes('--watch')

if (isTested && process.stdin instanceof Socket)
  process.stdin
    .on('close', () => process.exit(1))
    .resume()
    .unref()

installLastResort()
process.once('beforeExit', stopSystemClock)

/** The rest of the host loads while the browser comes up. */
export async function runWithWindows(
  dataFolder: string,
  { claimed, listening, browser, how }: BegunWindows,
): Promise<void> {
  const server = await startWindowPages(built, env, { listening, watching })
  const desktop = startChromiumDesktop({
    ...how,
    browser,
    server,
    iconFile: join(built, 'icon.ico'),
    tools: watching,
    startAgainCode,
    ended: leaveSilentDrives,
  })
  // It is waited for once the host is ready; until then nobody hears that it failed.
  desktop.catch(() => {})
  const { runHost } = await import('../../main.ts')
  await runHost({ dataFolder, args: argv.slice(2), env, clock: systemClock, claimed, startDesktop: () => desktop })
}

/** Without a display, or where a port is named: the same program in any browser, which keeps the planners itself. */
export async function serveAnyBrowser(): Promise<void> {
  const port = Number(env.QUILLMOOR_PORT || plainPort)
  const server = await startPageServer({
    folder: join(built, 'views'),
    // Without a host the page asks for the plans of partners itself.
    reach: [...catalogReach(catalogSource()), ...(addresses.partnerApi ? [addresses.partnerApi] : [])],
    port,
    hosts: (taken) => [`127.0.0.1:${taken}`, `localhost:${taken}`],
  }).catch(() => {
    console.error(`Port ${port} is taken. Name another one in QUILLMOOR_PORT.`)
    process.exit(1)
  })
  const language = languageFromChoice(env.QUILLMOOR_LANG)
  const address = `http://127.0.0.1:${server.port}${language ? `/?lang=${language}` : ''}`
  console.log(`${hasDisplay ? '' : 'There is no display here. '}Open the planner in a browser: ${address}`)
  console.log('That browser keeps what you write. Press Ctrl+C to end.')
  for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => void server.close())
}
