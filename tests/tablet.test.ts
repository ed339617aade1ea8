// A person uses the planner on a tablet: with fingers, a stylus and the soft keyboard, upright and lying.
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import type { Point } from '../src/core/base/rect.ts'
import { addDaysToKey } from '../src/core/calendar/day-key.ts'
import { pause } from './browser-planner.ts'
import { type devices, paperRests, pointOf, serveProgram } from './touch.ts'
import { type Extras, givePlanner } from './touch-planner.ts'
import { checksAfterSteps } from './walk-checks.ts'

let program: Awaited<ReturnType<typeof serveProgram>>
// The void discards the assigned program, so the hook hands vitest no return value that it could
// take for a teardown.
beforeAll(async () => void (program = await serveProgram()))
afterAll(() => program.end())

async function open(name: keyof typeof devices, lang: 'ko' | 'en' = 'en', extras?: Extras) {
  const device = await program.open(name, { lang, insets: { top: 24, bottom: 20 } })
  // Registered before the planner is made, so the device is closed even when that step throws. The
  // errors are compared after closing, and a test whose steps all passed still fails here if the
  // device reported one.
  onTestFinished(async () => {
    await device.close()
    expect(device.errors).toEqual([])
  })
  const today = await givePlanner(device.page, undefined, extras)
  const { page } = device
  /** On the pages that lie open, not on those that wait for a turn. */
  const live = (what: string) => page.locator(`:is([data-page], .tb-page.live) ${what}`)
  // Sorted, so that an open book with two days compares without regard to the order in the
  // document.
  const days = () =>
    live('[data-daily-day]').evaluateAll((all) => all.map((day) => day.getAttribute('data-daily-day')!).sort())
  // The scale along x, read from the inline style and not from the computed one: under a CSS
  // transition it gives the size aimed at, not the one in between. An empty transform reads as 1,
  // so callers that need the paper at rest wait with rests() as well.
  const zoom = () => page.locator('.tb-zoom').evaluate((layer) => new DOMMatrix(layer.style.transform).a)
  const rests = () => paperRests(page)
  const nothingToUndo = () => page.locator('[data-undo]').isDisabled()
  // The helpers are handed out once today is on a live page, since the tests measure places on it
  // right away.
  await expect.poll(days).toContain(today)
  return { ...device, today, live, days, zoom, rests, nothingToUndo }
}

/**
 * Moves a point by screen pixels: by({ x: 100, y: 50 }, 0, 60) is { x: 100, y: 110 }.
 */
const by = ({ x, y }: Point, dx: number, dy = 0) => ({ x: x + dx, y: y + dy })

