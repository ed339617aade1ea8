/*
 * Checks how a diary's text is poured over its rows, around photos and across pages, and how the
 * caret moves through the result. Most cases use a measure with letters of equal width, so that
 * line breaks follow from simple division, and build rows from photos before laying out the text.
 * One case uses the real measure and compares it with the wrapping of other fields. The last ones
 * cover the modules in the band, which need no layout.
 */
import { expect, test } from 'vitest'
import { TextFit } from '../lettering/text-fit.ts'
import { wordAround } from '../lettering/caret.ts'
import { caretOnRow, caretPosition, caretUpDown } from './caret.ts'
import { blankRowsTo, type DiaryMeasure, diaryMeasure, layoutDiaryText } from './flow.ts'
import { diaryModuleSlots } from './layout.ts'
import { ddaysToShow, readDiaryMods, toggleDiaryMod } from './modules.ts'
import { diaryItemRows, type PhotoRect } from './rows.ts'

/** Every letter is 100 wide: a whole row takes eleven. */
const blocks: DiaryMeasure = {
  fit: (text, width) => Math.min(text.length, Math.max(1, Math.floor(width / 100))),
  width: (text) => 100 * text.length,
}
/**
 * With its margin of 6 such a photo spans 384 to 416, inside the first row's 379.224 to 442.12 and
 * clear of the second, which starts at 455.344.
 */
const onFirstRow = (x: number, w: number, r = 0): PhotoRect => ({ x, y: 400, w, h: 20, r })
const middle = onFirstRow(640, 300)
/**
 * Spans 474 to 506 and the full width, so it leaves row 1 without any piece and touches no other
 * row.
 */
const across: PhotoRect = { x: 640, y: 490, w: 1200, h: 20, r: 0 }
const layoutOf = (text: string, photos1: PhotoRect[] = [], pp = 1, align = '') =>
  layoutDiaryText(text, diaryItemRows({ pp, photos1 }), blocks, align)

// oxfmt-ignore
const firstRows: [name: string, photos: PhotoRect[], free: [x: number, w: number][]][] = [
  ['without photos is whole', [], [[63.4, 1155.59]]],
  ['is parted by a photo in its middle', [middle], [[63.4, 412.6], [804, 414.99]]],
  ['keeps a gap of 180', [onFirstRow(757.4, 1000)], [[63.4, 180]]],
  ['drops a narrower one', [onFirstRow(757.39, 1000)], []],
  ['is cut by the tilted shape of a photo', [onFirstRow(640, 300, 90)], [[63.4, 552.6], [664, 554.99]]],
  ['is not cut by a photo that ends where its letters begin', [{ x: 640, y: 363.224, w: 300, h: 20, r: 0 }], [[63.4, 1155.59]]],
]
// The limit of 180 in numbers: a photo centred at 757.4 and 1000 wide keeps words out from 257.4 -
// 14 = 243.4, which is 180 past the left edge at 63.4. Moved by 0.01, it leaves 179.99 and the
// piece is dropped.
for (const [name, photos1, free] of firstRows)
  test(`a row ${name}`, () => expect(diaryItemRows({ photos1 })[0]!.segs.map(({ x, w }) => [x, w])).toEqual(free))

test('text flows around photos, and every paragraph begins a row', () => {
  const placed = (text: string) =>
    layoutOf(text, [middle, across]).lines.map(({ row, x, text: words }) => `${row} ${x} ${words}`)
  expect(placed('abcdefghij')).toEqual(['0 63.4 abcd', '0 804 efgh', '2 63.4 ij'])
  expect(placed('ab\n\nc')).toEqual(['0 63.4 ab', '2 63.4 ', '3 63.4 c'])
  // The trailing space does not count: the first line ends at the right edge, 1218.99 - 200 =
  // 1018.99. The third paragraph has no letter of its own in 'rc' and is centred like the second.
  expect(layoutOf('ab \ncd\nef', [], 1, 'rc').lines.map(({ x }) => Math.round(x))).toEqual([1019, 541, 541])
})

const besidePhoto: [name: string, text: string, lines: string[]][] = [
  ['a word that fits beyond a photo is not cut by it', 'ab cdef', ['ab ', 'cdef']],
  ['nor by the end of a row beside one', 'ab cd ef ghi', ['ab ', 'cd ', 'ef ghi']],
  ['one that fits on neither side is', 'ab cdefgh', ['ab c', 'defg', 'h']],
  ['so is one without which a full page would lose its last words', `ab cdef ${'x'.repeat(176)}`, ['ab c', 'def ']],
]
// In the last case a page holds 4 + 4 + 16 * 11 = 184 letters, exactly the length of the text.
// Keeping 'cdef' whole wastes one place, so the text is poured again with words cut.
for (const [name, text, lines] of besidePhoto)
  test(name, () => {
    const layout = layoutOf(text, [middle])
    expect(layout.lines.slice(0, lines.length).map((line) => line.text)).toEqual(lines)
    expect(layout.overflow).toBeNull()
  })

