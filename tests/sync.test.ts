// One person with two computers, one Korean and one English, and later a third.
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright'
import { expect, onTestFinished, test } from 'vitest'
import { parseLibraryText } from '../src/core/records/library.ts'
import { parseBookText } from '../src/core/records/planner.ts'
import { makeFirstPlanner, newDataFolder } from './program.ts'
import { startSyncServer } from './sync-server/listen.ts'
import { isInStep, pair, startSyncing, type SyncingProgram } from './syncing-program.ts'

const open = (page: Page, what: string) => page.locator(`[data-page] ${what}`)
/**
 * Takes just the first run of Hangul from each label, so the Korean and the English program can be
 * compared although the words around the task differ.
 */
const tasks = (page: Page) =>
  open(page, '[data-task-mark]').evaluateAll((marks) => marks.map((mark) => /[가-힣]+/.exec(mark.ariaLabel!)?.[0]))

/**
 * Reads the file on disk, not the page, so it shows what would survive the end of the program.
 */
const plannersIn = (folder: string) =>
  parseLibraryText(readFileSync(join(folder, 'library.json'), 'utf8')).books.filter(({ isSample }) => !isSample)
const daysIn = (folder: string) =>
  plannersIn(folder).flatMap(({ id }) =>
    Object.values(parseBookText(readFileSync(join(folder, 'books', `${id}.json`), 'utf8')).days),
  )

