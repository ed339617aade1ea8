/*
 * Runs commands through runCommand against the real planner store, so payload reading, handlers
 * and error answers are tested together. A stub bridge serves backups from a map and a list that
 * the tests fill, and before each test the store gets a fresh planner in memory. Exported text is
 * the raw material of several tests: it is imported again, or laid into the map as a backup. The
 * map and the list are not emptied between tests, so a test has to set the entries it relies on.
 */
import { afterAll, beforeEach, expect, test } from 'vitest'
import type { BackupEntry, Bridge } from '../../bridge/contract.ts'
import { useBridge } from '../../bridge/current.ts'
import { dateStyleOf } from '../../core/calendar/date-style.ts'
import { dayOfStamp } from '../../core/calendar/local-dates.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { bookEntry, plannerWith } from '../../store/testing.ts'
import { runCommand } from './run.ts'

const backups = new Map<string, string>()
let listed: BackupEntry[] = []
// Only the two calls that reading backups needs are there, hence the cast. Both look at the shared
// variables when called, so a test may fill them later; a day not in the map answers null.
useBridge({
  shell: { readBackupBook: async (day: string) => backups.get(day) ?? null, listBackups: async () => listed },
} as unknown as Bridge)

afterAll(() => useBridge(null))
beforeEach(() => plannerStore.useMemoryBook(bookEntry(1, { name: '여행' }), plannerWith('하나')))

const exported = async () => (await runCommand('data.export')).data as { name: string; text: string }

test('a planner goes into a file and comes back from it whole, or from a backup, beside the first', async () => {
  // A member of ext that this code does not know must survive the way out and back.
  const planner = plannerWith('하나', (data) => void (data.ext.unknown = { kept: { by: 'a later version' } }))
  const period = { start: '2026-01-01T00:00:00Z', end: '2026-12-31T00:00:00Z' }
  plannerStore.useMemoryBook(bookEntry(1, { name: '여행: 봄', cover: 7, ...period }), planner)
  plannerStore.setComment('2026-03-03', '비')
  const { data } = plannerStore.getState()
  const file = await exported()
  // The colon is replaced in the file name only: '여행: 봄' gives '여행- 봄'. The import below still
  // answers with the colon, so the name is not taken from the file name.
  expect(file.name).toMatch(/^Quillmoor 백업 - 여행- 봄 .*\.json$/)
  expect(await runCommand('data.import', file)).toMatchObject({ ok: true, value: '여행: 봄 (백업)' })
  expect(plannerStore.getState().data).toEqual(data)
  expect(plannerStore.getState().activeBook()).toMatchObject({ cover: 7, ...period })

  // The first key is a day with a time, which the name shows as 08:15:30. The second text is valid
  // JSON but no planner, so it must be refused as unreadable.
  backups.set('2026-03-01_081530', file.text).set('2026-03-02', '{"days":4}')
  const restore = (day: string) => runCommand('data.importBackup', { id: bookEntry(1).id, name: '여행', day })
  expect(await restore('2026-03-01_081530')).toMatchObject({ ok: true, value: '여행 (2026-03-01 08:15:30 백업)' })
  // The name with the time is already taken by the first restore, so a number follows it.
  expect((await restore('2026-03-01_081530')).value).toBe('여행 (2026-03-01 08:15:30 백업) 2')
  const refused = [
    restore('2026-03-02'),
    restore('gone'),
    runCommand('data.import', { name: 'library.json', text: '{"books":[]}' }),
  ]
  // Promise.all keeps the order of the calls, so each message lines up with its request:
  // unreadable backup, backup not found, file of another kind.
  expect((await Promise.all(refused)).map(({ message }) => message)).toEqual([
    '그 백업 파일은 읽을 수 없어요. 더 앞선 날의 백업을 골라 보세요.',
    '백업 파일을 찾지 못했어요.',
    'Quillmoor 백업 파일이 아니라서 가져오지 못했어요.',
  ])
  // The first planner, one import and two restores make four; the three refused requests added
  // nothing.
  expect(plannerStore.getState().library.books).toHaveLength(4)
})

test('what was deleted comes back under its name with its period and its cover, also twice', async () => {
  const entry = bookEntry(2, { name: '작년', start: '2025-01-01', end: '2025-12-31', cover: 5 })
  const deleted = '2026-03-01_081530'
  // This planner is known only from the list of deleted ones, not from the library. The request
  // joins the list's day and the stamp into 'deleted/2026-03-01_081530', which is also the key in
  // the map.
  listed = [{ day: 'deleted', path: '', books: [{ id: entry.id, name: entry.name, size: 1, entry, deleted }] }]
  backups.set(`deleted/${deleted}`, (await exported()).text)
  const restore = () => runCommand('data.importBackup', { id: entry.id, name: entry.name, day: `deleted/${deleted}` })
  // The awaits in the array run one after another, so each restore sees the names that the earlier
  // ones took.
  const names = [await restore(), await restore(), await restore()].map(({ value }) => value)
  expect(names).toEqual(['작년', '작년 (백업)', '작년 (백업) 2'])
  // The backup text was exported from the other planner, so this period and cover can only come
  // from the listed entry. Dates are compared by day, without the time.
  const { start, end, cover } = plannerStore.getState().activeBook()!
  expect([dayOfStamp(start), dayOfStamp(end), cover]).toEqual(['2025-01-01', '2025-12-31', 5])
})