test('fingers turn and zoom one page, and what a gesture began on it is not written', async () => {
  const {
    page,
    today,
    live,
    days,
    zoom,
    rests,
    nothingToUndo,
    drag,
    pinch,
    tap,
    downBriefly,
    move,
    up,
    cancel,
    keepToasts,
  } = await open('tablet')
  await keepToasts()
  // Both places are measured once, on the whole page at rest, and serve as fixed screen points
  // through all later turns and zooms. That is why the test returns to rest or to scale 1 before
  // it relies on them again.
  const paper = await pointOf(page, live('[data-free-row="8"]'))
  const timetable = await pointOf(page, live('[data-timetable]'))

  // A swipe of 340 px to the left, from 120 right of the point to 220 left of it, goes one day
  // forward.
  await drag(by(paper, 120), by(paper, -220))
  await expect.poll(days).toEqual([addDaysToKey(today, 1)])
  await rests()
  await tap('[data-tour="chrome.today"]')
  await expect.poll(days).toEqual([today])
  await rests()

  // The first finger has begun to paint when the second one comes.
  await downBriefly(timetable)
  // The first finger runs 60 px down the timetable, which would be a stroke of paint. The second
  // lands 100 px to its left, then they part to 60 and -260, which is 320 px: a spread of 3.2
  // times, of which the check asks for more than 1.5.
  await move([by(timetable, 0, 60)])
  await downBriefly(by(timetable, -100, 60))
  await move([by(timetable, 60, 60), by(timetable, -260, 60)])
  await up()
  await rests()
  expect(await zoom()).toBeGreaterThan(1.5)
  // Undo is still disabled, so the stroke that the first finger began was dropped when the pinch
  // took over, not written and taken back.
  expect(await nothingToUndo()).toBe(true)

  // On enlarged paper the same kind of swipe turns nothing: a notice tells how to get back to the
  // whole page, and the day stays.
  await drag(by(paper, 120), by(paper, -120))
  await page.getByText('Go back to the whole page').waitFor()
  expect(await days()).toEqual([today])
  await tap(page.getByRole('button', { name: 'Next page' }))
  // The button does turn from enlarged paper, and the next page comes at its whole size. Both
  // values are polled together, because the turn and the zoom need not settle at the same moment.
  await expect.poll(async () => [await days(), await zoom()]).toEqual([[addDaysToKey(today, 1)], 1])

  // Broken off by a third finger or by the system, a pinch leaves the paper at rest, and the next one works.
  for (const breakOff of [() => downBriefly(by(paper, 0, 200)).then(() => up()), cancel]) {
    await rests()
    // The fingers close from 300 px apart to 180, a ratio of 0.6, so the paper has to rest below
    // 0.9 although the gesture is broken off.
    await downBriefly(by(paper, -150), by(paper, 150))
    await move([by(paper, -90), by(paper, 90)])
    await breakOff()
    await rests()
    expect(await zoom()).toBeLessThan(0.9)
    // The pill brings the paper back to 1, which the next round and the pinch after the loop start
    // from.
    await tap('[data-zoom-pill]')
    await expect.poll(zoom).toBe(1)
  }
  await rests()
  await pinch(paper, 100, 260)
  await page.keyboard.press('Control+Minus')
  await rests()
  // The key steps down from whatever size the pinch reached. Either level passes, so the test does
  // not depend on exactly how far that was.
  expect([1.5, 2]).toContain(await zoom())
  // After all these gestures there is still nothing to undo, and no finger has opened a text
  // field.
  expect([await nothingToUndo(), await page.locator('textarea:focus').count()]).toEqual([true, 0])
})

test('a finger on the outer hours of the timetable paints them, and presses nothing that lies beside them', async () => {
  const { page, live, tap } = await open('tablet')
  const { x, y, width, height } = (await live('[data-timetable]').boundingBox())!
  const painted = () => live('[data-timetable] [role="img"]').getAttribute('aria-label')
  // A row holds six fields of ten minutes, so a twelfth of the width is the middle of the first
  // field and eleven twelfths the middle of the last. With 2 px from the top and 4 px from the
  // bottom, the two taps hit the first and the last ten minutes of a table that runs from 6:00 to
  // 6:00.
  await tap({ x: x + width / 12, y: y + 2 })
  await expect.poll(painted).toContain('6:00–6:10')
  await tap({ x: x + (width * 11) / 12, y: y + height - 4 })
  await expect.poll(painted).toContain('5:50–6:00')
  // Four pixels above the table the press belongs to its neighbour, which offers the start time.
  // Together with the tap 2 px inside, this pins the border between the two from both sides.
  await tap({ x: x + width / 12, y: y - 4 })
  await page.getByText('Timetable Start Time').waitFor()
})

