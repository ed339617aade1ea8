// The planner's window with its rings and its palette, on a real display.
import { setTimeout as sleep } from 'node:timers/promises'
import type { Page } from 'playwright'
import x11 from 'x11'
import { findBrowser } from '../../scripts/browser.mjs'
import type { Rect } from '../../src/core/base/rect.ts'
import { bookToText } from '../../src/core/records/planner.ts'
import { frameAt, MORPH_TIMINGS } from '../../src/core/window/motion.ts'
import { ringsRegion } from '../../src/core/window/region.ts'
import { startBrowser } from '../../src/host/desktop/chromium/browser.ts'
import { newDataFolder, startProgram } from '../program.ts'
import { type Bench, timed } from './bench.ts'
import { onOwnDisplay } from './display.ts'
import { type FullPlanner, fullPlanner, withSameDaysNow } from './full-planner.ts'
import { folderWith } from './planner-folder.ts'

/** The window opens on the same written days in each planner: an empty week would be drawn sooner than a full one. */
async function inProgram<T>({ entry, data }: FullPlanner, work: (window: Page) => Promise<T>): Promise<T> {
  const folder = await folderWith({ entry, text: bookToText(withSameDaysNow(data)) })
  try {
    return await onOwnDisplay(async () => {
      const program = await startProgram(folder.path, { QUILLMOOR_HEADLESS: '0' })
      try {
        const window = await program.window('main')
        await window.waitForSelector('[data-page-kind]')
        await (await program.window('palette')).waitForSelector('.pal-card.open')
        await sleep(1500)
        return await work(window)
      } finally {
        await program.end()
      }
    })
  } finally {
    await folder.remove()
  }
}

// ---------------------------------------------------------------- dragging

const steps = 200
const structureOfChildren = 0x80000
const moving = 3

/** From each movement of the pointer to the last of the windows, while the planner is written in and saved. */
async function dragTimes(window: Page): Promise<number[]> {
  const { client, screen } = await new Promise<Parameters<Parameters<typeof x11.createClient>[0]>[1]>((done, fail) =>
    x11.createClient((error, display) => (error ? fail(error) : done(display))),
  )
  const root = screen[0]!.root
  const input = await new Promise<import('x11').XExtensions['xtest']>((done, fail) =>
    client.require('xtest', (error, found) => (error ? fail(error) : done(found))),
  )
  let moved = new Set<number>()
  let allMoved = () => {}
  client.on('event', ({ name, wid1 }) => {
    if (name === 'ConfigureNotify' && moved.add(wid1).size === moving) allMoved()
  })
  client.ChangeWindowAttributes(root, { eventMask: structureOfChildren })

  await window.click('[data-share-comment] > div')
  const band = await window.evaluate(() => {
    const { right, top } = document.querySelector('.wc-band')!.getBoundingClientRect()
    return { x: Math.round(screenX + right - 20), y: Math.round(screenY + top + 6) }
  })
  const point = (x: number) => input.FakeInput(input.MotionNotify, 0, 0, root, x, band.y)
  point(band.x)
  input.FakeInput(input.ButtonPress, 1, 0, 0, 0, 0)
  await sleep(300)
  const times: number[] = []
  for (let step = 1; step <= steps; step++) {
    // Every word is saved a moment later, again and again.
    if (step % 40 === 1) void window.keyboard.type('x')
    const all = new Promise<void>((done) => (allMoved = done))
    moved = new Set()
    const start = performance.now()
    point(band.x - step)
    await Promise.race([all, sleep(100)])
    times.push(performance.now() - start)
    await sleep(10)
  }
  input.FakeInput(input.ButtonRelease, 1, 0, 0, 0, 0)
  await sleep(50)
  client.terminate()
  return times.sort((a, b) => a - b)
}

let drag: Promise<number[]> | undefined
const share = (part: number) => async () =>
  (await (drag ??= inProgram(fullPlanner(10), dragTimes)))[Math.floor(part * (steps - 1))]!

// ---------------------------------------------------------------- from day to week

interface Change {
  readonly ready: number
  readonly gap: number
  /** Of the window, once it has changed. */
  readonly frame: Rect
}

async function changeTimes(window: Page): Promise<Change[]> {
  const changes: Change[] = []
  for (const [key, kind] of [
    ['w', 'weekly'],
    ['d', 'daily'],
    ['w', 'weekly'],
    ['d', 'daily'],
  ] as const) {
    // The page listens before the key is pressed, however busy the computer is.
    const change = await window.evaluateHandle(
      (wanted) => ({
        seen: new Promise<Change>((done) => {
          const begin = () => {
            const start = performance.now()
            let [last, gap] = [start, 0]
            const look = () => {
              const now = performance.now()
              gap = Math.max(gap, now - last)
              last = now
              const there = document.querySelector(`[data-page-kind="${wanted}"]`)
              const isFree = there && innerWidth > innerHeight === (wanted === 'weekly')
              const frame = { x: screenX, y: screenY, width: innerWidth, height: innerHeight }
              if (isFree && !document.querySelector('.wc-veil')) done({ ready: now - start, gap, frame })
              else requestAnimationFrame(look)
            }
            requestAnimationFrame(look)
          }
          addEventListener('keydown', begin, { capture: true, once: true })
        }),
      }),
      kind,
    )
    await window.keyboard.press(key)
    changes.push(await change.evaluate(({ seen }) => seen))
    await sleep(500)
  }
  // The first way there and back draws both pages for the first time.
  return changes.slice(2)
}

