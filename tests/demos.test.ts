/*
 * Starts the program on a new data folder, makes a first planner by hand, adds the demo planners
 * one by one from the settings window, and opens the last one.
 */
import { expect, onTestFinished, test } from 'vitest'
import { makeFirstPlanner, newDataFolder, startProgram } from './program.ts'

test('the five demo planners are put on the shelf from the settings, and one opens with its photos', async () => {
  const folder = newDataFolder()
  const program = await startProgram(folder.path, { QUILLMOOR_LANG: 'ko' })
  onTestFinished(async () => {
    await program.end()
    await folder.remove()
  })
  const planner = await program.window('main')
  await makeFirstPlanner(planner)
  await planner.keyboard.press('Control+,')
  const settings = await program.window('settings')
  const button = (name: string) => settings.getByRole('button', { name, exact: true })
  await button('플래너').first().click()
  await button('예시 플래너 넣기…').click()
  // One such button is there before the first click, so that click waits for the second, nth(1),
  // and the fifth for nth(5).
  for (let there = 2; there <= 6; there++) {
    await button('넣기').first().click()
    await button('이미 책장에 있어요')
      .nth(there - 1)
      .waitFor()
  }
  await button('닫기').last().click()
  expect(await button('예시 플래너 넣기…').count()).toBe(0)

  // The deco diary, whose last page is today's.
  await button('펼치기').last().click()
  await planner.getByLabel('사진, 액자').first().waitFor()
})