test('a stylus paints; from then on a finger only turns, until it is let paint again', async () => {
  const { page, today, live, days, nothingToUndo, stylus, drag, tap, keepToasts } = await open('tablet', 'ko')
  await keepToasts()
  const timetable = await pointOf(page, live('[data-timetable]'))
  await tap(page.locator('.tb-pen').nth(2))
  await stylus(timetable, by(timetable, 0, 70))
  await page.getByText('펜으로 칠하고 표시해요').waitFor()
  expect(await nothingToUndo()).toBe(false)
  // Takes the stylus stroke back, so that a disabled undo button further down proves that the
  // finger painted nothing.
  await page.click('[data-undo]')

  await expect
    .poll(async () => {
      // The tap is part of the poll and is repeated until the hint is there. Exactly one hint must
      // stand, so repeated taps may not pile them up.
      await tap(timetable)
      return page.getByText('칠하기와 체크 표시는 펜으로 해요').count()
    })
    .toBe(1)
  await page.getByRole('button', { name: '손가락으로도 칠하기' }).click()
  expect(await nothingToUndo()).toBe(true)
  // The same finger, once allowed, paints with a sideways stroke of 70 px, and the day below stays
  // open instead of turning.
  await drag(timetable, by(timetable, -70))
  await expect.poll(nothingToUndo).toBe(false)
  expect(await days()).toEqual([today])
})

test('a stylus that comes down while the page turns draws on the next one, and opens no field there', async () => {
  const note = (day: string) => ({ k: 'note', look: 'blank', at: `d:${day}`, pos: 'after' })
  const { page, today, live, days, rests, stylus, drag } = await open('tablet', 'en', {
    // The inserted page is filed under the first seven characters of the day's key and anchored
    // after that day, so the next swipe from today leads to it and not to tomorrow.
    ext: (day) => ({ [`ins-${day.slice(0, 7)}`]: { N: note(day) } }),
  })
  const paper = await pointOf(page, live('[data-free-row="8"]'))
  await drag(by(paper, 120), by(paper, -220))
  // There is deliberately no wait for rest after the swipe: the stylus has to land while the paper
  // still moves. The point was measured on the day page and lies on the note that is coming in.
  await stylus(paper, by(paper, 90, 40))
  // The pattern leaves out the first letter, so it matches the label with a capital or a small
  // one.
  await live('[data-insert-page="N"] [role="img"][aria-label*="andwriting"]').waitFor({ state: 'attached' })
  expect(await page.locator('textarea:focus').count()).toBe(0)
  await rests()
  await drag(by(paper, -120), by(paper, 220))
  await expect.poll(days).toEqual([today])
})

test('a tap on a timetable writes on the page that is still turning there', async () => {
  const { page, today, live, tap, rests, keyboard } = await open('tablet')
  await tap(page.getByRole('radio', { name: 'Text', exact: true }))
  // Measured before the turn, because the table that is tapped is then still on its way. The tap
  // goes to where the hours will lie when the page has arrived.
  const hours = (await live('[data-timetable]').boundingBox())!
  await tap(page.getByRole('button', { name: 'Next page', exact: true }))
  await tap({ x: hours.x + hours.width / 12, y: hours.y + hours.height * 0.9 })
  // The field must belong to tomorrow's timetable; one on today's would mean that the tap had gone
  // to the page that was leaving.
  await page.waitForSelector(`[data-timetable="${addDaysToKey(today, 1)}"] textarea:focus`)
  await rests()
  // How far the paper is moved up, in whole pixels: 0 when it lies in its place, and positive when
  // its top stands above the edge of the window.
  const lift = async () => Math.abs(Math.round((await page.locator('.tb-lift').boundingBox())!.y))
  await keyboard(380)
  await expect.poll(lift).toBeGreaterThan(100)
  // The hand that has tapped is away.
  await keyboard(0)
  await expect.poll(lift).toBe(0)
})

