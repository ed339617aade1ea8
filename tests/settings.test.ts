import { afterEach, expect, test } from 'vitest'
import { makeFirstPlanner, newDataFolder, type RunningProgram, startProgram } from './program.ts'

const folder = newDataFolder()
let program: RunningProgram | undefined
afterEach(async () => {
  await program?.end()
  await folder.remove()
})

test('Ctrl+, opens the settings, and a name that is still being typed when Ctrl+W closes them is kept', async () => {
  program = await startProgram(folder.path, { QUILLMOOR_LANG: 'ko' })
  const planner = await program.window('main')
  await makeFirstPlanner(planner)
  await planner.keyboard.press('Control+,')
  const settings = await program.window('settings')
  await settings.getByRole('button', { name: '형광펜', exact: true }).click()
  await settings.getByLabel('형광펜 1 이름').fill('논문')
  const closed = settings.waitForEvent('close')
  await settings.keyboard.down('Control')
  // The window is gone before it can answer.
  await settings.keyboard.down('w').catch(() => {})
  await closed
  await expect.poll(() => planner.locator('body').innerText(), { timeout: 30_000 }).toContain('논문')
})
