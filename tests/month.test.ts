// A person opens the month and is still typing a task into one of its days when the program ends.
import { expect, onTestFinished, test } from 'vitest'
import { formatDayKey } from '../src/core/calendar/local-dates.ts'
import { makeFirstPlanner, newDataFolder, startProgram } from './program.ts'

test('a task that is half typed into the month stands on its day at the next start', async () => {
  const folder = newDataFolder()
  onTestFinished(folder.remove)
  const today = formatDayKey(new Date())
  const first = await startProgram(folder.path)
  const page = await first.window('main')
  await makeFirstPlanner(page)
  await page.keyboard.press('m')
  const cell = page.locator(`[data-page] [data-month-press="${today}"]`)
  await cell.hover()
  await cell.locator('.mp-plus').click()
  await page.keyboard.type('치과 예약')
  expect(await first.end()).toBe(0)

  const second = await startProgram(folder.path)
  await (
    await second.window('main')
  )
    .locator(`[data-page] [data-month-day="${today}"]`)
    .getByText('치과 예약')
    .waitFor()
  expect(await second.end()).toBe(0)
})
