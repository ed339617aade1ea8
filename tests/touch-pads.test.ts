// A person sticks, carries and writes memo pads with their fingers, on a phone and on a tablet, and goes to the shelf.
import type { Locator, Page } from 'playwright'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import type { Point } from '../src/core/base/rect.ts'
import { sameJson } from '../src/core/base/same.ts'
import { addDaysToKey } from '../src/core/calendar/day-key.ts'
import { emptyDay } from '../src/core/records/day.ts'
import { bookToText, emptyPlannerData } from '../src/core/records/planner.ts'
import type { DayKey, ExtBag } from '../src/core/records/types.ts'
import { pause } from './browser-planner.ts'
import { type devices, paperRests, pointOf, serveProgram } from './touch.ts'
import { type Extras, givePlanner } from './touch-planner.ts'

/**
 * Carries, writes, moves and deletes memo pads and stickers with touches, then compares what is
 * seen with what is stored. The local open() prepares a device with a planner and returns the
 * gestures the tests are built from; carry and drop wait for the paper after each move, since it
 * shifts under the finger. stored() reads the planner back from the browser's database, so a check
 * covers the saved record and not just the picture. The tests share the served program but open a
 * device each, and polls bridge the time until a change is saved.
 */
let program: Awaited<ReturnType<typeof serveProgram>>
beforeAll(async () => void (program = await serveProgram()))
afterAll(() => program.end())

/** A second press at the same place that comes sooner belongs to the one before. */
const nextPress = () => pause(700)

const DESK_PAD = '[data-touch-desk-pad]'

/**
 * Opens a device with insets, gives it a planner with the wanted extra records and returns the
 * device's gestures together with helpers bound to this page. The cleanup is registered before the
 * planner is given, so the device is closed even when the setup fails.
 */
async function open(name: keyof typeof devices, lang: 'ko' | 'en', ext?: Extras['ext'], closed?: string) {
  const device = await program.open(name, { lang, insets: { top: 24, bottom: 20 } })
  const { page, down, move, up } = device
  onTestFinished(async () => {
    await device.close()
    expect(device.errors).toEqual([])
  })
  const today = await givePlanner(page, undefined, { ext, closed })
  // "attached" asks merely that the element exists. Marks may sit on elements without a visible
  // box, for which Playwright's default wait would not end.
  const marked = (mark: string) => page.waitForSelector(mark, { state: 'attached' })
  const gone = (mark: string) => page.waitForSelector(mark, { state: 'detached' })
  const rests = () => paperRests(page)
  await marked('.tp-layer')
  await device.keepToasts()
  /** Holds until it has peeled, and leaves the finger on it at `to`. */
  async function carry(what: string, to: Point | (() => Promise<Point>)) {
    const from = await pointOf(page, what)
    await down(from)
    await marked('[data-carry-ghost], [data-held], [data-fx-lifted]')
    // A first move of 30 px up comes before the goal is asked for, since a goal such as the memo
    // page may appear only once something is being carried.
    await move([{ x: from.x, y: from.y - 30 }])
    // What it is carried to may come only now, and the paper gives way to it.
    const goal = typeof to === 'function' ? to : async () => to
    // Moves until the goal is the same twice in a row. If it is asked at x 100, and the paper then
    // gives way so that it lies at 80, the finger follows to 80 and stops when 80 comes again.
    // With a fixed point one move is enough; before starts as null, so there is at least one.
    for (let at = await goal(), before: Point | null = null; !sameJson(at, before); at = await goal()) {
      await move([(before = at)])
      await rests()
    }
  }
  return {
    ...device,
    today,
    marked,
    gone,
    rests,
    carry,
    // exact applies to names given as strings; Playwright ignores it for a regular expression,
    // which therefore matches a part. Where several elements fit, the first is tapped.
    press: (name: string | RegExp, role: 'button' | 'menuitem' | 'tab' | 'radio' = 'button') =>
      device.tap(page.getByRole(role, { name, exact: true }).first()),
    async drop(...way: Parameters<typeof carry>) {
      await carry(...way)
      await up()
    },
    async write(text: string) {
      // Waits for a focused text field, because insertText goes to whatever has the focus at that
      // moment and would otherwise be lost.
      await marked('textarea:focus')
      await page.keyboard.insertText(text)
    },
    /** The places of the pads in the planner's file, by their words. */
    stored: () =>
      page.evaluate(async () => {
        const done = <Value>(request: IDBRequest<Value>) =>
          new Promise<Value>((answer) => (request.onsuccess = () => answer(request.result)))
        const files = (await done(indexedDB.open('quillmoor:files'))).transaction('files').objectStore('files')
        // The character after "/" is "0", so this range holds the keys that begin with "books/".
        // The first of these files is the one that is read.
        const [book] = await done(files.getAll(IDBKeyRange.bound('books/', 'books0')))
        // Pads are kept in one record for each month, such as pad-2024-05, so the months are
        // gathered before the pads are taken out of them.
        const months = Object.entries((JSON.parse(book.text).ext ?? {}) as ExtBag).filter(([ns]) =>
          ns.startsWith('pad-'),
        )
        const pads = months.flatMap(([, records]) =>
          Object.values(records as Record<string, { text?: string; loc: object }>),
        )
        // The words serve as keys. A pad without text is found under the empty string, and of two
        // pads with the same words just the later one would remain, so tests give their pads
        // different words.
        return Object.fromEntries(pads.map(({ text = '', loc }) => [text, loc]))
      }),
  }
}

