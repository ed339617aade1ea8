// The services as the views use them, on the real host.
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { MIRROR_MSG, MIRROR_REQUEST } from '../../bridge/mirror-messages.ts'
import { closePlanner, settled, startTestHost, type TestHost, type TestHostOptions } from '../start/test-host.ts'

/**
 * The host of the running test, kept here so that afterEach can end it.
 */
let host: TestHost
/**
 * Call it once in a test: a second call would replace the host, and afterEach would end only the
 * later one. Warnings are silenced before the host starts, so those of its start are covered too.
 */
async function start(options?: TestHostOptions): Promise<TestHost> {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  host = await startTestHost(options)
  return host
}
// The host ends first, while console.warn is still silenced.
afterEach(async () => {
  await host.end()
  vi.restoreAllMocks()
})

/**
 * This must be the same string in a reminder's id and in the call of reminders.schedule, or
 * isReminderOf drops the record.
 */
const book = '0B1C2D3E-0000-4000-8000-00000000000A'

test('a view changes the shared state for all windows, but not what belongs to the host', async () => {
  const { planner, open, heard, root } = await start({ settings: { paletteEdge: 'left' } })
  const palette = await open('palette')
  planner.send('shared.set', { ext: { padBar: 'pad' } })
  // The kind in this patch is ignored and stays 'daily', while ext is merged key by key, so padBar
  // from the planner's patch survives beside hold.
  palette.send('shared.set', { kind: 'weekly', paletteCollapsed: true, ext: { hold: 1 } })
  expect(heard(planner, 'shared.onChange').at(-1)).toMatchObject({
    kind: 'daily',
    paletteEdge: 'left',
    paletteCollapsed: true,
    ext: { padBar: 'pad', hold: 1 },
  })
  // A busy machine takes longer to write the second change.
  await vi.waitFor(async () => {
    // A file that is not there yet, or not yet whole, throws here, and waitFor simply tries again.
    const stored = JSON.parse(await readFile(join(root, 'app-settings.json'), 'utf8'))
    expect(stored).toMatchObject({ paletteCollapsed: true })
  })
})

test('a message goes to the others, a command about sync only to the planner, an answer only to the window that asked', async () => {
  const { planner, open, heard } = await start()
  const [settings, palette] = [await open('settings'), await open('palette')]
  // The sender calls itself 'host', but the planner hears 'settings': the name comes from the
  // window and not from the message.
  settings.send('bus.post', { type: 'sync.recovery.reveal', rid: 'r1', from: 'host' })
  expect(heard(planner, 'bus.on')).toEqual([{ type: 'sync.recovery.reveal', rid: 'r1', from: 'settings' }])
  // The rid in the payload leads the answer back to the settings, which asked with 'r1'; the
  // palette hears nothing.
  planner.send('bus.post', { type: 'shell.result', payload: { rid: 'r1', result: { ok: true } } })
  expect([heard(settings, 'bus.on').length, heard(palette, 'bus.on').length]).toEqual([1, 0])

  // None of these may reach the planner from these windows, so its count stays at the one message
  // from above.
  for (const [window, type] of [
    [palette, 'sync.leave'],
    [palette, 'tour.start'],
    [palette, 'shell.sync'],
    [settings, 'window.closing'],
  ] as const)
    window.send('bus.post', { type })
  expect(heard(planner, 'bus.on')).toHaveLength(1)
  // With the question mark it is a different type and goes to both others: the planner rises from
  // one to two, and so do the settings, which already had the answer.
  palette.send('bus.post', { type: 'shell.sync?' })
  expect([heard(planner, 'bus.on').length, heard(settings, 'bus.on').length]).toEqual([2, 2])
})

test('a window that opens hears of the planner at once, however busy that one is, but nothing of one that has crashed', async () => {
  const { planner, open, heard } = await start()
  const palette = await open('palette')
  planner.startValues()
  const ask = () => palette.send('bus.post', { type: MIRROR_REQUEST })
  // Nothing is kept yet, so this first request has to go on to the planner.
  ask()
  expect(heard(planner, 'bus.on')).toEqual([{ type: MIRROR_REQUEST, from: 'palette' }])
  // The second payload changes only weekPages, so what is kept afterwards is ready: true with
  // weekPages: 2, and the second request gets that as one message.
  const said = [{ ready: true, weekPages: 1 }, { weekPages: 2 }]
  for (const payload of said) planner.send('bus.post', { type: MIRROR_MSG, payload })
  ask()
  expect(heard(palette, 'bus.on')).toEqual(
    [...said, { ready: true, weekPages: 2 }].map((payload) => ({ type: MIRROR_MSG, payload, from: 'main' })),
  )
  // Still one: the second request was answered without asking the planner.
  expect(heard(planner, 'bus.on')).toHaveLength(1)
  // A crash discards what was kept. The palette stays at three messages, and the request goes to
  // the planner again, its second.
  planner.emit('gone', { reason: 'crashed' })
  ask()
  expect([heard(palette, 'bus.on').length, heard(planner, 'bus.on').length]).toEqual([3, 2])
})

