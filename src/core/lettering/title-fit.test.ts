/*
 * Pins how a title is fitted into a box: whole words first, then shrinking, and last a cut or a
 * break inside a word, depending on the function.
 */
import { expect, test } from 'vitest'
import { fitTitleLines, fitTwoLines } from './title-fit.ts'

/** Room for so many syllables of the classic handwriting at size 100. */
const syllables = (count: number) => count * 0.8046875 * 90
const line = 112.5

/**
 * The cut cases end at the smallest scale, 0.4, where room for 3 syllables holds 7.5: seven fit on
 * a line, or six with "…".
 */
const names: [name: string, title: string, width: number, height: number, lines: string[], truncated: boolean][] = [
  ['whole words on two lines', '나의 하루\t기록', 5, 2 * line, ['나의 하루', '기록'], false],
  ['a word wider than its line is parted', '가나다라마바사 아', 5, 2 * line, ['가나다라마', '바사 아'], false],
  [
    'cut when two lines are not enough',
    '가나다라마바사 '.repeat(9),
    3,
    2 * line,
    ['가나다라마바사', '가나다라마바…'],
    true,
  ],
  ['one cut line for a low box', '가나다라마바사 아자차카타파하', 3, 50, ['가나다라마바…'], true],
  ['cut at a line break', '가나 다라\n마바\n사아', 9, 30, ['가나 다라…'], true],
]
for (const [name, title, width, height, lines, truncated] of names)
  test(`a planner's name: ${name}`, () =>
    expect(fitTwoLines(title, 100, syllables(width), height, 'classic')).toMatchObject({ lines, truncated }))

test('a title breaks inside a word only when whole words do not fit', () => {
  const fit = (text: string, width: number) => fitTitleLines(text, 90, syllables(width), 90, { font: 'classic' })
  expect(fit('가나 다라', 6)).toEqual({ scale: 1, lines: ['가나 다라'] })
  expect(fit('가나다라 마바', 3)).toMatchObject({ lines: ['가나다라', '마바'] })
  // Kept whole, ten syllables would need 0.3, below the least scale of 0.45; parted five and five,
  // they fit at about 0.6.
  expect(fit('가나다라마바사아자차', 3)).toMatchObject({ lines: ['가나다라마', '바사아자차'] })
  // Thirty syllables exceed two lines even at 0.45, so only the height limits them.
  const long = fit('가나다라마바사아자차'.repeat(3), 3)
  expect(long.scale).toBeLessThan(0.45)
  expect(long.lines.length * 90 * long.scale * 1.1).toBeLessThanOrEqual(90)
})
