/*
 * Checks that what is chosen in the settings window reaches the planner's window, the data folder
 * and the next start. Before each test a new folder is made, and start runs the program on
 * whichever folder the variable holds at that moment. The running program is kept in a variable
 * too, which openSettings and the clean-up read, so a test that starts a second time must first
 * end the earlier run itself.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { makeFirstPlanner, newDataFolder, type RunningProgram, startProgram } from './program.ts'

let folder: ReturnType<typeof newDataFolder>
let program: RunningProgram
// With void the hook returns nothing, since Vitest would take a returned function for a clean-up.
beforeEach(() => void (folder = newDataFolder()))
afterEach(async () => {
  // The program ends before its folder is removed, as it may still write there.
  await program.end()
  await folder.remove()
})

async function start(env: Record<string, string> = {}): Promise<Page> {
  // What a test passes comes last and so wins over the Korean default.
  program = await startProgram(folder.path, { QUILLMOOR_LANG: 'ko', ...env })
  return program.window('main')
}

const press = (window: Page, name: string) => window.getByRole('button', { name, exact: true }).first().click()

async function openSettings(planner: Page, pane: string): Promise<Page> {
  await planner.keyboard.press('Control+,')
  const settings = await program.window('settings')
  await press(settings, pane)
  return settings
}

const handOf = (window: Page) => window.evaluate(() => document.documentElement.style.getPropertyValue('--font-hand'))

test('the planner follows the settings at once, a name being typed is kept on Ctrl+W, and all outlasts a restart', async () => {
  let planner = await start()
  await makeFirstPlanner(planner)
  await planner.keyboard.press('w')
  // Whichever of the two names comes first in the text is the first day of the week. With neither
  // there it gives undefined, and the poll asks again.
  const firstDay = () =>
    planner
      .locator('[data-page-kind="weekly"]')
      .first()
      .innerText()
      .then((text) => /MON|SUN/.exec(text)?.[0])
  await expect.poll(firstDay).toBe('MON')

  const settings = await openSettings(planner, '플래너')
  await press(settings, '일요일')
  await expect.poll(firstDay).toBe('SUN')
  await press(settings, '글씨체')
  // A hand whose face is slow to come is refused, so the card must be written in it first.
  await settings.evaluate(() => document.fonts.load("40px 'Quillmoor Pen'", '가').then(() => {}))
  await settings.getByRole('radio', { name: '가볍게' }).click()
  await expect.poll(() => handOf(planner)).toContain('Quillmoor Pen')
  await press(settings, '형광펜')
  await settings.getByLabel('형광펜 1 이름').fill('논문')
  // The wait begins before the keys are pressed, or the closing could be over before anyone
  // listens.
  const closed = settings.waitForEvent('close')
  await settings.keyboard.down('Control')
  // The window is gone before it can answer.
  await settings.keyboard.down('w').catch(() => {})
  await closed
  await expect.poll(() => planner.locator('body').innerText()).toContain('논문')

  await program.end()
  planner = await start()
  await planner.waitForSelector('[data-page-kind]')
  await planner.keyboard.press('Control+1')
  await expect.poll(firstDay).toBe('SUN')
  expect(await handOf(planner)).toContain('Quillmoor Pen')
  await planner.keyboard.press('Control+,')
  // The settings open again at the pane that was pressed last before the restart.
  expect(await (await program.window('settings')).locator('h1').innerText()).toBe('형광펜')
})

test('a planner is exported from the settings, and imported on another computer', async () => {
  // The variable soon points to a second folder, and the clean-up after the test removes only that
  // one. This name keeps the first, for the file to be read and for its own removal.
  const elsewhere = folder
  let planner = await start()
  await makeFirstPlanner(planner)
  let settings = await openSettings(planner, '데이터')
  await press(settings, '백업 내보내기…')
  await settings.getByLabel('파일 이름').fill('Quillmoor 백업 - 여행 2026-03-01.json')
  await settings.getByLabel('폴더', { exact: true }).fill(elsewhere.path)
  await settings.keyboard.press('Enter')
  await settings.waitForSelector('.da-result.exported')
  const file = join(elsewhere.path, 'Quillmoor 백업 - 여행 2026-03-01.json')
  expect(JSON.parse(readFileSync(file, 'utf8'))).toHaveProperty('prefs')
  await program.end()

  folder = newDataFolder()
  try {
    // Its locale is not installed, which must not keep the Korean name from being read.
    planner = await start({ LC_ALL: '', LC_CTYPE: '', LANG: 'xx_XX.UTF-8' })
    await makeFirstPlanner(planner)
    settings = await openSettings(planner, '데이터')
    // Listening starts before the press that opens the chooser, so that the event is not missed.
    const chooser = settings.waitForEvent('filechooser')
    await press(settings, '백업 가져오기…')
    await (await chooser).setFiles(file)
    expect(await settings.locator('.da-result').innerText()).toContain('‘여행’으로 가져와서 펼쳤어요')
    await expect.poll(() => readFileSync(join(folder.path, 'library.json'), 'utf8')).toContain('여행')
  } finally {
    await elsewhere.remove()
  }
})
