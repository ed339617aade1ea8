// Memo pads and stickers in the real program, with a real mouse and an input method.
import type { Locator, Page } from 'playwright'
import { expect, onTestFinished, test } from 'vitest'
import { makeFirstPlanner, newDataFolder, startProgram } from './program.ts'

/**
 * The element must be visible, since one without a box has no centre.
 */
async function centreOf(element: Locator) {
  const { x, y, width, height } = (await element.boundingBox())!
  return { x: x + width / 2, y: y + height / 2 }
}

async function drag(page: Page, from: { x: number; y: number }, to: { x: number; y: number }): Promise<void> {
  await page.mouse.move(from.x, from.y)
  await page.mouse.down()
  // The steps in between give the page a run of moves, as a hand does, in place of a single jump.
  await page.mouse.move(to.x, to.y, { steps: 8 })
  await page.mouse.up()
}

test('a pad comes out of the drawer, is written, moved, turned into tasks and brought back, and stays', async () => {
  const folder = newDataFolder()
  onTestFinished(folder.remove)
  let program = await startProgram(folder.path, { QUILLMOOR_LANG: 'ko' })
  onTestFinished(async () => void (await program.end()))
  let page = await program.window('main')
  await makeFirstPlanner(page)
  // Pads that are still busy with an effect are left out. These are functions because `page` is
  // replaced after the restart.
  const live = () => page.locator('[data-page] [data-paper-pad]:not([data-fx-busy])')
  const pad = () => live().and(page.locator('[role="group"]'))
  const paper = await centreOf(page.locator('[data-page] [data-page-kind]'))

  await page.click('[data-decorate]')
  const cat = page.locator('[data-drawer-item="pad:base/cat"]')
  await cat.hover()
  await drag(page, await centreOf(cat), paper)
  await page.waitForSelector('[data-paper-pad-text]:focus')
  await page.keyboard.type('milk\neggs\n')
  await page.keyboard.press('Escape')

  // Picked, it takes the next letter, also one that an input method is still composing.
  await page.waitForSelector('[data-paper-pad] [data-waiting-field]:focus')
  const session = await page.context().newCDPSession(page)
  // One syllable as an input method builds it: first the lone consonant, then the full syllable,
  // then the text that is committed. Plain key presses would not go through a composition.
  await session.send('Input.imeSetComposition', { text: 'ㅎ', selectionStart: 1, selectionEnd: 1 })
  await session.send('Input.imeSetComposition', { text: '한', selectionStart: 1, selectionEnd: 1 })
  await session.send('Input.insertText', { text: '한' })
  await page.keyboard.press('Escape')
  await expect.poll(() => pad().innerText()).toBe('milk\neggs\n한')

  const before = await centreOf(pad())
  await drag(page, before, { x: before.x - 60, y: before.y - 120 })
  // The pad is dragged up by 120; asking for more than 110 leaves a little room. The undo after it
  // has to restore the exact spot.
  await expect.poll(async () => Math.round(before.y - (await centreOf(pad())).y)).toBeGreaterThan(110)
  await page.keyboard.press('Control+z')
  await expect.poll(() => centreOf(pad())).toEqual(before)

  await page.keyboard.press('Control+Enter')
  // The pad holds three lines, and each becomes a task of its own. The pad goes with this step,
  // and one undo brings it back.
  await page.getByRole('button', { name: '줄마다 3개' }).click()
  await page.locator('[data-page]').getByText('한', { exact: true }).waitFor()
  expect(await pad().count()).toBe(0)
  await page.keyboard.press('Control+z')
  await pad().waitFor()

  await page.getByRole('tab', { name: '스티커' }).click()
  await page.fill('.sb-search input', 'star')
  await page.click('[data-drawer-item="deco:base/star"]')
  const star = await centreOf(live().and(page.locator('[role="img"]')))
  // The handle is pulled to the right of the sticker's centre, at the same height. From the top
  // that is a quarter turn, which the last line of the test looks for as `rotate(90)`.
  await drag(page, await centreOf(page.locator('[data-pad-handle="turn"]')), { x: star.x + 80, y: star.y })

  // The pad is still being written when the program ends.
  await pad().click({ position: { x: 30, y: 110 } })
  await page.keyboard.type('jam')
  await program.end()
  program = await startProgram(folder.path, { QUILLMOOR_LANG: 'ko' })
  page = await program.window('main')
  // The click lay below the last line, so there may be empty lines between the old text and the
  // new word.
  expect(await pad().innerText()).toMatch(/^milk\neggs\n한\n+jam$/)
  expect(await live().locator('svg > [transform^="rotate(90)"]').count()).toBe(1)
})
