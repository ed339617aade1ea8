// A person opens the sticker book: as it comes, and with a publisher's catalog.
import type { Page } from 'playwright'
import { expect, onTestFinished, test } from 'vitest'
import { makeFirstPlanner, newDataFolder, startProgram } from './program.ts'
import { startStickerServer } from './sticker-server.ts'

/**
 * Drives the real program through its sticker book, once without a publisher and once against the
 * local sticker server. The second test starts the program four times on one data folder, while
 * the catalog goes from sequence 2 to 1 to 3 and the server then stops. After each step `run`
 * checks that the sticker placed in the first start still shows its picture. The server's notes
 * add up across all starts, so the expected counts depend on the order of the steps.
 */
const stuck = (page: Page) => page.locator('[data-page] [data-paper-pad]')

async function openBook(page: Page): Promise<void> {
  await page.click('[data-decorate]')
  await page.getByRole('tab', { name: '스티커' }).click()
  await page.waitForSelector('[data-sheet-cover]')
}

test('without a catalog the book is whole and silent', async () => {
  const folder = newDataFolder()
  onTestFinished(folder.remove)
  const program = await startProgram(folder.path, { QUILLMOOR_LANG: 'ko' })
  const page = await program.window('main')
  const outside: string[] = []
  page.on('request', (request) => /\/stickers\//.test(request.url()) && outside.push(request.url()))
  await makeFirstPlanner(page)
  await openBook(page)
  // These six covers come without any catalog, and the same number is expected again once the
  // published sheet is retired.
  expect(await page.locator('[data-sheet-cover]').count()).toBe(6)
  await page.fill('.sb-search input', '날씨')
  await page.click('.sb-hits [data-drawer-item="deco:base/snow"]')
  await expect.poll(() => stuck(page).count()).toBe(1)
  // Without a publisher not even the database for stickers may be created.
  const databases = await page.evaluate(async () => (await indexedDB.databases()).map(({ name }) => name))
  expect([outside, databases.includes('quillmoor-stickers')]).toEqual([[], false])
  await program.end()
})

test('a published sticker stays through a forged catalog, its retirement and a server that is gone', async () => {
  const folder = newDataFolder()
  onTestFinished(folder.remove)
  const server = await startStickerServer()
  // "dawn" stays published throughout, but as a pad; the six covers expected after the retirement
  // of "night" leave no room for it.
  const catalog = (seq: number, status: string) =>
    server.envelope(seq, [server.item('night', { status }), server.item('dawn', { kind: 'pad' })])
  // Pictures end in `.svg`, so the ending tells the two kinds of request apart.
  const catalogAsks = () => server.asked.filter(({ path }) => path.endsWith('.json'))
  async function run(work: (page: Page) => Promise<unknown>): Promise<void> {
    const program = await startProgram(folder.path, { QUILLMOOR_LANG: 'ko', ...server.env })
    const page = await program.window('main')
    await work(page)
    // This must hold after every start, also with the server stopped, so the picture has to come
    // from what the program kept in its folder.
    await expect.poll(() => stuck(page).locator('image[href^="blob:"]').count()).toBe(1)
    expect(await page.locator('[role="alert"]').count()).toBe(0)
    await program.end()
  }

  server.publish(catalog(2, 'published'))
  await run(async (page) => {
    await makeFirstPlanner(page)
    await openBook(page)
    await page.getByRole('button', { name: '<b>night</b>, 1장' }).click()
    await page.click('.sb-popover [data-drawer-item="deco:night/moon"]')
    await page.fill('.sb-search input', '밤하늘')
    // `allTextContents` returns text without markup, so seeing the tags here shows that the names
    // were not parsed as HTML.
    expect(await page.locator('.sb-hits em').allTextContents()).toEqual(['<b>night</b>', '<b>dawn</b>'])
  })

  // The signature fits here; what tells against this catalog is its sequence number, 1 after 2.
  server.publish(catalog(1, 'retired'))
  await run(async (page) => {
    // Waiting for the second request first makes sure that the older catalog was asked for before
    // the book is looked at.
    await expect.poll(() => catalogAsks().length).toBe(2)
    await openBook(page)
    await page.waitForSelector('[data-sheet-cover="night"]')
    await page.waitForSelector('.sb-recent [data-drawer-item="deco:night/moon"]')
    // Coming back to the window hours later asks again.
    const clock = await page.evaluateHandle(() => {
      // The clock is moved 7 hours, 25,200,000 ms, ahead. The real function comes back as a
      // handle, since a function cannot be passed out of the page by value, and is put back below.
      const now = Date.now
      Date.now = () => now() + 7 * 3_600_000
      dispatchEvent(new Event('focus'))
      return now
    })
    await expect.poll(() => catalogAsks().length).toBe(3)
    await clock.evaluate((now) => void (Date.now = now))
  })

  server.publish(catalog(3, 'retired'))
  await run(async (page) => {
    await expect.poll(() => catalogAsks().length).toBe(4)
    await openBook(page)
    await expect.poll(() => page.locator('[data-sheet-cover]').count()).toBe(6)
  })

  server.stop()
  // Nothing is clicked in this start: the checks in `run` are the whole point.
  await run(async () => {})
  // Only the first request comes without a tag. The server sets a cookie with each catalog answer,
  // and none may come back. The start after the stop adds no entry.
  expect(catalogAsks().map(({ headers }) => [Boolean(headers['if-none-match']), headers.cookie])).toEqual([
    [false, undefined],
    [true, undefined],
    [true, undefined],
    [true, undefined],
  ])
  // Four pictures, each fetched once; and the script in them never ran.
  expect(server.asked.length - catalogAsks().length).toBe(4)
})
