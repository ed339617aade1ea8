/*
 * Checks that drags round to whole places and stay inside the list: nine rows up from index 2
 * gives -2.
 */
import { expect, test } from 'vitest'
import { dragSteps, reorderIndexes } from './row-drag.ts'

test('a row goes to the nearest place, and the others make room', () => {
  expect([1.4, 1.5, -1.5, -9].map((rows) => dragSteps(rows * 40, 40, 2, 5))).toEqual([1, 2, -1, -2])
  expect(reorderIndexes(5, 1, 2)).toEqual([0, 3, 1, 2, 4])
  expect(reorderIndexes(4, 2, -9)).toEqual([1, 2, 0, 3])
})