/**
 * Builds the month's record from words and places. { Milk: { at: 'pin', dy: 20 } } becomes "pad 0"
 * with the text Milk on the left desk, 40 across and 20 down. The given place is spread last, so
 * it can replace the defaults, also "desk" by "page". The index is the last digit of the seconds,
 * so the times are well formed for up to ten pads.
 */
const onDesk = (today: DayKey, pads: Record<string, object>): ExtBag => ({
  [`pad-${today.slice(0, 7)}`]: Object.fromEntries(
    Object.entries(pads).map(([text, loc], at) => [
      `pad ${at}`,
      { text, sz: 'm', look: 'base/sky', t: `${today}T00:00:0${at}Z`, loc: { on: 'desk', side: 'l', dx: 40, ...loc } },
    ]),
  ),
})

test('on a phone a sticker goes onto the day and a pad beside it, whose lines become tasks and come back', async () => {
  const { page, today, tap, press, drop, carry, cancel, pinch, marked, gone, rests, write, stored } = await open(
    'phone',
    'ko',
  )
  const decorate = async () => {
    await press('글씨 · 밥시간')
    await tap(page.getByText('꾸미기…'))
  }
  await decorate()
  await tap('[data-sheet-cover]')
  await carry('[data-dec-sticker]', { x: 200, y: 500 })
  // A touch that is cancelled must leave nothing behind: the ghost goes, the sheet comes back, and
  // no sticker is on the paper.
  await cancel()
  await gone('[data-carry-ghost], .tp-dec-away')
  expect(await page.locator('[data-paper-pad]').count()).toBe(0)
  await drop('[data-dec-sticker]', { x: 200, y: 500 })
  const { x, y } = await pointOf(page, '[data-page] [data-paper-pad]')
  // The sticker has to lie where the finger let go of it, with less than 3 px between the two
  // points.
  expect(Math.hypot(x - 200, y - 500)).toBeLessThan(3)

  // With the whole page in view there is no room on its left.
  await press('메모지', 'tab')
  await drop('[data-dec-look="base/mint"]', { x: 5, y: 500 })
  await page.getByText('여기에는 붙일 수 없어요').waitFor()
  await gone('[data-carry-ghost]')
  await page.keyboard.press('Escape')
  await gone('.ph-decorate')

  // The pinch makes room beside the paper. The same pad that was refused at the left edge is now
  // taken at x 55, and it belongs to today's desk.
  await pinch({ x: 195, y: 330 }, 300, 152, 1500)
  await rests()
  await decorate()
  await drop('[data-dec-look="base/mint"]', { x: 55, y: 470 })
  await write('우유\n달걀')
  await expect.poll(stored).toMatchObject({ '우유\n달걀': { at: `d:${today}`, on: 'desk' } })
  await press('할 일로')
  await gone(DESK_PAD)
  await page.locator('[data-page]').getByText('달걀').first().waitFor()
  // The action in the notice takes the change into tasks back, so the pad must be on the desk
  // again.
  await tap('.ph-toast-action')
  await marked(DESK_PAD)

  // After a reload the page is built from what was saved. The pad is first announced by a button
  // that counts it, and is shown when that is pressed.
  await page.reload()
  await press('왼쪽에 메모지 1장. 누르면 보여요')
  await page.locator(DESK_PAD).getByText('달걀').waitFor()
})

