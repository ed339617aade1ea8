// Starts the installed browser with a profile of its own and without anything of a browser around the pages.
import { type ChildProcess, spawn } from 'node:child_process'
import { mkdirSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { emptyPage, pageOrigin } from '../../bridge/address.ts'
import { portFollows } from '../../../bridge/port.ts'
import { mark } from '../../start/marks.ts'
import { engineSwitches } from '../launch.ts'
import { connectDevTools, type DevTools } from './devtools.ts'
import { clearStoredZoom, firstAddressIn } from './profile.ts'

export interface BrowserOptions {
  program: string
  profile: string
  /** The profile goes when the browser ends. */
  temporary?: boolean
  headless: boolean
  port: number
  /** What its first window opens with; an empty page when absent. */
  address?: string
  /** Pages turn flat: live pages cannot be pictured. */
  noCurl?: boolean
  /** Lets the project's tests act in the windows. */
  testPort?: boolean
}

export interface RunningBrowser {
  devtools: DevTools
  process: ChildProcess
  ended: Promise<void>
}

export interface BegunBrowser extends RunningBrowser {
  /** What its first window shows already, but for its port. */
  readonly begun: string | null
}

/** It begins with the page of the last start, which loads while the host gets ready. */
export async function beginBrowser(options: Omit<BrowserOptions, 'address'>): Promise<BegunBrowser> {
  mkdirSync(options.profile, { recursive: true })
  const [begun] = await Promise.all([firstAddressIn(options.profile), clearStoredZoom(options.profile)])
  const address = begun ? { address: `${begun}${portFollows}` } : {}
  const browser = startBrowser({ ...options, ...address })
  mark('the browser is started')
  return { ...browser, begun }
}

export function startBrowser(options: BrowserOptions): RunningBrowser {
  const asRoot = process.getuid?.() === 0
  const { env, way } = withFileNames(process.env)
  const [program, ...words] = [...way, options.program]
  const child = spawn(
    program!,
    [
      ...words,
      '--remote-debugging-pipe',
      options.testPort && '--remote-debugging-port=0',
      `--user-data-dir=${options.profile}`,
      `--app=${options.address ?? `${pageOrigin}${emptyPage}`}`,
      ...Object.entries(engineSwitches(options.port, options.noCurl)).map(([name, value]) => `--${name}=${value}`),
      '--no-first-run',
      '--no-default-browser-check',
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-sync',
      '--disable-extensions',
      '--disable-pinch',
      '--disable-background-timer-throttling',
      '--disable-renderer-backgrounding',
      '--disable-backgrounding-occluded-windows',
      '--hide-crash-restore-bubble',
      '--password-store=basic',
      '--enable-unsafe-swiftshader',
      // Windows can only be placed through X11.
      process.env.DISPLAY && process.env.WAYLAND_DISPLAY && '--ozone-platform=x11',
      // Without it a bar above the page warns of the resolver's rule. It leaves the sandbox on.
      '--test-type',
      // The browser does not start as root with its sandbox.
      asRoot && '--no-sandbox',
      ...(options.headless ? ['--headless', '--screen-info={1920x1080}', '--hide-scrollbars'] : []),
    ].filter((flag) => typeof flag === 'string'),
    {
      stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
      detached: process.platform !== 'win32',
      // On a busy computer an input method under Linux would else hand over a space behind the syllable that follows it, or in its place.
      env: { IBUS_ENABLE_SYNC_MODE: '1', ...env },
    },
  )
  const ended = new Promise<void>((done) => {
    child.once('error', () => done())
    child.once('exit', () => done())
  })
  return {
    devtools: connectDevTools(child),
    process: child,
    ended: ended.then(async () => {
      // The browser's last processes write to the profile for a moment longer.
      if (options.temporary) await rm(options.profile, { recursive: true, force: true, maxRetries: 20, retryDelay: 50 })
    }),
  }
}

/**
 * Whether a locale is installed, only a program of the system can tell. A shell asks it on its way to the browser, which takes its
 * place: this process would stand still while it starts one more. Without the program the name is believed.
 */
const ASK_FOR_LOCALE = `if command -v locale > /dev/null && [ -n "$(locale charmap 2>&1 > /dev/null)" ]
then export LC_ALL=C.UTF-8
fi
exec "$0" "$@"`

/** Under Linux a browser without a locale, or with one that is not installed, opens no file with a Korean name. */
export function withFileNames(env: NodeJS.ProcessEnv): { env: NodeJS.ProcessEnv; way: string[] } {
  const named = Object.entries(env).flatMap(([name, value]) => (value && /^(LANG|LC_.*)$/.test(name) ? [value] : []))
  const letters = env.LC_ALL || env.LC_CTYPE || env.LANG || 'C'
  if (process.platform !== 'linux') return { env, way: [] }
  if (/^(C|POSIX)$/.test(letters)) return { env: { ...env, LC_ALL: 'C.UTF-8' }, way: [] }
  // It would be taken in the place of any other.
  if (named.every((name) => name === 'C.UTF-8')) return { env, way: [] }
  return { env, way: ['/bin/sh', '-c', ASK_FOR_LOCALE] }
}
