/*
 * Drives inserted pages, diary photos, text boxes and ink through a real planner store that holds
 * a book in memory. Each test opens its own store, acts through the store's action groups and then
 * counts the records left in the `ext` namespaces. What matters throughout is that a write makes
 * the page it needs, that a refused write leaves nothing behind, and that deletion takes along
 * what nothing else uses.
 */
import { expect, test } from 'vitest'
import type { PageRequest } from '../../core/inserts/pages.ts'
import { extNames, extNamespace } from '../../core/records/ext-bag.ts'
import { bookToText, parseBookText } from '../../core/records/planner.ts'
import type { ExtBag } from '../../core/records/types.ts'
import { createPlannerStore } from '../planner-store.ts'
import { bookEntry, bookId, handClock, plannerWith } from '../testing.ts'

const BOOK = bookId(1)
const PAGE = bookId(50)
const note: PageRequest = { k: 'note', at: 'd:2026-03-02', pos: 'after' }
const diary: PageRequest = { k: 'diary', at: 'd:2026-03-02', pos: 'after', page: PAGE }

function openStore() {
  const store = createPlannerStore(handClock().surroundings)
  store.useMemoryBook(bookEntry(1), plannerWith('하나'))
  return store
}
type Store = ReturnType<typeof openStore>
/**
 * Sums the records over the namespaces that match, whatever their month. An entry called `keep` is
 * not counted.
 */
const count = (store: Store, names: RegExp) => {
  const { data } = store.getState()
  return extNames(data, names).reduce(
    (sum, ns) => sum + Object.keys(extNamespace(data, ns)).filter((id) => id !== 'keep').length,
    0,
  )
}
/**
 * The id depends on the letter alone, so two calls with `A` stand for the same picture. `length`
 * sets the size of its data.
 */
const picture = (id: string, length = 100) => ({
  id: id.toLowerCase().repeat(27),
  mime: 'image/png',
  w: 10,
  h: 10,
  b64: 'q'.repeat(length),
})
const place = { x: 10, y: 20, w: 300, h: 200, cr: { x: 0, y: 0, w: 1, h: 1, q: 0, f: 0, a: 0, ar: 'free' } } as const

test('the first writing makes the page, undo takes it away, and a planner that is not open takes none', () => {
  const store = openStore()
  // The open planner is book 1, so writing to book 2 answers null.
  expect(store.inserts.writeField(bookId(2), note, 'text', '안녕')).toBeNull()
  expect(store.inserts.writeField(BOOK, note, 'text', '안녕')).toMatchObject({ ok: true, made: true })
  expect([count(store, /^ins-/), store.getState().undoLabel]).toEqual([1, '속지 쓰기'])
  store.undo()
  expect(store.getState().data.ext).toEqual({})
})

test('a diary page shows four photos; their picture is stored once and goes with the last of them', () => {
  const store = openStore()
  store.inserts.writeField(BOOK, { ...diary, page: undefined }, 'text', '비', { id: PAGE })
  // The same picture is added five times. The fifth is refused, and the four photos share one
  // stored image.
  const added = Array.from({ length: 5 }, () => store.diary.addPhoto(BOOK, diary, picture('A'), place))
  expect(added.map((result) => result.ok)).toEqual([true, true, true, true, false])
  expect([count(store, /^dpic-/), count(store, /^dimg-/)]).toEqual([4, 1])
  for (const result of added) if (result.ok) store.diary.removePhoto(BOOK, result.ns, result.id)
  expect([count(store, /^dpic-/), count(store, /^dimg-/)]).toEqual([0, 0])
})

test('a deleted diary page takes its photos along, but for one that cannot be read and its picture', () => {
  // Stands for a photo whose `pg` value is not understood. It is put into the book before the page
  // exists.
  const store = createPlannerStore(handClock().surroundings)
  const later = { loc: { at: `i:${PAGE}`, pg: 'i3' }, img: picture('B').id }
  const ext: ExtBag = { 'dpic-2026-01': { later }, [`dimg-${later.img}`]: { i: picture('B') } }
  store.useMemoryBook(bookEntry(1), { ...plannerWith('하나'), ext })
  store.inserts.writeField(BOOK, { ...diary, page: undefined }, 'text', '비', { id: PAGE })
  // `B` is also the picture of the photo that cannot be read. Deleting the page removes both new
  // photos and picture `A`, but `B` must stay, which leaves one photo and one image.
  for (const id of ['A', 'B']) expect(store.diary.addPhoto(BOOK, diary, picture(id), place).ok).toBe(true)
  store.inserts.deletePage(BOOK, PAGE)
  expect([count(store, /^dpic-/), count(store, /^dimg-/)]).toEqual([1, 1])
  expect(store.getState().data.ext).toMatchObject(ext)
})

test('a photo that finds no room leaves no empty page behind', () => {
  const store = openStore()
  // With `page` undefined the photo would need a new page first. The 14,000,000 characters break
  // the budget, and the page must go with the refusal.
  const refused = store.diary.addPhoto(BOOK, { ...diary, page: undefined }, picture('A', 14_000_000), place)
  expect(refused).toEqual({ ok: false, refused: 'budget' })
  expect([store.getState().data.ext, store.getState().canUndo]).toEqual([{}, false])
})

test('text boxes and ink are written, ordered and erased on a page', () => {
  const store = openStore()
  store.inserts.writeField(BOOK, note, 'text', '안녕', { id: PAGE })
  const page = { ...note, page: PAGE }
  const make = { x: 10.4, y: 20, w: 300, fs: 40 }
  for (const id of ['A', 'B'])
    expect(store.boxesAndInk.writeBox(BOOK, { page }, id, id.repeat(600), { make })).toMatchObject({ ok: true })
  // `B` was written last and is on top, so it cannot rise further. Raising `A` swaps the two: `A`
  // gets 1 and `B` gets 0.
  expect(store.boxesAndInk.orderBox(BOOK, PAGE, 'B', 1)).toBe(false)
  expect(store.boxesAndInk.orderBox(BOOK, PAGE, 'A', 1)).toBe(true)
  const boxes = Object.values(store.getState().data.ext['wbox-2026-03']!)
  // Both texts were written with 600 characters and are cut to 500.
  expect(boxes.filter((box) => box.text).map((box) => [String(box.text).length, box.z])).toEqual([
    [500, 1],
    [500, 0],
  ])
  // Empty text removes the box, which is why one of the two is left at the end.
  store.boxesAndInk.writeBox(BOOK, { page }, 'A', '')
  expect(store.boxesAndInk.writeInk(BOOK, { page }, { id: 'I', strokes: 'x'.repeat(140_000), x: 0, y: 0 })).toBe(false)
  expect(store.boxesAndInk.writeInk(BOOK, { page }, { id: 'I', strokes: 'xyz', x: 0, y: 0 })).toBe(true)
  // The book must survive being written out, parsed and written out again without a change.
  const text = bookToText(store.getState().data)
  expect(bookToText(parseBookText(text))).toBe(text)
  expect(store.boxesAndInk.eraseInk(BOOK, { kind: 'page', pageId: PAGE }, [{ id: 'I', strokes: null }])).toBe(true)
  expect([count(store, /^wbox-/), count(store, /^ink-/)]).toEqual([1, 0])
})
