// Fingers fill in a long form, and lines that lie close to each other.
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import type { Locator } from 'playwright'
import type { Point } from '../src/core/base/rect.ts'
import { type devices, paperRests, pointOf, serveProgram } from './touch.ts'
import { givePlanner } from './touch-planner.ts'

/**
 * Checks with fingers that forms stay usable above a keyboard and that a touch reaches the line or
 * menu row it was meant for. Each test opens a device on the shared program, gives it a planner
 * and registers a cleanup that also demands an empty list of errors. Buttons are probed through
 * showsWhole, which asks the browser what lies on top, and touches near a border carry the size of
 * a fingertip. Where the paper moves, the tests wait for it to rest before they measure.
 */
let program: Awaited<ReturnType<typeof serveProgram>>
beforeAll(async () => void (program = await serveProgram()))
afterAll(() => program.end())

const forms: [name: keyof typeof devices, keyboard: number][] = [
  ['smallPhone', 250],
  ['phone', 336],
  ['tablet', 420],
]

const showsWhole = (button: Locator) =>
  button.evaluate((own) => {
    const { x, top, bottom, width } = own.getBoundingClientRect()
    // Probes the middle of the button 2 px inside its upper and lower edge: for a top of 700 and a
    // bottom of 744, at 702 and 742. contains() accepts the button itself and its children. If
    // something covers a point, or it lies outside the window, where elementFromPoint gives null,
    // the answer is false.
    return [top + 2, bottom - 2].every((y) => own.contains(document.elementFromPoint(x + width / 2, y)))
  })

for (const [name, height] of forms)
  test(`on the device ${name} the buttons of a long form stay in sight, and a finger brings back what it has scrolled away`, async () => {
    const { page, tap, drag, keyboard, errors, close } = await program.open(name, { insets: { top: 24, bottom: 20 } })
    onTestFinished(async () => {
      await close()
      expect(errors).toEqual([])
    })
    const base = { k: 'ledger', place: { every: 'day', at: 'base' }, on: true }
    await givePlanner(page, undefined, { ext: () => ({ layout: { base } }) })
    // The click is dispatched straight to the element, without a touch and without Playwright's
    // checks that it can be reached.
    await page.locator('[data-page] [data-ledger-auto-tap]').first().dispatchEvent('click')
    const saveShows = () => showsWhole(page.locator('.ld-foot > button:last-child'))
    await tap('[data-ledger-sub-chip="on"]')
    await expect.poll(saveShows).toBe(true)

    const scrolled = () => page.locator('.ld-scroll').evaluate((list) => list.scrollTop)
    const { x, y, height: room } = (await page.locator('.ld-scroll').boundingBox())!
    // Both points lie 8 px inside the left edge of the list and 20 px from its upper and lower
    // end. Dragging from below to above scrolls down, so scrollTop grows past 50; the way back
    // must bring it to 0.
    const [above, below] = [
      { x: x + 8, y: y + 20 },
      { x: x + 8, y: y + room - 20 },
    ]
    await drag(below, above)
    await expect.poll(scrolled).toBeGreaterThan(50)
    await drag(above, below)
    await expect.poll(scrolled).toBe(0)

    // With a text field focused and the keyboard up there is less room, and the last button of the
    // foot must still be uncovered.
    await tap('[data-ledger-sub-name]')
    await keyboard(height)
    await expect.poll(saveShows).toBe(true)
  })

test('an event is saved above the keyboard of a phone', async () => {
  const { page, tap, down, up, keyboard, errors, close } = await program.open('phone', { lang: 'en' })
  onTestFinished(async () => {
    await close()
    expect(errors).toEqual([])
  })
  const today = await givePlanner(page, undefined, { ext: () => ({ looks: { pages: { m: 'events' } } }) })
  await tap(page.locator('[data-tour="chrome.kind"] [role="radio"]').first())
  // The menu comes while the finger is still held down, so it is awaited before the finger is
  // lifted. The choice in it is a new tap.
  await down(await pointOf(page, `[data-month-press="${today}"]`))
  const add = page.getByRole('menuitem', { name: 'Add Event' })
  await add.waitFor()
  await up()
  await tap(add)
  // The keyboard is raised once something in the editor has the focus, as it would be for a person
  // who is about to write.
  await page.waitForSelector('.me-editor :focus')
  await keyboard(336)
  await expect.poll(() => showsWhole(page.locator('.me-editor > footer > button:last-child'))).toBe(true)
})

/** The browser draws a finger's press to a field nearby. */
const fingertip = { radiusX: 15, radiusY: 15 }