test('the planner saves before its window closes, and a hanging one closes after three seconds', async () => {
  const { planner, heard, clock } = await start()
  planner.close()
  // Closing again while the first close waits must not send a second window.closing.
  planner.close()
  expect(heard(planner, 'bus.on')).toEqual([{ type: 'window.closing', payload: undefined, from: 'host' }])
  expect(planner.destroyed()).toBe(false)
  // A page that is still saving gets more time; one that says nothing does not.
  clock.pass(2900)
  // This starts the three seconds anew. After the next 2900 ms, 5800 have passed in all but only
  // 2900 since this message, and the last 100 complete the wait.
  planner.send('window.saving')
  clock.pass(2900)
  expect(planner.destroyed()).toBe(false)
  clock.pass(100)
  await settled()
  expect(planner.destroyed()).toBe(true)
})

test('the settings close before the planner saves for the last time, and so do their forms', async () => {
  const { planner, open, heard } = await start()
  const settings = await open('settings')
  // What the settings send at their very end must reach the planner ahead of window.closing, or
  // its last save would come too early to hold it.
  settings.on('closed', () => settings.send('bus.post', { type: 'book.update' }))
  planner.close()
  await settled()
  expect(heard(planner, 'bus.on')).toMatchObject([{ type: 'book.update' }, { type: 'window.closing' }])
})

test('a saved text lies where the user wants it, whole, and can be shown there', async () => {
  const { planner, desktop, root } = await start()
  const elsewhere = await mkdtemp(join(tmpdir(), 'quillmoor-export-'))
  // The folder is made by the test and not by the test host, so the test removes it as well.
  onTestFinished(() => rm(elsewhere, { recursive: true }))
  const path = join(elsewhere, 'export.txt')
  desktop.answer('files.save', path)
  // Of the suggested name only the last part is used: '../../a/' is gone when the form opens.
  expect(await planner.call('shell.saveTextFile', '../../a/내 기록.txt', '하나', { kind: 'text' })).toMatchObject({
    ok: true,
  })
  expect(desktop.asked('files.save')[0]).toMatchObject([{ name: '내 기록.txt', title: '저장하기' }])
  expect(await readFile(path, 'utf8')).toBe('하나')
  // The first two are refused. The file just saved is shown although it lies outside the data
  // folder, and the folder within the data folder is opened.
  for (const shown of ['/etc/passwd', join(root, '..'), path, join(root, 'books')])
    planner.send('shell.revealPath', shown)
  await vi.waitFor(() => expect(desktop.asked('outside.openFile')).toEqual([[join(root, 'books')]]))
  expect(desktop.asked('outside.showFile')).toEqual([[path]])
  // The first answer names a folder that does not exist, so the form comes a second time; the null
  // then cancels it.
  const typed = [join(elsewhere, 'nowhere', 'mine.json'), null]
  desktop.answer('files.save', () => typed.shift())
  expect(await planner.call('shell.saveTextFile', 'a', 'b')).toEqual({ ok: false, canceled: true })
  // The place that was typed is there to be mended.
  const problem = expect.stringContaining('그 폴더를 찾지 못했어요')
  expect(desktop.asked('files.save').at(-1)).toMatchObject([
    { name: 'mine.json', folder: join(elsewhere, 'nowhere'), problem },
  ])

  // A backup is looked for where the last one went, and so it begins there.
  desktop.answer('files.save', join(elsewhere, 'mine.json'))
  // Saved twice, since only the second form can show where the first save went.
  for (let times = 0; times < 2; times++) await planner.call('shell.saveTextFile', 'a', 'b')
  expect(desktop.asked('files.save').at(-1)).toMatchObject([{ folder: elsewhere }])
})

