// The phone app with a full planner, over the stand-in: what saving and the widgets cost its page.
import { existsSync, readFileSync } from 'node:fs'
import { setTimeout as pause } from 'node:timers/promises'
import type { Page } from 'playwright'
import { bookToText } from '../../src/core/records/planner.ts'
import { launchBrowser, openPhone, type Phone } from '../phone/testing.ts'
import { serveProgram } from '../touch.ts'
import { givePlanner } from '../touch-planner.ts'
import { type Bench, figuresOf } from './bench.ts'
import { type FullPlanner, withSameDaysNow } from './full-planner.ts'
import { workOf } from './thread-work.ts'

/** Longer than the widgets wait after a save. */
const QUIET_MS = 5000

async function untilQuiet(phone: Phone): Promise<void> {
  for (let before = -1; before !== phone.calls.length; await pause(QUIET_MS)) before = phone.calls.length
}

/** The length of those sources of a page's scripts whose path fits. */
async function bytesFrom(page: Page, paths: RegExp): Promise<number> {
  const files = await page.evaluate(() => performance.getEntriesByType('resource').map(({ name }) => name))
  const maps = files.map((address) => `dist/views${new URL(address).pathname}.map`).filter((map) => existsSync(map))
  return maps.reduce((sum, map) => {
    const { sources, sourcesContent } = JSON.parse(readFileSync(map, 'utf8')) as Record<string, string[]>
    return sources!.reduce((more, source, at) => more + (paths.test(source) ? sourcesContent![at]!.length : 0), sum)
  }, 0)
}

/** In the time that the page's own thread worked, which a busy machine changes little. The browser tidies up its memory when it likes. */
async function longestTaskMs(page: Page, work: () => Promise<unknown>): Promise<number> {
  const browser = page.context().browser()!
  await browser.startTracing(page, {
    categories: ['devtools.timeline', 'disabled-by-default-devtools.timeline', 'blink.user_timing'],
  })
  await page.evaluate(() => void performance.mark('own thread'))
  await work()
  // Else the task that answered may not have ended when the trace does.
  await page.evaluate(() => {})
  type Event = { name: string; pid: number; tid: number; tts?: number; tdur?: number }
  const events: Event[] = JSON.parse(String(await browser.stopTracing())).traceEvents
  const own = events.find(({ name }) => name === 'own thread')!
  const named = (wanted: string) =>
    events.filter(({ name, pid, tid }) => name === wanted && pid === own.pid && tid === own.tid)
  const tidying = named('MajorGC')
  const lengths = named('RunTask').map(({ tts = 0, tdur = 0 }) => {
    const within = tidying.filter((other) => other.tts! >= tts && other.tts! < tts + tdur)
    return within.reduce((rest, other) => rest - other.tdur!, tdur)
  })
  return Math.max(0, ...lengths) / 1000
}

async function walk({ entry, data, day }: FullPlanner) {
  const planner = { entry, text: bookToText(withSameDaysNow(data)) }
  const browser = await launchBrowser()
  const phone = await openPhone(browser)
  try {
    phone.give(planner)
    // Else the browser may draw the picture for the next turn during a save.
    await phone.context.addInitScript(() => history.replaceState(null, '', '?nocurl=1'))
    const { page } = await phone.open()
    const pictures = () => phone.asked('QuillmoorWidgets.putPage').length
    const comeBack = async () => {
      await phone.pause()
      await phone.resume()
      await untilQuiet(phone)
    }
    /** A tick is the one edit that needs no finger, and it can be made on any day. */
    function tickFarAway(): void {
      const { id, mark } = phone.planner(entry.id).days[day]!.tasks[0]!
      phone.state.inbox.push({ book: entry.id, source: 'day', day, id, from: mark, to: mark === 1 ? 0 : 1 })
    }
    await page.waitForSelector('[data-page] [data-task-line]')
    tickFarAway()
    await comeBack()
    const unplaced = pictures() + (await bytesFrom(page, /devices\/widgets\/bake/))

    tickFarAway()
    const save = await longestTaskMs(page, comeBack)
    await page.evaluate((text) => void Object.assign(window, { whole: JSON.parse(text) }), planner.text)
    const stringify = await longestTaskMs(page, () => page.evaluate('JSON.stringify(whole).length'))

    phone.state.widgets = [{ kind: 'time' }]
    await comeBack()
    const [pass = 0] = await workOf([page], comeBack)
    // The forced pass has its pictures before the tick is saved; those of the pass after the save count.
    tickFarAway()
    const before = pictures()
    await comeBack()
    return { unplaced, save: save / stringify, pass: pass / 2, unshown: pictures() - before - 2 }
  } finally {
    await phone.end()
    await browser.close()
  }
}

async function desktopBytes(): Promise<number> {
  const program = await serveProgram()
  try {
    const page = await program.browser.newPage()
    await page.goto(`${program.address}/?lang=ko`)
    await givePlanner(page)
    await page.waitForSelector('[data-daily-day]')
    await pause(QUIET_MS)
    return await bytesFrom(page, /@capacitor|devices\/(android|widgets)|core\/widgets/)
  } finally {
    await program.end()
  }
}

const figure = figuresOf(walk)

const none = { unit: 'count', goal: { most: 0 } } as const

export default [
  {
    name: 'phone app: longest task of a save ÷ JSON.stringify',
    unit: '×',
    // One year is stringified faster than a page is drawn.
    goal: { most: 0.5, mostAtTenYears: 0.25 },
    ...figure('save'),
  },
  { name: 'phone app: pictures after an edit that no widget shows', ...none, ...figure('unshown') },
  { name: 'phone app: pictures, and bytes of their baker, without a widget', ...none, ...figure('unplaced') },
  { name: "phone app: a widget's daily page", goal: { growth: 1.2 }, ...figure('pass') },
  { name: 'phone app: its bytes in a desktop start', ...none, anyPlanner: true, measure: desktopBytes },
] satisfies Bench[]