test('the lowest line is written above the keyboard, and keeps its words when the tablet is turned', async () => {
  const { page, session, today, live, days, tap, keyboard, turn } = await open('tablet', 'ko')
  await tap(live('[data-free-row]').last())
  const field = page.locator('textarea:focus')
  const { y: before } = (await field.boundingBox())!
  await keyboard(480)
  // An upright screen 1180 px high keeps 700 px above a keyboard of 480, and the whole field has
  // to end above that line.
  await expect.poll(() => field.evaluate((one) => Math.round(one.getBoundingClientRect().bottom))).toBeLessThan(700)
  await keyboard(0)
  await expect.poll(async () => (await field.boundingBox())!.y).toBe(before)

  await session.send('Input.insertText', { text: '장보' })
  // Two syllables are committed, and the last is still being composed when the device turns. The
  // label must show all three, so the open composition has to be kept while the page is rebuilt as
  // an open book.
  await session.send('Input.imeSetComposition', { text: '기', selectionStart: 1, selectionEnd: 1 })
  await turn()
  await page.waitForSelector('.tb-openbook')
  expect(await days()).toContain(today)
  await expect.poll(() => live('[data-task-mark]').getAttribute('aria-label')).toContain('장보기')
})

for (const name of ['tablet', 'wideTablet'] as const)
  test(`a page that the keyboard has lifted takes each press where it was seen, and sinks when the hand rests: ${name}`, async () => {
    const { page, live, tap, keyboard, stylus } = await open(name)
    const layer = page.locator('.tb-lift')
    const lift = async () => Math.abs(Math.round((await layer.boundingBox())!.y))
    await tap(page.getByRole('radio', { name: 'Text', exact: true }))
    await tap(live('[data-free-row]').last())
    await keyboard(380)
    await expect.poll(lift).toBeGreaterThan(100)
    const x = (await pointOf(page, live('[data-timetable]').first())).x
    // Installs a recorder inside the page that notes unwanted movement while the test presses. It
    // listens on the window in the capture phase, so the place of the paper is read before
    // handlers further down can react to the press.
    await layer.evaluate((paper) => {
      const place = () => paper.getBoundingClientRect().y
      const seen: string[] = []
      let [from, up] = [0, 0]
      addEventListener('pointerdown', () => (from = place()), true)
      addEventListener('pointerup', (event) => {
        up = event.timeStamp
        // A shift of a pixel or more between press and release means that the paper slid away
        // under the hand.
        if (Math.abs(place() - from) >= 1) seen.push('moved under the hand')
      })
      paper.addEventListener('transitionrun', (event) => {
        // Transitions of inner elements bubble up to here too, so those of the paper itself are
        // picked out. One that starts within 500 ms after the last release counts as too early;
        // with a release at 2000, a start at 2300 is noted and one at 2600 is not.
        if (event.target === paper && event.timeStamp - up < 500) seen.push('moved right behind it')
      })
      Object.assign(window, { seen })
    })
    for (const y of [300, 220]) {
      await tap({ x, y })
      // The field has to open within 24 px of the press, although the paper under it is lifted by
      // more than 100 px.
      const { y: written } = await pointOf(page, live('[data-timetable] textarea:focus'))
      expect(Math.abs(written - y)).toBeLessThan(24)
    }
    for (const y of [260, 340]) {
      await stylus({ x: x - 30, y }, { x: x + 30, y })
      // The keyboard goes right after the first stroke, when the paper would like to sink. The
      // second stroke then comes without a wait, so the sinking has to hold back for it as well.
      await keyboard(0)
    }
    // Read the record after the paper has come down, so that the sinking itself is covered by it.
    await expect.poll(lift).toBe(0)
    expect(await page.evaluate(() => (window as unknown as { seen: string[] }).seen)).toEqual([])
  })

test('the paper stays as large when the tablet is turned under the keyboard, and one writes on', async () => {
  const { page, session, live, tap, keyboard } = await open('tablet')
  await tap(live('[data-free-row="2"]'))
  await keyboard(448)
  await page.keyboard.type('Crates')
  // The window is 508 px high on a screen of 820, so the keyboard takes the other 312. The two
  // sizes are given apart because the paper must be measured by the screen: going by the low
  // window would shrink it.
  const turned = { width: 1180, height: 508, screenWidth: 1180, screenHeight: 820 }
  await session.send('Emulation.setDeviceMetricsOverride', { ...turned, deviceScaleFactor: 1, mobile: true })
  await page.waitForSelector('.tb-openbook')
  // Typed without another tap: focus and caret have to survive the change from one page to the
  // open book, or the words would not end up in the same task.
  await page.keyboard.type(' to Lyon')
  await expect.poll(() => live('[data-task-mark]').getAttribute('aria-label')).toContain('Crates to Lyon')
})

