/*
 * Checks which characters of a changed text roll, what stood there before, and which way they go.
 */
import { expect, test } from 'vitest'
import { changedCharIndexes, previousCharAt, rollDirection } from './rolling-digits.ts'

/**
 * D-9 is one character shorter than D-10, so its places 0, 1, 2 meet the old 1, 2, 3 and all
 * differ.
 */
const rolls: [prev: string, next: string, changed: number[], old: string[]][] = [
  ['9', '10', [0, 1], ['', '9']],
  ['D-10', 'D-9', [0, 1, 2], ['-', '1', '0']],
  ['8H20M', '8H30M', [2], ['2']],
  ['8H20M', '8H20M', [], []],
]
for (const [prev, next, changed, old] of rolls)
  test(`from ${prev} to ${next}`, () => {
    expect(changedCharIndexes(prev, next)).toEqual(changed)
    expect(changed.map((at) => previousCharAt(prev, next, at))).toEqual(old)
  })

test('a smaller number rolls down', () =>
  expect([rollDirection(9, 10), rollDirection(10, 9), rollDirection(undefined, 9)]).toEqual(['up', 'down', 'up']))
