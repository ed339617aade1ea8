// Two real programs come into one group by clicks in their sync panes alone.
import { readdirSync, readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'
import reader from 'jsqr'
import type { Page } from 'playwright'
import { PNG } from 'pngjs'
import { expect, onTestFinished, test } from 'vitest'
import { makeFirstPlanner, newDataFolder } from './program.ts'
import { startSyncServer } from './sync-server/listen.ts'
import { isInStep, startSyncing, type SyncingProgram } from './syncing-program.ts'

/**
 * Drives two running programs, desk in Korean and laptop in English, against one sync server
 * inside the test process. The first test goes through recovery code, QR link, an earlier version
 * of a day, removal, restoring and erasing, then searches output and files for secrets. The second
 * joins by the short code, then tries renaming, the sync key and turning off. The steps build on
 * each other: each pane must have reached the state that the next click expects. `press` takes the
 * last match, so a button later in the page wins over an earlier one of the same name.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).last().click()
/**
 * Text matches as a part and regardless of case, and may occur more than once, so the first match
 * is waited for.
 */
const sees = (page: Page, text: string) => page.getByText(text).first().waitFor()
/**
 * Reads the label at that moment without waiting for a change, which is why most callers poll it.
 */
const task = (page: Page) => page.locator('[data-page] [data-task-mark]').first().getAttribute('aria-label')

async function openPane({ program, page }: SyncingProgram, title: string): Promise<Page> {
  await page.keyboard.press('Control+,')
  const pane = await program.window('settings')
  await press(pane, title)
  return pane
}

/** With a reader that shares no code with the encoder. */
async function scan(pane: Page): Promise<string | undefined> {
  await pane.waitForSelector('.sy-qr')
  // The code is read from the pixels of a screenshot, so it must be legible as drawn. Both
  // libraries work with four bytes a pixel, so the data passes over unchanged.
  const { data, width, height } = PNG.sync.read(await pane.screenshot())
  return reader.default(new Uint8ClampedArray(data), width, height)?.data
}

/** Presses Ctrl+Shift+S, and tells whether the window took the key for itself. */
async function takesSyncKey(page: Page): Promise<boolean> {
  const heard = await page.evaluateHandle(() => {
    const events: KeyboardEvent[] = []
    // The capturing listener keeps the events themselves, because `defaultPrevented` is settled
    // only after the program's own handlers have run. It is read later, through the handle.
    addEventListener('keydown', (event) => events.push(event), true)
    return events
  })
  await page.keyboard.press('Control+Shift+S')
  return heard.evaluate((events) => events.some(({ code, defaultPrevented }) => code === 'KeyS' && defaultPrevented))
}

const filesHolding = (folder: string, secrets: readonly string[]) =>
  readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map(({ parentPath, name }) => join(parentPath, name))
    .filter((path) => {
      const bytes = readFileSync(path)
      // Each secret is searched for as UTF-8 and as UTF-16LE, since text stored with two bytes a
      // letter would slip past the first search.
      return secrets.some((secret) => bytes.includes(secret) || bytes.includes(secret, 0, 'utf16le'))
    })

test('sync is turned on, a device is added, removed and restored, and no secret stays behind', async () => {
  const server = await startSyncServer()
  const folders = [newDataFolder(), newDataFolder(), newDataFolder()] as const
  const [desk, laptop] = await Promise.all([
    startSyncing(folders[0].path, server.url),
    startSyncing(folders[1].path, server.url, 'en'),
  ])
  // Runs once in the test and again in the cleanup; with `allSettled` a failed end does not keep
  // the server and folders from being cleared away.
  const endBoth = () => Promise.allSettled([desk.program.end(), laptop.program.end()])
  onTestFinished(async () => {
    await endBoth()
    await Promise.all([server.close(), ...folders.map((folder) => folder.remove())])
  })
  await Promise.all([makeFirstPlanner(desk.page), makeFirstPlanner(laptop.page)])
  await desk.page.click('[data-page] [data-free-row="0"]')
  await desk.page.keyboard.insertText('운동')
  await desk.page.keyboard.press('Escape')
  const [first, second] = await Promise.all([openPane(desk, '동기화'), openPane(laptop, 'Sync')])

  await press(first, /이 컴퓨터에서 시작하기/)
  await first.getByLabel('이 컴퓨터 이름').fill('책상')
  await first.keyboard.press('Enter')
  await press(first, '텍스트 파일로 저장…')
  const dialog = first.getByRole('dialog')
  // The third folder belongs to no program, so the saved file is the one entry found in it below.
  await dialog.getByRole('textbox').last().fill(folders[2].path)
  await press(first, '저장')
  await sees(first, '저장했어요')
  const file = join(folders[2].path, readdirSync(folders[2].path)[0]!)
  // Group and others must have no rights at all: 0o600 passes, while 0o644 would leave 0o044.
  expect(statSync(file).mode & 0o077).toBe(0)
  // The code stands alone on a line indented by four spaces and ended by CRLF, so the pattern also
  // pins down the layout of the file.
  const code = /^ {4}(\S+)\r$/m.exec(readFileSync(file, 'utf8'))![1]!

  await press(first, '정보')
  // Closing is tried from another pane, before the code is confirmed, and must still raise the
  // question.
  await first.keyboard.press('Control+w')
  await sees(first, '복구 코드를 적지 않고 닫을까요?')
  await press(first, '돌아가기')
  await press(first, '동기화')
  await press(first, '적어 뒀어요')
  await first.waitForSelector('#recovery-check-1')
  // The label of each field starts with the number of the group it asks for, so "3…" takes index 2
  // of the split code. Lower case checks that the case of the letters does not matter.
  for (const field of await first.getByRole('textbox').all())
    await field.fill(code.split('-')[Number.parseInt((await field.getAttribute('aria-label'))!) - 1]!.toLowerCase())
  await press(first, '확인했어요')

  await press(first, '기기 추가')
  const link = (await scan(first))!
  await press(second, /Join Another Device/)
  // 320 characters of other text stand before the link, so it has to be found inside a pasted
  // message although the field is named for eight characters.
  await second.getByLabel('8-Character Code').fill(`${'A long message. '.repeat(20)}${link}`)
  await press(second, 'Request to Join')
  const digits = (await second.locator('.sy-digits').textContent())!
  // Picks a number that is surely wrong: 0000, or 0001 should the right one be 0000.
  await first.getByLabel('새 기기에 보이는 숫자').fill(digits === '0000' ? '0001' : '0000')
  await first.keyboard.press('Enter')
  await sees(first, '새 기기 화면의 숫자와 달라요')
  // Typed without a click or clearing, so the field must be ready for a new try after the refusal.
  await first.keyboard.type(digits)
  await press(first, '연결')
  await press(first, '닫기')
  await sees(second, '‘책상’')
  await press(second, 'Merge and Start')
  await press(second, 'OK')
  await expect.poll(() => task(laptop.page)).toContain('운동')

  // The day is changed, and a right click on it leads back to what it was, before the server has heard of the change.
  await desk.page
    .locator('[data-page] [data-task-line]')
    .first()
    .click({ position: { x: 250, y: 12 } })
  // Added at the end of "운동", this makes "운동화 사기". The first word is still contained in it, so the
  // later check has to look for "운동화" to tell the two states apart.
  await desk.page.keyboard.press('End')
  await desk.page.keyboard.insertText('화 사기')
  await desk.page.keyboard.press('Escape')
  await expect.poll(() => task(laptop.page)).toContain('운동화 사기')
  await desk.page.locator('[data-page] [data-task-line]').first().click({ button: 'right' })
  await desk.page.getByRole('menuitem', { name: '이 날의 이전 버전…' }).click()
  await press(first, '되돌리기')
  await first.getByRole('alertdialog').getByRole('button', { name: '되돌리기' }).click()
  await expect.poll(() => task(laptop.page)).not.toContain('운동화')
  await expect.poll(() => first.locator('.sy-version').count()).toBeGreaterThanOrEqual(3)
  await press(first, '닫기')

  await press(first, '빼기')
  await first.getByRole('alertdialog').getByRole('button', { name: '빼기' }).click()
  await press(second, 'Clean Up')
  await press(second, 'Restore with Recovery Code')
  // There is no click before typing, so the step must have put the focus into its field.
  await second.keyboard.type(code.toLowerCase())
  await second.keyboard.press('Enter')
  await press(second, 'Merge and Restore')
  await sees(second, 'You’re back in the group')
  await press(second, 'OK')
  // The restored laptop counts as a member again, out of the limit of ten.
  await sees(second, '2 / 10')

  await press(first, '지우기…')
  await press(first, '계속')
  await first.getByRole('textbox').fill('지우기')
  await first.keyboard.press('Enter')
  await sees(first, '이 컴퓨터에서 시작하기')
  // Erasing on the desk must reach the laptop too, which is told to clean up.
  await sees(second, 'Clean Up')

  // Both programs end before the search, so that their output is complete and no file changes
  // while it is read.
  await endBoth()
  // The code is looked for with and without its dashes, and the link by what follows its last
  // colon.
  const secrets = [code, code.replaceAll('-', ''), link.split(':').at(-1)!]
  const said = desk.program.output() + laptop.program.output()
  expect(secrets.filter((secret) => said.includes(secret))).toEqual([])
  // The third folder is left out, because the code was saved there on purpose.
  expect([folders[0], folders[1]].flatMap(({ path }) => filesHolding(path, secrets))).toEqual([])
})

test('a device joins by the typed code, is renamed, syncs at a key, and turns sync off', async () => {
  const server = await startSyncServer()
  const folders = [newDataFolder(), newDataFolder()] as const
  const [desk, laptop] = await Promise.all([
    startSyncing(folders[0].path, server.url),
    startSyncing(folders[1].path, server.url, 'en'),
  ])
  onTestFinished(async () => {
    await Promise.allSettled([desk.program.end(), laptop.program.end()])
    await Promise.all([server.close(), ...folders.map((folder) => folder.remove())])
  })
  await Promise.all([makeFirstPlanner(desk.page), makeFirstPlanner(laptop.page)])
  await desk.page.click('[data-page] [data-free-row="0"]')
  await desk.page.keyboard.insertText('운동')
  // Sync is not turned on yet, so the window must leave the key alone. Later the same key has to
  // be taken.
  expect(await takesSyncKey(desk.page)).toBe(false)
  await desk.page.keyboard.press('Escape')
  const [first, second] = await Promise.all([openPane(desk, '동기화'), openPane(laptop, 'Sync')])
  await press(first, /이 컴퓨터에서 시작하기/)
  await press(first, '동기화 켜기')
  await sees(first, '적어 뒀어요')
  await desk.ask('sync.flow.close')

  await press(first, '기기 추가')
  await first.waitForSelector('.sy-qr')
  await first.getByText('8자리 코드', { exact: true }).click()
  const code = (await first.locator('.sy-pair-code').textContent())!
  await press(second, /Join Another Device/)
  await second.keyboard.type('zzzzzzzz')
  await second.keyboard.press('Enter')
  // An alert element may be there without words, so the wait is for one that holds text.
  await second.getByRole('alert').filter({ hasText: /\S/ }).first().waitFor()
  // The wrong code is cleared first, or the right one would be typed behind it.
  await second.getByLabel('8-Character Code').fill('')
  // The code is shown with a dash and typed here without it and in lower case; both forms must
  // lead to the same offer.
  await second.keyboard.type(code.replace('-', '').toLowerCase())
  await second.keyboard.press('Enter')
  await first.getByLabel('새 기기에 보이는 숫자').fill((await second.locator('.sy-digits').textContent())!)
  await first.keyboard.press('Enter')
  await press(first, '닫기')
  await press(second, 'Merge and Start')
  await press(second, 'OK')
  await expect.poll(() => task(laptop.page)).toContain('운동')

  await press(second, 'Rename')
  // The markup in the name must show up as plain text on both computers.
  await second.getByLabel('This computer’s name').fill('<b>Attic</b>')
  await second.keyboard.press('Enter')
  await sees(second, '<b>Attic</b> · ')
  await sees(first, '<b>Attic</b>')

  await desk.page
    .locator('[data-page] [data-task-line]')
    .first()
    .click({ position: { x: 250, y: 12 } })
  for (const window of [desk.page, first]) {
    // The time is taken from a view that is in step, and a strictly later one must follow the key
    // press, in the main window and in the settings alike.
    const before = (await desk.viewWith(isInStep)).lastSyncAt!
    expect(await takesSyncKey(window)).toBe(true)
    await desk.viewWith(({ lastSyncAt }) => lastSyncAt! > before)
  }

  await press(second, 'Turn Off…')
  await sees(second, 'To turn sync on again')
  await press(second, 'Turn Off')
  await sees(second, 'Start on This Computer')
  // The laptop has left the group, so the desk counts itself alone, while the laptop keeps its
  // tasks.
  await sees(first, '1 / 10')
  expect(await task(laptop.page)).toContain('운동')
})
