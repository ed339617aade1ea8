// The pads beside the planner: one on every day and six pinned ones, in real windows.
import { setTimeout as sleep } from 'node:timers/promises'
import type { Point } from '../../src/core/base/rect.ts'
import { bookToText } from '../../src/core/records/planner.ts'
import type { ChromiumWindow } from '../../src/host/desktop/chromium/window.ts'
import { connectInput, type RealInput } from '../real-input.ts'
import { type Bench, figuresOf, timed } from './bench.ts'
import { onOwnDisplay } from './display.ts'
import { type FullPlanner, withDeskPads } from './full-planner.ts'
import { startHost, until } from './host.ts'
import { runInPage } from './page.ts'
import { folderWith } from './planner-folder.ts'

const steps = 200
/**
 * For an even count this is the upper of the two middle figures: 200 times give index 100, 9 give
 * index 4.
 */
const median = (times: number[]) => times.toSorted((a, b) => a - b)[times.length >> 1]!

interface Desk {
  readonly main: ChromiumWindow
  readonly side: ChromiumWindow
  readonly input: RealInput
}

/**
 * Runs the work with a fresh host on its own copy of the planner, and waits until the side window
 * shows the expected pads: six pinned and one for the day, or none without `pads`.
 */
async function atDesk<T>(planner: FullPlanner, work: (desk: Desk) => Promise<T>, pads = true): Promise<T> {
  // The pads that are counted here are the only ones.
  const ext = Object.fromEntries(Object.entries(planner.data.ext).filter(([name]) => !name.startsWith('pad-')))
  const bare = { ...planner, data: { ...planner.data, ext } }
  const folder = await folderWith({ ...planner, text: bookToText(pads ? withDeskPads(bare) : bare.data) })
  return onOwnDisplay(async () => {
    const [host, input] = [await startHost(folder.path), await connectInput()]
    try {
      const find = () => host.windows().find((window) => window.view() === 'deskside')
      while (!find()) await sleep(50)
      await until(find()!, `document.querySelectorAll('[data-desk-pad]').length === ${pads ? 7 : 0}`)
      await until(host.windows()[0]!, `document.querySelector('.wc-band') !== null`)
      await sleep(2000)
      return await work({ main: host.windows()[0]!, side: find()!, input })
    } finally {
      input.end()
      await host.end()
      await folder.remove()
    }
  })
}

/** The first arguments of all calls from now on, as text. */
function listenTo(window: ChromiumWindow, member: 'push' | 'setShape'): string[] {
  // `own` is bound before the member is replaced, so the window still does its work. The cut at
  // 200 characters means that callers can only match what stands near the start of the arguments.
  const [heard, own] = [[] as string[], window[member].bind(window) as (...args: unknown[]) => void]
  window[member] = (...args: unknown[]) => {
    heard.push(JSON.stringify(args).slice(0, 200))
    own(...args)
  }
  return heard
}

/**
 * Page pixels are added to the window's bounds unscaled. A window at 100, 50 with a box whose
 * right is 400 and top 30 gives 480, 86.
 */
async function placeOf(window: ChromiumWindow, selector: string): Promise<Point> {
  const { x, y } = window.bounds()
  const box = `document.querySelector('${selector}').getBoundingClientRect()`
  const [right, top] = (await window.run(`[${box}.right, ${box}.top]`)) as [number, number]
  return { x: x + right - 20, y: y + top + 6 }
}

/**
 * The last pad in the document is taken for the day's; its id has to change when the page turns.
 */
const dayPad = `[...document.querySelectorAll('[data-desk-pad]')].at(-1)?.dataset.deskPad`

async function turn({ main, side, input }: Desk): Promise<number> {
  await input.move(await placeOf(main, '.wc-band'))
  main.focus()
  const times: number[] = []
  for (let turns = 0; turns < 9; turns++) {
    await sleep(900)
    const before = JSON.stringify(await side.run(dayPad))
    times.push(await timed(() => Promise.all([input.press('Left'), until(side, `${dayPad} !== ${before}`)])))
  }
  return median(times)
}

