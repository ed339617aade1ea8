/*
 * Checks which leaf of an open spread memoTargetOfSpread picks, using an empty daily planner for
 * March 2026.
 */
import { expect, test } from 'vitest'
import { countBook } from '../../core/page-plan/book-record.ts'
import { rectoLeafOf, versoLeafOf } from '../../core/page-plan/leaves.ts'
import { emptyPlannerData } from '../../core/records/planner.ts'
import type { PlannerData } from '../../core/records/types.ts'
import { memoTargetOfSpread } from './memo-layouts.ts'

test('beside two pages the memos are those of the page in use', () => {
  const data = emptyPlannerData() as PlannerData
  const planner = { id: 'A', name: '', cover: 0, start: '2026-03-02', end: '2026-03-31', created: '2026-03-02' }
  const book = countBook({ kind: 'daily', data, planner, weekStart: 1, last: 29, latest: 0 })
  const [spread, left, right] = [5, versoLeafOf(5), rectoLeafOf(5)]
  const target = (focus: number) => memoTargetOfSpread({ data, planner, book, spread, focus })?.P
  // A focus of -1 is on neither leaf. With neither day being today, the choice falls to the first
  // candidate, and the right leaf is listed before the left one.
  expect([left, right, -1].map(target)).toEqual([left, right, right])
})
