/*
 * Runs the built program in a fresh data folder and arranges a planner's week through the wizard,
 * which opens as a window of its own. The settings window serves as the witness: its row of chips
 * is polled after the wizard, an undo, a redo and a restart. The running program is kept in a
 * shared variable, because the test starts it twice and the cleanup must end the latest one before
 * the folder is removed.
 */
import type { Page } from 'playwright'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { finishWizard, makeFirstPlanner, newDataFolder, type RunningProgram, startProgram } from './program.ts'

let folder: ReturnType<typeof newDataFolder>
let program: RunningProgram
beforeEach(() => void (folder = newDataFolder()))
afterEach(async () => {
  await program.end()
  await folder.remove()
})

/**
 * Several buttons may carry the same name, and the last in document order is the one pressed.
 */
const press = (window: Page, name: string | RegExp) => window.getByRole('button', { name, exact: true }).last().click()

async function start(pane: string): Promise<{ planner: Page; settings: Page }> {
  program = await startProgram(folder.path, { QUILLMOOR_LANG: 'ko' })
  const planner = await program.window('main')
  await planner.waitForSelector('[data-page-kind]')
  // Only the first start asks for this pane. The restart opens another one and finds the planner
  // already in the folder.
  if (pane === '플래너') await makeFirstPlanner(planner)
  await planner.keyboard.press('Control+,')
  const settings = await program.window('settings')
  await settings.getByRole('navigation').getByRole('button', { name: pane, exact: true }).click()
  return { planner, settings }
}

/**
 * Returns a function, so that polling reads the chips afresh each time. White space is removed and
 * chips are joined by commas, which gives text such as '체크리스트,일기장'.
 */
const weekOrder = (settings: Page) => () =>
  settings
    .locator('.cp-week li')
    .allInnerTexts()
    .then((chips) => chips.join().replace(/\s/g, ''))

async function finish(wizard: Page): Promise<void> {
  // Listening starts before the presses, since a window that closes during the last one would
  // otherwise be missed.
  const closed = wizard.waitForEvent('close')
  // The last press may not be answered any more: it closes the window.
  await Promise.race([finishWizard(wizard), closed])
  await closed
}

test('a planner is made and arranged in the wizard’s own window, and one undo takes the arranging back', async () => {
  const { planner, settings } = await start('플래너')
  await press(settings, /^새 플래너/)
  let wizard = await program.window('compose')
  await press(wizard, /^타임로그 플래너/)
  await finish(wizard)
  await press(settings, '플래너 구성하기')
  const shown = weekOrder(settings)
  await expect.poll(shown).toContain('타임로그플래너')

  await press(settings, '플래너 구성하기…')
  wizard = await program.window('compose')
  await press(wizard, /^월요일 — /)
  await press(wizard, '체크리스트')
  await press(wizard, '5 속지 규칙')
  await press(wizard, '고급 — 모든 규칙')
  await press(wizard, '속지 더하기')
  await press(wizard, '속지 더하기')
  await expect.poll(shown).toContain('일기장')
  await wizard.keyboard.press('Escape')
  await wizard.waitForSelector('[data-card="diary"].on')
  await press(wizard, '닫기')
  await press(wizard, '계속 고치기')
  await finish(wizard)
  await expect.poll(shown).toMatch(/체크리스트,일기장/)

  // Here no window takes the keyboard from another by itself.
  await planner.evaluate(() => void dispatchEvent(new Event('blur')))
  // A single undo must bring '타임로그플래너' back in place of '체크리스트', although the wizard took many
  // presses: its result counts as one step.
  await planner.keyboard.press('Control+z')
  await expect.poll(shown).toMatch(/타임로그플래너,일기장/)
  await planner.keyboard.press('Control+Shift+z')
  await expect.poll(shown).toMatch(/체크리스트,일기장/)
  await program.end()
  // The second start reads the same folder, so the arrangement seen here must have been stored.
  await expect.poll(weekOrder((await start('플래너 구성하기')).settings)).toMatch(/체크리스트,일기장/)
})
