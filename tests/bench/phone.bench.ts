// The phone form with a full planner under real fingers, and what the touch forms add to a desktop's start.
import { existsSync, readFileSync } from 'node:fs'
import { setTimeout as pause } from 'node:timers/promises'
import type { Page } from 'playwright'
import { bookToText } from '../../src/core/records/planner.ts'
import { serveProgram } from '../touch.ts'
import { givePlanner } from '../touch-planner.ts'
import { type Bench, figuresOf } from './bench.ts'
import { type FullPlanner, withSameDaysNow } from './full-planner.ts'
import { workOf } from './thread-work.ts'

/**
 * The number is even, so each "a" is followed by its Backspace and the field ends as it began.
 */
const KEYS = 60
const middle = { x: 195, y: 420 }
const beside = (dx: number, dy = 0) => ({ x: middle.x + dx, y: middle.y + dy })

/**
 * Exists only in the page: during() puts it on the page's global object, and this line merely
 * gives it a type for the functions that run there.
 */
declare const seen: { changes: number; frames: number[] }

/** Until the pictures for the next turns have been taken. */
async function untilQuiet(page: Page): Promise<void> {
  // Ends once the count has stayed the same through a whole pause of 2.5 s. With counts of 4, then
  // 6, then 6 it pauses twice. The -1 can equal no count, so there is at least one pause.
  for (let before = -1; before !== (await pictures(page)); await pause(2500)) before = await pictures(page)
}

/**
 * The count runs from the load of the page on, so callers compare two readings instead of using
 * one alone.
 */
const pictures = (page: Page) => page.evaluate(() => performance.getEntriesByName('curl:capture').length)

/** What happens to the page, and to the frames, while the work goes on. */
async function during(page: Page, work: () => Promise<unknown>) {
  const before = await pictures(page)
  // A handle, because the stop function cannot leave the page: it stays there and is called
  // through the handle later.
  const watch = await page.evaluateHandle(() => {
    // Each call starts a new record, so the figures of the idle time, the pinch and the pan never
    // mix.
    Object.assign(globalThis, { seen: { changes: 0, frames: [] } })
    // The observer gets its records in batches. Adding their length counts the changes themselves,
    // not the calls.
    const watcher = new MutationObserver((changes) => void (seen.changes += changes.length))
    watcher.observe(document.querySelector('[data-page]')!, {
      subtree: true,
      childList: true,
      attributes: true,
      characterData: true,
    })
    // Every frame asks for the next one and keeps its number, so that stop can cancel the request
    // that is still pending.
    let frame = requestAnimationFrame(function count(time) {
      seen.frames.push(time)
      frame = requestAnimationFrame(count)
    })
    return { stop: () => [watcher.disconnect(), cancelAnimationFrame(frame)] }
  })
  await work()
  // The comma stops both watchers first and then hands over the record.
  const { changes, frames } = await watch.evaluate(({ stop }) => (stop(), seen))
  // The mean gap between frames: 91 time stamps over 1500 ms have 90 gaps, which gives 16.7 ms. It
  // takes at least two frames to have a gap.
  return {
    changes,
    pictures: (await pictures(page)) - before,
    frameMs: (frames.at(-1)! - frames[0]!) / (frames.length - 1),
  }
}

/**
 * Needs a text field of the page to have the focus already or to get it soon: it only waits for
 * that, so the caller opens the edit.
 */
async function keystrokeMs(page: Page): Promise<number> {
  const written = () => page.waitForSelector('[data-page] :is(textarea, input):focus')
  await written()
  await pause(1500)
  const [ms = 0] = await workOf([page], async () => {
    for (let key = 0; key < KEYS; key++) {
      await page.keyboard.press(key % 2 ? 'Backspace' : 'a')
      // Waits for the page's next frame, so that keys do not pile up within one frame.
      await page.evaluate(() => new Promise(requestAnimationFrame))
    }
  })
  // Keys that a field has lost cost nothing.
  await written()
  return ms / KEYS
}

