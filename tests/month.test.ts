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
  // The window is still changing its shape: the cell would slide away under a pointer.
  await cell.locator('.mp-plus').dispatchEvent('click')
  await cell.locator('.mp-add textarea').pressSequentially('치과 예약')
  expect(await first.end()).toBe(0)

  const second = await startProgram(folder.path)
  const again = await second.window('main')
  await again.locator('[data-page]').getByText('치과 예약').waitFor()
  expect(await second.end()).toBe(0)
})