test('a word leaves the piece before a photo to which it alone comes', () => {
  // The left piece is 180 wide and takes one letter, so it stays empty and the word starts beyond
  // the photo at 671.4.
  const narrow = layoutOf('abc', [onFirstRow(457.4, 400)])
  expect(narrow.lines.map(({ x, text }) => [Math.round(x), text])).toEqual([[671, 'abc']])
})

test('one page holds 17 rows, and two hold 19 and 20', () => {
  const rows = (count: number) => 'a\n'.repeat(count).trimEnd()
  // Each paragraph takes two units, so the 18th begins at 34 and the 40th at 78, just past the 17
  // and the 19 + 20 rows.
  expect([layoutOf(rows(17)).overflow, layoutOf(`${rows(17)}\n`).overflow, layoutOf(rows(40), [], 2).overflow]).toEqual(
    [null, 34, 78],
  )
  expect(caretPosition(layoutOf(rows(20), [], 2), { offset: 38 }, blocks)).toMatchObject({ part: 2, row: 0, ri: 19 })
})

test('the lines are those of any other field, and no character is torn apart', () => {
  const text = `${'오늘은 👨‍👩‍👧 함께 \u1112\u1161\u11AB강을 걸었다. A long walk by the river, '.repeat(14)}끝`
  const { lines } = layoutDiaryText(text, diaryItemRows({ pp: 2 }), diaryMeasure('clean'))
  // Measuring line by line from a short stretch of text has to break it just where wrapping the
  // whole does, joined emoji and separate jamo included.
  expect(lines.map((line) => line.text)).toEqual(TextFit.wrap(text, 50, 1155.59, 'clean'))
})

test('the caret moves along the rows, and always leaves the row that it is on', () => {
  const text = 'abcdefghijklmnopqrstuv\n\nwx'
  const layout = layoutOf(text, [across])
  const step = (offset: number, by: 1 | -1, x: number) =>
    caretUpDown(layout, { offset }, by, x, blocks, text.length).offset
  expect([11, 22].map((offset) => caretPosition(layout, { offset }, blocks)!.row)).toEqual([2, 2])
  // The lines begin at 0, 11, 23 and 24, on rows 0, 2, 3 and 4. From 2 downwards, x = 263 is about
  // two letters in, which gives 11 + 2 = 13; beyond the first and last lines the caret goes to 0
  // and 26.
  expect([step(2, 1, 263), step(2, -1, 263), step(22, -1, 1200), step(13, 1, 263), step(25, 1, 163)]).toEqual([
    13, 0, 11, 23, 26,
  ])
  expect([caretOnRow(layout, 0, 220, blocks)?.offset, caretOnRow(layout, 9, 220, blocks)]).toEqual([2, null])
  expect(wordAround('오늘은 맑음', 5)).toEqual([4, 6])
})

test('a press below the text counts the rows that can be written on', () => {
  expect([
    blankRowsTo(layoutOf('a', [across]), 4),
    blankRowsTo(layoutOf(''), 3),
    blankRowsTo(layoutOf('a\nb'), 0),
  ]).toEqual([3, 3, 0])
})

test('the band holds two modules, and keeps the room of one that it does not know', () => {
  expect([readDiaryMods(undefined, null), readDiaryMods(7, 'cm, cm,wx,mood'), readDiaryMods('', 'cm')]).toEqual([
    ['wx', 'mood'],
    ['cm', 'wx'],
    [],
  ])
  expect([toggleDiaryMod(['later', 'wx'], 'cm'), toggleDiaryMod(['later', 'wx'], 'wx')]).toEqual([null, ['later']])
  // The unknown module keeps the first place, so the comment starts at 55.4 + 575.795 + 20 =
  // 651.195.
  expect(diaryModuleSlots(['later', 'cm'])).toMatchObject([{ id: 'cm', x: 651.195, text: { width: 433.195 } }])
  const ddays = ['a', 'b', 'c'].map((id) => ({ id }))
  expect(
    ['c', 'b', 'gone'].map((chosen) =>
      ddaysToShow(ddays, chosen)
        .map(({ id }) => id)
        .join(''),
    ),
  ).toEqual(['ac', 'ab', 'ab'])
})
