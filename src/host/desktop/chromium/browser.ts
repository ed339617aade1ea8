// Starts the installed browser with a profile of its own and without anything of a browser around the pages.
import { type ChildProcess, execFile, spawn } from 'node:child_process'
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
  env?: NodeJS.ProcessEnv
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

/** Asked for early, so that the browser need not wait for it. */
const environment = withFileNames(process.env)

/** It begins with the page of the last start, which loads while the host gets ready. */
export async function beginBrowser(options: Omit<BrowserOptions, 'address'>): Promise<BegunBrowser> {
  mkdirSync(options.profile, { recursive: true })
  const [begun] = await Promise.all([firstAddressIn(options.profile), clearStoredZoom(options.profile)])
  const address = begun ? { address: `${begun}${portFollows}` } : {}
  const browser = startBrowser({ env: await environment, ...options, ...address })
  mark('the browser is started')
  return { ...browser, begun }
}

export function startBrowser(options: BrowserOptions): RunningBrowser {
  const asRoot = process.getuid?.() === 0
  const child = spawn(
    options.program,
    [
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
      env: options.env ?? process.env,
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

/** Under Linux a browser without a locale, or with one that is not installed, opens no file with a Korean name. */
export async function withFileNames(env: NodeJS.ProcessEnv): Promise<NodeJS.ProcessEnv> {
  if (process.platform !== 'linux') return env
  const named = env.LC_ALL || env.LC_CTYPE || env.LANG || 'C'
  const isThere = !/^(C|POSIX)$/.test(named) && (await isInstalled(env))
  return isThere ? env : { ...env, LC_ALL: 'C.UTF-8' }
}

/** The program complains about a missing locale, yet answers. Where there is no such program, the names are believed. */
function isInstalled(env: NodeJS.ProcessEnv): Promise<boolean> {
  return new Promise((answer) => {
    execFile('locale', ['charmap'], { env }, (_error, _charset, complaint) => answer(!complaint))
  })
}