test('a desk pad of the phone is left alone by a swipe, changes its zone, goes onto the paper and comes off it', async () => {
  const { page, today, down, move, up, drag, tap, press, drop, carry, pinch, marked, gone, rests, write, stored } =
    await open('phone', 'en', (day) => onDesk(day, { Milk: { at: 'pin', dy: 20, later: 1 } }))
  await pinch({ x: 195, y: 330 }, 300, 152, 1500)
  await rests()
  const home = await pointOf(page, DESK_PAD)
  // A drag does not hold before it moves, unlike carry, so it must pass over the pad without
  // lifting it.
  await drag(home, { x: home.x, y: home.y + 60 })
  await rests()
  expect(await page.locator('[data-held], [data-pad-hold]').count()).toBe(0)

  const paper = () => pointOf(page, '.ph-paper-shadow')
  // The place of the paper is noted so that a refused goal can be told from an accepted one: to
  // the right of the paper the pad is refused, and the paper must not give way.
  const lay = await paper()
  await carry(DESK_PAD, { x: 370, y: 420 })
  await marked('[data-refused]')
  expect(await paper()).toEqual(lay)
  await up()
  await page.getByText('Memo pads go left of the planner or on the paper').waitFor()

  // A second finger takes the press away.
  await carry(DESK_PAD, lay)
  // The second finger comes down while the first still holds the pad. This has to end the
  // carrying, and the pad keeps its old place, from which the next step picks it up.
  await down({ x: 300, y: 700 })
  await up()
  await gone('[data-held], .tp-guides')
  await rests()

  // The height decides to what a desk pad belongs. At 70 below the measured point of the paper it
  // is kept with the day, and at 80 above it, further down in this test, it is pinned. The point
  // is a function because the paper moves during the carry.
  await drop(DESK_PAD, async () => ({ x: 55, y: (await paper()).y + 70 }))
  // toMatchObject also asks for "later", a field that the test has put into the record itself.
  // Moving a pad must keep it.
  await expect.poll(stored).toMatchObject({ Milk: { at: `d:${today}`, on: 'desk', later: 1 } })
  await drop(DESK_PAD, paper)
  await expect.poll(stored).toMatchObject({ Milk: { at: `d:${today}`, on: 'page', pg: 'd' } })
  await drop('[data-page] [data-paper-pad]', async () => ({ x: 55, y: (await paper()).y - 80 }))
  await expect.poll(stored).toMatchObject({ Milk: { at: 'pin', on: 'desk' } })

  // The last line of the pad is touched.
  const { x, y, width, height } = (await page.locator(`${DESK_PAD} .tp-pad`).boundingBox())!
  // A tap at 70 percent of the pad's height writes on the line found there, not directly under the
  // text. The lines between are filled with breaks, hence at least three of them between Milk and
  // Eggs.
  await tap({ x: x + width / 2, y: y + height * 0.7 })
  await write('Eggs')
  await expect.poll(async () => Object.keys(await stored())).toEqual([expect.stringMatching(/^Milk\n{3,}Eggs$/)])
  // A tap on the glued strip goes on writing on a new line at the end: Tea comes below Eggs, and
  // after the writing was finished Rice comes below Tea.
  await tap(`${DESK_PAD} .tp-glue`)
  await write('Tea')
  await tap('[data-kbar-done]')
  await rests()
  await tap(`${DESK_PAD} .tp-glue`)
  await write('Rice')
  await expect.poll(async () => Object.keys(await stored())).toEqual([expect.stringMatching(/Eggs\nTea\nRice$/)])
  await tap('[data-kbar-done]')
  await rests()

  await down(await pointOf(page, DESK_PAD))
  await marked('[role="menu"]')
  // A move to the same place comes while the finger still holds. The menu must survive it and the
  // lifting, because an item in it is pressed next.
  await move([await pointOf(page, DESK_PAD)])
  await up()
  await press(/^Size/, 'menuitem')
  await tap(page.getByText('Small'))
  await down(await pointOf(page, DESK_PAD))
  await marked('[role="menu"]')
  await up()
  await press('Delete', 'menuitem')
  await gone(DESK_PAD)

  // The same hold on the bare desk beside the paper offers a new pad there.
  await down({ x: 50, y: (await paper()).y + 70 })
  await marked('[role="menu"]')
  await up()
  await press('Stick a Memo Pad Here', 'menuitem')
  await write('New')
  // toEqual compares the whole record, so this also proves that the deleted pad is gone from the
  // saved planner.
  await expect.poll(stored).toEqual({ New: expect.objectContaining({ at: `d:${today}` }) })
})

test('from the menu of a tablet pads go onto the memo page, outside the book and onto a second weekly page', async () => {
  const { page, today, tap, press, drop, carry, turn, down, up, marked, gone, rests, write, stored } = await open(
    'wideTablet',
    'en',
    () => ({ looks: { pages: { w2: 'diary' } } }),
  )
  const look = '[data-dec-look="base/sky"]'
  // Sticks one pad from the menu and leaves the page ready for the next: Escape ends the writing,
  // and the menu must be gone and the paper at rest before anything else is measured.
  const stick = async (text: string, to: Parameters<typeof carry>[1]) => {
    await press('Decorate')
    await drop(look, to)
    await write(text)
    await page.keyboard.press('Escape')
    await gone('.tb-dmenu')
    await rests()
  }
  // The memo page that a drag has opened beside a single page closes with it, and the paper comes back.
  await turn()
  await rests()
  await press('Decorate')
  // The memo page is not there before the carry begins, so its place is given as a function that
  // carry calls after the pad has peeled.
  await carry(look, () => pointOf(page, '[data-memo-page]'))
  await marked('[data-drop-target="bottom"]')
  // The device is turned while the finger is still down. The drag has to be dropped by the turn
  // itself, which is why its traces are awaited before the finger is lifted.
  await turn()
  await gone('[data-memo-page], .tp-guides, [data-carry-ghost], .tp-dec-away')
  await up()
  await press('Close')
  await gone('.tb-dmenu')

  // The book gives way to a pad that rests beside it.
  await stick('Outside', () => marked('[data-zoom-pill]').then(() => ({ x: 100, y: 200 })))
  await gone('[data-memo-page]')
  await tap('[data-memo-tab]')
  await stick('Memo', () => pointOf(page, '[data-memo-page]'))
  await expect.poll(stored).toMatchObject({ Outside: { at: 'pin' }, Memo: { at: `d:${today}`, on: 'desk' } })
  await press('Next page')
  // On the next day just the pinned pad is left on the desk; the other one belongs to today and
  // stays with it.
  await expect.poll(() => page.locator(DESK_PAD).allInnerTexts()).toEqual(['Outside'])
  await rests()

  await press('Today')
  await marked(`.tb-page.live [data-daily-day="${today}"]`)
  await rests()
  await turn()
  await rests()
  await press(/^Weekly/, 'radio')
  await marked('[data-page-kind="weekly"]')
  // Three steps out make the desk beside the week visible, so that the pinned pad can be picked up
  // there.
  await page.keyboard.press('Control+Minus')
  await page.keyboard.press('Control+Minus')
  await page.keyboard.press('Control+Minus')
  await rests()
  await drop(DESK_PAD, () => pointOf(page, '.tb-page.live [data-weekly-diary]'))
  // pg "w" is the weekly page and pk 1 its second paper, which exists here because the planner was
  // given a diary as w2.
  await expect.poll(stored).toMatchObject({ Outside: { on: 'page', pg: 'w', pk: 1 } })
  // The desk beside a week takes none.
  await rests()
  await down({ x: 380, y: 1040 })
  await marked('[role="menu"]')
  await up()
  // The full list is compared, so an item for sticking a pad here would fail the test.
  expect(await page.getByRole('menuitem').allInnerTexts()).toEqual(['All Memo Pads', 'Whole Page'])
  await press('Whole Page', 'menuitem')
})

