/*
 * Checks how the sample and the demos come onto the shelf, by running planner stores against a
 * test folder. The first test starts twice on one folder, so that what the first start saved
 * decides what the second one adds. The other two begin with one planner and look at refused or
 * failed additions, which answer null instead of throwing.
 */
import { expect, test } from 'vitest'
import { emptyPlannerData } from '../../core/records/planner.ts'
import { bookEntry, Folder, handClock, loadedStore } from '../testing.ts'
import { createPlannerStore } from '../planner-store.ts'

async function firstStart(folder = new Folder()) {
  const store = createPlannerStore(handClock().surroundings)
  await store.load(folder)
  // Both calls share one running promise, so a single sample is built.
  await Promise.all([store.seedSampleBookIfNeeded(), store.seedSampleBookIfNeeded()])
  await store.saveNow()
  return { folder, store }
}

test('a new shelf gets the sample planner once, and it is not opened', async () => {
  const { folder, store } = await firstStart()
  const { library, dataOf } = store.getState()
  expect([library.books.map((book) => book.isSample), library.activeID, dataOf]).toEqual([[true], undefined, null])
  expect(folder.files.size).toBe(2)

  const own = await store.createBook({ name: '내 플래너', start: new Date(2026, 2, 2) })
  expect(store.getState().library.books.map((book) => book.name)).toEqual(['내 플래너', '예시 플래너'])
  // `library` was read before the own planner was made, so its first entry is still the sample.
  await store.deleteBook(library.books[0]!.id)
  const { store: next } = await firstStart(folder)
  expect(next.getState().library).toMatchObject({ books: [{ id: own }], activeID: own, sampleSeeded: true })
  // Asking for it goes past `sampleSeeded`; only a sample on the shelf refuses the second.
  expect(await next.addSampleBook()).not.toBeNull()
  expect(await next.addSampleBook()).toBeNull()
})

test('a sample or demo that cannot be written is not on the shelf', async () => {
  const { folder, store } = await loadedStore([emptyPlannerData()], [bookEntry(1)])
  folder.writeBook = async () => Promise.reject(new Error('full'))
  expect([await store.addSampleBook(), await store.addDemoBook('diary')]).toEqual([null, null])
  expect(store.getState().library.books).toHaveLength(1)
})

test('a demo comes onto the shelf once, also when asked for twice at a time, and again after it was deleted', async () => {
  const { folder, store } = await loadedStore([emptyPlannerData()], [bookEntry(1)])
  // The second call finds 'study' in `adding` while the first is still on its way.
  const [id, second] = await Promise.all([store.addDemoBook('study'), store.addDemoBook('study')])
  expect([second, await store.addDemoBook('study')]).toEqual([null, null])
  expect(store.getState().library).toMatchObject({
    books: [bookEntry(1), { id, isSample: true, sampleKind: 'study' }],
    activeID: bookEntry(1).id,
  })
  await store.saveNow()
  expect(folder.files.size).toBe(3)

  await store.deleteBook(id!)
  expect(await store.addDemoBook('study')).toBe(id)
  await store.activate(id!)
  expect(Object.keys(store.getState().data.days)).toHaveLength(28)
})
