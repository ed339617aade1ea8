// A person uses the planner on a phone: with fingers and the soft keyboard, upright and lying.
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import type { Point } from '../src/core/base/rect.ts'
import { addDaysToKey } from '../src/core/calendar/day-key.ts'
import { formatDayKey } from '../src/core/calendar/local-dates.ts'
import type { ExtBag } from '../src/core/records/types.ts'
import { makeFirstPlanner } from './program.ts'
import { pointOf, serveProgram } from './touch.ts'
import { givePlanner } from './touch-planner.ts'

/**
 * Serving is shared by the tests of this file; each of them opens a device of its own and closes
 * it again.
 */
let program: Awaited<ReturnType<typeof serveProgram>>
beforeAll(async () => void (program = await serveProgram()))
afterAll(() => program.end())

/**
 * With `first` the planner is made by hand as a new owner would, and `ext` plays no part; with
 * `used` a planner is given, holding `ext` if there is one. Korean devices are dark, so both looks
 * are covered. A page error recorded on the device fails the test when it closes, even if its own
 * checks passed.
 */
async function open(lang: 'ko' | 'en', start: 'first' | 'used' = 'used', ext?: ExtBag) {
  const device = await program.open('phone', { lang, dark: lang === 'ko', insets: { top: 47, bottom: 34 } })
  onTestFinished(async () => {
    await device.close()
    expect(device.errors).toEqual([])
  })
  const { page } = device
  await (start === 'first' ? makeFirstPlanner(page) : givePlanner(page, undefined, ext && { ext: () => ext }))
  const live = (what: string) => page.locator(`[data-page] ${what}`)
  const day = () => live('[data-daily-day]').getAttribute('data-daily-day')
  // Takes the position of the paper from the stage's transform: `u` is the scale, `x` and `y` the
  // shift on the screen.
  const pose = () =>
    page.locator('.ph-stage').evaluate(({ style }) => {
      const { a: u, e: x, f: y } = new DOMMatrix(style.transform)
      return { u, x, y }
    })
  // Waits until the view has its name and the paper has stopped. A point measured earlier would
  // belong to a place that is still moving.
  const restsIn = (view: string) =>
    page.waitForSelector(`.ph-viewport[data-view="${view}"] .ph-stage:not([data-in-motion])`, { state: 'attached' })
  /** The middle of a cell of the day's timetable. */
  const cell = async (row: number, column: number): Promise<Point> => {
    // Six columns of ten minutes and 24 rows of an hour, the first row being 6:00. Cell (3, 0) is
    // 9:00 and cell (21, 1) is 3:10 at night. The half leads to the middle of the cell.
    const { x, y, width, height } = (await live('[data-timetable]').boundingBox())!
    return { x: x + (width * (column + 0.5)) / 6, y: y + (height * (row + 0.5)) / 24 }
  }
  // A turn is over when a single page layer is left and the canvas of the curl is not visible.
  // Where there is no such canvas, the second condition holds as well.
  const lies = () =>
    page.waitForFunction(
      () =>
        document.querySelectorAll('.ph-stage > .qm-page-layer').length === 1 &&
        document.querySelector<HTMLElement>('[data-curl-overlay] canvas')?.style.visibility !== 'visible',
    )
  const total = () => page.locator('.ph-zdate').getAttribute('aria-label')
  // Counted from 0: month, week, day.
  const kind = (at: number) => device.tap(page.locator('[data-tour="chrome.kind"] [role="radio"]').nth(at))
  await restsIn('page')
  return { ...device, today: formatDayKey(new Date()), live, day, pose, restsIn, cell, lies, total, kind }
}

const by = ({ x, y }: Point, dx: number, dy = 0) => ({ x: x + dx, y: y + dy })
const middle = { x: 195, y: 420 }

