/*
 * Pins how handwritten text is wrapped, shrunk to one line, laid out on rows and hit by a press,
 * all in the `classic` hand. Room is counted in syllables, so that a case can be worked out by
 * eye. Tables drive the wrapping and caret cases, and a seeded random run checks what must hold
 * for any mix of parts. The measurer is state that the tests share, so the one that swaps it
 * relies on the call after each test.
 */
import { afterEach, expect, test } from 'vitest'
import { builtinMeasure } from './advances.ts'
import { caretIndexInLines } from './caret.ts'
import { renewMeasures, setDefaultMeasurer } from './measure.ts'
import { TextFit } from './text-fit.ts'
import { wrapKeepWords } from './wrap.ts'

afterEach(() => setDefaultMeasurer())

/**
 * Nominal size, at which `syllables(1)` is 36.2109375 and `syllables(4)` is 144.84375.
 */
const size = 50
/** Room for so many syllables of the classic handwriting at that size. */
const syllables = (count: number) => count * 0.8046875 * size * 0.9

/**
 * `width` is in syllables. The expected lines keep their hanging spaces but not their line breaks.
 * In a room of 4, "가나다라   " is full after its letters, and the three spaces do not push anything
 * down.
 */
const wraps: [name: string, text: string, width: number, lines: string[]][] = [
  ['an empty text is one empty line', '', 5, ['']],
  ['Hangul breaks between any two syllables', '가나다라마바', 4, ['가나다라', '마바']],
  ['spaces hang at the end of the upper line', '가나다라   마바', 4, ['가나다라   ', '마바']],
  ['a line break behind such spaces belongs to that line', '가나다라  \n마바', 4, ['가나다라  ', '마바']],
  ['CR LF counts as one break', '가\r\n\r\n나', 4, ['가', '', '나']],
  ['a closing bracket never begins a line', '가나다라) 마', 4, ['가나다', '라) 마']],
  ['an opening bracket keeps the word behind its spaces', '가나 (  다라마', 4.2, ['가나 ', '(  다라마']],
  ['dots may begin a line after a space', '가나다라 …마', 4, ['가나다라 ', '…마']],
  ['a fraction stays whole', '가나다 12/25', 4, ['가나다 ', '12/25']],
  ['so does a number with letters and slashes', '가나다 A/B/12', 5, ['가나다 ', 'A/B/12']],
  ['and one with hyphens', '가나다 010-1234-5678', 8, ['가나다 ', '010-1234-5678']],
  ['unless it is longer than a line', '가나 010-1234-5678', 6, ['가나 ', '010-1234-', '5678']],
  ['a letter behind a hyphen may begin a line', '가나다 14-D', 5.3, ['가나다 14-', 'D']],
  ['a minus sign stays with its number', '가나다라 -12', 5.3, ['가나다라 ', '-12']],
  ['a slash between spaces may begin a line', '가나다 / 라', 3.2, ['가나다 ', '/ 라']],
  ['a word wider than the line is cut', 'wwwwwwwwww', 3, ['wwww', 'wwww', 'ww']],
  ['a syllable wider than the line takes one of its own', '가나', 0, ['가', '나']],
  ['a lonely duration takes the last word along', '수학 문제 풀기 · 30분', 7.2, ['수학 문제 ', '풀기 · 30분']],
  ['but not over a line break', '수학 문제 풀기 ·\n30분', 9, ['수학 문제 풀기 ·', '30분']],
  [
    'Hangul in pieces is as wide as its syllables',
    '가나다라마'.normalize('NFD'),
    4,
    ['가나다라', '마'].map((line) => line.normalize('NFD')),
  ],
]
for (const [name, text, width, lines] of wraps)
  test(`wrapping: ${name}`, () => expect(TextFit.wrap(text, size, syllables(width), 'classic')).toEqual(lines))

test('words stay whole when asked', () => {
  // "가나다 라" would fit in five syllables, so plain wrapping could part the second word; here it
  // moves down whole.
  expect(wrapKeepWords('가나다 라마바 사', size, syllables(5), 'classic')).toEqual(['가나다 ', '라마바 사'])
})

test('lines cover the whole text, whatever it holds', () => {
  const parts = [
    '가',
    '한글',
    ' ',
    '  ',
    'word',
    '12',
    '/',
    '-',
    '(',
    ')',
    '…',
    '\n',
    '\r\n',
    '👩‍👩‍👧',
    'é',
    '“',
    '₩',
    '·',
    '30분',
    '。',
  ]
  // A fixed seed gives the same texts each time, so a reported run can be repeated. The products
  // stay far below 2^53 and are exact. The first draw turns 7 into 337897, and `next(14)` gives 7,
  // so run 0 has 8 parts.
  let seed = 7
  const next = (below: number) => (seed = (seed * 48271) % 2147483647) % below
  for (let run = 0; run < 2000; run++) {
    // At least one part, because an empty text is one empty line and would break the length check
    // below.
    const text = Array.from({ length: 1 + next(14) }, () => parts[next(parts.length)]).join('')
    // Rooms go from 0 to 7 syllables; 0 covers the case where not even one letter fits.
    const ranges = TextFit.lineRanges(text, size, syllables(next(8)), 'classic')
    const joined = ranges.map(({ location, length }) => text.slice(location, location + length)).join('')
    // Ranges include the line breaks that `wrap` leaves out, so joined they must give back the
    // text without gap or overlap.
    expect(joined, `run ${run}: ${JSON.stringify(text)}`).toBe(text)
    expect(ranges.every(({ length }) => length > 0)).toBe(true)
  }
})