test('a pad that is pulled out of the menu lands where the paper was seen', async () => {
  const { page, today, press, drag, write, stored } = await open('tablet', 'en')
  // The row is measured before the menu opens. If the paper moves for the menu, the pad still has
  // to land where this row was seen, on the page of today.
  const row = await pointOf(page, '[data-free-row="3"]')
  await press('Decorate')
  // The pad is pulled out in one drag, without the wait for peeling that carry makes.
  await drag(await pointOf(page, '[data-dec-look="base/sky"]'), { x: 120, y: row.y })
  await write('Milk')
  await page.keyboard.press('Escape')
  await expect.poll(stored).toMatchObject({ Milk: { at: `d:${today}`, on: 'page' } })
})

test('in an open book a pad lands on the page over which it was let go', async () => {
  const { page, today, tap, press, drag, drop, write, stored, rests } = await open('wideTablet', 'en')
  // Gives a function instead of a point, so the row is measured again while the pad is being
  // carried and the paper may have shifted.
  const over = (slot: 'verso' | 'recto') => () =>
    pointOf(page, `.tb-page.live[data-qm-slot="${slot}"] [data-free-row="8"]`)
  // Day keys are written year first, so sorting them as text puts them in the order of time:
  // days[0] is on the verso and days[1] on the recto. Today can be either of them.
  const days = await page
    .locator('.tb-page.live [data-daily-day]')
    .evaluateAll((all) => all.map((day) => day.getAttribute('data-daily-day')!).sort())
  expect(days).toContain(today)
  await press('Decorate')
  await drop('[data-dec-look="base/sky"]', over('recto'))
  await write('Bread')
  await page.keyboard.press('Escape')
  await expect.poll(stored).toMatchObject({ Bread: { at: `d:${days[1]}` } })
  await rests()
  // Letting a pad go inside the book must not have changed the zoom, which the pill would show.
  expect(await page.locator('[data-zoom-pill]').count()).toBe(0)
  await drop('.tb-page.live [data-paper-pad]', over('verso'))
  await expect.poll(stored).toMatchObject({ Bread: { at: `d:${days[0]}` } })
  // So does one that is pulled near the edge of the memo page.
  await tap('[data-memo-tab]')
  await rests()
  await press('Decorate')
  // Here the goal at x 120 lies on the opened memo page, so the pad is stored on the desk of today
  // and not on the page.
  await drag(await pointOf(page, '[data-dec-look="base/sky"]'), { x: 120, y: 150 })
  await write('Eggs')
  await page.keyboard.press('Escape')
  await expect.poll(stored).toMatchObject({ Eggs: { at: `d:${today}`, on: 'desk' } })
})

test('in an open book a pad from beside it lands on the page over which it was let go, too', async () => {
  const { page, drop, stored, rests } = await open('wideTablet', 'ko', (day) =>
    onDesk(day, { Milk: { at: 'pin', dy: 300 } }),
  )
  for (let step = 0; step < 3; step++) await page.keyboard.press('Control+Minus')
  await rests()
  const right = page.locator('.tb-page.live[data-qm-slot="recto"]')
  // The day is read from the right page itself, since today may lie on either side of the open
  // book.
  const day = await right.locator('[data-daily-day]').getAttribute('data-daily-day')
  await drop(DESK_PAD, await pointOf(page, right.locator('[data-free-row="8"]')))
  await expect.poll(stored).toMatchObject({ Milk: { at: `d:${day}`, on: 'page' } })
})

/**
 * One selector for both layouts: the phone marks its page with data-page, the tablet has a live
 * page in the book.
 */