test('the place for a backup is asked for once nobody writes in another window, and a second start takes them no keys', async () => {
  const { planner, desktop, open, heard, clock, startAgain } = await start()
  const settings = await open('settings')
  desktop.answer('files.save', null)
  planner.listen('window.onAskWriting')
  // Brings the planner to the front, starts the act and answers whether somebody writes there. A
  // null means that the page never answers, so a second passes instead. The act is awaited last,
  // because it cannot finish before the answer.
  const writesInPlanner = async (answer: boolean | null, act: () => Promise<unknown>) => {
    planner.focus()
    const acted = act()
    await settled()
    if (answer === null) clock.pass(1000)
    else planner.send('window.answerWriting', answer)
    await settled()
    return acted
  }
  const save = () => settings.call('shell.saveTextFile', 'a', 'b')
  await writesInPlanner(false, save)
  expect(desktop.asked('files.save')).toHaveLength(1)
  // A page that is too busy to answer may be taking letters.
  for (const opens of [true, false]) {
    // Not awaited yet: the save hangs on the notice in the planner, which is taken only below.
    const saved = writesInPlanner(null, save)
    await vi.waitFor(() => expect(heard(planner, 'window.onReady').at(-1)).toHaveLength(1))
    const [ready] = heard(planner, 'window.onReady').at(-1) as { id: string }[]
    planner.send('window.takeReady', ready!.id, opens)
    expect(await saved).toEqual({ ok: false, canceled: true })
    // Two in both rounds. Taking the notice with true opens the second form, which is cancelled;
    // putting it away with false opens none and also counts as cancelled.
    expect(desktop.asked('files.save')).toHaveLength(2)
  }

  settings.listen('window.onAskWriting')
  // Where somebody writes in the settings they keep the focus; otherwise the second start brings
  // the planner forward.
  for (const writes of [true, false]) {
    settings.focus()
    await startAgain()
    settings.send('window.answerWriting', writes)
    await settled()
    expect(desktop.windows.focused()).toBe(writes ? settings : planner)
  }
})

test('chosen photos are read piece by piece; one that is too large is named, and no other file can be asked for', async () => {
  const { planner, desktop, root } = await start()
  await writeFile(join(root, 'a.JPG'), 'jpeg')
  await writeFile(join(root, 'big.png'), new Uint8Array(41 * 2 ** 20))
  // The folder and the missing file vanish from the result without a word. The large picture stays
  // in it with its name, but without an id to read it by.
  desktop.answer(
    'files.open',
    ['a.JPG', 'books', 'missing.png', 'big.png'].map((name) => join(root, name)),
  )
  expect(await planner.call('shell.pickImageFiles', true)).toEqual([
    { id: 0, name: 'a.JPG', mime: 'image/jpeg', size: 4 },
    { id: null, name: 'big.png', mime: 'image/png', size: 41 * 2 ** 20 },
  ])
  // Reading starts at byte 1 of 'jpeg', which leaves 'peg'. No picture was given the id 1, so the
  // next call gets null.
  expect(await planner.call('shell.readPickedImage', 0, 1)).toEqual(new Uint8Array(Buffer.from('peg')))
  expect(await planner.call('shell.readPickedImage', 1, 0)).toBeNull()
})

test('a copied secret leaves the clipboard again, unless something else was copied', async () => {
  const { planner, clock, desktop } = await start()
  expect(await planner.call('shell.copySecret', '', 1)).toBe(false)
  await planner.call('shell.copySecret', 'secret', 1)
  // Asked for with 1, the secret stays for 5000 ms: it is still there after 4999 and gone one
  // later.
  clock.pass(4999)
  expect(await desktop.clipboard.readText()).toBe('secret')
  clock.pass(1)
  await settled()
  expect(await desktop.clipboard.readText()).toBe('')
  await planner.call('shell.copySecret', 'secret')
  // The clipboard no longer holds the secret when its time is up, so the note must not be wiped.
  await desktop.clipboard.writeText('note')
  clock.pass(60_000)
  await settled()
  expect(await desktop.clipboard.readText()).toBe('note')
})

test('a copied secret leaves the clipboard before the planner window goes', async () => {
  const { planner, desktop } = await start()
  await planner.call('shell.copySecret', 'secret')
  // The clock is not moved here, so it is the closing and not the timer that empties the
  // clipboard.
  closePlanner(planner)
  await expect.poll(() => desktop.clipboard.readText()).toBe('')
})

/**
 * Builds a record that isReminderOf accepts, as long as the task is a short hexadecimal text;
 * `more` can spoil single fields. The time has no zone and is read as local time.
 */
const reminder = (task: string, at: string, more = {}) => ({
  id: `rm.${book}.${task}`,
  at: new Date(at).getTime(),
  title: `할 일 ${task}`,
  body: '3월 1일 할 일',
  book,
  day: '2026-03-01',
  task,
  sig: at,
  ...more,
})