/**
 * What to tap to reach each kind of page, or null for the page the planner opens on. The order of
 * the neighbours below counts: the ledger is reached by going one page on from the day.
 */
const pages = {
  daily: null,
  ledger: '[aria-label="Next page"]',
  month: 'text="Monthly"',
  week: 'text="Weekly"',
} as const
const neighbours: [name: string, page: keyof typeof pages, line: string, next: string][] = [
  ['tasks of a day', 'daily', '[data-free-row="3"]', '[data-free-row="4"]'],
  ['amounts of a ledger', 'ledger', '[data-writing-place$="|la3"]', '[data-writing-place$="|la4"]'],
  ['to-dos of a month', 'month', '[data-writing-place$="|todo4"]', '[data-writing-place$="|todo3"]'],
  ['tasks of a week', 'week', '[data-free-lines]', '[data-free-lines]'],
]
test('a finger writes on the line that it touches, however close the one before lies', async () => {
  const { page, tap, errors, close } = await program.open('tablet', { lang: 'en' })
  onTestFinished(async () => {
    await close()
    expect(errors).toEqual([])
  })
  await givePlanner(page, undefined, {
    ext: (day) => ({ [`ins-${day.slice(0, 7)}`]: { ledger: { k: 'ledger', at: `d:${day}`, pos: 'after' } } }),
  })
  const field = () => page.evaluate(() => (document.activeElement as HTMLTextAreaElement).value)
  // The field must be empty after the tap. For the second line this shows that the finger did not
  // land in the first, which would answer "12".
  const write = async (at: Point, words: string) => {
    await tap({ ...at, ...fingertip })
    await expect.poll(field).toBe('')
    await page.keyboard.type(words)
  }
  for (const [name, kind, line, next] of neighbours) {
    const way = pages[kind]
    if (way) await tap(way)
    const place = (what: string) => page.locator(`[data-page-kind]:not([inert] *) ${what}`).first()
    await place(line).waitFor()
    await paperRests(page)
    const box = (await place(line).boundingBox())!
    // The touch is 5 px below the upper edge of the line, but its radius is 15, so it reaches 10
    // px into whatever lies above. The line under its centre has to win.
    const first = { x: box.x + box.width * 0.4, y: box.y + 5 }
    await write(first, '12')
    const { y, height } = (await place(next).boundingBox())!
    // The second touch lies 2 px inside the edge that faces the first line. With the first at 200,
    // a neighbour at 230 is touched at 232; one above it, at 170 and 28 high, is touched at 196.
    await write({ x: first.x, y: y < box.y ? y + height - 2 : y + 2 }, '34')
    await tap(first)
    // The first line is opened again to see that its words are still its own. A soft expectation
    // lets the loop go on to the other kinds of paper and names the one that failed.
    expect.soft(await field(), name).toBe('12')
    await page.keyboard.press('Escape')
  }
})

test('a finger beside the rows of a menu chooses none, and one on a row does', async () => {
  const { page, tap, errors, close } = await program.open('wideTablet', { lang: 'en' })
  onTestFinished(async () => {
    await close()
    expect(errors).toEqual([])
  })
  await givePlanner(page)
  await tap('[data-free-row="1"]')
  await page.keyboard.type('Turn the wheels')
  await page.keyboard.press('Escape')
  const cell = page.locator('[data-category-cell]').first()
  await paperRests(page)
  await tap(cell)
  const menu = page.getByRole('menu')
  const row = menu.locator('[role^="menuitem"]').first()
  // It grows as it comes.
  await (await row.elementHandle())!.waitForElementState('stable')
  const { x, y } = (await row.boundingBox())!
  const edge = (await menu.boundingBox())!
  // One place is 3 px above the first row, the other 2 px above the lower edge of the menu. A
  // fingertip with a radius of 15 still overlaps the row from the first place, so the size of the
  // touch alone must not choose it.
  const beside = [
    { x: x + 12, y: y - 3 },
    { x: x + edge.width / 2, y: edge.y + edge.height - 2 },
  ]
  for (const at of beside) {
    await tap({ ...at, ...fingertip })
    // A choice may close the menu with a delay, so a look right after the tap could pass too soon.
    await page.waitForTimeout(600)
    expect(await menu.isVisible()).toBe(true)
  }
  await tap({ x: x + 12, y: y + 3, ...fingertip })
  await menu.waitFor({ state: 'detached' })
  // Its hint has made way to the name.
  await expect.poll(() => cell.textContent()).toBe('')
})