test('the first press on an amount selects it, and the next one puts the caret', async () => {
  const { page, live, rests, tap } = await open('tablet')
  await tap(live('[data-page-date]'))
  await tap('[data-step="addOne"]')
  await tap(page.getByText('Daily Budget', { exact: true }).first())
  // This tap first writes the amount and leaves the field again, so that the loop below presses on
  // an amount that already has digits.
  const amount = live('[data-ruled-field$="la0"]')
  await amount.waitFor()
  await rests()
  const digits = by(await pointOf(page, amount), 50)
  await tap(digits)
  await page.keyboard.type('31.20')
  await page.keyboard.press('Escape')
  const selected = () =>
    page.evaluate(() => {
      const { selectionStart, selectionEnd } = document.activeElement as HTMLTextAreaElement
      return selectionEnd - selectionStart
    })
  // The amount 31.20 has five characters, so the first press selects all of them, and the second
  // leaves an empty selection, which is a caret.
  for (const length of [5, 0]) {
    // A press that comes sooner belongs to the one before.
    await pause(700)
    await tap(digits)
    await expect.poll(selected).toBe(length)
  }
})

/**
 * The name of the page in the list of pages to add, and the element whose lower edge shows where
 * the writing stands.
 */
const fields = [
  ['줄 페이지', 'textarea:focus'],
  ['일기장', '.diary-caret'],
] as const
for (const [kind, written] of fields)
  test(`on a page that is one field, as ${kind}, the line of the caret stays above the keyboard`, async () => {
    const { page, live, rests, tap, keyboard } = await open('tablet', 'ko')
    await tap(live('[data-page-date]'))
    await tap('[data-step="addOne"]')
    await tap(page.getByText(kind, { exact: true }))
    // The added page holds no day, so once the day is gone the book has turned to it.
    await live('[data-daily-day]').waitFor({ state: 'detached' })
    await rests()
    const line = page.locator(written)
    await expect.poll(() => tap({ x: 300, y: 300 }).then(() => line.count())).toBe(1)
    await keyboard(500)
    // Each line ends with a break, so the caret stands on an empty line below the last one: the
    // 17th in the diary, the 23rd on the lined page. That is far enough down to need lifting. The
    // limit is 680, what a screen of 1180 leaves above a keyboard of 500.
    await page.keyboard.type('줄\n'.repeat(kind === '일기장' ? 16 : 22))
    await expect.poll(() => line.evaluate((one) => one.getBoundingClientRect().bottom)).toBeLessThan(680)
  })

test('the open book is turned by a swipe and by its corner, and a carried task flies across it', async () => {
  const { page, live, days, rests, drag, tap } = await open('wideTablet')
  const first = await days()
  const right = await pointOf(page, page.locator('.tb-page.live[data-qm-slot="recto"] [data-free-row="8"]'))
  await drag(by(right, 80), by(right, -420))
  // A spread shows two days, so one turn moves both of them on by two.
  await expect.poll(days).toEqual(first.map((day) => addDaysToKey(day, 2)))
  await rests()
  const left = page.locator('.tb-page.live[data-qm-slot="verso"]')
  const { x, y, height } = (await left.locator('[data-page-kind]').boundingBox())!
  // The lower outer corner of the left page, 14 px in and 12 px up, turns back.
  await tap({ x: x + 14, y: y + height - 12 })
  await expect.poll(days).toEqual(first)
  await rests()

  await left.locator('[data-free-row="0"]').click()
  await page.keyboard.type('Buy stamps')
  await page.keyboard.press('Escape')
  // Not awaited yet: the observer must be watching before the marks are tapped, since the flying
  // words are gone soon after. Awaiting it here would wait for a flight that has not been started.
  const flown = page.evaluate(
    () =>
      new Promise((seen) =>
        new MutationObserver(() => {
          const words = document.querySelector<HTMLElement>('.tb-carry')
          // Tells whether the words are set to the right of about 42 percent of the width, for
          // example past 500 px of 1200, which places them over at the other page.
          if (words) seen([words.textContent, Number.parseFloat(words.style.left) > innerWidth / 2.4])
        }).observe(document.body, { childList: true }),
      ),
  )
  // Done, in part, missed, put off.
  for (let mark = 0; mark < 4; mark++) await tap(left.locator('[data-task-mark]'))
  expect(await flown).toEqual(['Buy stamps', true])
  await page.waitForSelector('.tb-carry, .tb-carry-glow', { state: 'detached' })
  // The task keeps its mark on the left page and has one more on the day it was put off to.
  expect(await live('[data-task-mark]').count()).toBe(2)
})

