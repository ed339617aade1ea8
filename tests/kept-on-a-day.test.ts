// A person writes a motto, keeps links on a day and ticks a habit.
import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import type { Page } from 'playwright'
import { expect, onTestFinished, test } from 'vitest'
import { makeFirstPlanner, newDataFolder, startProgram, takePlanner } from './program.ts'

// Pages are also pictured for their next turn: only the open one counts.
const open = (page: Page, what: string) => page.locator(`[data-page] ${what}`)
/**
 * Gives each card as its role and label, in page order. It reads what is there at that moment
 * without waiting, so callers have to poll.
 */
const links = (page: Page) =>
  open(page, '[data-link-card]').evaluateAll((cards) =>
    cards.map((card) => `${card.role}: ${card.getAttribute('aria-label')}`),
  )

/** Somebody's own machine, which no planner may call by itself. */
async function homeServer(): Promise<{ address: string; calls: string[] }> {
  const calls: string[] = []
  const server = createServer(({ url }, answer) => {
    // Noted before the answer goes out, so an empty list means that no request came.
    calls.push(url ?? '')
    answer.end('<title>Private</title>')
  })
  // Port 0 lets the system choose a free port, which can be read only once the server listens.
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done))
  onTestFinished(() => void server.close())
  return { address: `http://127.0.0.1:${(server.address() as AddressInfo).port}/`, calls }
}

/** The habits of a month, as a planner brings them along. */
function nameHabits(folder: string, month: string): void {
  for (const name of readdirSync(join(folder, 'books'))) {
    const path = join(folder, 'books', name)
    const planner = JSON.parse(readFileSync(path, 'utf8'))
    // Spreading the old `ext` keeps everything else in the planner, the links among it. It is done
    // between the two runs, while no program has the files open.
    planner.ext = { ...planner.ext, [`month-${month}`]: { h1: { name: '물 마시기' }, h3: { name: '일기' } } }
    writeFileSync(path, JSON.stringify(planner))
  }
}

test('a motto, links and habits stay with their planner', async () => {
  const folder = newDataFolder()
  onTestFinished(folder.remove)
  const home = await homeServer()
  const first = await startProgram(folder.path, { QUILLMOOR_LANG: 'ko' })
  const page = await first.window('main')
  await makeFirstPlanner(page)

  await page.mouse.move(400, 400)
  await page.mouse.wheel(-200, 0)
  await open(page, '[data-motto-face] [title] > div').click()
  await page.keyboard.insertText('천천히')
  await page.keyboard.press('Escape')
  // One page further back is the cover. Coming forward again shows that Escape ended the writing
  // but kept the motto.
  await page.mouse.wheel(-200, 0)
  await expect.poll(() => open(page, '[data-cover-face]').textContent()).toContain('내 플래너')
  await page.keyboard.press('ArrowRight')
  await expect.poll(() => open(page, '[data-motto-face]').textContent()).toContain('천천히')
  await page.keyboard.press('ArrowRight')

  for (const [slot, text] of ['javascript:alert(1)', home.address].entries()) {
    await open(page, `[data-link-card="${slot}"]`).click()
    await page.keyboard.insertText(text)
    await page.keyboard.press('Enter')
  }
  // The script address stays text on a button. The web address becomes a link named by its host,
  // without the port.
  const kept = ['button: javascript:alert(1)', 'link: 링크 127.0.0.1']
  await expect.poll(() => links(page)).toEqual([...kept, 'button: 링크 더하기'])

  // Another planner is taken while a link is written; then the program ends.
  await open(page, '[data-link-card="2"]').click()
  await page.keyboard.insertText('장보기')
  await takePlanner(page, 1)
  // Waits until the other planner's day is shown, so that the cards read after the way back are
  // not left over from before.
  await expect.poll(() => links(page)).not.toEqual(expect.arrayContaining(kept))
  await takePlanner(page, 0)
  // The third card was never finished with Enter, yet its text has to be kept when another planner
  // is taken.
  await expect.poll(() => links(page)).toEqual([...kept, 'button: 장보기'])
  await open(page, '[data-link-card="2"]').click()
  await page.keyboard.press('End')
  await page.keyboard.insertText(' 목록')
  // The third card is being written again at this point, so ending the program has to keep the
  // open text. The second run looks for it.
  expect(await first.end()).toBe(0)
  expect(home.calls).toEqual([])

  // The Swedish form is year, month and day with hyphens in local time, so the first seven
  // characters are the month, such as 2026-03.
  const today = new Date().toLocaleDateString('sv')
  nameHabits(folder.path, today.slice(0, 7))
  const next = await startProgram(folder.path, { QUILLMOOR_LANG: 'ko' })
  const again = await next.window('main')
  await expect.poll(() => links(again)).toEqual([...kept, 'button: 장보기 목록'])
  const habits = open(again, '[data-habit-daily] button')
  const { x, y } = (await habits.first().boundingBox())!
  await again.mouse.click(x + 10, y + 12)
  // Two habits were named, so there are two boxes, and a click near the corner of the first must
  // leave the second as it was.
  await expect.poll(() => habits.evaluateAll((boxes) => boxes.map((box) => box.ariaPressed))).toEqual(['true', 'false'])
  expect(await next.end()).toBe(0)
  expect([first.output(), next.output()]).toEqual(['', ''])
})