test('a reminder rings once: at its time, or late when the computer slept or nothing ran', async () => {
  const { planner, clock, desktop, heard } = await start()
  const rung = () => desktop.asked('notify').map(([notification]) => (notification as { title: string }).title)
  // The id goes on with '../x' after the book, which the pattern for ids refuses. Otherwise it
  // would ring within the ten minutes below.
  const bad = reminder('D', '2026-03-01T09:01:00', { id: `rm.${book}.../x` })
  await planner.call('reminders.schedule', book, [
    reminder('A', '2026-03-01T09:10:00'),
    reminder('B', '2026-03-01T10:00:00'),
    reminder('C', '2026-03-01T08:59:00'),
    bad,
  ])
  expect(rung()).toEqual(['할 일 C'])
  clock.pass(10 * 60_000)
  // This list was on its way when the first one rang.
  await planner.call('reminders.schedule', book, [
    reminder('A', '2026-03-01T09:10:00'),
    reminder('B', '2026-03-01T10:00:00'),
  ])
  expect(rung()).toEqual(['할 일 C', '할 일 A'])
  // After waking, the planner sends a list without what fell due meanwhile.
  clock.sleep(3 * 3_600_000)
  // B is due but not on this list. It rings only because due reminders are rung before the list is
  // applied, which would drop it.
  await planner.call('reminders.schedule', book, [])
  expect(rung()).toEqual(['할 일 C', '할 일 A', '할 일 B'])

  planner.minimize()
  // The click carries only the id; book and day come from the record kept when B rang.
  desktop.emit('notificationClicked', { id: `rm.${book}.B` })
  expect([planner.state().minimized, heard(planner, 'reminders.onOpen')]).toEqual([
    false,
    [{ book, day: '2026-03-01' }],
  ])
})

test('a reminder that the system has no way to show stands in the planner window until it is read', async () => {
  const { planner, desktop, heard } = await start()
  // With false from the desktop, ring falls back to a notice in the planner window.
  desktop.answer('notify', false)
  await planner.call('reminders.schedule', book, [reminder('A', '2026-03-01T08:59:00')])
  const notices = () => heard(planner, 'window.onReady').at(-1) as { id: string; text: string; button: string }[]
  await vi.waitFor(() => expect(notices()).toHaveLength(1))
  // The id is made by the host, so it is split off and only the rest is compared.
  const [{ id, ...said }] = notices() as [{ id: string; text: string; button: string }]
  expect(said).toEqual({ text: '미리 알림 · 할 일 A · 3월 1일 할 일', button: '열기' })
  planner.send('window.takeReady', id, true)
  await vi.waitFor(() => expect(heard(planner, 'reminders.onOpen')).toEqual([{ book, day: '2026-03-01' }]))
  expect(notices()).toEqual([])
})

test('the language is chosen from outside, then by the user, then by the system', async () => {
  const { planner } = await start({ settings: { language: 'en' }, facts: { languages: ['fr-FR', 'ko-KR'] } })
  expect(await planner.call('language.get')).toEqual({ choice: 'en', shown: 'en', system: ['fr-FR', 'ko-KR'] })
  expect(planner.options.view.query).toEqual({ lang: 'en' })
  await planner.call('language.set', 'system')
  expect(await planner.call('language.get')).toMatchObject({ choice: 'system', shown: 'en' })
})

test('the menu of a field on the paper also aligns it', async () => {
  const { planner, desktop, heard } = await start()
  planner.send('paper.editAlign', 'c')
  // The number of rows tells the two menus apart: ten with the rows for aligning, another number
  // without them. A new row in the menu changes this number too.
  desktop.answer('popup', (rows: unknown[]) => (rows.length === 10 ? 'align.r' : 'cut'))
  planner.emit('menuAsked', { at: { x: 1, y: 2 }, editable: true, selection: 'x' })
  await settled()
  expect(heard(planner, 'paper.onAlign')).toEqual(['r'])
  // Once no field can be aligned, the same click gets the shorter menu, and 'cut' is chosen.
  planner.send('paper.editAlign', null)
  planner.emit('menuAsked', { at: { x: 1, y: 2 }, editable: true, selection: 'x' })
  await settled()
  expect(desktop.asked('edit')).toEqual([['cut']])
})

test('links that the program was started with wait for the planner', async () => {
  const link = `quillmoor://plan/${'a'.repeat(22)}`
  const { planner, heard, startAgain } = await start({ args: [link] })
  expect(heard(planner, 'addLinks.on')).toEqual([])
  // The link from the start is held until the planner listens; the one from the second start comes
  // after it.
  planner.listen('addLinks.on')
  await startAgain(`${link}/return`)
  expect(heard(planner, 'addLinks.on')).toEqual([link, `${link}/return`])
})