/** The desktop's code and style that come from the touch forms' sources. Style sheets have no maps: they are known by a class. */
async function touchBytes(page: Page): Promise<number> {
  // Only the path is kept, so a query in an address cannot spoil the look-up on disk.
  const files = await page.evaluate(() =>
    performance.getEntriesByType('resource').map(({ name }) => new URL(name).pathname),
  )
  // Style sheets, pictures and scripts are told apart in this order, and anything without a source
  // map counts as nothing.
  const bytesOf = (file: string) => {
    if (file.endsWith('.css')) {
      // One matching class is enough to count the whole sheet, since its rules cannot be traced to
      // their sources.
      const sheet = readFileSync(file, 'utf8')
      return /\.(?:touch-glass|touch-form|ph-stage|tb-stage)\b/.test(sheet) ? sheet.length : 0
    }
    if (/\/(?:desk|bg|field)_\w+-[\w-]+\.webp$/.test(file)) return readFileSync(file).length
    if (!existsSync(`${file}.map`)) return 0
    // In a source map the two lists run side by side: the text at an index belongs to the source
    // at the same index.
    const { sources, sourcesContent } = JSON.parse(readFileSync(`${file}.map`, 'utf8')) as Record<string, string[]>
    // The lookahead leaves out core/desk/theme-ids, which a desktop start may load.
    const isTouch = (source: string) =>
      /src\/(?:devices|core\/touch|views\/touch|book\/turn\/raster|book\/desk\/|core\/desk\/(?!theme-ids))/.test(source)
    // Adds the length of the original sources, not of what was bundled from them. Even a small
    // remnant of a touch source therefore shows with its full size.
    return sources!.reduce((sum, source, at) => sum + (isTouch(source) ? sourcesContent![at]!.length : 0), 0)
  }
  return files.reduce((sum, path) => sum + bytesOf(`dist/views${path}`), 0)
}

async function walk({ entry, data }: FullPlanner) {
  const planner = { entry, text: bookToText(withSameDaysNow(data)) }
  const program = await serveProgram()
  try {
    const { page, down, move, up, tap, keyboard, close } = await program.open('phone')
    await givePlanner(page, planner)
    const task = (on: Page) => on.locator('[data-page] [data-task-line]').first()
    await task(page).waitFor()
    // Pictures still being taken would lengthen the idle frames, and the pinch is divided by
    // those.
    await untilQuiet(page)
    const idle = await during(page, () => pause(1500))
    // Two fingers at x 165 and 225, so 60 apart. The first step of the pinch puts them at 135 and
    // 255, twice as far.
    await down(beside(-30), beside(30))
    const pinch = await during(page, async () => {
      for (const apart of [60, 90, 70, 100, 60, 80]) await move([beside(-apart), beside(apart)])
    })
    // The fingers lift after the measurement has ended, so what the lifting sets off is not
    // counted. The wait that follows keeps it out of the pan's figures too.
    await up()
    await untilQuiet(page)
    await down(beside(-100))
    // One finger that stays at x 95 and moves up and down only, through y 270, 520, 320 and 470.
    const pan = await during(page, async () => {
      for (const way of [-150, 100, -100, 50]) await move([beside(-100, way)])
    })
    await up()

    await tap('.ph-whole')
    await tap('[data-tap="write"]')
    await page.waitForSelector('[data-view="write"] .ph-stage:not([data-in-motion])')
    await task(page).dispatchEvent('mousedown', { button: 0 })
    await keyboard(340)
    const onPhone = await keystrokeMs(page)
    await close()

    // The tour would end the edit.
    const desktop = await program.browser.newPage({ viewport: { width: 1280, height: 900 } })
    await desktop.goto(`${program.address}/?lang=ko&tutorials=off`)
    await givePlanner(desktop, planner)
    await task(desktop).click()
    // Read after the click, so files fetched up to then for the edit count as well.
    const bytes = await touchBytes(desktop)
    return {
      changes: pinch.changes + pan.changes,
      pictures: pinch.pictures + pan.pictures,
      frame: pinch.frameMs / idle.frameMs,
      key: onPhone / (await keystrokeMs(desktop)),
      bytes,
    }
  } finally {
    await program.end()
  }
}

const figure = figuresOf(walk)

/**
 * In the runner, anyPlanner means the smallest planner only, and the unit "count" means a single
 * run that is not repeated when it misses.
 */
const none = { unit: 'count', goal: { most: 0 }, anyPlanner: true } as const

export default [
  { name: 'phone: changes to the page in a pinch and a pan', ...none, ...figure('changes') },
  { name: 'phone: pictures taken in a pinch and a pan', ...none, ...figure('pictures') },
  {
    name: 'phone: frame of a pinch ÷ an idle frame',
    unit: '×',
    goal: { most: 1.2 },
    ...figure('frame'),
  },
  {
    name: 'phone: a key under the keyboard bar ÷ one on the desktop',
    unit: '×',
    goal: { most: 1.3 },
    ...figure('key'),
  },
  {
    name: 'phone: bytes of the touch forms and their desks that a desktop start loads',
    ...none,
    ...figure('bytes'),
  },
] satisfies Bench[]
