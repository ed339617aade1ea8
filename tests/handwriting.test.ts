// A person adds a diary, writes in it by hand, and leaves with the pen barely lifted.
import type { Page } from 'playwright'
import { expect, onTestFinished, test } from 'vitest'
import { makeFirstPlanner, newDataFolder, startProgram } from './program.ts'

/**
 * Strokes are drawn on a new diary page with the pen and the eraser, the program ends straight
 * after the last one, and a second start counts what was kept. Lookups on the sheet go through
 * `open`, which stays within the page that is open; the menu is looked for in the whole window.
 * Positions are taken from the measured sheet and body, so a stroke and the eraser that follows it
 * in the same row meet.
 */
const open = (page: Page, selector: string) => page.locator(`[data-page] ${selector}`)

/**
 * The timetable has to be there before the key is pressed. The ink layer is awaited as attached,
 * which does not ask that it be visible.
 */
async function turnToDiary(page: Page): Promise<void> {
  await open(page, '[data-timetable]').waitFor()
  await page.keyboard.press('ArrowRight')
  await open(page, '.ink-layer').waitFor({ state: 'attached' })
}

test('keys take up the pen and the eraser and put them away, and the last stroke is there at the next start', async () => {
  const folder = newDataFolder()
  onTestFinished(folder.remove)
  const first = await startProgram(folder.path, { QUILLMOOR_LANG: 'ko' })
  const page = await first.window('main')
  await makeFirstPlanner(page)
  await open(page, '[data-timetable]').waitFor()
  const sheet = (await open(page, '[data-page-kind]').boundingBox())!
  // Given as shares of the sheet, so that the press lands on the same spot at whatever size the
  // window has.
  await page.mouse.click(sheet.x + 0.235 * sheet.width, sheet.y + 0.075 * sheet.height, { button: 'right' })
  for (const name of [/^이 자리에 속지/, /^일기/]) await page.getByRole('menuitem', { name }).click()
  await open(page, '.ink-layer').waitFor({ state: 'attached' })
  await open(page, '[data-diary-body]').hover()

  const { x, y } = (await open(page, '[data-diary-body]').boundingBox())!
  // Presses the keys, then draws 100 pixels to the right. A row is 15 percent of the sheet's
  // height: row 2 lies 30 percent below the top of the diary body.
  const dragAfter = async (keys: string[], row: number) => {
    for (const key of keys) await page.keyboard.press(key)
    await page.mouse.move(x + 40, y + 0.15 * sheet.height * row)
    await page.mouse.down()
    await page.mouse.move(x + 140, y + 0.15 * sheet.height * row, { steps: 4 })
    await page.mouse.up()
  }
  await dragAfter(['p'], 1)
  await dragAfter([], 2)
  // The same row as the first stroke, which the eraser takes away. The strokes in rows 2, 4 and 3
  // are left, and they are the three counted after the restart.
  await dragAfter(['e'], 1)
  await dragAfter(['Escape', 'p'], 4)
  await page.keyboard.press('Escape')
  // The empty value shows that the pen is put away, so the next stroke depends on its own key.
  await expect.poll(() => open(page, '[data-insert-page]').getAttribute('data-ink-surface')).toBe('')
  await dragAfter(['Digit2'], 3)
  // No wait after the last stroke: ending the program has to store it.
  expect(await first.end()).toBe(0)

  const second = await startProgram(folder.path, { QUILLMOOR_LANG: 'ko' })
  const again = await second.window('main')
  await turnToDiary(again)
  const layers = await open(again, '[data-ink-layer]').evaluateAll((all) =>
    all.map((each) => each.getAttribute('data-ink-layer')),
  )
  expect([layers, await open(again, '[aria-label="필기, 획 1개"]').count()]).toEqual([['paint', 'pen'], 3])
  expect(await second.end()).toBe(0)
})
