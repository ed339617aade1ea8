/*
 * Checks two small stores of the data folder on a real disk: the group's credentials in SyncFiles
 * and the unsaved pad texts in DeskDrafts. Each test gets a fresh temporary folder and its own
 * PendingWork, which is also how a test learns that a write has ended. A second object on the same
 * path shows what really reached the file.
 */
import { mkdtemp, readFile, rm, stat } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createHandClock } from '../../services/clock.ts'
import { PendingWork } from '../../services/data/pending.ts'
import { DeskDrafts, readDeskDrafts } from './desk-drafts.ts'
import { DataFolder } from './folder.ts'
import { SyncFiles } from './sync-files.ts'

let folder: DataFolder
let pending: PendingWork

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  folder = new DataFolder(await mkdtemp(join(tmpdir(), 'settings-')))
  pending = new PendingWork()
})
afterEach(async () => {
  vi.restoreAllMocks()
  await rm(folder.root, { recursive: true, force: true })
})

const credentials = { gid: 'group-0001', deviceId: 'device-01', token: 'token~token', key: 'secret_key' }
/**
 * Hex can be turned back, yet the key does not appear in it as written, which the search in the
 * file needs. Seal never gives null here, so secure is true even before there is a file.
 */
const sealing = {
  seal: async (text: string) => Buffer.from(text).toString('hex'),
  unseal: async (sealed: string) => Buffer.from(sealed, 'hex').toString(),
}

test('credentials are sealed where the system can, and else readable by their owner only', async () => {
  const sealed = new SyncFiles(folder, pending, sealing)
  expect(await sealed.getCredentials()).toEqual({ credentials: null, problem: null, secure: true })
  await sealed.setCredentials(credentials)
  expect(await readFile(folder.file('credentials'), 'utf8')).not.toContain(credentials.key)
  expect(await sealed.getCredentials()).toEqual({ credentials, problem: null, secure: true })

  // The same folder on a system that cannot open the seal: the file stays until the user joins a group again.
  const plain = new SyncFiles(folder, pending, { seal: async () => null, unseal: async () => null })
  // Unseal gives null, so no credentials can be picked and the file counts as unreadable. Secure
  // is now false because seal gives null too.
  expect(await plain.getCredentials()).toEqual({ credentials: null, problem: 'unreadable', secure: false })
  await plain.setCredentials(credentials)
  expect(await plain.getCredentials()).toEqual({ credentials, problem: null, secure: false })
  if (process.platform !== 'win32') expect((await stat(folder.file('credentials'))).mode & 0o777).toBe(0o600)
  await plain.setCredentials(null)
  // The file is gone, and a missing file is no problem, unlike one that cannot be opened.
  expect((await plain.getCredentials()).problem).toBe(null)
  await expect(plain.setCredentials({ ...credentials, key: 'short' })).rejects.toThrow()
})

test('what was typed on a desk pad stays until the planner has saved the same text', async () => {
  const clock = createHandClock('2026-03-01T09:00:00Z')
  const options = { path: folder.file('deskDrafts'), clock, pending }
  const drafts = new DeskDrafts(options)
  const save = async () => {
    // As long as saveMs in DeskDrafts; with less, the timer would not fire and nothing would be
    // written.
    clock.pass(250)
    await pending.idle()
  }
  drafts.set('A', 'pad', { text: '우유', ns: null, last: null })
  drafts.set('B', 'pad', { text: '빵', ns: 'pad-2026-03', last: { sz: 's' } })
  drafts.set('A', 'pad', { text: '우유와 달걀', ns: null, last: null })
  // The pad already holds a longer text, so the draft stays and only notes '우유' as what was saved.
  // For B the texts are equal: its only pad goes, and the planner's entry with it.
  drafts.saved('A', 'pad', '우유')
  drafts.saved('B', 'pad', '빵')
  await save()
  const kept = { pad: { text: '우유와 달걀', was: '우유', ns: null, last: null, at: '2026-03-01T09:00:00.000Z' } }
  const again = new DeskDrafts(options)
  expect([again.of('A'), again.of('B')]).toEqual([kept, {}])
  again.saved('A', 'pad', '우유와 달걀')
  await save()
  // With the last draft gone, the file is removed and not written empty.
  await expect(readFile(options.path)).rejects.toThrow('ENOENT')
})

// In the second case p falls out because its text is a number, while q stays and only its unusable
// ns becomes null. B is no record, and '{' is no JSON at all.
test.each([
  ['{"books":[1]}', {}],
  [
    '{"books":{"A":{"p":{"text":3},"q":{"text":"x","ns":1}},"B":1}}',
    { A: { q: { text: 'x', ns: null, last: null, at: '' } } },
  ],
  ['{', {}],
])('of the desk drafts %s all that can be read counts', (text, books) =>
  expect(readDeskDrafts(text)).toEqual({ v: 1, books }),
)
