/*
 * Checks bookmarks from the stored record to the tabs on the page. One planner with three
 * bookmarks and four inserted pages is built once, and the tests derive their own variants from it
 * through `produce`, so they do not disturb each other and can run in any order. Tables drive the
 * checks of page names, of where a bookmark leads and of how many tabs fit, with a test for each
 * row. The remaining tests edit the bookmarks and read them back in tab order.
 */
import { expect, test } from 'vitest'
import { produce, produceWith } from '../base/produce.ts'
import { setSkippedIn } from '../page-plan/hidden-days.ts'
import { extSet } from '../records/ext-bag.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { ExtRecord, PlannerData, PlannerDraft } from '../records/types.ts'
import {
  bookmarkKeyOfPage,
  bookmarkNameOf,
  bookmarkPageName,
  readBookmarks,
  renameBookmarkIn,
  reorderBookmarkIn,
  stepBookmarkIn,
  toggleBookmarkIn,
} from './bookmarks.ts'
import { bookmarkTabLayout, resolveBookmarkTarget } from './tabs.ts'

const DAY = '2026-03-07'
const now = '2026-03-02T00:00:00Z'
/**
 * The id defaults to the page key, so `order` can be compared with page keys directly. This is a
 * toggle: a second call for the same page takes the bookmark out.
 */
const add = (data: PlannerDraft, at: string, id = at) => toggleBookmarkIn(data, at, { id, language: 'ko', now })
const planner = produce(emptyPlannerData() as PlannerData, (data) => {
  const page = (k: string, at: string): ExtRecord => ({ k, at, pos: 'after', t: now })
  extSet(data, 'ins-2026-03', 'DIARY', page('diary', `d:${DAY}`))
  extSet(data, 'ins-2026-03', 'PLAN', page('msum', 'm:2026-03'))
  extSet(data, 'ins-2026-03', 'CORNELL', page('cornell', `d:${DAY}`))
  // A place that is not text: the page must still be named by its kind, without a date behind it.
  extSet(data, 'ins-2026-03', 'DAMAGED', { ...page('diary', ''), at: 5 })
  for (const at of ['d:2026-03-02', 'cover', 'home']) add(data, at)
})
const order = (data: PlannerData) => readBookmarks(data).map(({ id }) => id)

/**
 * "Month Review" is already twelve characters, so in English the month is cut off, while the
 * shorter Korean name keeps it. A kind without a short name of its own and an unknown prefix both
 * fall back to the general name for an insert.
 */
const names: [at: string, korean: string, english: string][] = [
  ['d:2026-12-25', '12/25', '12/25'],
  ['w:2026-03-04', '3/2 주간', 'Week 3/2'],
  ['motto', '첫 장', 'First Page'],
  ['i:DIARY', '일기 3/7', 'Diary 3/7'],
  ['i:PLAN', '한 달 정리 3월', 'Month Review'],
  ['i:CORNELL', '속지', 'Insert'],
  ['i:DAMAGED', '일기', 'Diary'],
  ['z:later', '속지', 'Insert'],
]
for (const [at, korean, english] of names)
  test(`the page ${at} is called ${korean}`, () =>
    expect([bookmarkPageName(planner, at, 'ko'), bookmarkPageName(planner, at, 'en')]).toEqual([
      korean,
      english.slice(0, 12),
    ]))

test('a page is marked once, and both bookmarks go that two devices made', () => {
  // This second bookmark has no `o`, colour or time, so reading it also relies on the defaults.
  const twice = produce(planner, (data) => extSet(data, 'bmk', 'second', { at: 'cover' }))
  expect(order(produce(twice, (data) => add(data, 'cover')))).toEqual(['d:2026-03-02', 'home'])
  expect(readBookmarks(planner).map(({ c, o }) => [c, o])).toEqual([
    [0, 0],
    [1, 1],
    [2, 2],
  ])
  // 27 more on top of the three make 30, the limit for a book; the next one must be refused and
  // leave the record as it was.
  const full = produce(planner, (data) => {
    for (let at = 3; at < 30; at++) add(data, `i:${at}`)
  })
  expect(produceWith(full, (data) => add(data, 'motto'))).toEqual({ record: full, result: 'full' })
})