test('two programs are paired, written in at once, and hold the same after one was killed', async () => {
  const server = await startSyncServer()
  const folders = [newDataFolder(), newDataFolder(), newDataFolder()] as const
  const started: SyncingProgram[] = []
  // Registered before anything starts, and reads `started` only when it runs, so a test that fails
  // halfway still ends what it began. A program may already be ended or killed, hence allSettled.
  // The folders go last, when no program writes in them any more.
  onTestFinished(async () => {
    await Promise.allSettled(started.map(({ program }) => program.end()))
    await Promise.all([server.close(), ...folders.map((folder) => folder.remove())])
  })
  // The number chooses the folder, so calling it again with the same one starts the program anew
  // on its old data. Only 0 is Korean.
  const start = async (at: 0 | 1 | 2) => {
    const device = await startSyncing(folders[at].path, server.url, at ? 'en' : 'ko')
    started.push(device)
    return device
  }
  const emptyOnes = async ({ ask }: SyncingProgram) =>
    ((await ask('sync.emptyBooks')).data as { id: string }[]).map(({ id }) => id)

  // Both are assigned again further down, after their programs were ended or killed.
  let [desk, laptop] = await Promise.all([start(0), start(1)])
  await Promise.all([makeFirstPlanner(desk.page), makeFirstPlanner(laptop.page)])
  await open(desk.page, '[data-free-row="0"]').click()
  await desk.page.keyboard.insertText('운동')
  await desk.page.keyboard.press('Escape')
  expect(await desk.ask('sync.create', { deviceName: '책상' })).toEqual({ ok: true })
  // Kept for the third computer, which joins by it when no member is there to approve a pairing.
  const { value: recoveryCode } = await desk.ask('sync.recovery.reveal')
  await pair(desk, laptop, 'code')
  // The laptop names its own empty planner to be dropped, so the one from the desk is the only one
  // left to write in.
  expect(await laptop.ask('sync.join.accept', { drop: await emptyOnes(laptop) })).toEqual({ ok: true })
  await expect.poll(() => tasks(laptop.page)).toEqual(['운동'])
  // Without this wait the writing below could begin before the live connection stands, and the
  // drafts would have no way across.
  await Promise.all([desk.viewWith(isInStep), laptop.viewWith(isInStep)])

  // Both write in one task. The syllable that is half made stays, and the one who goes on has the last word.
  for (const { page } of [desk, laptop]) {
    await open(page, '[data-task-line]').click({ position: { x: 250, y: 12 } })
    // Puts the caret after '운동', so that what both type is added to the end of the same word.
    await page.keyboard.press('End')
  }
  const field = ({ page }: SyncingProgram) => open(page, 'textarea[data-daily-field]').inputValue()
  // Playwright's keyboard cannot hold a composition open, so the input method is played through
  // the DevTools protocol.
  const input = await desk.page.context().newCDPSession(desk.page)
  await input.send('Input.imeSetComposition', { text: '자', selectionStart: 1, selectionEnd: 1 })
  // The syllable is not committed yet, so this shows that drafts cross while a composition is
  // still running.
  await expect.poll(() => field(laptop)).toBe('운동자')
  await laptop.page.keyboard.insertText('세')
  await laptop.page.keyboard.press('Escape')
  // The laptop's '운동자세' has arrived but is held back, because putting it in the field would break
  // off the open composition.
  await desk.page.waitForSelector('[data-remote-hint="held"]')
  expect(await field(desk)).toBe('운동자')
  // '장' takes the place of the composed '자', and the insert below commits it. The field then holds
  // '운동장', and the laptop's '세' gives way to it on both sides.
  await input.send('Input.imeSetComposition', { text: '장', selectionStart: 1, selectionEnd: 1 })
  await input.send('Input.insertText', { text: '장' })
  await desk.page.keyboard.press('Escape')
  await expect.poll(() => Promise.all([tasks(desk.page), tasks(laptop.page)])).toEqual([['운동장'], ['운동장']])

  // The laptop writes while the server is out of its reach, and is killed; the desk goes on.
  await laptop.page.route(`${server.url}/**`, (route) => route.abort())
  // The route stops requests but not a WebSocket that is already open, so the server closes that
  // one itself.
  for (const { connection } of [...server.service.groups.values()][0]!.members) connection?.close(4000)
  await open(laptop.page, '[data-free-row="2"]').click()
  await laptop.page.keyboard.insertText('빨래')
  // A kill leaves no time to save, so the word must be on disk first. It cannot have reached the
  // server.
  await expect.poll(() => JSON.stringify(daysIn(folders[1].path))).toContain('빨래')
  await laptop.program.kill()
  // Another row than the laptop's, so the two changes do not compete and both must be there in the
  // end.
  await open(desk.page, '[data-free-row="4"]').click()
  await desk.page.keyboard.insertText('독서')
  // Closing sends what waits.
  await desk.program.end()
  // The blocked route belonged to the old page, so the new one reaches the server and can send
  // what was left on disk.
  laptop = await start(1)
  await expect.poll(() => tasks(laptop.page)).toEqual(['운동장', '빨래', '독서'])
  desk = await start(0)
  // Compares the whole days as stored, not just the words that the pages show.
  await expect.poll(() => daysIn(folders[0].path)).toEqual(daysIn(folders[1].path))

  await laptop.program.end()
  const third = await start(2)
  // Whatever planners the third computer has of its own are dropped, so that only the restored one
  // remains.
  const drop = plannersIn(folders[2].path).map((empty) => empty.id)
  expect(await third.ask('sync.restore', { code: recoveryCode, drop })).toEqual({ ok: true })
  await expect.poll(() => tasks(third.page)).toEqual(['운동장', '빨래', '독서'])

  const { id } = plannersIn(folders[2].path)[0]!
  // Made before the other is deleted, so that there is a planner to turn to.
  expect((await third.ask('book.create', { name: 'Next', start: '2026-01-01', cover: 1 })).ok).toBe(true)
  await third.ask('book.delete', { id })
  // The desk has the deleted planner open and runs in Korean, so the notice must appear there, in
  // these words.
  await desk.page
    .getByText(
      '다른 기기에서 지운 플래너라 다른 플래너를 펼쳤어요. 여기서 적은 글은 자동 백업의 ‘지운 플래너’에 있어요.',
    )
    .waitFor()
  await expect.poll(() => plannersIn(folders[0].path).map(({ name }) => name)).toEqual(['Next'])
  // The id is the same on every computer, so the one read from the third folder finds the copy in
  // the desk's backups.
  const kept = readdirSync(join(folders[0].path, 'backups'), { recursive: true })
    .map(String)
    .filter((name) => name.includes(id))
  expect(kept.map((name) => readFileSync(join(folders[0].path, 'backups', name), 'utf8')).join()).toContain('독서')
})