test('a new owner writes tasks above the keyboard, and finds them again after turning the phone and a reload', async () => {
  const { page, session, live, tap, keyboard, turn, restsIn, pose } = await open('ko', 'first')
  await tap('[data-tap="write"]')
  await restsIn('write')
  await tap(live('[data-free-row="12"]'))
  await page.waitForSelector('.ph-kbar')
  await keyboard(340)
  await page.keyboard.type('장보기')
  // The bar stands 6 above the lower edge of the window, and the field ends above the bar without
  // sliding up to the top 90 of the screen.
  const clearsBar = () =>
    page.evaluate(() => {
      const [field, bar] = [document.activeElement!, document.querySelector('.ph-kbar')!].map((each) =>
        each.getBoundingClientRect(),
      )
      return bar!.bottom === innerHeight - 6 && field!.bottom <= bar!.top && field!.top > 90
    })
  await expect.poll(clearsBar).toBe(true)

  await tap('[data-kbar-mark="done"]')
  await page.waitForSelector('[data-kbar-mark="done"][aria-pressed="true"]')
  await tap('.ph-kbar-cat')
  await tap(page.locator('[role="menu"] button').nth(1))
  await page.waitForSelector('.ph-kbar-cat .ph-swatch:not(.none)')
  await page.keyboard.type('!')
  await tap(page.getByLabel('아랫줄 쓰기'))
  await page.keyboard.type('산책')
  await tap(page.getByLabel('아랫줄 쓰기'))
  await expect.poll(clearsBar).toBe(true)
  // The second tap led to a line that is still empty, and from there the button goes no further.
  expect(await page.getByLabel('아랫줄 쓰기').isDisabled()).toBe(true)
  await page.keyboard.type('편')
  // This syllable is never committed. The keyboard closes and the phone turns while it is still
  // being composed, and the task must nevertheless read as a whole afterwards.
  await session.send('Input.imeSetComposition', { text: '지', selectionStart: 1, selectionEnd: 1 })

  await keyboard(0)
  await turn()
  // The scale of the lying phone; the number also shows that the turn has settled before the bar
  // is tapped.
  await expect.poll(async () => (await pose()).u).toBeCloseTo(0.62)
  await tap('[data-kbar-done]')
  await page.waitForSelector('.ph-case-wrap.side')
  const tasks = async () => (await live('[data-daily-day]').textContent())!.match(/장보기!|산책|편지/g)
  await expect.poll(tasks).toEqual(['장보기!', '산책', '편지'])
  // A phone hides a page before it drops it, and this imitates the moment. The property has to be
  // redefined because a page cannot set `hidden` itself.
  await page.evaluate(() => {
    Object.defineProperty(document, 'hidden', { value: true })
    document.dispatchEvent(new Event('visibilitychange'))
  })
  await page.reload()
  await expect.poll(tasks).toEqual(['장보기!', '산책', '편지'])
})

test('whoever has a keyboard at hand types on the line that a tap has brought near', async () => {
  const { page, live, tap, restsIn } = await open('en')
  const line = await pointOf(page, live('[data-free-row="5"]'))
  await tap(line)
  // Typed at once, while the paper is still coming near. The letters must not be lost on the way,
  // so there is no waiting between the tap and the keys.
  await page.keyboard.type('Milk')
  await restsIn('write')
  const row = live('[data-daily-field]')
  await expect.poll(() => row.inputValue()).toBe('Milk')
  await page.keyboard.press('Escape')
  // The task fills row 5, which is therefore no free row any more, while the row above it still is
  // one.
  await live('[data-free-row="4"]').waitFor({ state: 'attached' })
  expect(await live('[data-free-row="5"]').count()).toBe(0)
})

test('on a lying phone the lines that were seen above the keyboard stay below the bars that come back', async () => {
  const { page, live, tap, drag, turn, keyboard, restsIn } = await open('en')
  await turn()
  await restsIn('page')
  const line = { x: 250, y: 250 }
  // Moves the paper up by 130, so that the line at this point lies lower on the page than before.
  await drag(by(line, 0, 60), by(line, 0, -70))
  await tap(line)
  await restsIn('write')
  // Nobody's second tap comes so soon, and at the same point it would count as one of a double tap.
  await tap(by(line, 20))
  await page.waitForSelector('.ph-kbar')
  await keyboard(160)
  await page.keyboard.type('Milk')
  await tap(page.getByLabel('Write on the line below'))
  await page.keyboard.type('Bread')
  await tap('[data-kbar-done]')
  await keyboard(0)
  await page.waitForSelector('.ph-head')
  // Measures that the task begins no higher than the lower edge of the head, which was away during
  // the writing.
  const below = async () => {
    const [head, task] = [page.locator('.ph-head'), live('[data-daily-day]').getByText('Milk').first()]
    const [bar, milk] = [await head.boundingBox(), await task.boundingBox()]
    return milk!.y >= bar!.y + bar!.height
  }
  await expect.poll(below).toBe(true)
})

