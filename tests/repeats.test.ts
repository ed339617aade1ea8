/*
 * Follows one countdown and one repeating task through the planner window, the settings window and
 * a second start on the same data folder. Each stage builds on the one before: the settings change
 * what the page made, and the last check reads what they saved. The helpers look up the current
 * window at each call, so they go on working after the restart.
 */
import type { Page } from 'playwright'
import { expect, onTestFinished, test } from 'vitest'
import { makeFirstPlanner, newDataFolder, startProgram } from './program.ts'

const press = (window: Page, name: string | RegExp) => window.getByRole('button', { name, exact: true }).first().click()

test('a D-day and a repeating task are made on the page, changed in the settings, and outlast a restart', async () => {
  const folder = newDataFolder()
  const start = () => startProgram(folder.path, { QUILLMOOR_LANG: 'ko' })
  let program = await start()
  // Reads `program` only when the test is over, and so ends the second run, not the first.
  onTestFinished(async () => {
    await program.end()
    await folder.remove()
  })
  let planner = await program.window('main')
  await makeFirstPlanner(planner)
  const page = () => planner.locator('[data-page] [data-page-kind]').first()
  const written = () => page().innerText()

  await press(planner, /^D-DAY: 비어 있음/)
  await planner.getByPlaceholder('무엇까지? (예: 시험)').fill('시험')
  // A press outside the field finishes it; the target starts 30 days ahead.
  await planner.mouse.click(60, 500)
  await expect.poll(written).toMatch(/시험\s+D-30/)

  await page().locator('[data-free-row="0"]').click()
  await planner.keyboard.type('water')
  await planner.keyboard.press('Escape')
  await page().locator('[data-task-line]').click({ button: 'right' })
  await planner.getByRole('menuitem', { name: '반복…' }).click()
  await press(planner, '만들기')
  await page().locator('[data-repeat-for]').waitFor()

  await planner.keyboard.press('Control+,')
  const settings = await program.window('settings')
  await press(settings, 'D-day')
  await settings.getByLabel('D-day 이름').fill('기말고사')
  await press(settings, '반복 할 일')
  await press(settings, '고치기')
  const others = settings.locator('.rp-chip[aria-pressed="false"]')
  // The locator is looked up anew each time, and a pressed chip no longer matches, so "first"
  // moves on by itself. Six presses beside the one day already chosen make all seven, hence "매일"
  // below.
  for (let day = 0; day < 6; day++) await others.first().click()
  await press(settings, '저장')
  await settings.getByText(/^매일/).waitFor()

  // Its person comes back to the planner with a press.
  await planner.mouse.click(60, 500)
  // One day later the same target is 29 days away, and the task appears there too.
  await planner.keyboard.press('ArrowRight')
  await expect.poll(written).toMatch(/기말고사\s+D-29[^]*water/)
  await page().locator('[data-task-line]').click()
  await planner.keyboard.press('End')
  // "water" becomes "watering", and leaving the field raises the question of which days are meant.
  await planner.keyboard.type('ing')
  await planner.keyboard.press('Escape')
  await planner.getByRole('alertdialog').waitFor()
  // A question that comes by itself is read first.
  await planner.waitForTimeout(1500)
  await press(planner, '이 날만')
  // Changed for this day alone, the task loses its mark of repeating; undoing must bring back both
  // the mark and the old word.
  await page().locator('[data-repeat-for]').waitFor({ state: 'detached' })
  await planner.keyboard.press('Control+z')
  await page().locator('[data-repeat-for]').waitFor()
  expect(await written()).not.toContain('watering')

  await program.end()
  program = await start()
  planner = await program.window('main')
  await page().waitFor()
  // Back on today, the count must be 30 again under the new name.
  await planner.keyboard.press('t')
  await expect.poll(written).toMatch(/기말고사\s+D-30[^]*water/)
})
