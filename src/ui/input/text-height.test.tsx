/*
 * Checks in a real textarea, 60px high with rows of 20px, how far putCaret scrolls. Each call with
 * the same text starts from where the one before has left the field.
 */
import { beforeEach, expect, test } from 'vitest'
import { putCaret } from './text-height.ts'

const field = () => document.querySelector('textarea')!
const lines = (count: number) => Array.from({ length: count }, (_, row) => `row ${row}`).join('\n')

beforeEach(() => {
  document.body.innerHTML =
    '<textarea style="width:60px;height:60px;padding:0;border:0;font:10px/20px monospace;overflow:hidden"></textarea>'
})

async function scrolledBy(text: string, at: number, whiteSpace = 'pre-wrap') {
  const area = field()
  area.style.whiteSpace = whiteSpace
  if (area.value !== text) area.value = text
  putCaret(area, at)
  // putCaret scrolls in a microtask that was queued before this one, so it is done when the await
  // returns.
  await Promise.resolve()
  return [area.scrollLeft > 0, area.scrollTop]
}

test('a caret that is put where the field does not show it brings its row into sight, and no other', async () => {
  const text = lines(9)
  const rows = text.split('\n').map((_, row) => lines(row + 1).length)
  expect(await scrolledBy(text, rows[2]!)).toEqual([false, 0])
  // Row 8 begins at 160px: 160 + 20 - 60 = 120. Row 7, at 140px, is then in sight already, and
  // nothing moves.
  expect(await scrolledBy(text, rows[8]!)).toEqual([false, 120])
  expect(await scrolledBy(text, rows[7]!)).toEqual([false, 120])
  expect(await scrolledBy(text, 0)).toEqual([false, 0])
  const line = 'a line that is far too long for it'
  expect(await scrolledBy(line, line.length, 'pre')).toEqual([true, 0])
  expect(await scrolledBy(line, 0, 'pre')).toEqual([false, 0])
})