test('undo leads whoever writes to the line where it takes something back; a swipe puts the keyboard away, and the next one turns', async () => {
  const { page, live, tap, drag, keyboard, restsIn, day, today } = await open('en')
  await tap('[data-tap="write"]')
  await restsIn('write')
  await tap(live('[data-free-row="3"]'))
  await page.waitForSelector('.ph-kbar')
  await keyboard(340)
  await page.keyboard.type('Milk')
  await page.keyboard.press('Enter')
  await page.keyboard.type('Bread')
  const field = () => live('[data-daily-field]').inputValue()
  // The field is empty both times, but on different lines: the first undo takes "Bread" from the
  // second line, the next one "Milk" from the first. "Rice" is then typed where "Milk" stood.
  for (const left of ['', '']) {
    await tap(page.getByLabel('Undo'))
    await expect.poll(field).toBe(left)
  }
  await page.keyboard.type('Rice')
  const lines = async () => (await live('[data-daily-day]').textContent())!.match(/Milk|Bread|Rice/g)

  const swipe = () => drag({ x: 330, y: 400 }, { x: 60, y: 405 })
  await swipe()
  await page.waitForSelector('.ph-kbar', { state: 'detached' })
  await keyboard(0)
  // The first swipe has closed the keyboard and kept the day and the text. Only the same swipe
  // once more turns to tomorrow.
  expect([await lines(), await day()]).toEqual([['Rice'], today])
  await restsIn('write')
  await swipe()
  await expect.poll(day).toBe(addDaysToKey(today, 1))
})

test('a second press on undo undoes once more, also behind a turn; each says what it took back, and none stands where “today” did', async () => {
  // Puts a ledger page behind each day, so that a swipe from today leads to a page without the
  // day's tasks.
  const rule = { k: 'ledger', place: { every: 'day', at: 'after' }, on: true }
  const { page, live, tap, drag, restsIn, lies } = await open('ko', 'used', { layout: { rule } })
  // Measured while the button is there. Later the same point is tapped again, and the tasks must
  // both be left, whatever stands there by then.
  const toToday = await pointOf(page, '.ph-today')
  await tap('[data-tap="write"]')
  await restsIn('write')
  await tap(live('[data-free-row="3"]'))
  await page.waitForSelector('.ph-kbar')
  for (const task of ['우유', '빵']) {
    await page.keyboard.type(task)
    await page.keyboard.press('Enter')
  }
  await tap('[data-kbar-done]')
  await page.waitForSelector('.ph-kbar', { state: 'detached' })
  const tasks = async () => (await live('[data-daily-day]').textContent())!.match(/우유|빵/g)
  await tap(toToday)
  expect(await tasks()).toEqual(['우유', '빵'])
  await drag({ x: 330, y: 400 }, { x: 60, y: 405 })
  await live('[data-ledger-row="1"]').waitFor({ state: 'attached' })
  await lies()
  // Measured once and pressed twice. The first undo turns back to the day, and the second press at
  // the same point has to find the button there again.
  const undo = await pointOf(page, page.getByLabel('되돌리기', { exact: true }))
  for (const left of [['우유'], null]) {
    await tap(undo)
    await expect.poll(tasks).toEqual(left)
    await lies()
  }
  // Redoing from the snack brings back the last step alone: one task returns, the other stays
  // undone.
  await tap(page.locator('.ph-toast', { hasText: '되돌리기 — 할 일' }).getByText('다시 하기'))
  await expect.poll(tasks).toEqual(['우유'])
})

