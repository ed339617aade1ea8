// The program as a whole: the memory that one more window costs.
import { readdirSync, readFileSync } from 'node:fs'
import { findBrowser } from '../../scripts/browser.mjs'
import { startPageServer } from '../../src/host/bridge/server.ts'
import type { Desktop } from '../../src/host/desktop/contract.ts'
import { startChromiumDesktop } from '../../src/host/desktop/chromium/desktop.ts'
import type { Bench } from './bench.ts'

/** Opens a first window, then gives what the second one costs. */
async function furtherWindow(cost: (desktop: Desktop, open: () => Promise<void>) => Promise<number>): Promise<number> {
  const server = await startPageServer({ folder: 'dist/views' })
  const desktop = await startChromiumDesktop({
    program: findBrowser()!,
    server,
    headless: true,
    iconFile: 'dist/icon.ico',
    startAgainCode: 0,
  })
  desktop.serveViews({
    startValues: () => ({ members: [], values: {} }),
    call: async () => null,
    send() {},
    listen() {},
  })
  const open = async () => {
    // The promise settles at the window's "loaded", so whoever awaits open() can count on a loaded
    // view.
    const window = await desktop.windows.open({ view: { view: 'snap', query: { shot: 'start_failure' } } })
    await new Promise<void>((done) => window.on('loaded', () => done()))
  }
  await open()
  // The first window stays open meanwhile. What all windows share is thus already there and does
  // not count towards the second.
  const figure = await cost(desktop, open)
  await desktop.program.end()
  return figure
}

/** Memory of the processes that this one has started, shared parts divided among them. */
function childMemoryMb(): number {
  const parents = new Map<number, number>()
  for (const name of readdirSync('/proc').filter((each) => /^\d+$/.test(each)))
    try {
      // The name of a process stands in brackets and may contain spaces, so the match begins at
      // the closing one: "812 (chrome) S 640" gives the parent 640.
      const [, parent] = /\) \S+ (\d+)/.exec(readFileSync(`/proc/${name}/stat`, 'utf8'))!
      parents.set(Number(name), Number(parent))
    } catch {
      // It has ended meanwhile.
    }
  // Climbs from parent to parent until it meets this process or runs out. An unknown parent counts
  // as 0, which ends the climb.
  const isOurs = (id: number): boolean => id === process.pid || (id > 1 && isOurs(parents.get(id) ?? 0))
  let kilobytes = 0
  for (const id of parents.keys())
    if (id !== process.pid && isOurs(id))
      try {
        // A page of memory shared by four processes counts a quarter in each, so the sum does not
        // count it four times.
        kilobytes += Number(/^Pss:\s+(\d+)/m.exec(readFileSync(`/proc/${id}/smaps_rollup`, 'utf8'))?.[1] ?? 0)
      } catch {
        // As above.
      }
  return kilobytes / 1024
}

const settle = () => new Promise((done) => setTimeout(done, 500))

export default [
  {
    name: 'memory of a further window',
    unit: 'MB',
    anyPlanner: true,
    runs: 3,
    measure: () =>
      furtherWindow(async (_, open) => {
        await settle()
        // Read after the first window has settled: 420 MB here and 465 MB at the end give 45 for
        // the further window.
        const before = childMemoryMb()
        await open()
        await settle()
        return childMemoryMb() - before
      }),
  },
] satisfies Bench[]