test('on a new computer a planner is imported before any is made; on a full disk nothing is, and nothing restarts', async () => {
  // Saves the memory planner before load puts other storage in its place.
  await plannerStore.saveNow()
  const file = await exported()
  let full = true
  // Looks at full on each call, so the same storage can fail, recover and fail again.
  const write = async () => (full ? Promise.reject(new Error('디스크가 가득 찼어요.')) : undefined)
  const missing = async () => ({ status: 'missing' }) as const
  await plannerStore.load({
    readLibrary: missing,
    readBook: missing,
    // Succeeds even on the full disk, so the failure below comes from writing the planner itself.
    writeLibrary: async () => {},
    writeBook: write,
    keepEdits: write,
    deleteBook: write,
  })
  expect(await runCommand('data.import', file)).toEqual({
    ok: false,
    message: '가져오지 못했어요: 디스크가 가득 찼어요.',
  })
  // A failed import must leave no entry in the library and no planner loaded.
  expect(plannerStore.getState()).toMatchObject({ library: { books: [] }, dataOf: null })

  full = false
  expect(await runCommand('data.import', file)).toMatchObject({ ok: true, value: '여행' })

  // Now a planner is open with an unsaved comment. Import and both program commands must stop at
  // the failed save. The stub bridge has no language or updates, so going on to restart or install
  // would give another message.
  full = true
  plannerStore.setComment('2026-03-03', '비')
  expect((await runCommand('data.import', file)).message).toMatch(/저장하지 못했어요: 디스크가 가득/)
  for (const command of ['app.restart', 'app.installUpdate'])
    expect(await runCommand(command)).toEqual({ ok: false, message: '저장하지 못했어요' })
  // Lets later writes through this storage succeed.
  full = false
})

test('a planner is made as it was arranged, with the chosen pens, and members that do not fit are left out', async () => {
  // The blanks around the name are to be cut, and the end lies before the start, so it is to be
  // moved to the start.
  const wish = { name: ' 봄 ', start: '2026-03-01', end: '2026-02-01', cover: 2 }
  const plan = { base: Array(7).fill('tasks'), off: [7], w: 'both', m: 'todo', inserts: [] }
  const penSet = { id: 'P', name: '둘', pens: [{ name: '빨강', hex: 'ff0000', counts: true }] }
  expect(await runCommand('book.create', { ...wish, plan, penSet, coverExt: 'x' })).toMatchObject({ ok: true })
  const { data, activeBook } = plannerStore.getState()
  expect(activeBook()).toMatchObject({ name: '봄', end: activeBook()!.start })
  // The planner has just the pens of the given set, with the colour in capitals and ids from 0.
  expect(data.prefs.categories).toEqual([{ id: 0, name: '빨강', hex: 'FF0000', counts: true }])
  expect(Object.keys(data.ext).sort()).toEqual(['layout', 'looks', 'pen-set-state', 'pen-sets'])
  // A name of blanks alone is no name, so this is refused.
  expect(await runCommand('book.create', { ...wish, name: ' ' })).toMatchObject({ ok: false })

  await runCommand('book.create', { ...wish, preset: 'holiday', weekendIncluded: false })
  // Compared whole: leaving out the weekend hides days 6 and 7, and without a pen set no member
  // about pens appears.
  expect(plannerStore.getState().data.ext).toEqual({ layout: { weekend: { hide: [6, 7] } } })
})

test('a new look of dates and days leaves what was written undoable', async () => {
  plannerStore.setTheme('2026-03-02', 3)
  plannerStore.setComment('2026-03-03', '비')
  expect(await runCommand('prefs.dateStyle.set', { style: 'dots' })).toEqual({ ok: true })
  expect(await runCommand('theme.resetDays')).toEqual({ ok: true })
  const { data, undoLabel } = plannerStore.getState()
  // Neither command became an undo step, so the comment is still the last one. The day that held
  // only a theme is gone from days.
  expect([dateStyleOf(data), Object.keys(data.days), undoLabel]).toEqual(['dots', ['2026-03-03'], 'COMMENT'])
  expect(plannerStore.undo()).toBe(true)
  // Undo takes back the comment alone: the date style stays, and the reset theme does not return.
  expect([dateStyleOf(plannerStore.getState().data), plannerStore.getState().data.days]).toEqual(['dots', {}])
})