test('a list that the keyboard pastes by itself goes down the lines; one that is deleted comes back while the next is written', async () => {
  const { page, session, live, tap, down, up, keyboard, restsIn } = await open('en')
  await tap('[data-tap="write"]')
  await restsIn('write')
  await tap(live('[data-free-row="3"]'))
  await page.waitForSelector('.ph-kbar')
  // The text arrives in one piece with its line break and without a paste by the person. "Milk"
  // stays on the first line, and the field goes on to the next one with "Bread".
  await session.send('Input.insertText', { text: 'Milk\nBread' })
  await expect.poll(() => live('[data-daily-field]').inputValue()).toBe('Bread')
  const milk = live('[data-daily-day]').getByText('Milk', { exact: true }).first()
  await milk.waitFor()

  await keyboard(340)
  // The finger stays down until the menu is there, which makes it a long press; only then is it
  // lifted.
  await down(await pointOf(page, milk))
  const remove = page.getByRole('menuitem', { name: 'Delete' })
  await remove.waitFor()
  await up()
  await tap(remove)
  await milk.waitFor({ state: 'detached' })
  await tap('.ph-toast-action')
  await milk.waitFor()
  // Neither the deletion nor its undo has ended the writing on the other line.
  expect(await live('[data-daily-field]').inputValue()).toBe('Bread')
})

test('a finger paints, the snack takes it back, and a second finger or a long press paints nothing by itself', async () => {
  const { page, tap, drag, down, downBriefly, move, up, keyboard, cell, restsIn, pose, total, keepToasts } =
    await open('en')
  await keepToasts()
  await tap('[data-tap="time"]')
  await restsIn('time')
  // From the first cell of the 9:00 row to the last of the 10:00 row: twelve cells of ten minutes,
  // which is the range 9:00–11:00 and a total of two hours.
  await downBriefly(await cell(3, 0))
  await move([await cell(4, 5)])
  await page.waitForSelector('.touch-paint-bubble')
  await up()
  await page.getByText('Painted 9:00–11:00').waitFor()
  await expect.poll(total).toContain('2h 0m')
  await tap('.ph-toast-action')
  await expect.poll(total).toContain('0h 0m')
  // What is said of a late hour lies over no other one that may be pressed next.
  await tap(await cell(21, 1))
  await page.getByText('Painted 3:10').waitFor()
  // Pressed while the snack of the first cell may still be up. Both cells must count, twice ten
  // minutes; the snack then takes back the later one and the undo button the earlier one.
  await tap(await cell(22, 3))
  await expect.poll(total).toContain('0h 20m')
  await tap('.ph-toast-action')
  await tap(page.getByLabel('Undo', { exact: true }))
  await expect.poll(total).toContain('0h 0m')

  const first = await cell(8, 1)
  await downBriefly(first)
  await move([by(first, 0, 40)])
  // The first finger has already begun a stroke when the second comes down. From then on the two
  // move the paper, and the stroke must be dropped.
  await downBriefly(by(first, 60, 40))
  await move([by(first, -60, 40), by(first, 100, 40)])
  await up()
  await restsIn('free')
  // The earlier strokes were all taken back, so an undo that can be pressed would mean that the
  // two fingers have painted something.
  expect(await page.getByLabel('Undo', { exact: true }).isDisabled()).toBe(true)

  // The hours go back after a note below them.
  await tap('.ph-pen.hl')
  await restsIn('time')
  const whole = await pose()
  await tap(page.getByRole('button', { name: /^Text/ }))
  await tap(page.getByRole('menu').getByText('Text', { exact: true }))
  await tap(await cell(22, 2))
  await keyboard(340)
  // The keyboard covers the low row, so the paper has to move for it. Once the note is done, the
  // paper returns to the very position it had before.
  await expect.poll(pose).not.toEqual(whole)
  await page.keyboard.type('Sleep')
  await tap('[data-kbar-done]')
  await keyboard(0)
  await expect.poll(pose).toEqual(whole)

  // With the clock at 14:05 the current cell ends at 14:10, and cell (5, 3) begins at 11:30. The
  // offer therefore covers two hours and forty minutes, the total that is expected below.
  await page.clock.setFixedTime(new Date().setHours(14, 5))
  await tap('.ph-pen.hl')
  await restsIn('time')
  await down(await cell(5, 3))
  await page.getByText('11:30 > 14:10').waitFor()
  await up()
  // The long press has only made the offer; nothing is painted until it is accepted.
  expect(await total()).toContain('0h 0m')
  await tap(page.getByText('Paint from here to now'))
  await expect.poll(total).toContain('2h 40m')
  // Whoever wipes the snack away paints none of the hours beneath.
  const undo = await pointOf(page, '.ph-toast-action')
  await drag(undo, by(undo, -50))
  await page.waitForSelector('.ph-toast', { state: 'detached' })
  expect(await total()).toContain('2h 40m')
})

