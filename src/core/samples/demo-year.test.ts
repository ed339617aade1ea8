/*
 * Builds the heavy year and checks that it is repeatable and complete.
 */
import { expect, test } from 'vitest'
import { listDecos } from '../pads/records.ts'
import { bookToText, parseBookText } from '../records/planner.ts'
import { makeHeavyYear } from './demo-year.ts'

test('the heavy year is the same each time, has a note full of ink for every day, and all kinds of stickers', () => {
  const text = bookToText(makeHeavyYear().data)
  const { ext } = parseBookText(text)
  expect(text === bookToText(makeHeavyYear().data)).toBe(true)
  // Four ink groups on each day's note: three of scribbles and one highlight.
  expect(text.match(/"st":/g)).toHaveLength(365 * 4)
  expect(new Set(listDecos({ ext }).map((deco) => /"k":"(.*?)"/.exec(JSON.stringify(deco))?.[1])).size).toBe(8)
})