/** The time between frames, the shortest first. */
async function gapsInPage(length: number): Promise<number[]> {
  const gaps: number[] = []
  for (let last = performance.now(), end = last + length; last < end; last += gaps.at(-1)!) {
    await new Promise(requestAnimationFrame)
    gaps.push(performance.now() - last)
  }
  return gaps.sort((a, b) => a - b)
}

/** Ruled lines over the whole window: each size of it is drawn anew, as that of the program is. */
const ruledPage = `data:text/html,${encodeURIComponent(`<!doctype html><title>Bare</title><style>
  html { height: 100%; background: repeating-linear-gradient(#fffdf8 0 31px, #d8d2c4 31px 32px) }
</style>`)}`

/**
 * What the same browser takes for a window with ruled lines and nothing else, on the same ways. Without a GPU it needs long for the
 * first frame of a new size, whatever is in it.
 */
async function bareGap(frames: readonly Rect[]): Promise<number> {
  const profile = newDataFolder()
  const { devtools, ended } = startBrowser({
    program: findBrowser()!,
    profile: profile.path,
    headless: false,
    // Nobody listens there: the page brings all that it shows.
    port: 9,
    address: ruledPage,
  })
  try {
    let page: { title: string; targetId: string } | undefined
    while (!page) {
      await sleep(100)
      const { targetInfos } = await devtools.send('Target.getTargets')
      page = targetInfos.find(({ title }: { title: string }) => title === 'Bare')
    }
    const { targetId } = page
    const { sessionId } = await devtools.send('Target.attachToTarget', { targetId, flatten: true })
    const { windowId } = await devtools.send('Browser.getWindowForTarget', { targetId })
    const place = ({ x: left, y: top, width, height }: Rect) =>
      devtools.send('Browser.setWindowBounds', { windowId, bounds: { left, top, width, height } })
    const length = MORPH_TIMINGS.frame + 200
    const measuring = { expression: `(${gapsInPage})(${length})`, awaitPromise: true, returnByValue: true }
    const longest: number[] = []
    for (let way = 0; way < 4; way++) {
      const [from, to] = [frames[way % 2]!, frames[(way + 1) % 2]!]
      await place(from)
      await sleep(500)
      const gaps = devtools.send('Runtime.evaluate', measuring, sessionId)
      const start = performance.now()
      for (let elapsed = 0; elapsed < MORPH_TIMINGS.frame; elapsed = performance.now() - start) {
        void place(frameAt(from, to, elapsed, MORPH_TIMINGS.frame))
        await sleep(1000 / 60)
      }
      await place(to)
      longest.push((await gaps).result.value.at(-1))
    }
    // The first way there and back draws both sizes for the first time.
    return Math.max(...longest.slice(2))
  } finally {
    await devtools.send('Browser.close').catch(() => {})
    await ended
    await profile.remove()
  }
}

/** The longest gap between frames while the window glides, in frames of a window at rest. */
async function glideGap(window: Page, toggle: () => Promise<void>): Promise<number> {
  const idle = (await window.evaluate(gapsInPage, 500)).at(5)!
  let longest = 0
  // The first way there and back draws both for the first time.
  for (let way = 0; way < 3; way++) {
    const gaps = window.evaluate(gapsInPage, 650)
    await toggle()
    longest = (await gaps).at(-1)!
    await sleep(1500)
  }
  return longest / idle
}

const glides: Record<string, (window: Page, way: number) => Promise<void>> = {
  'day to week': (window, way) => window.keyboard.press(way % 2 === 0 ? 'w' : 'd'),
  'one page to two': (window) =>
    window
      .context()
      .pages()
      .find((page) => page.url().includes('view=palette'))!
      .dispatchEvent('[data-spread-toggle]', 'click'),
}

let changes: Promise<Change[]> | undefined
const changed = () => (changes ??= inProgram(fullPlanner(10), changeTimes))
const worst = async (figure: 'ready' | 'gap') => Math.max(...(await changed()).map((change) => change[figure]))

async function gapToBare(): Promise<number> {
  const frames = (await changed()).map(({ frame }) => frame)
  const [ours, bare] = [await worst('gap'), await onOwnDisplay(() => bareGap(frames))]
  console.log(`  ${Math.round(ours)} ms ÷ ${Math.round(bare)} ms`)
  return ours / bare
}

const wires = { kind: 'weekly', u: 0.75, outside: 28.5, along: 0 } as const

/** All figures of one run of the program, with ten full years. */
const once = { anyPlanner: true, runs: 1 } as const

export default [
  { name: 'drag the window: pointer to the last of three', goal: { most: 4 }, ...once, measure: share(0.5) },
  { name: 'drag the window: slowest in a hundred', goal: { most: 16 }, ...once, measure: share(0.99) },
  { name: 'window from day to week: key to a free page', goal: { most: 950 }, ...once, measure: () => worst('ready') },
  {
    name: 'window from day to week: longest gap between frames ÷ that of a bare window',
    unit: '×',
    goal: { most: 1.5 },
    ...once,
    measure: gapToBare,
  },
  ...Object.entries(glides).map(([name, toggle]): Bench => ({
    name: `window glides from ${name}: longest gap ÷ an idle frame`,
    unit: '×',
    goal: { most: 3 },
    runs: 1,
    measure(planner) {
      let way = 0
      return inProgram(planner, (window) => glideGap(window, () => toggle(window, way++)))
    },
  })),
  {
    name: 'window cut to its rings at scale 2',
    goal: { most: 2 },
    anyPlanner: true,
    runs: 15,
    measure: () => timed(() => ringsRegion(wires, { width: 1500, height: 40 }, 2)),
  },
] satisfies Bench[]