test('a tap on a week that still turns opens a day of the coming one; a random walk complains only of other days', async () => {
  const { page, live, days, rests, tap } = await open('wideTablet')
  const amiss: string[] = []
  const check = checksAfterSteps(page, amiss, () => 1)
  // Opens the week and returns the place of its third day, measured at rest, so a test can press
  // there later even while another week is moving in.
  const openWeek = async () => {
    await rests()
    await page.keyboard.press('Control+1')
    const head = await pointOf(page, live('[data-week-day] .wk-head').nth(2))
    await rests()
    await check('turn', '')
    return head
  }
  const head = await openWeek()
  const day = (await live('[data-week-day]').nth(2).getAttribute('data-week-day'))!
  await page.keyboard.press('Control+BracketRight')
  // Pressed without waiting for the turn. The place is that of the third day of the old week, and
  // the day that opens must be the one seven days later.
  await tap(head)
  await expect.poll(days).toContain(addDaysToKey(day, 7))
  await check('press', '')
  expect(amiss).toEqual([])

  await tap(await openWeek())
  await expect.poll(days).toContain(addDaysToKey(day, 7))
  await rests()
  // The counterpart: the book moves on from the pressed day before the check runs, so the check
  // has to complain, and about that day. This shows that the empty list above means something.
  await page.keyboard.press('Control+BracketRight')
  await expect.poll(days).not.toContain(addDaysToKey(day, 7))
  await check('press', '')
  expect(amiss).toEqual([expect.stringContaining(`${addDaysToKey(day, 7)} pressed`)])
})

test('a tap goes to the box that it was meant for, though the empty line below a full day goes with it', async () => {
  const { page, live, tap, keyboard } = await open('tablet')
  await tap(live('[data-free-row="0"]'))
  // Fifteen tasks fill the day, and the last break leaves an empty line below them that exists
  // just while one writes.
  await page.keyboard.type(Array.from({ length: 15 }, (_, at) => `lot ${at + 1}.\n`).join(''))
  await keyboard(400)
  // The full stop ends the number, so that lot 1 is not also found in lot 10 to lot 15.
  const mark = (lot: number) => live(`[data-task-mark][aria-label^="lot ${lot}."]`)
  const top = async () => (await mark(15).boundingBox())!.y
  const label = () => mark(15).getAttribute('aria-label')
  const [before, unmarked] = [await top(), await label()]
  await tap(mark(15))
  // Leaving the field removes the empty line and the marks shift. The mark must change all the
  // same, so the press counts for the box that lay under the finger when it came down.
  await expect.poll(top).not.toBe(before)
  await expect.poll(label).not.toBe(unmarked)
})