test('two write in one comment and one diary page at once, and every word of both is there', async () => {
  const server = await startSyncServer()
  const folders = [newDataFolder(), newDataFolder()] as const
  const started: SyncingProgram[] = []
  onTestFinished(async () => {
    await Promise.allSettled(started.map(({ program }) => program.end()))
    await Promise.all([server.close(), ...folders.map((folder) => folder.remove())])
  })
  // The index chooses the language: the first folder gets Korean, the second English.
  for (const [at, { path }] of folders.entries()) started.push(await startSyncing(path, server.url, at ? 'en' : 'ko'))
  const [desk, laptop] = started as [SyncingProgram, SyncingProgram]
  for (const { page } of started) await makeFirstPlanner(page)
  expect(await desk.ask('sync.create', { deviceName: '책상' })).toEqual({ ok: true })
  await desk.ask('sync.recovery.reveal')
  await pair(desk, laptop, 'code')
  const drop = ((await laptop.ask('sync.emptyBooks')).data as { id: string }[]).map(({ id }) => id)
  expect(await laptop.ask('sync.join.accept', { drop })).toEqual({ ok: true })
  await Promise.all([desk.viewWith(isInStep), laptop.viewWith(isInStep)])

  const korean = '오늘 저녁 일곱 시에 만나요.'
  const english = 'Dinner at seven tonight!'
  const input = await desk.page.context().newCDPSession(desk.page)
  const compose = async () => {
    for (const syllable of korean) {
      // As an input method does: the syllable shows half made first.
      const half = String.fromCharCode(syllable.charCodeAt(0) - ((syllable.charCodeAt(0) - 0xac00) % 28))
      // Spaces and the full stop are not composed, they are only inserted below.
      if (/[가-힣]/.test(syllable))
        for (const text of [half, syllable])
          await input.send('Input.imeSetComposition', { text, selectionStart: 1, selectionEnd: 1 })
      await input.send('Input.insertText', { text: syllable })
    }
  }
  // Opens the place on both pages before either writes. `written` gets the text back out of a
  // folder, so one routine serves the comment and the diary.
  const writeAtOnce = async (place: string, written: (folder: string) => unknown) => {
    for (const { page } of started) await open(page, place).click()
    // The delay spreads the 24 English characters over about a second, so they fall between the
    // syllables and do not land in one piece.
    await Promise.all([compose(), laptop.page.keyboard.type(english, { delay: 40 })])
    for (const { page } of started) await page.keyboard.press('Escape')
    // Sorted, because it is not fixed whose line comes first. Each text must still be whole, on a
    // line of its own.
    const linesIn = ({ path }: { path: string }) => String(written(path)).split('\n').filter(Boolean).toSorted()
    await expect
      .poll(() => folders.map(linesIn))
      .toEqual([
        [english, korean],
        [english, korean],
      ])
    // The sorted lines would hide a different order, so here the two stored texts must be equal as
    // they stand.
    expect(written(folders[0].path)).toBe(written(folders[1].path))
  }
  await writeAtOnce('[data-writing-place^="c|"]', (folder) => daysIn(folder).find(({ comment }) => comment)?.comment)

  const sheet = (await open(desk.page, '[data-page-kind]').boundingBox())!
  // The spot is given as a share of the sheet, so it does not depend on the size of the window. On
  // a sheet 1000 wide that begins at 100 it is x = 335.
  await desk.page.mouse.click(sheet.x + 0.235 * sheet.width, sheet.y + 0.075 * sheet.height, { button: 'right' })
  for (const name of [/^이 자리에 속지/, /^일기/]) await desk.page.getByRole('menuitem', { name }).click()
  await open(desk.page, '[data-diary-body]').waitFor()
  // The new diary page must have reached the laptop before the arrow key turns to it.
  await Promise.all([desk.viewWith(isInStep), laptop.viewWith(isInStep)])
  await laptop.page.keyboard.press('ArrowRight')
  // The diary is not among the days but in `ext`, two levels deep, and is known by its `k`.
  await writeAtOnce('[data-diary-body]', (folder) => {
    const { id } = plannersIn(folder)[0]!
    const { ext } = parseBookText(readFileSync(join(folder, 'books', `${id}.json`), 'utf8'))
    return Object.values(ext)
      .flatMap((records) => Object.values(records))
      .find(({ k }) => k === 'diary')?.text
  })
})
