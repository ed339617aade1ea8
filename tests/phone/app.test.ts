// A person uses the phone app: the real build, with the stand-in as its shell.
import { cpSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { PDFDocument } from '@cantoo/pdf-lib'
import type { Browser, Page } from 'playwright'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import { DAY_MS } from '../../src/core/base/waits.ts'
import { addDaysToKey } from '../../src/core/calendar/day-key.ts'
import type { PairFlow } from '../../src/core/sync/view.ts'
import { bookPath } from '../../src/services/data/names.ts'
import { startSyncServer } from '../sync-server/listen.ts'
import { startSyncing } from '../syncing-program.ts'
import { pointOf } from '../touch.ts'
import { shellFiles } from './files.ts'
import { APP_ORIGIN } from './stand-in.ts'
import { BOOK, launchBrowser, openPhone, type Phone, today, usedPlanner } from './testing.ts'

/**
 * One browser serves the whole file, and each test opens its own phone on it, so tests share the
 * process but not a planner. The `void` makes the hook resolve to nothing, because vitest would
 * take a function returned from `beforeAll` as a teardown.
 */
let browser: Browser
beforeAll(async () => void (browser = await launchBrowser()))
afterAll(() => browser.close())

/**
 * Must be called inside a running test, because `onTestFinished` belongs to the current one. The
 * cleanup is registered before the planner is handed over, so the phone is ended even when a later
 * step throws. `phone.end` is passed on its own, so it has to work without its `this`.
 */
async function usedPhone(options?: Parameters<typeof openPhone>[1]): Promise<Phone> {
  const phone = await openPhone(browser, options)
  onTestFinished(phone.end)
  phone.give(usedPlanner())
  return phone
}

type App = Awaited<ReturnType<Phone['open']>>

/**
 * This is a single reading of the first match, not a wait for a certain day. Callers therefore
 * poll it until the expected key appears.
 */
const shownDay = (page: Page) => page.locator('[data-page] [data-daily-day]').first().getAttribute('data-daily-day')
/**
 * The kind may sit on the page element itself or on something inside it, hence the two selectors.
 * `attached` asks only that the element exists, not that it is visible.
 */
const shows = (page: Page, kind: string) =>
  page.waitForSelector(`[data-page] [data-page-kind="${kind}"], [data-page][data-page-kind="${kind}"]`, {
    state: 'attached',
  })
/**
 * Waits until the viewport is in the given view and its stage has lost the motion mark. Steps that
 * tap or press keys call it first, so that they don't act in the middle of a transition.
 */
const rests = (page: Page, view: string) =>
  page.waitForSelector(`.ph-viewport[data-view="${view}"] .ph-stage:not([data-in-motion])`, { state: 'attached' })
/**
 * Reads the stored planner rather than the screen, so an assertion on it proves that a save
 * happened. It presumes that the planner has an entry for today.
 */
const tasksIn = (phone: Phone) => phone.planner().days[today]!.tasks.map(({ text }) => text)

/**
 * Has to start from the resting page view. It ends in the write view with free row 3 tapped and
 * the keyboard bar up, so whatever the caller types next goes into that row.
 */
async function beginTask({ page, tap }: App): Promise<void> {
  await rests(page, 'page')
  await tap('[data-tap="write"]')
  await rests(page, 'write')
  await tap(page.locator('[data-page] [data-free-row="3"]'))
  await page.waitForSelector('.ph-kbar')
}

async function openPane(page: Page, pane: string): Promise<void> {
  await rests(page, 'page')
  await page.keyboard.press('Control+,')
  await page.locator(`[data-settings-row="${pane}"]`).click()
}

test('what is being typed outlasts a pause and a kill, in the language of the device', async () => {
  const phone = await usedPhone({ locale: 'ko-KR' })
  const app = await phone.open()
  await beginTask(app)
  await app.page.keyboard.type('편')
  // The first syllable was typed and committed; this one is left as an open composition that
  // nothing confirms. The pause must save both, so the stored task reads '편지' and not just '편'.
  await app.session.send('Input.imeSetComposition', { text: '지', selectionStart: 1, selectionEnd: 1 })
  await phone.pause()
  await expect.poll(() => tasksIn(phone)).toEqual(['Water the ferns', '편지'])
  expect(phone.asked('SplashScreen.hide')).toHaveLength(1)
  await phone.kill()

  const { page } = await phone.open()
  await page.locator('[data-page]').getByText('편지').waitFor({ state: 'attached' })
  expect(await page.getAttribute('html', 'lang')).toBe('ko')
  // The app has been started twice by now, yet there is one backup folder, named after today.
  expect(phone.names(join(phone.folder, 'backups'))).toEqual([today])
  expect(phone.asked('CapacitorHttp.request').concat(phone.asked('QuillmoorNative.fetchNews'))).toEqual([])
  expect(phone.complaints).toEqual([])
})

test('an app that was away overnight shows the new day when it comes back, but not over what is being written', async () => {
  const phone = await usedPhone()
  const app = await phone.open()
  await rests(app.page, 'page')
  const [tomorrow, noon] = [addDaysToKey(today, 1), Date.now()]
  // `nights` counts from the fixed start moment, not from the previous sleep: `sleep(1)` followed
  // by `sleep(2)` ends two days after the start, not three. The clock moves between pause and
  // resume, so the app meets the new time only on its return.
  const sleep = async (nights: number) => {
    await phone.pause()
    await app.page.clock.setFixedTime(noon + nights * DAY_MS)
    await phone.resume()
  }
  phone.lock()
  await sleep(1)
  // The first night passes while the phone is locked, and the new day is looked for only after the
  // lock is lifted.
  phone.setLock({ locked: false })
  await expect.poll(() => shownDay(app.page)).toBe(tomorrow)
  await beginTask(app)
  await app.page.keyboard.type('Post')
  // The clock now stands at today + 2 while the task is being written on today + 1. The rest of
  // the text must still join the same task, so 'Post office' is expected whole under `tomorrow`.
  await sleep(2)
  await app.page.keyboard.type(' office')
  await phone.pause()
  await expect.poll(() => phone.planner().days[tomorrow]?.tasks).toMatchObject([{ text: 'Post office' }])
  expect(phone.complaints).toEqual([])
})

test('a shell with nothing but its facts and files is enough, and a full disk is said', async () => {
  // Only the call names of `shellFiles` matter here. Every shell call outside this list is
  // reported as absent, `appendText` included, and the app has to manage without it.
  const needed = ['info', ...Object.keys(shellFiles('')).filter((call) => call !== 'appendText')]
  const phone = await usedPhone({ has: (name) => needed.some((call) => name === `QuillmoorNative.${call}`) })
  const app = await phone.open()
  await beginTask(app)
  // The hook runs ahead of a shell call, and throwing from it makes that call fail. Only the write
  // of this one planner file is refused; other writes go through.
  phone.before = ({ name, options }) => {
    if (name === 'QuillmoorNative.writeAtomic' && options.path === bookPath(BOOK))
      throw Object.assign(new Error('No space left on device'), { code: 'ENOSPC' })
  }
  await app.page.keyboard.type('Post')
  await app.page.getByText('the disk is full').waitFor()
  expect(tasksIn(phone)).toEqual(['Water the ferns'])
  // Nothing is typed again after the disk has room. The pause alone must bring the unsaved 'Post'
  // to the file, which shows that the app kept it through the failed write.
  phone.before = undefined
  await phone.pause()
  await expect.poll(() => tasksIn(phone)).toEqual(['Water the ferns', 'Post'])
  expect(phone.complaints).toEqual([])
})

test('without the facts of its shell the app says that it could not start, and writes nowhere', async () => {
  const phone = await usedPhone({ has: (name) => name !== 'QuillmoorNative.info' })
  const { page } = await phone.open()
  await page.waitForSelector('.start-failure')
  await expect.poll(() => phone.asked('SplashScreen.hide')).toHaveLength(1)
  // A failed start must not fall back to the browser's own storage, so no database may exist for
  // this origin.
  expect(await page.evaluate(() => indexedDB.databases())).toEqual([])
})

test('back closes one thing at a time, and the system moves the form', async () => {
  const phone = await usedPhone()
  const { page, tap } = await phone.open()
  await rests(page, 'page')
  const barTop = async () => (await page.locator('.ph-bookchip').boundingBox())!.y
  await expect.poll(barTop).toBeGreaterThanOrEqual(24)
  // Only `top` is a usable inset here; a word and a negative number come with it. The bar must
  // still move down to at least 90.
  await phone.send('QuillmoorChrome.safeArea', { top: 90, left: 'wide', bottom: -3 })
  await expect.poll(barTop).toBeGreaterThanOrEqual(90)
  await phone.send('QuillmoorChrome.appearanceChange', { dark: true, fontScale: 1.3 })
  await page.waitForSelector('html[data-theme="dark"]')

  const kind = page.locator('[data-tour="chrome.kind"] [role="radio"]').nth(1)
  // The handle refers to the live array in the page, so `jsonValue` also sees what the listeners
  // push later. The expected `[true, false]` means that the button is marked as pressed at
  // pointerdown and already released at pointerup.
  const presses = await kind.evaluateHandle((button) => {
    const seen: boolean[] = []
    for (const event of ['pointerdown', 'pointerup'])
      button.addEventListener(event, () => seen.push(button.hasAttribute('data-pressed')))
    return seen
  })
  await tap(kind)
  await expect.poll(() => presses.jsonValue()).toEqual([true, false])
  await expect.poll(() => phone.asked('QuillmoorHaptics.perform')).not.toEqual([])
  await shows(page, 'weekly')
  // Exact equality also rules out repeated calls: one for the daily page at the start and one for
  // the weekly page after the tap.
  await expect.poll(() => phone.asked('QuillmoorChrome.orientation')).toEqual([{ kind: 'daily' }, { kind: 'weekly' }])
  await phone.send('App.backButton')
  await shows(page, 'daily')

  await rests(page, 'page')
  await tap('[data-tap="write"]')
  await rests(page, 'write')
  // Settings now lie over the write view, which sets up three presses of back: the first closes
  // the settings, the second leaves writing, and only the third minimizes the app.
  await page.keyboard.press('Control+,')
  await pointOf(page, '[data-settings-row]')
  await phone.send('App.backButton')
  await page.waitForSelector('[data-settings-row]', { state: 'detached' })
  await rests(page, 'write')
  await phone.send('App.backButton')
  await rests(page, 'page')
  // Checked before the third press, so that a minimize caused by one of the earlier presses can't
  // pass for the right one.
  expect(phone.asked('App.minimizeApp')).toEqual([])
  await phone.send('App.backButton')
  await expect.poll(() => phone.asked('App.minimizeApp')).toHaveLength(1)
  expect(phone.complaints).toEqual([])
})

test('links and the tap on a reminder open their page, also from a cold start behind the lock', async () => {
  const phone = await usedPhone()
  phone.lock()
  const first = await phone.open('quillmoor://week')
  await first.page.locator('[data-lock-cover] button').click()
  await shows(first.page, 'weekly')
  await phone.send('App.appUrlOpen', { url: 'quillmoor://home' })
  await expect.poll(() => phone.asked('QuillmoorChrome.orientation').at(-1)).toEqual({ kind: 'monthly' })
  // Waits until the page kind is on disk, because the kill that follows would otherwise race with
  // the save.
  await expect.poll(() => JSON.parse(phone.read('app-settings.json')).pageKind).toBe('monthly')
  await phone.kill()

  const notification = { extra: { book: BOOK, day: addDaysToKey(today, 3) } }
  // Sent after the kill and before the next open, so no app is running to hear it. The tap must
  // still decide which day the fresh start shows, here today + 3.
  await phone.send('LocalNotifications.localNotificationActionPerformed', { actionId: 'tap', notification })
  const { page } = await phone.open()
  await expect.poll(() => shownDay(page)).toBe(notification.extra.day)
  await phone.send('App.appUrlOpen', { url: 'quillmoor://today' })
  await expect.poll(() => shownDay(page)).toBe(today)
  await phone.send('App.appUrlOpen', { url: 'quillmoor://memo/new' })
  await page.waitForSelector('.tp-sheet textarea')
  expect(phone.complaints).toEqual([])
})

test('a damaged planner is copied aside and comes back from its backup, and an export goes to the share sheet', async () => {
  const phone = await usedPhone({ locale: 'ko-KR' })
  // The good planner and library are copied into the backup folder before the planner is
  // overwritten with text that is not valid JSON. In the other order the backup would hold the
  // damage too.
  phone.write(`backups/2020-01-01/${bookPath(BOOK)}`, phone.read(bookPath(BOOK)))
  phone.write('backups/2020-01-01/library.json', phone.read('library.json'))
  phone.write(bookPath(BOOK), '{"days": secret')
  const { page } = await phone.open()
  await page.getByRole('button', { name: '자동 백업 보기' }).click()
  const backup = page.locator('.da-backup').last()
  // Waits until the whole row lies above the lower edge of the window before clicking it.
  await expect.poll(() => backup.evaluate((row) => row.getBoundingClientRect().bottom < innerHeight)).toBe(true)
  await backup.click()
  await page.getByRole('button', { name: '새 플래너로 가져오기' }).click()
  await page.locator('[data-page]').getByText('Water the ferns').waitFor({ state: 'attached' })
  await page.getByRole('button', { name: /내보내기/ }).click()

  await expect.poll(() => phone.asked('Share.share')).toHaveLength(1)
  expect(readFileSync(new URL(phone.asked('Share.share')[0]!.files[0]), 'utf8')).toContain('Water the ferns')
  const copy = phone.names(join(phone.folder, 'books')).find((name) => name.includes('.unreadable-'))
  // The damaged text must be found twice, in its original place and in the copy set aside, so the
  // import has not overwritten the old file.
  expect([phone.read(bookPath(BOOK)), phone.read(`books/${copy}`)]).toEqual(Array(2).fill('{"days": secret'))
  // Complaints are allowed in this test, but they may not quote the contents of the damaged file.
  expect(phone.complaints.join()).not.toContain('secret')
})

test('the lock ends a scan; the next one pairs with a desktop, and the secrets stay out of the folder', async () => {
  const server = await startSyncServer()
  const desktopFolder = mkdtempSync(join(tmpdir(), 'quillmoor-beside-phone-'))
  const phone = await usedPhone({ syncServer: server.url })
  // The phone's files are the desktop's as well.
  cpSync(phone.folder, desktopFolder, { recursive: true, filter: (path) => !path.endsWith('app-settings.json') })
  const desktop = await startSyncing(desktopFolder, server.url, 'en')
  // The desktop program is ended before the server it syncs with, and its folder is removed last,
  // when nothing uses it any more.
  onTestFinished(async () => {
    await desktop.program.end()
    await server.close()
    rmSync(desktopFolder, { recursive: true, force: true })
  })
  const { page } = await phone.open()
  await openPane(page, 'sync')
  await page.getByText('Join Another Device').click()
  // Resolves only when the page carries the camera class and the scanner is live, so that the lock
  // or a barcode sent next meets a running scan.
  async function scan(): Promise<void> {
    await page.getByRole('button', { name: 'Turn On Camera' }).click()
    await page.waitForSelector('html.qm-camera .sy-scanner.live')
  }

  await scan()
  phone.lock()
  await page.waitForSelector('html:not(.qm-camera) [data-lock-cover]')
  await page.waitForSelector('.sy-scanner', { state: 'detached' })
  // The scanner leaving the page is not enough; the shell itself must have stopped scanning as
  // well.
  await expect.poll(() => phone.state.scanning).toBe(false)
  await page.locator('[data-lock-cover] button').click()
  await page.waitForSelector('[data-lock-cover]', { state: 'detached' })

  await scan()
  await desktop.ask('sync.create', { deviceName: 'Desk' })
  await desktop.ask('sync.recovery.reveal')
  await desktop.ask('sync.pair.start', { mode: 'qr' })
  const { qrText } = (await desktop.viewWith(({ flow }) => flow?.stage === 'waiting')).flow as PairFlow
  // The first barcode has no value and the second is unrelated text. The scan has to pass over
  // both and take the third.
  await phone.send('BarcodeScanner.barcodesScanned', { barcodes: [{}, { rawValue: 'a menu' }, { rawValue: qrText }] })
  await desktop.viewWith(({ flow }) => flow?.stage === 'request')
  // The digits are read from the phone's screen and handed to the desktop, so approval works only
  // if both sides belong to the same request, which the line above waits for.
  await desktop.ask('sync.pair.approve', { digits: await page.textContent('.sy-digits') })
  await page.getByRole('button', { name: 'Merge and Start' }).click()
  await expect.poll(() => phone.asked('QuillmoorSync.writeCredentials'), { timeout: 120_000 }).not.toEqual([])
  const { token, key } = JSON.parse(phone.asked('QuillmoorSync.writeCredentials')[0]!.text)
  // Searches the recorded arguments of all file calls, not just the final files, so a secret that
  // was written and later deleted would be found too.
  const inFolder = JSON.stringify(phone.calls.filter(({ name }) => name.startsWith('QuillmoorNative.')))
  expect([inFolder.includes(token), inFolder.includes(key), phone.state.scanning]).toEqual([false, false, false])
  // The browser logs every refusal of the server, also those that belong to pairing.
  expect(phone.complaints.filter((text) => !text.startsWith('Failed to load resource'))).toEqual([])
})

test('the print dialog gets the sheets and nothing else of the page', async () => {
  const phone = await usedPhone({ locale: 'ko-KR' })
  const { page } = await phone.open()
  await openPane(page, 'pdf')
  let onPaper: string[] = []
  let sheets = 0
  // The page is measured at the moment of the print call, because the print root is removed
  // afterwards. Print media is emulated just long enough to see which direct children of the body
  // remain visible, then reset before the call goes on.
  phone.before = async ({ name }) => {
    if (name !== 'QuillmoorPrint.print') return
    await page.emulateMedia({ media: 'print' })
    onPaper = await page
      .locator('body > *')
      .evaluateAll((all) => all.filter((part) => part.checkVisibility()).map(({ id }) => id))
    sheets = await page.locator('[data-print-sheet]').count()
    await page.emulateMedia({ media: null })
  }
  await page.locator('[data-pdf-form] button').last().click()
  const printed = join(phone.deviceFolder, 'printed')
  await expect.poll(() => phone.names(printed), { timeout: 120_000 }).toHaveLength(1)
  await page.waitForSelector('#qm-print-root', { state: 'detached' })
  const pdf = await PDFDocument.load(readFileSync(join(printed, phone.names(printed)[0]!)))
  // The print root must be the only visible part, and the PDF must have as many pages as there
  // were sheets in the document.
  expect([onPaper, pdf.getPageCount()]).toEqual([['qm-print-root'], sheets])
  expect(pdf.getTitle()).toContain('My days')
  // The planner's name belongs in the PDF's title but may not stay behind as the title of the
  // page.
  expect(await page.title()).not.toContain('My days')
  expect(phone.complaints).toEqual([])
})

test('the update page runs its script under its own policy', async () => {
  const phone = await usedPhone()
  // A bare page in the phone's context is used instead of `phone.open`, so the update page is
  // loaded directly by its address.
  const page = await phone.context.newPage()
  await page.goto(`${APP_ORIGIN}/webview-update.html?chrome=119&android=9`)
  expect(await page.textContent('#old-facts')).toBe('이 기기: WebView 119 · Android 9 — 필요한 WebView: 120 이상')
  expect(await page.locator('#old-buttons a').first().getAttribute('id')).toBe('btn-chrome')
  // Without the query there are no versions to report, so the page must show its `#failed` part in
  // place of `#old`.
  await page.goto(`${APP_ORIGIN}/webview-update.html`)
  expect([await page.isVisible('#old'), await page.isVisible('#failed')]).toEqual([false, true])
  expect(await page.getAttribute('#mail', 'href')).toMatch(/^mailto:.*English$/)
  expect(phone.complaints).toEqual([])
})
