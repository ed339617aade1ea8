/*
 * Checks line breaking and shrinking without real fonts. The estimated widths make the expected
 * breaks workable by hand: at size 10 a Korean syllable is 10 wide, a small Latin letter 5.2 and a
 * space 3.
 */
import { expect, test } from 'vitest'
import { breakCardLines, estimateTextWidth, fitCardText } from './card-text.ts'

const lines = (text: string, letters: number) => breakCardLines(text, 10, letters * 10, estimateTextWidth)

test('Korean breaks anywhere, other words only when a line cannot hold them', () => {
  expect(lines('전시 뒤풀이', 4)).toEqual(['전시 뒤', '풀이'])
  expect(lines('전시, 뒤풀이', 2.2)).toEqual(['전', '시,', '뒤풀', '이'])
  expect(lines('go on  walking', 4)).toEqual(['go on', 'walking'])
  // Seven letters take 36.4 of the 40, and an eighth would need 41.6.
  expect(lines('incomprehensible', 4)).toEqual(['incompr', 'ehensib', 'le'])
  expect(lines('see example.com/some', 7)).toEqual(['see', 'example.com/', 'some'])
  expect(lines('a\n\nb', 4)).toEqual(['a', '', 'b'])
})

test('a text shrinks until it fits, and keeps its words whole where the room has the lines', () => {
  const room = { size: 30, width: 120, height: 75, pitch: 1.25 }
  expect(fitCardText('전시 뒤풀이 장소', { ...room, height: 120 }).lines).toEqual(['전시', '뒤풀이', '장소'])
  const shelf = fitCardText('상비약 진열표는 조제실 벽', { ...room, width: 210, height: 120 })
  expect(shelf.lines).toEqual(['상비약', '진열표는', '조제실 벽'])
  const long = fitCardText('긴 글'.repeat(40), room)
  expect(long.lines.length * long.lineHeight).toBeLessThanOrEqual(75)
  const endless = fitCardText('긴 글'.repeat(4000), room)
  // Shrinking stops at the floor, 0.2 of 30. At 6 pixels a line is 7.5 high, so 75 holds ten.
  expect(endless.px).toBeCloseTo(6)
  expect([endless.lines.length, endless.lines.at(-1)!.at(-1)]).toEqual([10, '…'])
})