test('swipes and corners turn the day, also zoomed in, and what is broken off leaves the paper at rest', async () => {
  const { page, today, day, tap, drag, pinch, downBriefly, move, up, cancel, turn, restsIn, lies, pose } =
    await open('ko')
  const whole = await pose()
  // Waits for the day and then for the leaf, so that the next gesture starts on paper that lies
  // still.
  const shows = async (offset: number) => {
    await expect.poll(day).toBe(addDaysToKey(today, offset))
    await lies()
  }
  await downBriefly(by(middle, 120))
  await move([by(middle, -165)])
  // The rings are clipped only once the leaf has lifted. The gesture is broken off after that, so
  // there really is a turn to take back.
  await page.waitForFunction(
    () => document.querySelector<HTMLElement>('.ph-stage > [data-qm-rings]')!.style.clipPath !== '',
  )
  await cancel()
  await shows(0)
  await drag(by(middle, 120), by(middle, -160))
  await shows(1)
  await tap('[data-curl-corner="backward"]')
  await shows(0)
  const corner = await pointOf(page, '[data-curl-corner="forward"]')
  await drag(corner, by(corner, -330, -30))
  await shows(1)
  // The screen's edge is the system's.
  await drag({ x: 20, y: 420 }, { x: 340, y: 420 })
  await tap('[data-tap="write"]')
  await restsIn('write')
  // While the leaf still falls, a tap means the page that is coming.
  const line = await pointOf(page, '[data-page] [data-free-row="2"]')
  await drag(by(middle, -140), by(middle, 150))
  // The line was measured on the page that is now leaving. The tap is made without waiting and has
  // to open the field of today's page at the same place.
  await tap(line)
  await page.waitForSelector(`[data-page="daily:${today}"] [data-daily-field]:focus`)
  await page.keyboard.press('Escape')
  await shows(0)

  // The fingers close from 300 to 60, a fifth. The paper does not stay that small but goes back to
  // the whole page.
  await pinch(middle, 300, 60)
  await restsIn('page')
  expect(await pose()).toEqual(whole)
  // From 200 to 124 is a factor of 0.62, the 62% that the pill shows.
  await pinch(middle, 200, 124)
  await page.getByText('전체 보기 · 62%').waitFor()
  await tap('[data-zoom-pill]')
  await restsIn('page')

  await downBriefly(by(middle, -40), by(middle, 40))
  await move([by(middle, -120), by(middle, 120)])
  // A third finger comes down during the pinch, and then the phone turns. The paper has to come to
  // rest even though the fingers are still on it.
  await downBriefly(by(middle, 0, 100))
  await turn()
  await restsIn('free')
  await up()
  await turn()
  await tap('.ph-whole')
  await restsIn('page')
  expect(await pose()).toEqual(whole)
})

test('a tap on paper that is on its way goes to what the finger came down on', async () => {
  const { page, day, kind, tap, downBriefly, up, restsIn } = await open('ko')
  await kind(1)
  const strip = page.locator('[data-strip-day]')
  // Which day is current depends on the date of the run, so the first one is chosen only if it is
  // not current already.
  if ((await strip.first().getAttribute('aria-current')) !== 'true') await tap(strip.first())
  await restsIn('page')
  await page.evaluate(() => {
    // Notes which day lies under the finger at the moment it comes down, leaving out taps on the
    // strip. The loop then holds the page up for 150 milliseconds, so that the paper moves on
    // before the program can react.
    const note = ({ clientX, clientY, target }: PointerEvent) => {
      const zone = document.elementsFromPoint(clientX, clientY).find((each) => each.matches('[data-tap]'))
      if (!(target as Element).closest('[data-strip-day]'))
        document.body.dataset.touched = zone?.getAttribute('data-tap') ?? ''
      // The next frame is late, as on a busy phone.
      for (const end = performance.now() + 150; performance.now() < end;);
    }
    addEventListener('pointerdown', note, true)
  })
  await tap(strip.last())
  await downBriefly(middle)
  // The finger rests while the paper goes on moving beneath it. The day that opens must be the one
  // noted at the touch, not the one under the finger at the end.
  await new Promise((next) => setTimeout(next, 400))
  await up()
  await expect.poll(day).toBe(await page.locator('body').getAttribute('data-touched'))
})

