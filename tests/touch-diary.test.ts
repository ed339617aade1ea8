// A diary is written on a phone and a tablet while it asks whether it goes on on a second page.
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import { pause } from './browser-planner.ts'
import { type devices, paperRests, pointOf, serveProgram } from './touch.ts'
import { givePlanner } from './touch-planner.ts'

/**
 * Drives the served program with fingers, a stylus and a keyboard to check the diary page that
 * follows today. The server is started once and shared by the tests, while each test gets a device
 * of its own through openDiary and turns forward to the diary itself. After a turn the tests wait
 * until the paper rests, because places on the screen are measured and touched next. Results are
 * polled from the document, since they arrive some time after the touch.
 */
let program: Awaited<ReturnType<typeof serveProgram>>
// Vitest would run a function returned from beforeAll as a cleanup; void makes the hook hand back
// nothing but its promise.
beforeAll(async () => void (program = await serveProgram()))
afterAll(() => program.end())

/** The page of today, with a diary behind it. */
async function openDiary(name: keyof typeof devices, insets = {}) {
  const device = await program.open(name, { lang: 'en', insets })
  // Registered before the planner is given, so that the device is closed even if that step fails.
  // The errors are read after closing and must be an empty list for the test to pass.
  onTestFinished(async () => {
    await device.close()
    expect(device.errors).toEqual([])
  })
  // Records are kept by month: for the day 2024-05-17 the key becomes ins-2024-05 and the place
  // d:2024-05-17. The position "after" puts the diary behind that day, one step forward.
  await givePlanner(device.page, undefined, {
    ext: (day) => ({ [`ins-${day.slice(0, 7)}`]: { diary: { k: 'diary', at: `d:${day}`, pos: 'after' } } }),
  })
  return device
}

/**
 * The way forward differs by device: the phones have a corner of the paper to tap, the tablet a
 * button. The number is the height that is later passed to keyboard().
 */
const forms: [name: keyof typeof devices, keyboard: number, forward: string][] = [
  ['smallPhone', 250, '[data-curl-corner="forward"]'],
  ['phone', 336, '[data-curl-corner="forward"]'],
  ['tablet', 420, '[aria-label="Next page"]'],
]
for (const [name, height, forward] of forms)
  test(`on the device ${name} the line that is written lies above the question, and that above the keyboard`, async () => {
    const { page, tap, keyboard } = await openDiary(name, { top: 24, bottom: 20 })
    await tap(forward)
    const body = page.locator(':is([data-page], .tb-page.live) [data-diary-body]')
    await body.waitFor()
    await paperRests(page)
    // On a phone the first tap brings the page closer.
    await expect.poll(() => tap(body).then(() => page.locator('.diary-caret').count())).toBe(1)
    await keyboard(height)
    // insertText puts the sixteen lines in at once and sends no key events, while type presses a
    // key for each character. Both ways of writing are thus in play before the question is
    // awaited.
    await page.keyboard.insertText('A line\n'.repeat(16))
    await page.keyboard.type('and another\none')
    await page.waitForSelector('[data-diary-ask]')
    const order = () =>
      page.evaluate(() => {
        const [caret, ask, bar] = ['.diary-caret', '[data-diary-ask]', '.ph-kbar'].map((each) =>
          document.querySelector(each)?.getBoundingClientRect(),
        )
        const head = document.querySelector('.ph-head')?.getBoundingClientRect().bottom ?? 24
        // Three borders are compared from top to bottom: head, caret, question, keyboard bar.
        // Where there is no head, 24 stands in, the top inset this device was opened with; where
        // there is no bar, the lower edge of the window counts.
        return [head <= caret!.top, caret!.bottom <= ask!.top, ask!.bottom <= (bar?.top ?? innerHeight)]
      })
    await expect.poll(order).toEqual([true, true, true])
    await tap(page.getByText('Continue', { exact: true }))
    await page.waitForSelector('[data-diary-ask]', { state: 'detached' })
    await page.waitForSelector('[data-diary-body="2"]')
    const caretIsSeen = () =>
      page.evaluate(() => {
        const [head, caret, bar] = ['.ph-head', '.diary-caret', '.ph-kbar'].map((each) =>
          document.querySelector(each)?.getBoundingClientRect(),
        )
        // After the turn to the second page the caret may be absent for a while. The result is
        // then undefined instead of an exception, and the poll asks again until it is exactly
        // true.
        return caret && caret.top >= (head?.bottom ?? 24) && caret.bottom <= (bar?.top ?? innerHeight)
      })
    await expect.poll(caretIsSeen).toBe(true)
  })

test('a stylus chooses the weather and the mood with a tap, and draws what it draws over them', async () => {
  const { page, tap, stylus } = await openDiary('tablet')
  await tap('[aria-label="Next page"]')
  const diary = page.locator('[data-insert-kind="diary"]:has(button)')
  const stamp = (name: string) => diary.getByRole('button', { name, exact: true })
  await stamp('Weather Snowy').waitFor()
  await paperRests(page)
  const chosen = () => diary.locator('[aria-pressed="true"]').evaluateAll((all) => all.map((each) => each.ariaLabel))
  const inked = () => diary.locator('[data-ink-layer]').count()
  for (const name of ['Weather Snowy', 'Mood Calm']) {
    // A stylus stroke that ends where it began is a tap. Both taps must choose their stamp and
    // leave no ink layer, which the count of 0 checks below.
    const at = await pointOf(page, stamp(name))
    await stylus(at, at)
  }
  await expect.poll(chosen).toEqual(['Weather Snowy', 'Mood Calm'])
  expect(await inked()).toBe(0)
  const face = await pointOf(page, stamp('Mood Happy'))
  // This stroke starts on a stamp but travels 40 to the right and 10 down, so it draws. The choice
  // must stay as it was, without Mood Happy.
  await stylus(face, { x: face.x + 40, y: face.y + 10 })
  await expect.poll(inked).toBe(1)
  expect(await chosen()).toEqual(['Weather Snowy', 'Mood Calm'])
})

test('on a diary that one tool is marked which the next stroke uses, and its eraser is put away for the timetable, too', async () => {
  const { page, tap, stylus } = await openDiary('tablet')
  const marked = (bar: string) => page.locator(`${bar}[aria-checked="true"]`).allInnerTexts()
  // Gives a pair: what is marked in the tool case of the rail, then what is marked in the bar for
  // ink. [[], ['Pen']] means that the rail marks nothing while the ink bar holds the pen.
  const tools = async () => [
    await marked('.tb-rail [data-tour="tools.case"] [role="radio"]'),
    await marked('.ink-bar-tool'),
  ]
  await page.waitForSelector('.tb-pen[aria-checked="true"]')
  // The timetable's pen is noted before the diary is opened, so that the end of the test can tell
  // that it is marked again after the eraser was used and put away.
  const pen = await marked('.tb-pen')
  await tap('[aria-label="Next page"]')
  await page.locator('[data-insert-kind="diary"]:has(button)').waitFor()
  await paperRests(page)
  await stylus({ x: 300, y: 500 }, { x: 400, y: 520 })
  await expect.poll(tools).toEqual([[], ['Pen']])
  // A touch that comes sooner is the hand that holds the stylus.
  await pause(700)
  await tap('.tb-eraser')
  await expect.poll(tools).toEqual([['Eraser'], ['Erase Handwriting']])
  await tap(page.locator('.ink-bar-tool').first())
  await expect.poll(tools).toEqual([[], ['Pen']])
  await tap('[aria-label="Previous page"]')
  await expect.poll(() => marked('.tb-pen')).toEqual(pen)
})
