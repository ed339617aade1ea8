/*
 * Takes one daily page through bookmarking, moving, skipping, replacing and searching, nearly all
 * by keyboard. The steps build on each other: the text and the bookmark from the beginning are
 * what the search and the last shortcut must find again. After each change the page's position is
 * compared with `today`, the position noted at the start, and most changes are undone before the
 * next one. A restart in the middle shows that a move can be taken back in a later run.
 */
import type { Page } from 'playwright'
import { expect, onTestFinished, test } from 'vitest'
import { makeFirstPlanner, newDataFolder, startProgram } from './program.ts'

const press = (window: Page, name: string | RegExp) => window.getByRole('button', { name }).first().click()

test('a page is bookmarked and moved, comes back after a restart, and is found again by its words', async () => {
  const folder = newDataFolder()
  const start = () => startProgram(folder.path, { QUILLMOOR_LANG: 'ko' })
  let program = await start()
  // Reads `program` when the test is over, so it ends the run after the restart. The folder goes
  // only when nothing uses it any more.
  onTestFinished(async () => {
    await program.end()
    await folder.remove()
  })
  let planner = await program.window('main')
  await makeFirstPlanner(planner)
  // These are functions and not fixed locators, because `planner` is another window after the
  // restart.
  const page = () => planner.locator('[data-page] [data-page-kind]').first()
  const position = () => page().getAttribute('data-page-pos')
  const written = () => page().innerText()
  const keys = async (...names: string[]) => {
    for (const name of names) await planner.keyboard.press(name)
  }
  const write = async (row: number, text: string) => {
    await page().locator(`[data-free-row="${row}"]`).click()
    await planner.keyboard.type(text)
    await keys('Escape')
  }
  const openMenu = async () => {
    await page().locator('[data-page-date]').click()
    // The digits that follow choose a row of the menu, so they may only be pressed once a row has
    // the focus.
    await planner.locator('.pt-row:focus').waitFor()
  }
  const openGallery = async () => {
    await keys('g')
    await planner.locator('.pg-cell[aria-current] .pg-thumb').waitFor()
  }
  const galleryGone = () => planner.locator('.pg-gallery').waitFor({ state: 'detached' })

  await write(0, '회의록 정리')
  const today = await position()
  await keys('Control+b')
  await planner.getByRole('textbox', { name: '이름 바꾸기' }).fill('시험')
  await keys('Enter')
  await page().getByRole('button', { name: '책갈피 시험' }).waitFor()

  // Escape goes back one step at a time.
  await openMenu()
  // `1` chooses moving, and three steps to the right mean three days later. Two days lie between,
  // which is the number the question names. The first Enter asks; only a second one would move the
  // page.
  await keys('1', 'ArrowRight', 'ArrowRight', 'ArrowRight', 'Enter')
  await planner.getByText('사이의 날 2일도 생략돼요.').waitFor()
  await keys('Escape', 'Escape')
  await planner.locator('[data-step="move"]:focus').waitFor()
  await keys('1', 'ArrowRight', 'ArrowRight', 'ArrowRight', 'Enter', 'Enter')
  await expect.poll(position).not.toBe(today)
  const moved = await position()
  expect(await written()).toContain('회의록 정리')
  await keys('Control+z')
  await expect.poll(position).toBe(today)
  await keys('Control+y')
  await expect.poll(position).toBe(moved)
  // Written after the move, so that the undo behind the restart has something to take along.
  await write(1, 'later')

  await program.end()
  program = await start()
  planner = await program.window('main')
  await openMenu()
  await press(planner, /되돌리기$/)
  await expect.poll(position).toBe(today)
  // The text from before the move is back, and the line written after it is gone.
  expect([await written(), await written()]).toEqual([
    expect.stringContaining('회의록 정리'),
    expect.not.stringContaining('later'),
  ])

  await openMenu()
  await keys('2')
  // The page that is skipped can no longer be shown, so the position changes until the undo.
  await press(planner, '지우고 생략하기')
  await expect.poll(position).not.toBe(today)
  await keys('Control+z')
  await expect.poll(position).toBe(today)
  await openMenu()
  await keys('3')
  await planner.getByRole('radio', { name: '그리드 페이지' }).click()
  await press(planner, /^바꾸기$/)
  await page().locator('[data-insert-page]').waitFor()

  // The first syllable comes from an input method, and the hit stands on the page that was kept.
  await openGallery()
  const input = await planner.context().newCDPSession(planner)
  // The search has to go along with a syllable while it is being composed, and to end with the one
  // that was committed.
  for (const text of ['ㅎ', '호', '회'])
    await input.send('Input.imeSetComposition', { text, selectionStart: 1, selectionEnd: 1 })
  await input.send('Input.insertText', { text: '회' })
  await expect.poll(() => planner.locator('.pg-row mark').allInnerTexts()).toEqual(['회'])
  await keys('Enter')
  await page().locator('[data-search-flash="spot"]').waitFor({ state: 'attached' })
  // The page that was kept now lies second on its day, hence the `:1`; the grid page took its
  // former position.
  expect(await position()).toBe(`${today}:1`)
  await galleryGone()

  await openGallery()
  await planner.locator('[data-filter="weekly"]').click()
  await keys('Enter')
  await galleryGone()
  const week = await position()
  expect(week).toMatch(/^weekly:/)
  // The week stays open when the page of one of its days is moved, and when that is taken back.
  const day = page().locator(`[data-week-day="${today!.slice(-10)}"]`)
  await day.locator('[data-week-more]').dispatchEvent('click')
  await planner.locator('.pt-row:focus').waitFor()
  // One step to the right is the next day, so no days lie between. The old day is then shown as
  // skipped.
  await keys('1', 'ArrowRight', 'Enter', 'Enter')
  await day.locator('[data-skipped-day]').waitFor()
  await keys('Control+z')
  await day.locator('[data-skipped-day]').waitFor({ state: 'detached' })
  expect(await position()).toBe(week)
  // The bookmark leads to the page that it was put on, which lies behind the new one.
  await keys('Control+Alt+1')
  await expect.poll(position).toBe(`${today}:1`)
})