test('a stylus draws at once on a page that comes near', async () => {
  const today = formatDayKey(new Date())
  // Inserted pages are kept by month, so the key ends in the year and month of today. The note `N`
  // stands right after today, one turn forward.
  const { live, tap, stylus, restsIn } = await open('en', 'used', {
    [`ins-${today.slice(0, 7)}`]: { N: { k: 'note', look: 'blank', at: `d:${today}`, pos: 'after' } },
  })
  await tap('[data-curl-corner="forward"]')
  await live('[data-insert-page="N"]').waitFor()
  await restsIn('page')
  await tap('[data-tap="write"]')
  // Drawn without waiting for the view to come to rest, because a stroke made during the approach
  // has to reach the note.
  await stylus(middle, by(middle, 90, 40))
  await live('[data-insert-page="N"] [role="img"][aria-label*="andwriting"]').waitFor({ state: 'attached' })
})

test('neither a tap nor a long press goes to a page that has come under the finger, and the keys go on', async () => {
  const { page, kind, down, up } = await open('en')
  const week = page.locator('[data-page^="weekly"]')
  // No delay makes a tap, 600 milliseconds a long press. The finger comes down on the month, and
  // the shortcut brings the week under it before it is lifted.
  for (const heldMs of [0, 600]) {
    await kind(0)
    await page.waitForSelector('[data-phone-monthly]')
    await down(middle)
    await page.keyboard.press('Control+1')
    await week.waitFor()
    await page.waitForTimeout(heldMs)
    await up()
    // Gives a late menu or a late turn the time to show itself before both are ruled out.
    await page.waitForTimeout(500)
    expect([await week.count(), await page.locator('[role="menu"]').count()]).toEqual([1, 0])
  }
  await week.locator('[data-tap]').first().press('Enter')
  await page.waitForSelector('[data-page^="daily"]')
})

test('a line of the whole week is followed as it is written, from its beginning', async () => {
  const { page, kind, tap, drag, restsIn } = await open('en')
  await kind(1)
  await tap(page.getByRole('radio', { name: 'Write' }))
  await tap(page.locator('[data-strip-day]').nth(3))
  await restsIn('write')
  await drag(middle, by(middle, 0, 150), 300)
  await restsIn('write')
  const goal = (await page.locator('[data-writing-place^="wg|"]').boundingBox())!
  // The line begins beyond the left edge, so it is tapped at its own height but in the middle of
  // the screen. The writing must then bring its beginning into view.
  expect(goal.x).toBeLessThan(0)
  await tap({ x: middle.x, y: goal.y + goal.height / 2 })
  const start = async () => (await page.locator('textarea:focus').boundingBox())!.x
  await expect.poll(start).toBeGreaterThan(0)
  await page.keyboard.type('w'.repeat(60))
  // Sixty wide letters run past the right edge. The paper follows the end of the text, which
  // pushes the beginning out on the left.
  await expect.poll(start).toBeLessThan(0)
})

test('writing in the near week ends when another day is swiped to, and stays where the day does', async () => {
  const { page, kind, tap, drag, restsIn } = await open('en')
  await kind(1)
  await tap(page.getByRole('radio', { name: 'Write' }))
  await tap(page.locator('[data-strip-day]').nth(3))
  await restsIn('write')
  await tap(page.locator('[data-week-day]').nth(3).locator('[data-free-lines]'))
  await page.keyboard.type('Bake')
  // An upward drag moves the paper only; the field keeps the focus, and the next word goes on in
  // it.
  await drag(middle, by(middle, 0, -60), 300)
  await restsIn('write')
  await page.keyboard.type(' bread')
  expect(await page.locator('textarea:focus').inputValue()).toBe('Bake bread')
  await drag(by(middle, 120), by(middle, -140), 300)
  // From the fourth day to the fifth, which counts as 5 here and would be 4 for `nth`. The field
  // closes, and the text stays with the day it was written on.
  await page.waitForSelector('[data-strip-day]:nth-of-type(5)[aria-current="true"]')
  expect(await page.locator('textarea:focus').count()).toBe(0)
  await page.getByText('Bake bread').first().waitFor({ state: 'attached' })
})

