// One start of the program, and one of a bare window of the same browser, each with the times of its stations.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { createInterface } from 'node:readline'
import { setTimeout as sleep } from 'node:timers/promises'
import { findBrowser } from '../../scripts/browser.mjs'
import { pageOrigin } from '../../src/host/bridge/address.ts'
import { startBrowser } from '../../src/host/desktop/chromium/browser.ts'

/** Milliseconds since the start, by station. */
export type Marks = Map<string, number>

export interface Start {
  readonly marks: Marks
  /** What the planner window had asked for when its page stood. */
  readonly scriptKb: number
}

export const epochNow = () => performance.timeOrigin + performance.now()

const patienceMs = 60_000
/** The browser keeps compiled script and its cache a moment after a page has loaded. */
const lingerMs = 700

/** Runs what `npm start` runs until it has passed all these stations. Nothing watches it but its own marks. */
export async function startOfProgram(
  dataFolder: string,
  headless: boolean,
  until: readonly string[],
  language = 'ko',
): Promise<Start> {
  // With it Node reads all certificates of a guarded network at each start, before the program's first line.
  const { NODE_EXTRA_CA_CERTS: _, ...env } = process.env
  const begun = epochNow()
  const program = spawn(process.execPath, ['scripts/start.mjs'], {
    stdio: ['ignore', 'pipe', 'inherit'],
    env: {
      ...env,
      QUILLMOOR_DATA_DIR: dataFolder,
      QUILLMOOR_HEADLESS: headless ? '1' : '0',
      QUILLMOOR_LANG: language,
      QUILLMOOR_NO_NEWS: '1',
      QUILLMOOR_START_MARKS: '1',
    },
  })
  const ended = once(program, 'exit')
  const marks: Marks = new Map()
  let scriptKb = NaN
  const passed = new Promise<void>((done) =>
    createInterface(program.stdout).on('line', (line) => {
      const [, time, name, kilobytes] = /^\[start\] (\S+) (.*?)(?: \((\d+) KB.*)?$/.exec(line) ?? []
      if (!name || marks.has(name)) return
      marks.set(name, Number(time) - begun)
      if (name === 'main: the page stands') scriptKb = Number(kilobytes)
      if (until.every((station) => marks.has(station))) done()
    }),
  )
  await Promise.race([passed, ended, sleep(patienceMs, null, { ref: false })])
  await sleep(lingerMs)
  program.kill('SIGTERM')
  await ended
  const missed = until.find((station) => !marks.has(station))
  if (missed) throw new Error(`The start did not come to "${missed}".`)
  return { marks, scriptKb }
}

const barePage = `<!doctype html><title>Bare</title><p>One line</p><script>
  requestAnimationFrame(() => setTimeout(() =>
    fetch('/drawn?' + [performance.timeOrigin, performance.timeOrigin + performance.now()])))
</script>`

/** The same browser with the same switches. With `further` it opens a second window, whose time is the last mark. */
export async function startOfBareWindow(profile: string, headless: boolean, further = false): Promise<Marks> {
  const server = createServer((request, response) => {
    const [path, times] = request.url!.split('?')
    if (path === '/drawn') server.emit('drawn', ...times!.split(',').map(Number))
    response.writeHead(200, { 'content-type': 'text/html' }).end(barePage)
  })
  await once(server.listen(0, '127.0.0.1'), 'listening')
  const drawn = () => once(server, 'drawn', { signal: AbortSignal.timeout(patienceMs) }) as Promise<[number, number]>
  const first = drawn()
  const begun = epochNow()
  const { port } = server.address() as AddressInfo
  const { devtools, ended } = startBrowser({ program: findBrowser()!, profile, headless, port })
  try {
    await devtools.send('Browser.getVersion')
    const marks: Marks = new Map([['the browser answers', epochNow() - begun]])
    const [loading, standing] = await first
    marks.set('main: begins to load', loading - begun).set('main: the page stands', standing - begun)
    await sleep(lingerMs)
    if (!further) return marks
    const { targetInfos } = await devtools.send('Target.getTargets')
    const { targetId } = targetInfos.find(({ type }: { type: string }) => type === 'page')
    const { sessionId } = await devtools.send('Target.attachToTarget', { targetId, flatten: true })
    const second = drawn()
    const asked = epochNow()
    const expression = `void open('${pageOrigin}/', '', 'popup,noopener')`
    await devtools.send('Runtime.evaluate', { expression, userGesture: true }, sessionId)
    return marks.set('a further window', (await second)[1] - asked)
  } finally {
    await devtools.send('Browser.close').catch(() => {})
    await ended
    server.closeAllConnections()
    server.close()
  }
}
