// Runs the real program for a test, with windows that nobody sees, and lets the test act in them.
import { type ChildProcess, spawn } from 'node:child_process'
import { mkdirSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { type Browser, chromium, type Page } from 'playwright'
import { portFollows } from '../src/bridge/port.ts'

/** Nobody waits this long unless something is wrong or the machine has much else to do. */
const patienceMs = 120_000

export interface RunningProgram {
  /** Of the host. */
  readonly pid: number
  /** The window of a view, once it has loaded. On the way to "main" the welcome of a first start is closed: that makes a planner. */
  window(view: string): Promise<Page>
  /** Ends the program as Ctrl+C does and gives its exit code. */
  end(): Promise<number | null>
  /** Ends the program and its browser with no chance to write anything. */
  kill(): Promise<void>
  /** Its exit code, once it has ended. */
  ended: Promise<number | null>
  /** What the program has said so far. */
  output(): string
  /** From now on what it says goes into a closed pipe, as when `head` has read enough. */
  closeOutput(): void
}

export function newDataFolder(): { path: string; remove(): Promise<void> } {
  const path = mkdtempSync(join(tmpdir(), 'quillmoor-test-'))
  return { path, remove: () => rm(path, { recursive: true, force: true, maxRetries: 20, retryDelay: 50 }) }
}

/** A new owner takes the planner that is suggested: on the card of a browser or the sheet of a touch form, or by leaving the welcome, which `window` has done. */
export async function makeFirstPlanner(window: Page): Promise<void> {
  await window.waitForSelector('.fr-card, .qm-fr-layer, main:not([inert]) [data-page-kind]')
  if (await window.locator('.qm-fr-layer').count()) {
    for (const step of ['welcome', 'planner']) await window.press(`[data-step="${step}"] .qm-fr-ink`, 'Enter')
    await finishWizard(window)
    await window.press('[data-step="ready"] .qm-fr-ink', 'Enter')
  }
  if (await window.locator('.fr-card').count()) {
    await window.click('.fr-card [type="submit"]')
    await finishWizard(window)
  }
  await window.waitForSelector('.fr-card, .qm-fr-layer, .wz-panel', { state: 'detached' })
}

/** Takes every step that is left as it is. */
export async function finishWizard(window: Page): Promise<void> {
  const panel = window.locator('.wz-panel')
  const bar = panel.locator('button.wz-bar').last()
  await panel.waitFor()
  if (await bar.count()) await bar.click()
  // A hand as quick as a test's would press one step twice.
  const goOn = () => window.press('.wz-foot .primary', 'Enter')
  while ((await panel.getAttribute('data-step')) !== 'preview') await goOn()
  await goOn()
}

/** Takes another planner from the list at the palette's book. */
export async function takePlanner(page: Page, at: number): Promise<void> {
  await page.locator('.pal-book').click({ button: 'right' })
  await page.locator('[role^="menuitem"]').nth(at).click()
}

interface StartOptions {
  /** The test goes through the welcome itself, and the tour starts by itself after it. */
  readonly newOwner?: boolean
  readonly args?: readonly string[]
  /** Through the script of `npm start`, not the host alone. */
  readonly launched?: boolean
}

/** Settings that a test has damaged on purpose stay as they are. */
export function markIntroductionsSeen(dataFolder: string): void {
  const file = join(dataFolder, 'app-settings.json')
  try {
    const settings = JSON.parse(readText(file) || '{}')
    mkdirSync(dataFolder, { recursive: true })
    writeFileSync(file, JSON.stringify({ onboardingDone: true, plannerTourDone: true, ...settings }))
  } catch {
    // The program says what is wrong with them.
  }
}

export async function startProgram(
  dataFolder: string,
  env: Record<string, string> = {},
  { newOwner = false, args = [], launched = false }: StartOptions = {},
): Promise<RunningProgram> {
  if (!newOwner) markIntroductionsSeen(dataFolder)
  const port = join(dataFolder, 'session', 'browser', 'DevToolsActivePort')
  await rm(port, { force: true })
  const program = spawn(
    process.execPath,
    [...(launched ? ['scripts/start.mjs'] : ['--enable-source-maps', 'dist/host/host.mjs']), ...args],
    {
      env: {
        ...process.env,
        QUILLMOOR_DATA_DIR: dataFolder,
        QUILLMOOR_HEADLESS: '1',
        QUILLMOOR_TEST_PORT: '1',
        QUILLMOOR_NO_NEWS: '1',
        ...env,
      },
    },
  )
  const output = collectOutput(program)
  const ended = new Promise<number | null>((done) => program.once('exit', done))
  let browser: Browser | null = null

  /** Tries until it gives something; a program that ended will not. */
  async function wait<T>(what: string, look: () => T | undefined | Promise<T | undefined>): Promise<T> {
    for (let tries = 0; tries < patienceMs / 50 && program.exitCode === null; tries++) {
      const found = await look()
      if (found !== undefined) return found
      await new Promise((done) => setTimeout(done, 50))
    }
    throw new Error(`${what} did not come. The program said:\n${output()}`)
  }

  return {
    pid: program.pid!,
    output,
    closeOutput() {
      program.stdout.destroy()
      program.stderr.destroy()
    },
    ended,
    async window(view) {
      browser ??= await chromium.connectOverCDP(
        await wait('The browser', () => {
          const [number] = readText(port).split('\n')
          return number ? `http://127.0.0.1:${number}` : undefined
        }),
      )
      const pages = () => browser!.contexts().flatMap((context) => context.pages())
      // One that still waits for its port may give way to another.
      const arrived = () => pages().filter((each) => !each.url().endsWith(portFollows))
      const find = (name: string) => arrived().find((each) => new URL(each.url()).searchParams.get('view') === name)
      const page = await wait(`The view "${view}"`, async () => {
        if (view === 'main' && !newOwner && !find('main'))
          await find('onboarding')
            ?.evaluate(() => document.querySelector<HTMLElement>('.ob-close')?.click())
            .catch(() => {})
        return find(view)
      })
      page.setDefaultTimeout(patienceMs)
      await page.waitForLoadState()
      return page
    },
    async kill() {
      const { processInfo } = await (await browser!.newBrowserCDPSession()).send('SystemInfo.getProcessInfo')
      program.kill('SIGKILL')
      for (const { id, type } of processInfo) if (type === 'browser' || type === 'renderer') killQuietly(id)
      await ended
    },
    async end() {
      await browser?.close()
      program.kill('SIGINT')
      return ended
    },
  }
}

function collectOutput(program: ChildProcess): () => string {
  let text = ''
  for (const stream of [program.stdout!, program.stderr!]) stream.on('data', (more) => (text += more))
  return () => text
}

function killQuietly(pid: number): void {
  try {
    process.kill(pid, 'SIGKILL')
  } catch {
    // It went with the one before it.
  }
}

function readText(path: string): string {
  try {
    return readFileSync(path, 'utf8')
  } catch {
    return ''
  }
}
