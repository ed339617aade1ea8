/*
 * Checks `countBook` through the functions that move about in a book: finding the leaf of a day,
 * landing on a spread and turning. Each book starts on Monday 2 March 2026, which is index 0, so
 * index 5 is a Saturday. `last` is passed by hand and has to be the index of `end`.
 */
import { expect, test } from 'vitest'
import { produce } from '../base/produce.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { PlannerData, PlannerDraft } from '../records/types.ts'
import { leafKey, nearestUsableLeaf, turnReveal } from './book-layout.ts'
import { countBook } from './book-record.ts'
import { setSkippedIn } from './hidden-days.ts'
import { landingLeaf, lastSpread, leafIndexOf, pageAtLeaf } from './leaves.ts'
import { setHiddenWeekdays } from './rules.ts'

/** It begins on a Monday. */
function bookOf(edit: (data: PlannerDraft) => unknown, end?: string, last: number | null = null, latest = 0) {
  const data = produce(emptyPlannerData() as PlannerData, (draft) => void edit(draft))
  return countBook({
    kind: 'daily',
    data,
    planner: { start: '2026-03-02', ...(end && { end }) },
    weekStart: 1,
    last,
    latest,
  })
}
const weekdays = (data: PlannerDraft) => setHiddenWeekdays(data, [6, 7])
const day = (index: number) => ({ type: 'dated', index }) as const

test('with days off, a planner without an end has no back cover and opens on any day', () => {
  const book = bookOf(weekdays, undefined, null, 1400)
  expect(lastSpread(book)).toBeNull()
  const shown = (index: number) => pageAtLeaf(leafIndexOf(day(index), book), book)
  // A Saturday stands on the Monday after it.
  expect([shown(1400), shown(5)]).toEqual([day(1400), day(7)])
})

test('a long planner is counted to its end, and closes on its last day that is shown', () => {
  // Index 1399 is a Sunday, so with weekends hidden the last day shown is Friday, 1397.
  const book = bookOf(weekdays, '2029-12-30', 1399)
  expect(landingLeaf(lastSpread(book)!, 1, book)).toEqual(day(1397))
  // Asking for the hidden last day leads to the last page, and after it come only leaves that are
  // not pages.
  expect(nearestUsableLeaf(book, leafIndexOf(day(1399), book), 1)).toBeNull()
})

test('a turn shows the back of its leaf, leaves skipped days out, and finds nothing under a cover', () => {
  const book = bookOf((data) => setSkippedIn(data, '2026-03-04', true), '2026-03-08', 6)
  // The values come in the order front, back, revealed; the sign of `to - from` gives the
  // direction.
  const turn = (from: number, to: number) =>
    Object.values(turnReveal(book, to - from, { spread: from }, { spread: to })!).map(
      (page) => page && leafKey(page.leaf),
    )
  // 4 March has index 2, so `d3` is on the back of `d1`.
  expect([turn(2, 3), turn(1, 0), turn(5, 6)]).toEqual([
    ['d1', 'd3', 'd4'],
    ['insideCover', 'cover', null],
    ['insideBack', 'backCover', null],
  ])
})