test('a name is short, and a blank one gives the page its own again', () => {
  const named = (name: string) => {
    const data = produce(planner, (draft) => renameBookmarkIn(draft, 'cover', name, 'ko'))
    return bookmarkNameOf(data, readBookmarks(data)[1]!, 'ko')
  }
  // The space in front is trimmed before the cut, so all twelve places go to the fourteen
  // syllables given.
  expect([named(' 가나다라마바사아자차카타파하'), named('  ')]).toEqual(['가나다라마바사아자차카타', '표지'])
})

test('bookmarks trade places, also when a merge gave several the same', () => {
  // Cover and home now share place 1 and the same time, so the id decides and cover comes first.
  // Swapping 1 with 1 would change nothing; the step has to number all three anew before home can
  // pass cover.
  const same = produce(planner, (data) => extSet(data, 'bmk', 'home', { at: 'home', o: 1, t: now }))
  expect(order(produce(same, (data) => stepBookmarkIn(data, 'home', -1)))).toEqual(['d:2026-03-02', 'home', 'cover'])
  // There is nothing before the first bookmark, so nothing is written and `produce` hands back the
  // very same object.
  expect(produce(planner, (data) => stepBookmarkIn(data, 'd:2026-03-02', -1))).toBe(planner)
  expect(order(produce(planner, (data) => reorderBookmarkIn(data, 0, 2)))).toEqual(['cover', 'home', 'd:2026-03-02'])
})

test('a week is marked under its Monday, whichever day it starts on', () => {
  // 3 May 2026 is a Sunday. As the first day of a week it belongs to the Monday after it, not to
  // the one six days before.
  expect(['2026-05-03', '2026-05-04'].map((week) => bookmarkKeyOfPage({ week }))).toEqual([
    'w:2026-05-04',
    'w:2026-05-04',
  ])
})

const skipped = produce(planner, (data) => setSkippedIn(data, DAY, true))
/**
 * A hidden day leads to the next visible one, and a week before the period to the period's first
 * week. Both still open a page but are faint; a missing insert and an empty target lead nowhere.
 */
const targets: [at: string | null, go: string | null, hint: string | undefined][] = [
  ['d:2026-03-06', 'd:2026-03-06', undefined],
  [`d:${DAY}`, 'd:2026-03-08', 'bookmarkHidden'],
  ['w:2026-02-02', 'w:2026-03-02', 'bookmarkHidden'],
  ['i:gone', null, 'bookmarkMissing'],
  [null, null, 'unknownPage'],
]
for (const [at, go, hint] of targets)
  test(`the bookmark ${at} leads to ${go}`, () => {
    const period = { start: '2026-03-02', end: '2026-03-31' }
    expect(resolveBookmarkTarget(skipped, period, at)).toEqual({
      go,
      faint: hint !== undefined,
      ...(hint ? { hint } : {}),
    })
  })

/**
 * A daily page has room for twelve tabs. With thirteen, the last place goes to the "more" tab,
 * which leaves eleven and stands for two.
 */
const layouts: [paper: 'daily' | 'weekly', count: number, heights: number[] | null, shown: number, more: number][] = [
  ['daily', 0, null, 0, 0],
  ['daily', 12, null, 12, 0],
  ['daily', 13, null, 11, 2],
  ['weekly', 9, null, 7, 2],
  ['daily', 6, [400, 400, 400, 400], 3, 3],
]
for (const [paper, count, heights, shown, more] of layouts)
  test(`${count} tabs on a ${paper} page: ${shown} and ${more} more`, () => {
    const layout = bookmarkTabLayout(paper, count, [count - 1], heights)
    expect([layout.tabs.length, layout.more?.n ?? 0]).toEqual([shown, more])
    // The last bookmark is the current one. When it has no tab of its own, the "more" tab must be
    // marked in its place; with no bookmarks there is nothing to check.
    const last = layout.more ?? layout.tabs.at(-1)
    if (last) expect(last.current).toBe(true)
  })
