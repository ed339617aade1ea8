/*
 * Checks how text boxes and ink behave together with the inserted pages that hold them, by running
 * store actions on planners loaded for the test and reading the resulting records. Most cases
 * begin with a page that is merely promised, let a first stroke or box store it under the id `P`,
 * and then address it as `stored`. From there they undo steps, move things between pages or switch
 * planners. Expected values are read through the listing functions or straight from `ext`, so both
 * what is shown and what is kept are covered.
 */
import { expect, test } from 'vitest'
import { encodeStrokes } from '../../core/ink/codec.ts'
import { listInkGroups } from '../../core/ink/groups.ts'
import { inkGroupsOn } from '../../core/ink/on-days.ts'
import { inkNamespaceOf } from '../../core/inserts/attachments.ts'
import { insertDaysOf } from '../../core/inserts/day-boxes.ts'
import { findInsertPage, type PageRequest } from '../../core/inserts/pages.ts'
import { listTextBoxes, textBoxesOn } from '../../core/inserts/text-boxes.ts'
import type { ExtBag, PageKey } from '../../core/records/types.ts'
import { bookId, loadedStore, plannerWith } from '../testing.ts'
import { boxInkLabel } from './boxes-ink.ts'
import { diaryLabel } from './diary.ts'

const book = bookId(1)
const promised: PageRequest = { k: 'diary', at: 'd:2026-03-02', pos: 'after' }
/**
 * The same page once it has an id. It matches what was made from `promised` only if that write was
 * given `id: 'P'`.
 */
const stored = { ...promised, page: 'P' }
const place = { kind: 'page', pageId: 'P' } as const
const make = { x: 100, y: 400, w: 300, ln: 1 }
const dot = encodeStrokes([{ tool: 'pen', color: '34333A', w: 16, points: [[0, 0]] }])
const group = (id: string, strokes = dot) => ({ id, x: 10, y: 10, strokes })

/**
 * `ext` is merged into the first planner, and the second is there to be switched to. `data` is a
 * function because it has to read the state anew after each action.
 */
async function open(ext: ExtBag = {}) {
  const { store, folder } = await loadedStore([
    plannerWith('', (data) => Object.assign(data.ext, ext)),
    plannerWith('other'),
  ])
  return { store, folder, data: () => store.getState().data }
}

test('the stroke that made a page is taken back, and the page stays under what came later', async () => {
  // Two ways of using the page after the stroke, and one control case in which nothing follows.
  const later = {
    box: ({ store }: Opened) => store.boxesAndInk.writeBox(book, { page: stored }, 'B', '글', { make }),
    text: ({ store }: Opened) => store.inserts.writeField(book, stored, 'text', '글'),
    nothing: () => {},
  }
  type Opened = Awaited<ReturnType<typeof open>>
  for (const [name, write] of Object.entries(later)) {
    const opened = await open()
    opened.store.boxesAndInk.writeInk(book, { page: promised }, group('G'), { id: 'P' })
    write(opened)
    // Undo is asked for by label, so it reaches the stroke even when a later step lies on top of
    // it.
    opened.store.undo([boxInkLabel('ink')])
    const page = findInsertPage(opened.data(), 'P')?.item
    // The stroke is gone in all three cases. The page disappears with it if nothing else was
    // written, and otherwise keeps its kind and place.
    expect([listInkGroups(opened.data(), 'i:P'), page?.k, page?.at], name).toEqual(
      name === 'nothing' ? [[], undefined, undefined] : [[], 'diary', promised.at],
    )
  }
})

test('a second page is taken back, unless something has been put on it', async () => {
  for (const used of [false, true]) {
    const { store, data } = await open()
    store.boxesAndInk.writeBox(book, { page: promised }, 'A', '첫 쪽', { make, id: 'P' })
    store.diary.setTwoPages(book, stored, true)
    if (used) store.boxesAndInk.writeBox(book, { page: stored, part: 2 }, 'B', '둘째 쪽', { make })
    store.undo([diaryLabel('twoPages')])
    // `pp` is 2 while the page has a second side. Undoing the switch clears it, but a box on part
    // 2 would lose its place, so then the 2 stays.
    expect(findInsertPage(data(), 'P')!.item.pp).toBe(used ? 2 : undefined)
  }
})

test('on a page that other devices overfilled nothing is added, but all can be moved, and what cannot be read stays as it is', async () => {
  const ns = inkNamespaceOf('i:P')
  // The unknown field `later` is there to show that a move keeps what it does not understand. All
  // start with `z` 0, so the expected list C, B, A follows `t`.
  const at = (st: string, t: string) => ({ loc: { at: 'i:P', pg: 'i', x: 0, y: 0, later: 1 }, st, t, z: 0 })
  const records = { A: at(dot, '3'), B: at('Ag', '2'), C: at('?'.repeat(140_000), '1') }
  const { store, data } = await open({ 'ins-2026-03': { P: promised as never }, [ns]: records })
  const ink = store.boxesAndInk
  expect(listInkGroups(data(), 'i:P').map(({ id, state }) => `${id} ${state}`)).toEqual(['C bad', 'B newer', 'A ok'])
  const answers = [
    ink.writeInk(book, { page: stored }, group('D')),
    ink.placeInk(book, place, 'A', { x: 5, y: 6 }, 'move'),
    ink.orderInk(book, place, 'A', -1),
  ]
  expect(answers).toEqual([false, true, true])
  // The order was C, B, A, and one step back makes it C, A, B. With places counted from 0, A gets
  // `z` 1 and B gets 2, while C keeps its 0 and its record is unchanged. The strokes of B stay as
  // they were, although its place is rewritten.
  expect(data().ext[ns]).toEqual({
    A: { ...records.A, loc: { ...records.A.loc, x: 5, y: 6 }, z: 1 },
    B: { ...records.B, z: 2 },
    C: records.C,
  })
})

