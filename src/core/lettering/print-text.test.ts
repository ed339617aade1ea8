/*
 * Pins the printed widths and the stretchable pieces, so a changed advance in either table shows
 * up here.
 */
import { expect, test } from 'vitest'
import { fitTextPieces, fitTextWidth } from './print-text.ts'
import { stampTextWidth } from './stamp-text.ts'

const widths: [text: string, weight: number, width: number | null][] = [
  ['', 400, 0],
  ['A', 400, 0.7],
  ['A', 800, 0.729],
  ['9:00', 600, 2.085],
  ['9:00', 650, 2.085],
  ['PLANNER', 700, 4.626],
  ['9시', 400, null],
]
test('printed words are as wide as the pages were laid out with', () => {
  for (const [text, weight, width] of widths) {
    const got = fitTextWidth(text, weight)
    // `got &&` lets 0 and null through unrounded; other sums lose their floating-point tail.
    expect(got && Number(got.toFixed(6)), `${text} at ${weight}`).toBe(width)
  }
  expect(stampTextWidth('10')).toBeCloseTo(1.311)
  expect(stampTextWidth('10일')).toBeNull()
})

test('dashes stretch, words only spread', () => {
  // Tracking counts once per character: "A" takes 0.7 * 10 + 1 = 8.
  expect(fitTextPieces('A—B', 10, 400, 1)).toEqual([
    { text: 'A', length: 8, adjust: 'spacing' },
    { text: '—', length: 7, adjust: 'spacingAndGlyphs' },
    { text: 'B', length: expect.closeTo(7.76), adjust: 'spacing' },
  ])
  // Splitting leaves an empty string before a leading dash, which must not become a piece.
  expect(fitTextPieces('–5', 10, 400)).toHaveLength(2)
  expect(fitTextPieces('Pe…', 10, 400)).toHaveLength(2)
  expect(fitTextPieces('한글', 10, 400)).toBeNull()
})