const livePage = (what: string) => `:is([data-page], .tb-page.live) ${what}`
const ink = 'You can write by hand on insert pages and memo pads.'
/** The last number says how far down it a pen comes down. */
const inkless: [place: string, opens: RegExp | null, where: string, down: number, says: string][] = [
  ['the memo page', null, '[data-memo-page]', 0.8, ink],
  ['a pad that lies there', null, DESK_PAD, 0.5, 'Move this memo pad onto the page beside it to write on it by hand.'],
  ['a day', null, livePage('[data-daily-day]'), 0.99, ink],
  ['a written task', null, livePage('[data-task-line]'), 0.5, ink],
  ['a free row', null, livePage('[data-free-row="3"]'), 0.5, ink],
  ['a comment', null, livePage('[data-writing-place^="c|"]'), 0.5, ink],
  ['a sticker', null, livePage('[data-paper-pad="star"] svg'), 0.5, ink],
  ['a week', /^Weekly/, livePage('[data-page-kind="weekly"]'), 0.99, ink],
  ['a task of a week', null, livePage('[data-week-task] [data-task-line]'), 0.5, ink],
  ['a month', /^Monthly/, livePage('[data-month]'), 0.5, ink],
]
test('a pen that leaves no ink says so on every kind of paper, each time, and opens no text there', async () => {
  // Each kind of paper in the table needs something to lie there: a pad on the desk of today, a
  // sticker low on the daily page, and below a written task.
  const { page, tap, press, stylus, rests, write, marked } = await open('tablet', 'en', (day) => ({
    ...onDesk(day, { Milk: { at: `d:${day}` } }),
    [`deco-${day.slice(0, 7)}`]: { star: { k: 'base/star', loc: { at: `d:${day}`, pg: 'd', x: 300, y: 1500 } } },
  }))
  await tap(livePage('[data-free-row="0"]'))
  await write('Bread and butter')
  await page.keyboard.press('Escape')
  await rests()
  // A tap that strays opens the text, and picks none of its letters.
  const words = page.locator(livePage('[data-task-line]')).first()
  const { y } = await pointOf(page, words)
  const { x: left } = (await words.boundingBox())!
  // This stroke is 14 px long and level with the words. It must count as a tap that opens the
  // text, with no letters selected by the way it went.
  await stylus({ x: left + 20, y }, { x: left + 34, y })
  await marked('textarea:focus')
  expect(await page.evaluate(() => String(getSelection()))).toBe('')
  await page.keyboard.press('Escape')
  await nextPress()
  await tap('[data-memo-tab]')
  for (const [place, opens, where, down, says] of inkless) {
    // A touch that comes sooner is the hand that holds the stylus.
    if (opens) await nextPress().then(() => press(opens, 'radio'))
    await rests()
    const { x } = await pointOf(page, where)
    const box = (await page.locator(where).first().boundingBox())!
    // The height is a share of the box. For a box that starts at 100 and is 800 high, 0.99 gives
    // 892, close above the lower edge.
    const from = { x, y: box.y + down * box.height }
    for (const _ of [1, 2]) {
      // The notice on the screen is marked as old, and just an unmarked one is counted afterwards.
      // Without this the second stroke would pass on the notice of the first.
      await page.evaluate(() => document.querySelector('.tb-toast')?.setAttribute('data-old', ''))
      await stylus(from, { x: x + 40, y: from.y })
      const told = page.locator('.tb-toast:not([data-old])', { hasText: says })
      // The place is compared along with the count so that a failure names the row of the table.
      await expect.poll(async () => [place, await told.count()]).toEqual([place, 1])
      expect([place, await page.locator('textarea').count()]).toEqual([place, 0])
    }
  }
})

test('whoever writes on a pad of the memo page presses a pen, an hour, a line or another page only once', async () => {
  const { page, tap, drag, press, write, rests, marked, gone } = await open('wideTablet', 'en', (day) =>
    onDesk(day, { Milk: { at: `d:${day}` } }),
  )
  await tap('[data-memo-tab]')
  await rests()
  // Opens the pad of the memo page and writes a sign there. The pause keeps the tap from being
  // joined to the press before; the focus shows that the writing has begun, which is the state
  // each following press has to end.
  const writeOnPad = async () => {
    await nextPress()
    await tap(DESK_PAD)
    await marked(`${DESK_PAD} textarea:focus`)
    await write('!')
  }
  await writeOnPad()
  const pen = page.getByRole('radio', { name: /highlighter$/ }).nth(1)
  await tap(pen)
  // One tap must both end the writing and choose the pen; if the first press merely closed the
  // text, the pen would stay unchecked.
  await expect.poll(() => pen.getAttribute('aria-checked')).toBe('true')

  await writeOnPad()
  const hours = (await page.locator('.tb-page.live [data-timetable]').boundingBox())!
  const y = hours.y + hours.height / 2
  // The drag covers the right half of the middle row and ends 2 px inside the timetable. The undo
  // button that names Paint proves that this one gesture has painted, although a text was open
  // when it began.
  await drag({ x: hours.x + hours.width / 2, y }, { x: hours.x + hours.width - 2, y })
  await marked('[aria-label^="Undo"][aria-label$="Paint"]')
  await gone('textarea:focus')

  await writeOnPad()
  await tap('.tb-page.live [data-free-row="8"]')
  await marked('.tb-page.live textarea:focus')

  // A pad itself only ends other writing.
  await nextPress()
  // The task is still being written when the pad is touched. This tap closes that text without
  // opening the pad, and the next one in writeOnPad opens it.
  await tap(DESK_PAD)
  await gone('textarea:focus')
  await writeOnPad()
  await press('Monthly', 'radio')
  await marked('[data-page-kind="monthly"]')
})

test.each([
  ['phone', 'ko'],
  ['tablet', 'en'],
  ['wideTablet', 'ko'],
] as const)('undo and redo on a %s (%s) bring the pads that they change into view', async (name, lang) => {
  const { page, today, press, write, gone, rests, stored } = await open(name, lang, (day) =>
    onDesk(day, { Milk: { at: `d:${day}`, dy: 500 } }),
  )
  // Lists the words of the desk pads whose left and right edges both lie within the window. exec
  // returns an array with the word found, which flatMap lays out flat; a pad that is partly
  // outside adds nothing.
  const inView = () =>
    page.locator(DESK_PAD).evaluateAll((pads) =>
      pads.flatMap((pad) => {
        const { x, right } = pad.getBoundingClientRect()
        return x >= 0 && right <= innerWidth ? /Milk|Tea/.exec(pad.textContent)! : []
      }),
    )
  // The event opens the quick writer in the page, so the pad is made without the desk being in
  // view.
  await page.evaluate(() => dispatchEvent(new Event('quillmoor:quickPad')))
  await write('Tea')
  await nextPress()
  await press(lang === 'ko' ? '완료' : 'Done')
  await gone('.tp-sheet')
  await expect.poll(stored).toMatchObject({ Tea: { at: `d:${today}` } })
  // No pad may be in view before undo, or the check after it would prove nothing. Undo takes Tea
  // away and must bring the desk into view, where Milk is left.
  expect(await inView()).toEqual([])
  await page.keyboard.press('Control+z')
  await expect.poll(inView).toEqual(['Milk'])
  await rests()
  // The page is turned so that the desk is out of sight again, and redo has to find the way back
  // to it by itself.
  await page.keyboard.press('ArrowRight')
  await expect.poll(inView).toEqual([])
  await rests()
  await page.keyboard.press('Control+Shift+z')
  await expect.poll(async () => (await inView()).sort()).toEqual(['Milk', 'Tea'])
})

