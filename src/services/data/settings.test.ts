/*
 * Checks the app settings, the undo journal and the sync settings on real files, once for each
 * host's own file access. Each test gets an empty temporary folder and its own PendingWork, puts
 * text there directly or through the class, and compares the class's answers or the bytes on the
 * disk. Some writes are not awaited, which shows that later reads, or pending.idle(), wait for
 * them.
 */
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { AppSettings } from './app-settings.ts'
import { findFault } from './faults.ts'
import type { DataFiles } from './files.ts'
import { hostsFiles } from './testing.ts'
import { PendingWork } from './pending.ts'
import { SyncSettingsFile } from './sync.ts'
import { UndoJournal } from './undo-journal.ts'

/**
 * Upper case here but lower case in the records below: a journal belongs to its planner whatever
 * the case of the id.
 */
const id = '0B1C2D3E-0000-4000-8000-00000000000A'

describe.each(hostsFiles)('on the files of the %s', (_, open) => {
  let files: DataFiles
  let pending: PendingWork

  beforeEach(async () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    files = open(await mkdtemp(join(tmpdir(), 'settings-')))
    pending = new PendingWork()
  })
  afterEach(async () => {
    vi.restoreAllMocks()
    await rm(files.fullPath(''), { recursive: true, force: true })
  })

  test('settings keep what other versions wrote, and a removed key goes', async () => {
    const path = files.fullPath('app-settings.json')
    await writeFile(path, '{"later":{"x":1},"language":"en"}')
    const settings = await AppSettings.load(files, pending)
    void settings.set({ language: undefined })
    void settings.set({ onboardingDone: true })
    await pending.idle()
    expect(await readFile(path, 'utf8')).toBe('{\n  "later": {\n    "x": 1\n  },\n  "onboardingDone": true\n}')
  })

  test.each(['[1]', '{"language":'])(
    'settings that read %s are never replaced, but hold for this run',
    async (text) => {
      const path = files.fullPath('app-settings.json')
      await writeFile(path, text)
      const settings = await AppSettings.load(files, pending)
      await settings.set({ language: 'ko' })
      expect([settings.canWrite, settings.get('language'), await readFile(path, 'utf8')]).toEqual([false, 'ko', text])
    },
  )

  test('of settings that were cut off the whole lines still hold, and they are kept again once a person asks for it', async () => {
    const path = files.fullPath('app-settings.json')
    const whole = JSON.stringify({ screenLock: true, later: { x: 1 }, language: 'en', paletteEdge: 'left' }, null, 2)
    // The cut falls inside the last value: the text ends in "paletteEdge": "l, and only the lines
    // before that are whole.
    const cut = whole.slice(0, -6)
    await writeFile(path, cut)
    const settings = await AppSettings.load(files, pending)
    await settings.set({ language: 'ko' })
    // Months count from zero, so the 2 is March, and the copy of the damaged file is named
    // 20260301-090000 after this local time.
    await settings.startAnew(() => new Date(2026, 2, 1, 9))
    // Of the cut text, only settings that stand whole on one line come back: later spans three
    // lines, and paletteEdge was cut. The ko set before the new start is kept.
    expect(JSON.parse(await readFile(path, 'utf8'))).toEqual({ screenLock: true, language: 'ko' })
    expect(await readFile(`${path}.unreadable-20260301-090000.json`, 'utf8')).toBe(cut)
    expect([settings.canWrite, await settings.set({ language: 'en' })]).toEqual([true, true])
  })

  test('an undo journal belongs to its planner and is read after the writes before it', async () => {
    const journal = new UndoJournal(files, pending, async (...question) => findFault(...question))
    const record = (entries: unknown) => JSON.stringify({ v: 1, book: id.toLowerCase(), entries })
    // The write joins the queue before its first wait, so the read on the next line waits for it
    // and finds the new record.
    const written = journal.write(id, record([1]))
    expect(await journal.read(id)).toBe(record([1]))
    await written
    await expect(journal.write(id, '{')).rejects.toThrow('undo record is not JSON')
    await expect(journal.write(id, record({}))).rejects.toThrow('not an undo record of this planner')
    // One byte more than 16 MiB, since a space takes one byte in UTF-8. It is refused before the
    // write joins the queue.
    await expect(journal.write(id, ' '.repeat(16777217))).rejects.toThrow('undo record too big')
    await expect(journal.read('library')).rejects.toThrow('invalid book id: library')
    expect(await journal.read(id)).toBe(record([1]))
    await journal.remove(id)
    await journal.remove(id)
    expect(await journal.read(id)).toBe(null)
  })

  test('the settings of synchronising are JSON or nothing', async () => {
    const settings = new SyncSettingsFile(files, pending)
    await files.writeAtomic('sync-settings.json', '{"on":')
    expect(await settings.read()).toBe(null)
    void settings.write('{"on":true}')
    // JSON.parse throws before this write joins the queue, so the text written just before it
    // stays.
    await expect(settings.write('{')).rejects.toThrow()
    expect(await settings.read()).toBe('{"on":true}')
  })
})
