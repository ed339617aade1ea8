// A person keeps a ledger in the real program, and is still typing the month's budget when it ends.
import { expect, onTestFinished, test } from 'vitest'
import { formatDayKey } from '../src/core/calendar/local-dates.ts'
import { makeFirstPlanner, newDataFolder, startProgram } from './program.ts'
import { startSyncing } from './syncing-program.ts'

// Writes three amounts into a ledger, files two of them by painting over their rows, moves a row
// and takes the move back. It then adds two categories and ends the program in the middle of the
// month's budget. Each part builds on the rows before it, and the second start reads a sum that
// needs both the rows and the unfinished budget.
test('rows are written, filed from the palette and moved, and the month has it all at the next start', async () => {
  const folder = newDataFolder()
  onTestFinished(folder.remove)
  const { program, page, ...shell } = await startSyncing(folder.path, '')
  await makeFirstPlanner(page)
  const plan = { base: Array(7).fill('ledger'), off: [], inserts: [], w: 'ledger', m: 'ledger' }
  await shell.ask('book.create', { name: '살림', start: formatDayKey(new Date()), cover: 1, plan })
  await shell.ask('nav.kind', { kind: 'daily' })
  await shell.ask('nav.today')

  const on = (selector: string) => page.locator(`[data-page] ${selector}`)
  const rows = () => Promise.all([0, 1, 2].map((row) => on(`[data-ledger-row="${row}"]`).textContent()))
  await on('[data-ledger-band-tap="e"]').click()
  for (const amount of ['1만 2천', '4,500', '700']) {
    await on('textarea').pressSequentially(amount)
    await page.keyboard.press('Enter')
  }
  await page.keyboard.press('Escape')

  await page.locator('[data-ledger-cat-tool="교통"]').click()
  const column = (await on('[data-ledger-paint]').boundingBox())!
  // Aims at the middle of one of twelve equal rows: row 1 lies at 1.5 twelfths of the height.
  // `left` moves the pointer out of the paint column and onto the row itself.
  const reach = (row: number, left = 0) =>
    page.mouse.move(column.x + 9 - left, column.y + ((row + 0.5) * column.height) / 12, { steps: 4 })
  await reach(0)
  await page.mouse.down()
  await reach(1)
  await page.mouse.up()
  await page.keyboard.press('Escape')
  // The column is gone from here on, but its measured box still serves to find the rows.
  await on('[data-ledger-paint]').waitFor({ state: 'detached' })
  const filed = ['교통−12,000원', '교통−4,500원', '−700원']
  expect(await rows()).toEqual(filed)

  await reach(0, 60)
  await page.mouse.down()
  // The row lifts once it has been held for a while.
  await page.waitForTimeout(900)
  await reach(2, 60)
  await page.mouse.up()
  await expect.poll(rows).toEqual([filed[1], filed[2], filed[0]])
  await page.keyboard.press('Control+z')
  await expect.poll(rows).toEqual(filed)

  await page.locator('[data-ledger-cat-manage]').click()
  await page.locator('[data-ledger-cat-new]').fill('여행')
  await page.locator('[data-ledger-cat-new] + button').click()
  // Typed without another click, so the field must have the focus again once the first category is
  // added.
  await page.keyboard.type('학회')
  await page.keyboard.press('Enter')
  for (const name of ['여행', '학회']) await page.locator(`[data-ledger-cat-tool="${name}"]`).waitFor()
  await page.keyboard.press('Escape')

  await page.keyboard.press('m')
  // The window is still changing its shape: the cell would slide away under a pointer.
  await on('[data-ledger-budget-edit]').dispatchEvent('click')
  // No Enter follows, so ending the program has to keep what stands in the field.
  await on('[data-ledger-budget-input]').pressSequentially('30만')
  expect(await program.end()).toBe(0)

  const second = await startProgram(folder.path, { QUILLMOOR_LANG: 'ko' })
  const again = await second.window('main')
  await again.waitForSelector('[data-page]')
  await again.keyboard.press('m')
  // 30만 is 300,000, and the rows come to 12,000 + 4,500 + 700 = 17,200, which leaves 282,800.
  expect(await again.locator('[data-page] [data-ledger-month-stat="LEFT"]').textContent()).toBe('LEFT282,800')
  expect(await second.end()).toBe(0)
})