test('the week goes by columns and lies whole, the month zooms and takes a task, and the bars keep their places', async () => {
  const { page, today, live, day, kind, tap, drag, pinch, down, up, turn, keyboard, restsIn, pose } = await open('en')
  await kind(1)
  const strip = page.locator('[data-strip-day]')
  const column = () => strip.evaluateAll((all) => all.findIndex((each) => each.ariaCurrent === 'true'))
  if ((await strip.first().getAttribute('aria-current')) !== 'true') await tap(strip.first())
  await expect.poll(column).toBe(0)
  await restsIn('page')
  await drag(by(middle, 60), by(middle, -20), 50)
  // A single quick swipe passes two columns, from the first day to the third.
  await expect.poll(column).toBe(2)
  await tap(page.getByRole('radio', { name: 'Time' }))
  await restsIn('time')
  await page.waitForSelector('.ph-case-wrap')
  await turn()
  await restsIn('page')
  await page.waitForSelector('.ph-head', { state: 'detached' })
  const { u, x } = await pose()
  // Point 1000 of the paper has to land at 422 on the lying screen, to within one pixel. The
  // position is worked out from the scale and the shift.
  expect(Math.abs(x + 1000 * u - 422)).toBeLessThan(1)
  await tap(`[data-tap="${today}"]`)
  await expect.poll(day).toBe(today)
  await turn()

  await kind(0)
  const memo = page.locator('[data-ruled-field$="|memo"]')
  await memo.scrollIntoViewIfNeeded()
  await tap(memo)
  await page.keyboard.type('Rain')
  await keyboard(340)
  // Compares the boxes of the first match for each selector; touching edges still count as below.
  const below = (upper: string, lower: string) =>
    page.evaluate(
      (both) => {
        const [above, under] = both.map((each) => document.querySelector(each)!.getBoundingClientRect())
        return above!.bottom <= under!.top
      },
      [upper, lower],
    )
  await expect.poll(() => below('textarea:focus', '.ph-kbar')).toBe(true)
  await tap('[data-kbar-done]')
  await keyboard(0)
  await page.locator('.ph-monthly').evaluate((sheet) => sheet.scrollTo(0, 0))

  await down(await pointOf(page, `[data-month-press="${today}"]`))
  const addTask = page.getByRole('menuitem', { name: 'Add a Task to This Day' })
  await addTask.waitFor()
  await up()
  await tap(addTask)
  await page.waitForSelector('.mp-add :focus')
  // Scrolls the field away while it has the focus. Typing must bring it back until it stands clear
  // of the head.
  await page.locator('.ph-monthly').evaluate((sheet) => sheet.scrollTo(0, 120))
  await page.keyboard.type('Call home')
  await expect.poll(() => below('.ph-head', '.mp-add')).toBe(true)
  // The fingers go from 100 to 200 apart, which doubles the month to a zoom of 200.
  await pinch(middle, 100, 200)
  await page.waitForSelector('[data-month-zoom="200"]')
  await kind(2)
  await live('[data-daily-day]').getByText('Call home').first().waitFor()

  // On the whole page the date lies under a tap zone.
  await tap(live('[data-page-date]'))
  // An element that is still fully transparent does not count as visible here, so this waits until
  // the dialog has begun to show.
  await page.waitForFunction(() =>
    document.querySelector('[role="dialog"]')?.checkVisibility({ opacityProperty: true }),
  )
  await tap(page.getByRole('dialog', { name: 'This Page' }).getByText('Cancel'))
  await page.waitForSelector('[role="dialog"]', { state: 'detached' })

  await tap('[data-tour="chrome.settings"]')
  await page.click('[data-settings-row="bars"]')
  // Chooses the fourth arrangement of the bars. The reload comes before the measuring, so the
  // choice must have been stored.
  await page.getByRole('dialog').getByRole('radio').nth(3).click()
  await page.reload()
  const top = async (bar: string) => (await page.locator(bar).boundingBox())!.y
  // With an inset of 47 at the top, the case now begins just below it, and the head has gone to
  // the lower end of the screen.
  expect([await top('.ph-case-wrap'), await top('.ph-head')]).toEqual([49, 760])
})