test('the rail changes sides and folds, and its gear opens the settings', async () => {
  const { page, tap, down, up } = await open('tablet')
  // The finger stays down until the menu is there, which makes this a long press; lifting it must
  // not close the menu.
  await down(await pointOf(page, '[data-tour="chrome.book"]'))
  await page.getByRole('menu').waitFor()
  await up()
  await tap(page.getByText('Left-Handed'))
  await page.waitForSelector('.tb-rail.left')
  await tap(page.getByRole('button', { name: 'Fold the tools' }))
  await page.reload()
  // Both the side and the folding were set before the reload, so finding the handle on the left
  // shows that both are kept.
  await tap('.tb-handle.left')

  await tap('[data-tour="chrome.settings"]')
  const sheet = page.getByRole('dialog', { name: 'Settings' })
  const scrolled = () => sheet.locator('.qm-sheet-body').evaluate((body) => body.scrollTop)
  await sheet.locator('[data-settings-row="about"]').scrollIntoViewIfNeeded()
  const far = await scrolled()
  // Makes sure that the list really is scrolled, or the comparison after Escape would hold even if
  // the position were lost.
  expect([far > 0, await sheet.locator('[data-settings-row="bars"]').count()]).toEqual([true, 0])
  await tap('[data-settings-row="about"]')
  await sheet.locator('[data-pane="about"]').waitFor()
  await page.keyboard.press('Escape')
  await expect.poll(scrolled).toBe(far)
  await tap(sheet.getByRole('button', { name: 'Done' }))
  await sheet.waitFor({ state: 'detached' })

  await page.locator('.tb-pen').first().click({ button: 'right' })
  await tap(page.getByRole('menuitem'))
  await tap(sheet.getByRole('button', { name: 'Close Settings' }))
  await sheet.waitFor({ state: 'detached' })
})

test('a narrow window has the bottom bar with its tool grid, and the menu of the date asks before it skips', async () => {
  const { page, today, live, days, nothingToUndo, tap, drag } = await open('narrowTablet')
  await tap('[data-tour="tools.case"]')
  await tap(page.locator('.tb-square').nth(3))
  await page.waitForSelector('.tb-toolgrid', { state: 'detached' })
  const timetable = await pointOf(page, live('[data-timetable]'))
  await drag(timetable, by(timetable, 0, 40))
  await expect.poll(nothingToUndo).toBe(false)

  await tap(live('[data-page-date]'))
  await tap('[data-step="skip"]')
  await tap(page.getByRole('alertdialog').getByRole('button', { name: 'Cancel' }))
  // Tapped again without opening the menu anew, so Cancel closes the question and leaves the menu
  // standing.
  await tap('[data-step="skip"]')
  await tap(page.getByRole('alertdialog').getByRole('button').last())
  await expect.poll(days).not.toEqual([today])

  await tap('[data-tour="chrome.kind"]')
  await tap(page.getByRole('menuitemradio', { name: 'Monthly' }))
  await page.waitForSelector('[data-phone-monthly]')
})

test('a double tap on a word of a task chooses it', async () => {
  const { page, live, rests, tap } = await open('tablet')
  await tap(live('[data-free-row="8"]'))
  await page.locator('textarea:focus').waitFor()
  await page.keyboard.insertText('ox elk yak')
  await page.keyboard.press('Escape')
  await rests()
  const word = await live('[data-page-kind]')
    .getByText('ox elk yak')
    .evaluate((line) => {
      const letters = document.createRange()
      // In "ox elk yak" the offsets 3 to 6 enclose "elk". The browser measures just these letters,
      // and the plain copy of the rectangle can be passed out of the page.
      letters.setStart(line.firstChild!, 3)
      letters.setEnd(line.firstChild!, 6)
      return letters.getBoundingClientRect().toJSON() as DOMRect
    })
  // Two taps in a row, 2 px inside the right edge of the word. Typing then replaces what is
  // selected, so "ant" in place of "elk" proves that exactly this word was chosen.
  for (let time = 0; time < 2; time++) await tap({ x: word.right - 2, y: word.y + word.height / 2 })
  await page.keyboard.type('ant')
  expect(await page.locator('textarea:focus').inputValue()).toBe('ox ant yak')
})
