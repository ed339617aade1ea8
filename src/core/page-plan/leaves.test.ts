/*
 * Checks the arithmetic between pages, leaves and spreads on a shared set of sample books, which
 * differ in length, hidden days, pages per week and having an end. One test runs over each book
 * and converts leaves to pages and back; the others pin worked numbers for the back matter, hidden
 * days, turning and the drawn pile.
 */
import { expect, test } from 'vitest'
import {
  backMatter,
  type BookLeafRef,
  bookSequence,
  clampSpread,
  datedIndexOfLeaf,
  landingLeaf,
  lastLeaf,
  lastSpread,
  leafCount,
  leafIndexOf,
  pageAtLeaf,
  spreadForLeaf,
  spreadPager,
  spreadRoom,
  stackDepth,
  stackEdgeCount,
} from './leaves.ts'

/**
 * The hidden list is cleaned to [2, 5]: the duplicate, 40 and -1 drop out. The weekly book ignores
 * its [1], since a pager takes the place of hidden days.
 */
const books = {
  'a year': bookSequence('daily', 364),
  'a leap year': bookSequence('daily', 365),
  'ten days, two of them hidden': bookSequence('daily', 9, [5, 2, 2, 40, -1]),
  'two pages a week': bookSequence('weekly', 3, [1], spreadPager(3)),
  'months without an end': bookSequence('monthly', null),
}

test.each(Object.entries(books))('%s: every leaf holds its page, and the back cover stands alone', (_, book) => {
  // A book without an end has no leaf count, so its first 40 leaves stand in.
  const leaves = leafCount(book) ?? 40
  for (let leaf = 0; leaf < leaves; leaf++) expect(leafIndexOf(pageAtLeaf(leaf, book)!, book)).toBe(leaf)
  expect(leaves % 2).toBe(0)
  expect([pageAtLeaf(-1, book), pageAtLeaf(2.5, book)]).toEqual([null, null])
  if (lastLeaf(book) !== null) expect(pageAtLeaf(leaves, book)).toBeNull()
})

test('the back of the book begins on a right-hand side', () => {
  // The year's last page is on leaf 3 + 364 = 367, so 368 is already even; the leap year ends on
  // 368 and needs a blank.
  expect(Object.values(books).map(backMatter)).toEqual([
    { blank: null, insideBack: 368, backCover: 369 },
    { blank: 369, insideBack: 370, backCover: 371 },
    { blank: 11, insideBack: 12, backCover: 13 },
    { blank: 11, insideBack: 12, backCover: 13 },
    null,
  ])
})

test('hidden days have no leaf of their own', () => {
  const book = books['ten days, two of them hidden']
  // Leaf 5 would be index 2, which is hidden, so it holds 3.
  expect([5, 6].map((leaf) => datedIndexOfLeaf(leaf, book))).toEqual([3, 4])
  expect([2, 3].map((index) => leafIndexOf({ type: 'dated', index }, book))).toEqual([5, 5])
})

test('turning stays in the book and arrives at a page', () => {
  const year = books['a year']
  expect([clampSpread(-3, year), clampSpread(999, year), lastSpread(year)]).toEqual([0, 185, 185])
  const months = books['months without an end']
  expect([clampSpread(0, months), clampSpread(999, months), spreadRoom(9, months)]).toEqual([
    2,
    999,
    { left: 7, right: 120 },
  ])
  const motto: BookLeafRef = { type: 'motto' }
  // Spread 1 pairs the inside cover with the motto, and only the motto counts as a page, from
  // either direction.
  expect([landingLeaf(1, 1, year), landingLeaf(1, -1, year)]).toEqual([motto, motto])
  // The last spread holds no page: it stays open although the window is on the last day.
  expect([185, null].map((spread) => spreadForLeaf({ type: 'dated', index: 364 }, spread, year))).toEqual([185, 184])
})

test('the pile of pages is drawn no deeper than five edges', () => {
  expect([0, 1, 180, 900].map(stackDepth).map((depth) => Number(depth.toFixed(2)))).toEqual([0, 1.11, 5, 5])
  // The full depth of 5 gives 5 / 1.25 = 4 edges.
  expect([0, 1.11, 5].map(stackEdgeCount)).toEqual([0, 1, 4])
})