test('the settings make way for the cover editor', async () => {
  const { page, tap } = await open('en')
  await tap('[data-tour="chrome.settings"]')
  await page.click('[data-settings-row="books"]')
  await page.getByLabel('open planner — tap to edit').click()
  await page.getByText('Decorate in Cover Editor…').click()
  await page.waitForSelector('.ce-root')
  await page.waitForSelector('.ts-sheet', { state: 'detached' })
})

test('a ledger is written with one thumb: “next” leads from an item to its amount, which comes into view, and to the next row', async () => {
  const base = { k: 'ledger', place: { every: 'day', at: 'base' }, on: true }
  const { page, live, tap, restsIn, keyboard } = await open('ko', 'used', { layout: { base } })
  await tap({ x: 150, y: 260 })
  await restsIn('write')
  await tap(live('[data-ruled-field$="|li0"]'))
  await keyboard(340)
  // Gives the last part of the field's id, such as `la0` for the first amount and `li0` for the
  // first item, then the kind of keyboard it asks for, and whether it lies within the screen from
  // side to side.
  const field = () =>
    page.evaluate(() => {
      const own = document.activeElement as HTMLElement
      const { left, right } = own.getBoundingClientRect()
      return [own.getAttribute('data-insert-field')?.split('|')[2], own.inputMode, left >= 0 && right <= innerWidth]
    })
  // Each row names the field that must have the focus, then what is typed there before Enter.
  // `la1` comes twice: a word typed into the amount becomes the category, and the field stays for
  // the number.
  for (const [name, keys, typed] of [
    ['li0', '', '우유'],
    ['la0', 'numeric', '4500'],
    ['li1', '', '빵'],
    // Whoever does not look writes the category next.
    ['la1', 'numeric', '식비'],
    ['la1', 'numeric', '3200'],
  ]) {
    await expect.poll(field).toEqual([name, keys, true])
    await page.keyboard.type(typed!)
    // The item lies beyond the side of the screen meanwhile.
    if (name === 'la1') expect(await page.locator('.ph-kbar-title').textContent()).toBe('빵')
    await page.keyboard.press('Enter')
  }
  await expect.poll(async () => (await live('[data-ledger-row="1"]').textContent())!).toBe('빵식비−3,200원')

  // Whoever has corrected an amount and goes on leaves the item below as it is.
  await live('[data-ruled-field$="|la0"]').dispatchEvent('mousedown')
  await expect.poll(field).toEqual(['la0', 'numeric', true])
  await page.keyboard.type('1')
  await page.keyboard.press('Enter')
  await page.keyboard.type('잼')
  // Row 1 has its item already, so Enter leads past it to the first empty one.
  await expect.poll(field).toEqual(['li2', '', true])
  expect(await live('[data-ledger-row="1"]').textContent()).toBe('빵식비−3,200원')

  // Whether it is money in or out is seen and said beside the amount, which goes on there.
  await page.keyboard.press('Enter')
  await expect.poll(field).toEqual(['la2', 'numeric', true])
  await page.keyboard.type('100')
  await tap(live('[data-beside-text][data-ledger-kind="e"]'))
  await live('[data-beside-text][data-ledger-kind="i"]').waitFor()
  // The switch from spending to income has left the focus in the amount, so this digit joins the
  // 100 and makes 1,000.
  await page.keyboard.type('0')
  await page.keyboard.press('Enter')
  await expect.poll(() => live('[data-ledger-row="2"]').textContent()).toBe('잼+1,000원')

  // An amount that comes first gets its item, which comes into view.
  await live('[data-ruled-field$="|la3"]').dispatchEvent('mousedown')
  // Starts with an amount that has no item: Enter leads back to `li3`. That row is then complete,
  // so the next Enter goes on to the amount of the following row, not to its item.
  for (const [name, keys, typed] of [
    ['la3', 'numeric', '3200'],
    ['li3', '', '주차'],
    ['la4', 'numeric', '7750'],
    ['li4', '', '커피'],
  ]) {
    await expect.poll(field).toEqual([name, keys, true])
    await page.keyboard.type(typed!)
    await page.keyboard.press('Enter')
  }
  await expect.poll(() => live('[data-ledger-row="4"]').textContent()).toBe('커피−7,750원')
})