test('one line shrinks to the floor and is then cut', () => {
  const fit = (text: string, width: number, floor: number) =>
    TextFit.oneLineFit(text, size, syllables(width), floor, 'classic')
  // Breaks become single blanks and the ends are trimmed before anything is measured.
  expect(fit(' 가\n나 ', 5, 0.4)).toEqual({ line: '가 나', scale: 1, truncated: false })
  expect(fit('가나다라마바사아', 4, 0.4)).toMatchObject({ line: '가나다라마바사아', truncated: false })
  // 4 / 8 = 0.5 lies above the floor. Only close, since rounding may cost a further step of 0.995.
  expect(fit('가나다라마바사아', 4, 0.4).scale).toBeCloseTo(0.5)
  // Ten syllables would need 0.4, but the floor holds 0.5, where the room takes eight: seven stay,
  // and "…" ends the line.
  expect(fit('가나다라마바사아자차', 4, 0.5)).toEqual({ line: '가나다라마바사…', scale: 0.5, truncated: true })
  expect(fit('가나', 0, 0.5)).toEqual({ line: '…', scale: 0.5, truncated: true })
})

test('rows: each text runs down to the next one, and a late row makes all of them smaller', () => {
  const items = [
    { row: 0, text: '가나다라마바사' },
    { row: 1, text: '가나다라마바사' },
    { row: 5, text: '가' },
  ]
  // Row 5 makes six rows out of three, so the scale is 3 / 6 and a row holds four syllables. The
  // first text has just one row before the next begins and must shrink further to get its seven
  // syllables on it. The second may run down to row 4, but needs only two rows.
  const layout = TextFit.rowLayout(items, 3, size, syllables(2), { font: 'classic' })
  expect(layout).toMatchObject({ rows: 6, scale: 0.5, owners: [0, 1, 1, null, null, 2] })
  expect(layout.items[0]).toMatchObject({ lines: ['가나다라마바사'], span: 1 })
})

test('shrinking ends even when a text has more line breaks than lines', () => {
  // Three lines never get down to two, so only the lower bound ends the loop; a floor of 0 is
  // raised to 0.05.
  expect(TextFit.fitScale('가\n나\n다', size, 500, Infinity, 2, 0, 'classic')).toBe(0.05)
})

/** In four syllables' room. The lines from `hidden` on do not show, and the one before them ends in "…". */
const presses: [name: string, lines: string[], row: number, x: number, before: string, hidden?: number][] = [
  ['left of a line means its start', ['가나다라', '마바'], 1, -1, '가나다라'],
  ['on a letter means its nearer side', ['가나다라', '마바'], 0, 1.4, '가'],
  ['right of its middle, too', ['가나다라', '마바'], 0, 1.6, '가나'],
  ['on the last letter of a line stays on it', ['가나다라', '마바 사'], 0, 3.9, '가나다라'],
  ['right of a line means the end of its last word', ['가나다라', '마바 사'], 0, 9, '가나다라마바'],
  ['right of the first half of a number, too', ['가 010-', '5540 나'], 0, 9, '가 010-5540'],
  ['right of a line that wraps at a blank stays before it', ['가나다 ', '라마바'], 0, 9, '가나다'],
  ['so in English', ['call ', 'Mary'], 0, 9, 'call'],
  ['right of a paragraph stays before its break', ['가나 \n', '다'], 0, 9, '가나 '],
  ['right of the last line means the end', ['가나다라', '마 '], 1, 9, '가나다라마 '],
  ['below the last line, too', ['가나다라', '마바'], 2, 0, '가나다라마바'],
  [
    'behind the "…" of hidden lines means the end of them',
    ['가나 ', '다라 ', '010-5540'],
    1,
    3.5,
    '가나 다라 010-5540',
    2,
  ],
  ['before that "…" means the letters there', ['가나 ', '다라 ', '010-5540'], 1, 0.9, '가나 다', 2],
  ['behind the "…" of a line that is cut means its end', ['가나다라마바사'], 0, 3.9, '가나다라마바사', 1],
  ['before it means the letters there', ['가나다라마바사'], 0, 2.1, '가나', 1],
]
test.each(presses)('a press %s', (_, lines, row, x, before, hidden) => {
  const text = lines.join('')
  let end = 0
  // Spans follow each other without a gap: "가나다라" and "마바" become 0 to 4 and 4 to 6.
  const spans = lines.map((line) => ({ location: (end += line.length) - line.length, length: line.length }))
  // The room is passed only for the last line that shows, where a "…" may stand in for the rest.
  const room = hidden === row + 1 ? syllables(4) : undefined
  const measure = (part: string) => TextFit.width(part, size, 'classic')
  const at = caretIndexInLines(text, spans, row, syllables(x), measure, room)
  // Compares the text before the caret, which reads better than an index. In the first row, 1.4
  // lies left of the second syllable's middle at 1.5 and gives "가"; 1.6 gives "가나".
  expect(text.slice(0, at)).toBe(before)
})

test('old lines are forgotten with a new measurer and when fonts have loaded', () => {
  const lines = () => TextFit.wrap('가나다라', size, syllables(4), 'classic').length
  expect(lines()).toBe(1)
  let stretch = 2
  // Doubled widths leave room for two syllables a line, so four take two lines.
  setDefaultMeasurer((text) => stretch * builtinMeasure(text))
  expect(lines()).toBe(2)
  stretch = 1
  // The measurer is still the same function, so the changed `stretch` needs this call to reach
  // lines already worked out.
  renewMeasures()
  expect(lines()).toBe(1)
})
