// The widgets of the home screen get their pictures from the real build, and their ticks reach its planners.
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Browser } from 'playwright'
import { PNG } from 'pngjs'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import { addDaysToKey } from '../../src/core/calendar/day-key.ts'
import { extSet } from '../../src/core/records/ext-bag.ts'
import type { Mark } from '../../src/core/records/types.ts'
import { BOOK, launchBrowser, openPhone, type Phone, TASK, today, usedPlanner } from './testing.ts'

/**
 * Both planners made below hold a task with the id TASK on the same day, so a tick that went to
 * the wrong one would show.
 */
const OTHER = '1B4E28BA-2FA1-41D2-883F-0016D3CCA427'
const PAD = '9B2F4A60-0000-4000-8000-000000000001'
const [todayKey, tomorrowKey] = [today, addDaysToKey(today, 1)].map((day) => `${BOOK}_${day}_base_p`) as [
  string,
  string,
]

let browser: Browser
beforeAll(async () => void (browser = await launchBrowser()))
afterAll(() => browser.close())

/**
 * The phone has its files, but the app is not started, so a test can still change the state first.
 * The planner with the pad is given first and is thus the open one.
 */
async function phoneWithWidgets(): Promise<Phone> {
  const phone = await openPhone(browser)
  onTestFinished(phone.end)
  const pad = { loc: { at: 'pin', on: 'desk' }, sz: 's', look: 'base/butter', text: 'Keys!', t: '2026-01-01T00:00:00Z' }
  phone.give(
    usedPlanner(BOOK, (data) => extSet(data, 'pad-2026-01', PAD, pad)),
    usedPlanner(OTHER),
  )
  // The empty entry and the unknown kind must do no harm: the tests expect no complaints.
  phone.state.widgets = [{ kind: 'time' }, { kind: 'memo' }, null as never, { kind: 'clock' as never }]
  return phone
}

const tick = (from: Mark, to: Mark) => ({ book: BOOK, source: 'day', day: today, id: TASK, from, to }) as const
const keysOf = (phone: Phone) => phone.asked('QuillmoorWidgets.putPage').map(({ key }) => key)
const markOf = (phone: Phone, book = BOOK) => phone.planner(book).days[today]!.tasks[0]!.mark
const pictureOf = (phone: Phone, key: string) =>
  PNG.sync.read(readFileSync(join(phone.deviceFolder, 'widgets', `${key}.png`)))

/**
 * Counts pixels with red below 140 and alpha above 200; `right` and `bottom` are left out. A pixel
 * takes four bytes: in a picture 596 wide, x 110 and y 204 begin at 4 * (204 * 596 + 110) =
 * 486776, with alpha three bytes on.
 */
function darkPixels({ data, width }: PNG, left: number, top: number, right: number, bottom: number): number {
  let count = 0
  for (let y = top; y < bottom; y++)
    for (let x = left; x < right; x++)
      count += Number(data[4 * (y * width + x)]! < 140 && data[4 * (y * width + x) + 3]! > 200)
  return count
}

test('widgets get pages and pads, a tick is an edit that can be undone, and pictures are made out of sight too', async () => {
  const phone = await phoneWithWidgets()
  const { page } = await phone.open()
  await expect.poll(() => phone.names(join(phone.deviceFolder, 'widgets'))).toContain(`${BOOK}_${PAD}.json`)
  expect(new Set(keysOf(phone))).toEqual(new Set([todayKey, tomorrowKey]))
  const [written, empty] = [pictureOf(phone, todayKey), pictureOf(phone, tomorrowKey)]
  const pad = pictureOf(phone, `${BOOK}_${PAD}`)
  // The part of the page where the text of today's task is written. Tomorrow has no task, so the
  // same part must have no dark pixel.
  const handwriting = (picture: PNG) => darkPixels(picture, 110, 204, 340, 231)
  expect([written.width, written.height, handwriting(empty)]).toEqual([596, 900, 0])
  expect(handwriting(written)).toBeGreaterThan(30)
  // The rings, beside the paper.
  expect(darkPixels(written, 0, 0, 20, 900)).toBeGreaterThan(30)
  // Cut to the pad with its shadow, on a clear ground.
  expect([pad.width > 300 && pad.width < 400, pad.data[3]! < 50]).toEqual([true, true])

  // Taken in order from mark 0: the first makes it 1, the second 2. The third expects 0 and the
  // fourth asks for a mark of 9, so neither may count and 2 remains.
  phone.state.inbox = [tick(0, 1), tick(1, 2), tick(0, 3), { ...tick(2, 1), to: 9 as never }]
  await phone.pause()
  await phone.resume()
  await expect.poll(() => markOf(phone)).toBe(2)
  await expect.poll(() => pictureOf(phone, todayKey).data.equals(written.data)).toBe(false)
  const ticked = pictureOf(phone, todayKey)

  // One undo goes from 2 back to 1, so each tick is a step of its own. The pause follows at once,
  // and out of sight `installWebView` holds animation frames back, so the picture must not depend
  // on them.
  await page.keyboard.press('Control+z')
  await phone.pause()
  await expect.poll(() => markOf(phone)).toBe(1)
  await expect.poll(() => pictureOf(phone, todayKey).data.equals(ticked.data)).toBe(false)
  expect(handwriting(pictureOf(phone, todayKey))).toBeGreaterThan(30)
  expect(phone.complaints).toEqual([])
})

test('when another planner is opened meanwhile, ticks still reach their own, and no picture gets a wrong key', async () => {
  const phone = await phoneWithWidgets()
  phone.state.inbox = [tick(0, 1)]
  // In small letters, while the library has the id in capitals: the planner must be found all the
  // same.
  phone.state.quickPadBook = OTHER.toLowerCase()
  phone.before = async ({ name }) => {
    if (name !== 'QuillmoorWidgets.takeInbox') return
    // Removed first, since the calls that follow from opening the link would come through here
    // again.
    phone.before = undefined
    await phone.send('App.appUrlOpen', { url: 'quillmoor://memo/new' })
    // Holds the call until the other planner is the open one, so the ticks arrive after the
    // change.
    await expect.poll(() => JSON.parse(phone.read('library.json')).activeID).toBe(OTHER)
  }
  await phone.open()
  await expect.poll(() => keysOf(phone).length).toBeGreaterThan(1)
  expect([markOf(phone), markOf(phone, OTHER)]).toEqual([1, 0])
  expect(keysOf(phone).filter((key) => !key.startsWith(OTHER))).toEqual([])
  expect(phone.complaints).toEqual([])
})