test('an upright tablet that makes room for a pad keeps its desk under all of the screen', async () => {
  const { page, press, carry, cancel } = await open('tablet', 'en')
  await press('Decorate')
  await carry('[data-dec-look="base/sky"]', () => pointOf(page, '[data-memo-page]'))
  const { y, height } = (await page.locator('.fw-world-default').boundingBox())!
  // While the paper makes room for the pad, the layer of the desk is measured in the middle of the
  // carry. Its lower edge must reach the lower edge of the screen or lie beyond it.
  expect(y + height).toBeGreaterThanOrEqual(page.viewportSize()!.height)
  await cancel()
})

test('an upright tablet shows a page without a memo page whole, also once that is closed, and the next day with its memo page again', async () => {
  const { page, today, tap, press, rests } = await open('tablet', 'en', (day) => ({
    [`ins-${day.slice(0, 7)}`]: { diary: { k: 'diary', at: `d:${day}`, pos: 'after' } },
  }))
  // Reads the scale from the matrix of the zoom layer: its field a is the horizontal factor, so
  // scale(0.55) gives 0.55. A value of 1 is a page shown whole, and less than 0.6 leaves room for
  // the memo page.
  const zoom = () => page.locator('.tb-zoom').evaluate((layer) => new DOMMatrix(layer.style.transform).a)
  const turn = async (way: string, to: string) => {
    await press(way)
    await page.waitForSelector(`[data-page-pos="daily:${to}"]`)
    await rests()
  }
  await tap('[data-memo-tab]')
  await expect.poll(zoom).toBeLessThan(0.6)
  await rests()
  // The diary's page is the day's position with ":1" behind it. It has no memo page, so the scale
  // goes to 1, and turning back has to shrink the paper again.
  await turn('Next page', `${today}:1`)
  await expect.poll(zoom).toBe(1)
  await turn('Previous page', today)
  await expect.poll(zoom).toBeLessThan(0.6)
  expect((await page.locator('[data-memo-page]').boundingBox())!.x).toBeGreaterThanOrEqual(0)
  await rests()
  await tap('[data-memo-tab]')
  await expect.poll(zoom).toBe(1)
})

const isPadSeen = (page: Page) => isSeen(page, DESK_PAD)

/**
 * True when the whole box lies within the window. evaluate needs exactly one match and throws on
 * several, so callers narrow the selector, for instance to what is not inert.
 */
const isSeen = (page: Page, what: string) =>
  page.locator(what).evaluate((pad) => {
    const { left, right, top, bottom } = pad.getBoundingClientRect()
    return left >= 0 && top >= 0 && right <= innerWidth && bottom <= innerHeight
  })

test.each([
  ['phone', 'ko'],
  ['tablet', 'en'],
  ['wideTablet', 'ko'],
] as const)('on a %s (%s) a task that becomes a memo pad is seen beside its day', async (name, lang) => {
  const { page, today, tap, down, up, press, marked, gone, rests } = await open(name, lang)
  const task = { id: '0F8FAD5B-D9CB-469F-A165-708677289512', text: 'Milk', mark: 0 as const }
  // The planner starts thirty days before today, so today lies inside it.
  const start = `${addDaysToKey(today, -30)}T00:00:00Z`
  const entry = { id: '0F8FAD5B-D9CB-469F-A165-70867728950E', name: 'My days', start, created: start, cover: 4 }
  const text = bookToText({ ...emptyPlannerData(), days: { [today]: { ...emptyDay(), tasks: [task] } } })
  // The planner from open is replaced by one that already holds the task, so nothing has to be
  // typed first.
  await givePlanner(page, { entry, text })
  const words = page.locator(`[data-daily-day="${today}"]:not([inert] *)`).getByText('Milk').first()
  await words.waitFor()
  if (name === 'phone') {
    const { x, y } = await pointOf(page, words)
    // The tap falls 60 px below the words, beside the task and not on it. The paper may move from
    // this, so the words are measured again before they are held.
    await tap({ x, y: y + 60 })
    await rests()
  }
  await down(await pointOf(page, words))
  await marked('[role="menu"]')
  await up()
  await press(lang === 'ko' ? '메모지로 바꾸기' : 'Turn into a Memo Pad', 'menuitem')
  await marked(DESK_PAD)
  await expect.poll(() => isPadSeen(page)).toBe(true)
  // The first pad also brings a hint, which leaves the way back its time.
  await tap('.tb-toast button, .ph-toast-action')
  await gone(DESK_PAD)
})

