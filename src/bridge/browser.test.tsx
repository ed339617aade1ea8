/*
 * Checks that undo text and planner edits pass from one bridge to the next. Each call of a helper
 * builds a fresh bridge, so a later read finds only what reached browser storage, not memory. All
 * tests share one id, so leftovers have to be removed.
 */
import { beforeEach, expect, test } from 'vitest'
import { createBrowserBridge } from './browser.ts'

const id = '0f8fad5b-d9cb-469f-a165-70867728950e'
const oldKey = `quillmoor:undo/${id.toUpperCase()}.json`
const journal = () => createBrowserBridge().undoJournal!

beforeEach(() => journal().remove(id))

test('recent page work outlasts a sudden end, which takes what the local storage was given last', async () => {
  await journal().write(id, 'cleared')
  localStorage.clear()
  expect(await journal().read(id)).toBe('cleared')
})

test('recent page work of an earlier version is still there, until newer work or none takes its place', async () => {
  localStorage.setItem(oldKey, 'earlier')
  expect(await journal().read(id)).toBe('earlier')
  await journal().write(id, 'newer')
  // The stored file wins over the old key, which is dropped only once the file is written.
  expect([await journal().read(id), localStorage.getItem(oldKey)]).toEqual(['newer', null])

  // Both places are filled now; removing just the file would let the read fall back to 'earlier'.
  localStorage.setItem(oldKey, 'earlier')
  await journal().remove(id)
  expect(await journal().read(id)).toBe(null)
})

test('a page that ends leaves the last edits of a planner to the next, until its file has them', async () => {
  const planner = (texts: object) => JSON.stringify({ days: {}, weeks: {}, ext: {}, prefs: {}, ...texts })
  /** Each is that of another page. */
  const storage = () => createBrowserBridge().storage
  const texts = async () => {
    const read = await storage().readBook(id)
    return read.status === 'ok' && JSON.parse(read.text)
  }
  const [first, second, third] = [storage(), storage(), storage()]
  await first.writeBook(id, planner({ prefs: { mottoText: 'a' } }))
  await first.keepEdits(id, JSON.stringify({ prefs: { mottoText: 'b' } }))
  await second.readBook(id)
  // The read before this put 'b' into the second page's base, so the kept list becomes 'b', 'c'.
  await second.keepEdits(id, JSON.stringify({ weeks: { '2026-03-02': { goal: 'c' } } }))
  expect(await texts()).toMatchObject({ prefs: { mottoText: 'b' }, weeks: { '2026-03-02': { goal: 'c' } } })

  await third.readBook(id)
  // Not awaited: the edit must arrive mid-write, when it is kept under both the old and the new
  // file time.
  const written = third.writeBook(id, planner({ prefs: { mottoText: 'd' } }))
  const kept = third.keepEdits(id, JSON.stringify({ weeks: { '2026-03-09': { goal: 'e' } } }))
  await Promise.all([written, kept])
  expect(await texts()).toMatchObject({ weeks: { '2026-03-09': { goal: 'e' } } })
  await third.writeBook(id, planner({ prefs: { mottoText: 'f' } }))
  // This write's time is not among those kept with the edits, so none are applied.
  expect(await texts()).toEqual({ days: {}, weeks: {}, ext: {}, prefs: { mottoText: 'f' } })
  await third.deleteBook(id)
})
