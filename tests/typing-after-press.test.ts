// Whoever writes something, presses something else and types on at once: the words never join the text that was written before, and no letter
// of them is a command. They lie where the press has led, or the person is told that they went nowhere. What can be pressed is found on the
// pages themselves; EVERY_PAGE=1 npm test -- tests/typing-after-press.test.ts goes through those of a busy day, too.
import { type Browser, chromium, type Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { findBrowser } from '../scripts/browser.mjs'
import { formatDayKey } from '../src/core/calendar/local-dates.ts'
import { libraryToText } from '../src/core/records/library.ts'
import { pause, shownPage, storedFiles, until } from './browser-planner.ts'
import { everyKindPlanner } from './every-kind.ts'
import { serveViews } from './serve-views.ts'

/** The second word is short enough for any name. No letter that a slow machine types apart from the others is a command. */
const [before, after] = ['mole hill', 'zebra']

/** Each page with the keys that open it from today, a place to write on it, and the button that presses what else it shows. */
const pages: readonly [name: string, keys: readonly string[], place: string, button: 'left' | 'right'][] = [
  ['month', ['m'], '[data-writing-place$="|memo"]', 'left'],
  ['ledger', Array(3).fill('Control+]'), '[data-writing-place$="|li3"]', 'left'],
  ['day', [], '[data-free-row="6"]', 'left'],
  ['day', [], '[data-free-row="6"]', 'right'],
  ['week', ['w'], '[data-free-lines]', 'left'],
  ['diary', ['Control+]'], '[data-writing-place$="|title"]', 'left'],
]
const tried = process.env.EVERY_PAGE ? pages : pages.slice(0, 2)

let views: Awaited<ReturnType<typeof serveViews>>
let browser: Browser
beforeAll(async () => {
  views = await serveViews()
  browser = await chromium.launch({ executablePath: findBrowser() ?? undefined })
})
afterAll(async () => {
  await browser.close()
  views.end()
})

const { entry, text } = everyKindPlanner(formatDayKey(new Date()))
const library = libraryToText({ books: [entry], activeID: entry.id, sampleSeeded: true })
const files = { [`books/${entry.id}.json`]: text, 'library.json': library }

interface Target {
  readonly name: string
  readonly x: number
  readonly y: number
}

/** One of each kind of thing that answers somewhere in the window, but for the text itself with its highlighter and its row. */
function findTargets(): Target[] {
  const found = new Map<string, Target[]>()
  const kindOf = (element: Element | null) =>
    element && `${element.tagName} ${element.className} ${element.getAttributeNames().join(' ')}`
  const field = document.activeElement!
  for (let y = 4; y < innerHeight; y += 8)
    for (let x = 4; x < innerWidth; x += 8) {
      const under = document.elementFromPoint(x, y)!
      const on = under.closest('button, a, svg, [role="button"], [data-category-cell]') ?? under
      const isOwn =
        on === field || (on.matches('[data-category-cell], [data-begins-writing]') && on.parentElement!.contains(field))
      if (isOwn || on.closest('.pal-card')) continue
      const kind = `${kindOf(on)} in ${kindOf(on.parentElement)}`
      const name = `${on.ariaLabel ?? ''} ${kind}`.slice(0, 120)
      found.set(kind, [...(found.get(kind) ?? []), { name, x, y }])
    }
  return [...found.values()].map((all) => all[all.length >> 1]!)
}

/** What one sees, to know whether all was taken back. */
const look = (page: Page) =>
  page.evaluate(() => {
    const paper = document.querySelector<HTMLElement>('[data-page]')!
    const items = [...paper.querySelectorAll('[aria-label]')].map(({ ariaLabel }) => ariaLabel)
    const over = document.querySelectorAll('[role="menu"], [role="dialog"], .pg-gallery, .sh-notice').length
    return JSON.stringify([paper.innerText, items, over])
  })

interface Left {
  /** What the planner's file holds, without what is new at each run. */
  readonly stored: readonly string[]
  readonly page: string
  /** In all files, in fields that store nothing yet, and in what the person was told. */
  readonly words: string
}

/** In fields and notices. */
const wordsSeen = (page: Page) =>
  page.evaluate(() => {
    const fields = [...document.querySelectorAll<HTMLInputElement>('input, textarea')].map(({ value }) => value)
    const told = [...document.querySelectorAll('.sh-notice')].map(({ textContent }) => textContent)
    return [...fields, ...told].join('\n')
  })

async function whatIsLeft(page: Page): Promise<Left> {
  const seen = await wordsSeen(page)
  await page.evaluate(() => void dispatchEvent(new Event('pagehide')))
  await pause(100)
  const stored: string[] = []
  const collect = (value: unknown, path: string) => {
    if (typeof value === 'object' && value)
      for (const [key, part] of Object.entries(value))
        collect(part, `${path}/${key.replace(/^\d+$|^[\dA-F-]{36}$/, '…')}`)
    else if (!/\/(t|at|id)$/.test(path)) stored.push(`${path}: ${value}`)
  }
  const all = await storedFiles(page)
  collect(JSON.parse(all.find((file) => file.includes('"days"'))!), '')
  return { stored, words: [...all, seen].join('\n'), page: await shownPage(page) }
}

const TOLD = /First press where you want to write|To write on the timetable/
const areAnswered = (words: string) => words.includes(after) || TOLD.test(words)

/** What the words have done besides standing where the press has led. */
function faultsOf(pressed: Left, typed: Left): string[] {
  const faults: string[] = []
  if (!areAnswered(typed.words)) faults.push('the words are lost')
  if (typed.page !== pressed.page) faults.push(`they have turned to ${typed.page}`)
  const rest = [...typed.stored]
  const gone = pressed.stored.filter((each) => {
    const at = rest.indexOf(each)
    if (at >= 0) rest.splice(at, 1)
    return at < 0
  })
  // They may have gone into a text that was pressed.
  const place = rest.find((each) => each.includes(after))?.split(': ')[0]
  const harmed = gone.filter((each) => each.endsWith(before) || each.split(': ')[0] !== place)
  return harmed.length ? [...faults, `they have changed ${harmed.join()}`] : faults
}

test.concurrent.each(tried)('on the %s (%#)', async (_, keys, place, button) => {
  const context = await browser.newContext({ viewport: { width: 1400, height: 900 }, reducedMotion: 'reduce' })
  const page = await context.newPage()
  const { keyboard, mouse } = page
  const line = page.locator(`[data-page] ${place}:not([inert] *)`).first()
  let start: readonly [page: string, look: string]
  async function open(): Promise<void> {
    await page.goto(`${views.origin}/pages.json`)
    await storedFiles(page, files)
    await page.goto(`${views.origin}/?lang=en&tutorials=off&view=main`)
    await page.waitForSelector('[data-page] [data-page-kind]')
    await turn()
    start = [await shownPage(page), await look(page)]
  }
  async function turn(): Promise<void> {
    for (const key of keys) {
      const from = await shownPage(page)
      await keyboard.press(key)
      await until(async () => (await shownPage(page)) !== from)
    }
    await line.waitFor()
  }
  async function restore(): Promise<void> {
    for (let time = 0; time < 3; time++) await keyboard.press('Escape')
    for (let step = 0; step < 8 && (await shownPage(page)) === start[0]; step++) {
      if ((await look(page)) === start[1]) return
      await keyboard.press('Control+z')
    }
    await open()
  }
  async function write(): Promise<void> {
    const { x, y, height } = (await line.boundingBox())!
    await mouse.click(x + 40, y + Math.min(height / 2, 14))
    await page.waitForFunction(() => document.activeElement!.matches('textarea:not([data-typed-ahead])'))
    await keyboard.press('Control+a')
    await keyboard.type(before)
  }
  /** A page that was turned to still grows into its place. */
  async function rests(): Promise<boolean> {
    const shown = await shownPage(page)
    await pause(100)
    return shown === (await shownPage(page))
  }
  /** A press alone has time to turn to the page that was shown after the words. */
  async function press({ x, y }: Target, words: string, shown?: string): Promise<Left> {
    await write()
    await mouse.click(x, y, { button })
    await keyboard.type(words)
    if (words) await until(async () => areAnswered(await wordsSeen(page)))
    // The words may have their answer before the press has turned the page.
    await pause(500)
    if (shown) await until(async () => (await shownPage(page)) === shown)
    await until(rests)
    const left = await whatIsLeft(page)
    await restore()
    return left
  }
  await open()
  await write()
  const targets = await page.evaluate(findTargets)
  const written = await whatIsLeft(page)
  await restore()
  const faults: string[] = []
  for (const target of targets) {
    const typed = await press(target, after)
    // What the press itself does is no fault of the words.
    if (!faultsOf(written, typed).length) continue
    for (const fault of faultsOf(await press(target, '', typed.page), typed)) faults.push(`${target.name}: ${fault}`)
  }
  await context.close()
  expect(faults).toEqual([])
})