test.each(['phone', 'wideTablet'] as const)(
  'on a %s a sticker that is tapped lies where the paper is near',
  async (name) => {
    const { page, tap, press, pinch, rests } = await open(name, 'en')
    // The paper is brought near first, on the phone by a tap on the hours and on the tablet by a
    // pinch. The sticker is tapped instead of carried, so the program picks its place and must
    // pick one that is in view.
    if (name === 'phone') await tap('[data-timetable]:not([inert] *)')
    else await pinch({ x: 250, y: 300 }, 100, 300, 400)
    await rests()
    await press(name === 'phone' ? 'Text · Meal Time' : 'Decorate')
    if (name === 'phone') await tap(page.getByText('Decorate…'))
    else await press('Stickers', 'tab')
    await tap('[data-sheet-cover]')
    await tap('[data-dec-sticker]')
    await expect.poll(() => isSeen(page, '[data-paper-pad]:not([inert] *)')).toBe(true)
  },
)

test('on a near page of a phone undo shows what it changes', async () => {
  const { page, tap, drag, press, rests } = await open('phone', 'en')
  const hours = '[data-timetable]:not([inert] *)'
  await tap(hours)
  await rests()
  const { x, y, width, height } = (await page.locator(hours).boundingBox())!
  await drag({ x: x + width * 0.4, y: y + height / 2 }, { x: x + width * 0.8, y: y + height / 2 })
  await page.getByText(/^Painted /).waitFor()
  await press('Write', 'radio')
  await rests()
  // Choosing to write has led away from the hours. This is checked because the poll after undo
  // would pass at once if they had stayed in sight.
  expect(await isSeen(page, hours)).toBe(false)
  await page.keyboard.press('Control+z')
  await expect.poll(() => isSeen(page, hours)).toBe(true)
})

test.each(['upright', 'lying'])('on a phone (%s) the notice of painted hours lies over none of them', async (held) => {
  const { page, drag, tap, turn, rests } = await open('phone', 'en')
  const hours = page.locator('[data-timetable]:not([inert] *)').first()
  await tap(hours)
  await rests()
  if (held === 'lying') await turn()
  await rests()
  const boxOf = async (what: Locator) => (await what.boundingBox())!
  const { x, y, width, height } = await boxOf(hours)
  // Picks a low row of the hours that can still be touched. With a window 844 high and a timetable
  // that ends at 900, the smaller of 900 and 754 less 20 gives 734.
  const low = Math.min(y + height, page.viewportSize()!.height - 90) - 20
  await drag({ x: x + width * 0.4, y: low }, { x: x + width * 0.8, y: low })
  const isOver = async () => {
    const [notice, grid] = [await boxOf(page.locator('.ph-toast')), await boxOf(hours)]
    // The notice lies over no hours if it is wholly to the right or left of the grid. Otherwise it
    // counts as lying over them while its upper edge is above the lower edge of the grid.
    const isBeside = notice.x >= grid.x + grid.width || notice.x + notice.width <= grid.x
    return !isBeside && notice.y < grid.y + grid.height
  }
  await expect.poll(isOver).toBe(false)
})

test('a pad that is written outside the book stays in sight when the tablet is turned', async () => {
  const { page, tap, turn, marked, write, rests } = await open('tablet', 'ko', (day) =>
    onDesk(day, { 우유: { at: 'pin' } }),
  )
  // The zoom goes out in steps, and the pill must show the new percentage before the next key is
  // pressed.
  for (const percent of [80, 60]) {
    await page.keyboard.press('Control+Minus')
    await page
      .locator('[data-zoom-pill]')
      .filter({ hasText: `${percent}%` })
      .waitFor()
  }
  await rests()
  await tap(DESK_PAD)
  await write('빵')
  await turn()
  await expect.poll(() => isPadSeen(page)).toBe(true)
  await marked('textarea:focus')
  // A tap away from the pad, at a place measured for the turned tablet, ends the writing. The pill
  // must go then, so the zoom that had made room is given up.
  await tap({ x: 1000, y: 780 })
  await page.waitForSelector('[data-zoom-pill]', { state: 'detached' })
})

test('whoever turns a tablet while writing on the memo page, and then presses beside the pad, still sees that page', async () => {
  const { page, tap, turn, marked, write, rests } = await open('wideTablet', 'ko', (day) =>
    onDesk(day, { 우유: { at: `d:${day}` } }),
  )
  await tap('[data-memo-tab]')
  await rests()
  await tap(DESK_PAD)
  await write('빵')
  await turn()
  await expect.poll(() => isPadSeen(page)).toBe(true)
  await marked('textarea:focus')
  await rests()
  // The tap ends the writing. The pad is looked at again once the paper rests, because ending it
  // could also have moved the memo page out of sight.
  await tap({ x: 60, y: 900 })
  await page.waitForSelector('textarea:focus', { state: 'detached' })
  await rests()
  expect(await isPadSeen(page)).toBe(true)
})