async function carry({ main, side, input }: Desk) {
  const from = await placeOf(side, '[data-desk-pad]')
  await input.down(from)
  // Listening starts once the button is down, and the figures are read before it is let go, so
  // what the release sends is not counted.
  const [asked, outlines] = [listenTo(main, 'push'), listenTo(side, 'setShape')]
  await input.glide(from, { x: from.x - 100, y: from.y + 400 }, steps)
  await until(side, `document.querySelector('.ds-guide') !== null`)
  const figures = {
    edits: asked.filter((text) => text.includes('"type":"deskpads.')).length,
    outlines: outlines.length,
  }
  await input.up()
  return figures
}

/** From each move of the pointer until the planner has followed it. The way is short: no pad meets the screen's edge. */
async function drag({ main, side, input }: Desk) {
  const [from, times, pushed] = [await placeOf(main, '.wc-band'), [] as number[], listenTo(side, 'push')]
  await input.down(from)
  await sleep(300)
  for (let step = 1; step <= steps; step++) {
    let stop = () => {}
    // The listener is in place before the pointer moves, or a quick `moved` could be missed.
    const moved = new Promise<void>((done) => (stop = main.on('moved', () => done())))
    // The offset swings between 0 and 20 by one pixel a step: step 1 gives 1, step 20 gives 20,
    // step 39 gives 1, and step 200 ends at 0, where the drag began.
    const moving = input.move({ x: from.x + 20 - Math.abs(20 - (step % 40)), y: from.y })
    // A step without a `moved` event counts as about 100 ms instead of holding up the loop.
    times.push(await timed(() => Promise.race([moved, sleep(100)])))
    stop()
    await moving
  }
  await input.up()
  return { time: median(times), models: pushed.filter((text) => text.includes('deskpads.onSide')).length }
}

async function withTheMouse(planner: FullPlanner) {
  const beside = await atDesk(planner, async (desk) => ({ ...(await drag(desk)), ...(await carry(desk)) }))
  // With 12 ms beside pads and 10 ms without them the ratio is 1.2, which the goal of 1.3 admits.
  return { ...beside, ratio: beside.time / (await atDesk(planner, drag, false)).time }
}

/**
 * Four rows read from one walk, so both desks are set up once for them all, and again only when a
 * row is taken with the next number.
 */
const figure = figuresOf(withTheMouse)

const inPage = (name: string) => (planner: FullPlanner) =>
  runInPage('/src/views/deskside/side.bench-page.tsx', name, planner.years)
const never = { unit: 'count', goal: { most: 0 } } as const
const once = { anyPlanner: true, runs: 1 } as const

export default [
  { name: 'desk pads: snapshots built for a key typed on the page', ...never, measure: inPage('snapshotsBuilt') },
  { name: 'desk pads: a snapshot', unit: 'KB', goal: { growth: 1.01 }, runs: 1, measure: inPage('snapshotSize') },
  {
    name: 'desk pads: a page turn until the column is drawn',
    goal: { growth: 1.2 },
    runs: 1,
    // `turn` gives the median of nine turns itself, so one run is enough. If one year takes 50 ms,
    // the larger planners may take 60.
    measure: (planner) => atDesk(planner, turn),
  },
  { name: 'desk pads: edits during a carry', ...never, ...once, ...figure('edits') },
  { name: 'desk pads: resting pads drawn during a carry', ...never, ...once, measure: inPage('restingDrawn') },
  {
    name: 'desk pads: outlines of 200 steps',
    unit: 'count',
    goal: { most: steps },
    ...once,
    ...figure('outlines'),
  },
  {
    name: 'desk pads: drag the planner ÷ without them',
    unit: '×',
    goal: { most: 1.3 },
    ...once,
    ...figure('ratio'),
  },
  { name: 'desk pads: models sent during that drag', ...never, ...once, ...figure('models') },
] satisfies Bench[]