test('the namespace of ink outlasts its last group, and no group takes the name that keeps it', async () => {
  const { store, data } = await open()
  store.boxesAndInk.writeInk(book, { page: promised }, group('G'), { id: 'P' })
  // The record `keep` holds the namespace open once the last group is gone, so a group with that
  // id would clash with it.
  expect(store.boxesAndInk.writeInk(book, { page: stored }, group('keep'))).toBe(false)
  store.boxesAndInk.removeInk(book, place, 'G')
  expect(data().ext[inkNamespaceOf('i:P')]).toEqual({ keep: { k: 'keep' } })
})

test('what a plan has kept of a Sunday goes to the page that shows it when it is moved there, and stays with it', async () => {
  // With weeks from Monday, Sunday 15 March is the last day of the page at 9 March. With weeks
  // from Sunday it is the first day of the page at 16 March.
  const plan = (at: PageKey): PageRequest => ({ k: 'wplan', at, pos: 'before', rule: 'R' })
  const [mine, next] = [plan('w:2026-03-09'), plan('w:2026-03-16')]
  const { store, data } = await open({
    layout: { R: { k: 'wplan', place: { every: 'week', at: 'before' }, on: true } },
    'ins-2026-03': { P: { ...mine, r: 'R' } as never },
  })
  const daysOf = (page: PageRequest, weekStart: 1 | 7) =>
    insertDaysOf(
      data(),
      { ...page, kind: page.k, swap: false },
      { weekStart, unnoted: 1 },
      { start: '2026-01-01T09:00:00Z' },
    )
  // Gives one string for weeks from Monday and one for weeks from Sunday. An entry is the page id
  // followed by the item id, so `PG` is group G shown on page P.
  const shown = () =>
    ([1, 7] as const).map((weekStart) =>
      Object.entries({ P: { ...mine, page: 'P' }, NEXT: next })
        .flatMap(([id, page]) => {
          const days = daysOf(page, weekStart)
          return [...inkGroupsOn(data(), `i:${id}`, days), ...textBoxesOn(data(), id, 1, days)].map((it) => id + it.id)
        })
        .join(' '),
    )
  const { boxesAndInk } = store
  const days = daysOf({ ...mine, page: 'P' }, 1)
  // In the row of Sunday, the last one.
  boxesAndInk.writeInk(book, { page: { ...mine, page: 'P' }, days }, { ...group('G'), y: 1450 })
  boxesAndInk.writeBox(book, { page: { ...mine, page: 'P' }, days }, 'B', '글', { make: { ...make, y: 1450 } })
  expect(shown()).toEqual(['PG PB', 'NEXTG NEXTB'])

  // `NEXT` has not been stored so far. The move hands over its request together with the id, so
  // that it can be made on the way.
  const to = { pageId: 'NEXT', days: daysOf(next, 7) }
  expect([
    boxesAndInk.placeInk(book, { kind: 'page', ref: next, ...to }, 'G', { x: 20, y: 800 }, 'move'),
    boxesAndInk.placeBox(book, 'P', 'B', { ...make, y: 800 }, 'move', { page: next, ...to }),
  ]).toEqual([true, true])
  // After the move the week start no longer matters: both find the group and the box on `NEXT`.
  expect(shown()).toEqual(['NEXTG NEXTB', 'NEXTG NEXTB'])
})

test('damaged boxes are not listed, and stay in the file', async () => {
  const box = (loc: object) => ({ loc: { at: 'i:P', x: 1, y: 1, ...loc }, w: 200, text: '글' })
  const { data } = await open({
    'wbox-2026-03': { A: box({}), B: box({ x: 1.5 }), C: box({ pg: 'i3' }), D: box({ pg: 'i2' }) },
  })
  // B has a fractional `x` and C names a part `i3`, so both are left out. D, on part `i2`, is
  // valid, and 'all' takes in both parts.
  expect(listTextBoxes(data(), 'P', 'all').map(({ id }) => id)).toEqual(['A', 'D'])
})

test('a draft goes into its own planner before another one is opened', async () => {
  const { store, folder } = await open()
  // The callback runs later, when `stop` has its value. It releases the hold first and then writes
  // its stroke.
  const stop = store.holdDraft(() => {
    stop()
    store.boxesAndInk.writeInk(book, { page: promised }, group('G'), { id: 'P' })
  })
  await store.activate(bookId(2))
  // Planner 1 is read from the folder, because the state already holds planner 2 by then.
  expect([store.getState().dataOf, listInkGroups(folder.planner(1)!, 'i:P').length]).toEqual([bookId(2), 1])
})