test('the list edits desk pads and puts a lost one back, and the quick writer makes pads that do not hide each other', async () => {
  const lines = Array.from({ length: 40 }, (_, at) => `Line ${at}`).join('\n')
  // The place of the pad Lost is a number and not a text such as d: with a day, so the list shows
  // it as one without a place. The other pad has forty lines, to be edited in the list.
  const { page, today, tap, press, marked, gone, write, stored } = await open('tablet', 'en', (day) =>
    onDesk(day, { Lost: { at: 7 }, [lines]: { at: `d:${day}`, dy: 500 } }),
  )
  for (const text of ['One', 'Two']) {
    await page.evaluate(() => dispatchEvent(new Event('quillmoor:quickPad')))
    // The words come in two parts, the first letter alone. Both must end up in one pad, which the
    // count of 4 confirms: two from the start and two new ones.
    await write(text[0]!)
    await write(text.slice(1))
    await nextPress()
    await press('Done')
    await gone('.tp-sheet')
  }
  await expect.poll(async () => Object.keys(await stored()).length).toBe(4)
  const { One, Two } = await stored()
  // The stored places are compared, not the words: two pads made one after the other must not lie
  // on the same spot.
  expect(One).not.toEqual(Two)

  await press('Decorate')
  await press(/^Always shown 1/)
  await press('Lost, No place')
  await press('Today’s Notes', 'radio')
  await expect.poll(stored).toMatchObject({ Lost: { at: `d:${today}` } })

  await press(/^Line 0/)
  await press('Turn into Tasks')
  // The line that became a task has to leave the open text field as well. If the field kept the
  // old text, the sign written below would save the line again.
  await expect.poll(() => page.locator('.tp-field').inputValue()).not.toContain('Line 0')
  await page.locator('.tp-field').press('Control+End')
  await write('!')
  await expect
    .poll(async () => Object.keys(await stored()).find((text) => text.endsWith('39!')))
    .not.toContain('Line 0')
  await press('Delete')
  await expect.poll(async () => Object.keys(await stored()).sort()).toEqual(['Lost', 'One', 'Two'])
  await tap('.tb-toast button')
  await marked('.tp-run [aria-label^="Line"]')
})

test('on the shelf a closed planner is renamed without leaving it, and its statistics lead to a day', async () => {
  const { page, down, up, tap, press, pinch, marked } = await open('wideTablet', 'en', undefined, 'Closed')
  // This pinch leads from the open planner to the shelf, which the mark on the html element
  // confirms.
  await pinch({ x: 500, y: 400 }, 300, 90, 1500)
  await marked('html[data-forward-ahead]')
  // The first tap picks the closed planner. The pause then keeps the hold from being taken as part
  // of that tap.
  await tap('.fw-book[data-book-id]:not([data-open])')
  await nextPress()
  await down(await pointOf(page, '.fw-book[data-picked]'))
  await marked('[role="menu"]')
  await up()
  await press('Edit', 'menuitem')
  await page.getByRole('textbox').first().fill('Renamed')
  await press('Save')
  await page.locator('.fw-card h2').getByText('Renamed').waitFor()
  // The editor must be gone while the shelf is still ahead, so saving the name has not opened a
  // planner.
  await marked('html[data-forward-ahead]:not(:has([aria-modal]))')
  await press('Statistics')
  // Takes the last button of the statistics that is not the one for closing. It leads to a day, so
  // the shelf is left and the renamed planner is the open one.
  await tap(page.locator('.sx-root button').filter({ hasNotText: 'Close' }).last())
  await marked('html:not([data-forward])')
  await page.getByRole('button', { name: /^Planner: Renamed/ }).waitFor()
})

test('on the cover of a phone the pens rest, but a pad can be carried onto it', async () => {
  const { page, press, drop, marked, stored } = await open('phone', 'en')
  // Goes back page by page until the cover is on the screen, however many pages lie before today.
  while ((await page.locator('[data-page] [data-cover-paper]').count()) === 0) await page.keyboard.press('ArrowLeft')
  await marked('.ph-case-wrap.off')
  expect(await page.getByRole('button', { name: 'Eraser' }).isDisabled()).toBe(true)
  await press('Decorate')
  await press('Memo pads', 'tab')
  await drop('[data-dec-look="base/mint"]', { x: 200, y: 300 })
  await marked('[data-cover-pad]')
  // Nothing has been written on this pad, so stored() lists it under the empty text.
  await expect.poll(stored).toMatchObject({ '': { at: 'cover' } })
})

test('on the upright month a pad that lies on the first days covers no weekday', async () => {
  const { press, page } = await open('phone', 'ko', (today) =>
    onDesk(today, { 'First days': { at: `i:m:${today.slice(0, 7)}`, pg: 'i', on: 'page', x: 1100, y: 220 } }),
  )
  await press('월간', 'radio')
  const top = async (what: string) => (await page.locator(`[data-phone-monthly] ${what}`).first().boundingBox())!.y
  // Compares upper edges: the pad may begin level with the first day or below it, but not above,
  // where the weekdays are.
  expect(await top('[data-paper-pad]')).toBeGreaterThanOrEqual(await top('.mp-press'))
})

test('from the second page of a diary a pad goes onto the memo page of its day, and the book turns to it', async () => {
  const { page, today, tap, press, write, stored } = await open('tablet', 'en', (day) => ({
    [`ins-${day.slice(0, 7)}`]: { diary: { k: 'diary', at: `d:${day}`, pos: 'after', pp: 2 } },
    ...onDesk(day, { First: { at: `d:${day}` } }),
  }))
  // The diary has two pages here, at the day's position with ":1" and ":2" behind it. Each turn is
  // awaited until the paper rests, so that the next press is not lost in the movement.
  for (const part of ['1', '2']) {
    await press('Next page')
    await page.waitForSelector(`[data-page-pos="daily:${today}:${part}"]`)
    await paperRests(page)
  }
  await press('Decorate')
  await page.getByText('Memo 1 ›').waitFor()
  await tap('[data-dec-look="base/sky"]')
  await write('Second')
  await expect.poll(stored).toMatchObject({ Second: { at: `d:${today}`, on: 'desk' } })
  // The pad was stored with the day and not with the diary, so the book must go back from the
  // second page to the day itself, where its memo page is.
  await page.waitForSelector(`[data-page-pos="daily:${today}"]`)
})
