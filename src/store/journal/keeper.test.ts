/*
 * Drives the journal keeper through the real planner store, with a Map in place of the journal
 * files. Calling stop and then startRedateJournal stands for a restart, since stopping drops the
 * journal held in memory. Loads and saves run unawaited, so the tests call settle before they look
 * at what a read or write led to.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { produce } from '../../core/base/produce.ts'
import { readJournal } from '../../core/journal/journal.ts'
import { extSet } from '../../core/records/ext-bag.ts'
import { plannerStore } from '../planner-store.ts'
import { syncViewStore } from '../shared/sync-view.ts'
import { bookEntry, bookId, loadedStore, plannerWith, settle } from '../testing.ts'
import { currentJournal, markEntry, recordEntry, startRedateJournal } from './keeper.ts'

function record(day: string, text = day): void {
  const { data } = plannerStore.getState()
  // The changed data goes to recordEntry alone; the planner in the store stays as it was.
  const after = produce(data, (draft) => void extSet(draft, 'test', day, { text }))
  recordEntry({ op: 'skip', from: day, to: day }, data, after)
}

test('pages full of photos come back after a restart, however many were deleted', async () => {
  const { folder } = await loadedStore([plannerWith('a')], [bookEntry(1)])
  await plannerStore.load(folder)
  const files = new Map<string, string>()
  const service = {
    read: async (id: string) => files.get(id) ?? null,
    write: async (id: string, text: string) => void files.set(id, text),
    remove: async (id: string) => void files.delete(id),
  }
  const days = ['2026-03-02', '2026-03-03', '2026-03-04', '2026-03-05']
  let stop = startRedateJournal(service)
  // The arrow reads the variable at the end, so the run started last is the one stopped.
  onTestFinished(() => stop())
  await settle()
  for (const day of days) record(day, 'x'.repeat(2_000_000))
  // Entries stand newest first, so this marks 2026-03-05. Its state must come back from the main
  // file, as the large step's own file isn't written again.
  markEntry(currentJournal()!.entries[0]!.id, 'undone')
  const made = currentJournal()!
  await settle()
  // Four files of one large step each, and the main file, which stays short without them.
  expect([files.size, files.get(bookId(1))!.length < 2000]).toEqual([5, true])

  stop()
  stop = startRedateJournal(service)
  await settle()
  expect(currentJournal()).toEqual(made)
  // Of one whose file is gone nothing could come back. The next step drops the one that was undone.
  stop()
  // The main file names that day too; the length tells the step's own file from it.
  files.delete([...files].find(([, text]) => text.includes(days[1]!) && text.length > 2000)![0])
  stop = startRedateJournal(service)
  await settle()
  record('2026-03-06')
  await settle()
  expect(currentJournal()!.entries.map(({ from }) => from)).toEqual(['2026-03-06', '2026-03-04', '2026-03-02'])
  // The main file, which holds the small new step, and the large ones of 03-04 and 03-02.
  expect(files.size).toBe(3)
  await plannerStore.deleteBook(bookId(1))
  await settle()
  expect(files.size).toBe(0)
})

test('the file follows the journal: through a slow read, a failed write, another planner, a deletion and a join', async () => {
  const { folder } = await loadedStore([plannerWith('a'), plannerWith('b')], [bookEntry(1), bookEntry(2)])
  await plannerStore.load(folder)
  const files = new Map<string, string>()
  const service = {
    read: async (id: string) => files.get(id) ?? null,
    write: vi.fn(async (id: string, text: string) => void files.set(id, text)),
    remove: async (id: string) => void files.delete(id),
  }
  const stored = (n: number) => readJournal(files.get(bookId(n)) ?? null, bookId(n)).entries.map(({ from }) => from)
  let stop = startRedateJournal(service)
  onTestFinished(() => stop())
  await settle()
  record('2026-03-02')
  stop()

  stop = startRedateJournal(service)
  // Recorded while the file is still being read: it must be joined with the stored step, not
  // replace it.
  record('2026-03-03')
  await settle()
  expect(stored(1)).toEqual(['2026-03-03', '2026-03-02'])

  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  service.write.mockRejectedValueOnce(new Error('full'))
  record('2026-03-04')
  await settle()
  // A failed write is logged once, and the journal in memory keeps all three steps.
  expect([logged.mock.calls.length, currentJournal()!.entries.length]).toEqual([1, 3])

  await plannerStore.activate(bookId(2))
  await settle()
  record('2026-03-05')
  await plannerStore.deleteBook(bookId(1))
  expect([stored(1), stored(2)]).toEqual([[], ['2026-03-05']])

  // No settle is needed: the clearing runs inside setState, and this remove deletes at once.
  syncViewStore.setState({ flow: { kind: 'restore', stage: 'done' } as never })
  expect([files.size, currentJournal()!.entries]).toEqual([0, []])
})
