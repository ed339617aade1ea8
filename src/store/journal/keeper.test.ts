import { expect, onTestFinished, test, vi } from 'vitest'
import { produce } from '../../core/base/produce.ts'
import { setCommentIn } from '../../core/edits/day.ts'
import { readJournal } from '../../core/journal/journal.ts'
import { plannerStore } from '../planner-store.ts'
import { syncViewStore } from '../shared/sync-view.ts'
import { bookEntry, bookId, loadedStore, plannerWith, settle } from '../testing.ts'
import { currentJournal, recordEntry, startRedateJournal } from './keeper.ts'

function record(day: string): void {
  const { data } = plannerStore.getState()
  const after = produce(data, (draft) => setCommentIn(draft, day, day))
  recordEntry({ op: 'skip', from: day, to: day }, data, after)
}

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
  record('2026-03-03')
  await settle()
  expect(stored(1)).toEqual(['2026-03-03', '2026-03-02'])

  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  service.write.mockRejectedValueOnce(new Error('full'))
  record('2026-03-04')
  await settle()
  expect([logged.mock.calls.length, currentJournal()!.entries.length]).toEqual([1, 3])

  await plannerStore.activate(bookId(2))
  await settle()
  record('2026-03-05')
  await plannerStore.deleteBook(bookId(1))
  expect([stored(1), stored(2)]).toEqual([[], ['2026-03-05']])

  syncViewStore.setState({ flow: { kind: 'restore', stage: 'done' } as never })
  expect([files.size, currentJournal()!.entries]).toEqual([0, []])
})
