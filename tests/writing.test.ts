import { afterAll, expect, test } from 'vitest'
import { newDataFolder, startProgram } from './program.ts'

const folder = newDataFolder()
afterAll(folder.remove)

test('what is written on a page of a new planner is there at the next start', async () => {
  const first = await startProgram(folder.path)
  const window = await first.window('main')
  await window.click('[data-share-comment] > div')
  await window.keyboard.type('One thing at a time')
  // Closed at once: nobody waits for the pause after which typing is saved.
  expect(await first.end()).toBe(0)

  const second = await startProgram(folder.path)
  const again = await second.window('main')
  await again.getByText('One thing at a time').waitFor()
  expect(await again.locator('[role="alert"], .sh-notice').count()).toBe(0)
  await again.keyboard.press('ArrowRight')
  await again.getByText('One thing at a time').waitFor({ state: 'detached' })
  expect(await second.end()).toBe(0)
  expect([first.output(), second.output()]).toEqual(['', ''])
})
