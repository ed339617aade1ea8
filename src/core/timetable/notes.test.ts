/*
 * Checks the rules for notes with plain numbers: where a note may be moved or pasted, which cells
 * its letters fill, whose a pressed cell is, and how long words are shortened. Cells are slots of
 * ten minutes, six to a row, so slot 7 is the second cell of row 1. Most cases go straight to one
 * planning function, while the table of owners runs through noteOfCell, which itself relies on
 * noteTextRoom. The fitting cases replace real fonts with a letter that is 1 wide, so widths can
 * be counted by hand.
 */
import { expect, test } from 'vitest'
import type { DayNote } from '../records/types.ts'
import { TimetableClock } from './clock.ts'
import {
  classifyNotePress,
  fitWords,
  noteClipFromText,
  noteOfCell,
  noteTextRoom,
  planNoteMove,
  planNotePaste,
  wrapNoteLines,
} from './notes.ts'
import { slotOfClockText } from './slots.ts'

/**
 * Both ends are inclusive: 3 to 4 is two cells, or twenty minutes.
 */
const note = (id: string, start: number, end: number, text: string): DayNote => ({ id, kind: 'text', start, end, text })

test('a moved note keeps its minutes as far as its hour goes, and only the time of another is in its way', () => {
  const own = note('a', 3, 4, '전화하기')
  const plan = (rows: number, columns: number, others: DayNote[] = []) =>
    planNoteMove(own, [own, ...others], { rows, columns })
  expect(plan(0, 0)).toMatchObject({ span: [3, 4], unchanged: true })
  // Column 3 - 4 is held at 0, and the row cannot go above the first.
  expect(plan(-2, -4)).toMatchObject({ span: [0, 1] })
  // Two cells fit an hour from column 4 at the latest, so the last row gives 23 * 6 + 4 = 142.
  expect(plan(99, 9).span).toEqual([142, 143])
  // Its four letters run on past slot 6, but slot 6 alone is its own. The moves below land on
  // 9-10, 7-8 and 6-7, and just the last one touches it.
  const long = note('b', 6, 6, '회의실안')
  expect([plan(1, 0, [long]).blocked, plan(1, -2, [long]).blocked, plan(1, -3, [long]).blocked]).toEqual([
    false,
    false,
    true,
  ])
  // On a page that begins at midnight stored row 0 is not at the top, so one row up is stored row
  // 23: 23 * 6 + 3 = 141.
  const midnight = planNoteMove(own, [own], { rows: -1, columns: 0 }, new TimetableClock(0))
  expect(midnight.span).toEqual([141, 142])
})

test('a text ends before the next note or badge, and begins beside a badge in its own cell', () => {
  const badge = (slot: number, mk?: string): DayNote => ({ ...note(`m${slot}`, slot, slot + 2, ''), kind: 'meal', mk })
  const room = (...others: DayNote[]) => noteTextRoom(note('a', 7, 7, '글'), others)
  // The row ends before slot 12, so a badge there is no limit, and a sleep has no badge: 12 - 7 =
  // 5 cells.
  expect(room(badge(12), badge(7, 'sleep'))).toEqual({ slot: 7, cells: 5 })
  expect(room(note('b', 11, 11, ''), badge(9))).toEqual({ slot: 7, cells: 2 })
  expect(room(badge(7))).toEqual({ slot: 8, cells: 4 })
  // The next text gives way to that, as long as all have a cell, but else stands at its own time.
  const next = note('b', 8, 8, '')
  expect(room(badge(7), next)).toEqual({ slot: 8, cells: 1 })
  // Slot 7 holds the badge and 8 the first text, so this one is pushed to 9.
  expect(noteTextRoom(next, [badge(7), note('a', 7, 7, '글')])).toEqual({ slot: 9, cells: 3 })
  expect(noteTextRoom(next, [note('a', 7, 7, '긴글')])).toEqual({ slot: 8, cells: 4 })
  const last = note('b', 11, 11, '박하은')
  expect(noteTextRoom(last, [note('a', 7, 7, '글')])).toEqual({ slot: 11, cells: 1 })
  // No open cell is left at or after 11, so the text falls back to the last open one, before the
  // badge.
  expect(noteTextRoom(last, [badge(11)])).toEqual({ slot: 10, cells: 1 })
  expect(noteTextRoom(last, [badge(10)])).toEqual({ slot: 11, cells: 1 })
  const two = [note('a', 6, 6, '혈압약'), note('b', 6, 6, '안약')]
  // The first of two texts in one cell keeps two cells before the other begins: 6 + 2 = 8.
  expect(two.map((each) => noteTextRoom(each, two).slot)).toEqual([6, 8])
  expect(room(note('b', 8, 8, ''), note('c', 9, 9, ''), note('d', 10, 10, ''), note('e', 11, 11, ''))).toEqual({
    slot: 7,
    cells: 1,
  })
})

// "9:00 Mary" was pressed at 9:00.
const at = (time: string) => slotOfClockText(time)
/**
 * The whole line becomes the id, so lines within one case must differ. A time without a dash
 * covers one cell.
 */
const written = (line: string): DayNote => {
  const [time = '', text = ''] = line.split(' ')
  const [first = '', last = first] = time.split('-')
  const badge = text === 'badge' ? ({ kind: 'meal', text: '' } as const) : {}
  return { ...note(line, at(first), at(last), text), ...badge }
}
const own = (notes: string[], clock = new TimetableClock()) => {
  const all = notes.map(written)
  // Asks for the owner of every shown cell, then lists for each note the clock times it won; a
  // badge wins none and gives an empty string.
  const cells = Array.from({ length: 144 }, (_, shown) => noteOfCell(shown, all, clock)?.id)
  return notes.map((id) => cells.flatMap((cell, shown) => (cell === id ? [clock.displayClock(shown)] : [])).join(' '))
}

// oxfmt-ignore
const owners: [name: string, notes: string[], own: string[]][] = [
  ['a short one', ['9:00 Li'], ['9:00']],
  ['a long one', ['9:00 Margaret'], ['9:00']],
  ['one for half an hour', ['9:00-9:20 Margaret'], ['9:00 9:10 9:20']],
  ['one that was dragged beyond its hour', ['9:40-10:20 Li'], ['9:40 9:50']],
  ['the first and the last of a day', ['6:00 Li', '5:50 Margaret'], ['6:00', '5:50']],
  ['one before midnight and one after it', ['23:50 Margaret', '0:00 Li'], ['23:50', '0:00']],
  ['three in an hour', ['9:20 Jonathan', '9:00 Margaret', '9:40 Alexandra'], ['9:20', '9:00', '9:40']],
  ['six in an hour', ['9:00 a', '9:10 b', '9:20 c', '9:30 d', '9:40 e', '9:50 f'], ['9:00', '9:10', '9:20', '9:30', '9:40', '9:50']],
  ['long ones every ten minutes', ['9:00 Margaret', '9:10 Jonathan', '9:20 Alexandra'], ['9:00', '9:10', '9:20']],
  ['one in an hour’s last cell', ['9:50 Margaret'], ['9:50']],
  ['one that begins within the time of another', ['9:00-9:40 Margaret', '9:20 Li'], ['9:00 9:10', '9:20']],
  ['two in one cell', ['9:00 Li', '9:00 Margaret'], ['9:00', '9:20']],
  ['one behind the badge of a meal', ['9:00 badge', '9:00 Li'], ['', '9:00 9:10']],
  ['one before the badge of a meal at an hour’s end', ['9:50 badge', '9:50 Li'], ['', '9:40 9:50']],
  ['one that another had to make room for', ['9:00 badge', '9:00 Li', '9:10 Margaret'], ['', '9:00 9:10', '9:20']],
]
// Where the letters begin counts before the written time. In the last case the badge pushes the
// first text to 9:10, which pushes the second from 9:10 to 9:20, so 9:10 goes to the first.
for (const [name, notes, cells] of owners)
  test(`no cell but its own belongs to a text: ${name}`, () => {
    expect(own(notes)).toEqual(cells)
    // Owners are compared as clock times, so the hour at which the page begins must not change
    // them.
    expect(own(notes, new TimetableClock(0))).toEqual(cells)
  })

test('a press moves the picked note, picks another by its words, or only ends the picking', () => {
  const at = { pointerType: 'mouse', slot: 7, under: null, writes: false, picked: null, pickedAnywhere: false }
  const picked = { note: 'a', box: [6, 8] } as const
  // Slot 7 lies in the picked box, and that is asked before the note under the pointer.
  expect(classifyNotePress({ ...at, picked, pickedAnywhere: true, under: 'b' })).toEqual({ kind: 'move', note: 'a' })
  expect(classifyNotePress({ ...at, under: 'b' })).toEqual({ kind: 'select', note: 'b' })
  // Null lets a stroke begin.
  expect(classifyNotePress({ ...at, pointerType: 'touch', under: 'b' })).toBeNull()
  expect(classifyNotePress({ ...at, slot: 20, picked, pickedAnywhere: true })).toEqual({ kind: 'swallow' })
  // With writing in hand the press is not swallowed, since what is typed next needs a place.
  expect(classifyNotePress({ ...at, slot: 20, picked, pickedAnywhere: true, writes: true })).toBeNull()
})

test('pasted text is one short line; a copied note comes back whole', () => {
  const clip = { text: '회의', cells: 3, from: { day: '2026-03-01', start: 40 } }
  // The very same object comes back, so its length and origin are kept.
  expect(noteClipFromText('회의', clip)).toBe(clip)
  expect(noteClipFromText('\t 첫 줄 \r\n\n둘째 줄\n', clip)).toEqual({
    text: '첫 줄 둘째 줄',
    cells: 1,
    from: null,
    isCut: false,
  })
  // Just the first 4000 characters are looked at before the cut to 500, which keeps a huge paste
  // cheap.
  expect(noteClipFromText('가'.repeat(1_000_000), null)).toMatchObject({ text: '가'.repeat(500), isCut: true })
  expect(noteClipFromText(' \n\t', null)).toBeNull()
  const paste = (page: 'daily' | 'weekly', at: number | null, notes: DayNote[] = []) =>
    planNotePaste(notes, clip, { page, at })
  // Three cells fit from column 3 at the latest, so pointing at 5 gives 3 to 5.
  expect(paste('daily', 5)).toEqual({ span: [3, 5] })
  // Without a pointed cell a daily page uses the copied start: 40 is row 6, column 4, held back to
  // column 3, or 39.
  expect(paste('daily', null)).toEqual({ span: [39, 41] })
  expect(paste('weekly', null)).toEqual({ refused: 'pointHint' })
  expect(paste('daily', 5, [note('b', 4, 4, '긴글')])).toEqual({ refused: 'blocked', by: 'b' })
})

// A letter is as wide as 1.
const fitter = {
  smallest: 0.55,
  legible: 0,
  width: (text: string) => text.length,
  // Breaks by count alone, even inside a word, so keeping words whole is left to the code under
  // test.
  wrap: (text: string, width: number) => text.match(new RegExp(`.{1,${Math.floor(width)}}`, 'g')) ?? [],
  cut: (text: string, width: number) => (text.length <= width ? text : `${text.slice(0, width - 1)}…`),
}

test('long notes break between words, and the last line takes the rest', () => {
  const lines = (text: string, most: number) => wrapNoteLines(text, 6, 9, most, fitter)
  expect(lines('짧은 글', 4)).toEqual(['짧은 글'])
  // The last line has 11 letters for a width of 9: once the lines run out, the rest is not cut.
  expect(lines('오늘은 친구와 공원에서 산책하고 차를 마셨다', 3)).toEqual([
    '오늘은',
    '친구와 공원에서',
    '산책하고 차를 마셨다',
  ])
  // Eight letters exceed the first width of 6, but written smallest and narrowest they take 0.6 *
  // 0.55 * 8 = 2.64, so the word stays whole.
  expect(lines('Interval at the bar', 2)).toEqual(['Interval', 'at the bar'])
  expect(lines('Supermarkets, dry cleaner', 2)).toEqual(['Supermarkets,', 'dry cleaner'])
})

// oxfmt-ignore
const fits: [how: string, text: string, written: string, least: number][] = [
  ['as they are', 'Bow', 'Bow', 1],
  ['narrower', 'Home', 'Home', 0.6],
  ['smaller', 'Interval', 'Interval', 0.33],
  ['on two lines, which fill their row', 'Doors open', 'Doors\nopen', 0.6],
  ['on two lines, between syllables', '아뉴스데이', '아뉴스데이', 0.6],
  ['on two lines, between syllables', '글로리아대찬송', '글로리아\n대찬송', 0.5],
  ['on two lines, when it is one long word', 'Hallelujah!', 'Hallel\nujah!', 0.5],
  ['with "…" for what is left over', 'Pack the chairs away and lock up', 'Pack the\nchairs a…', 0.33],
]
for (const [how, text, words, least] of fits)
  test(`in a narrow room words are written ${how}: ${text}`, () => {
    const fitted = fitWords(text, 3, fitter)
    expect(fitted.text).toBe(words)
    // Size times narrowness is the final width of a letter. For 'Home' it is 3 / 4 = 0.75, and the
    // floor is 0.6 * 0.55 = 0.33.
    expect(fitted.size * fitted.narrow).toBeGreaterThanOrEqual(least)
    const drawn = Math.max(...words.split('\n').map(fitter.width)) * fitted.size * fitted.narrow
    // The reported width must match the longest line as drawn and stay within the room of 3.
    expect([drawn, fitted.width]).toEqual([expect.closeTo(fitted.width), Math.min(fitted.width, 3)])
  })

test('where a screen is too small for small letters, they are written as large as they can be read, and fewer', () => {
  const written = (legible: number) => {
    const { text, size } = fitWords('Pack the instruments away', 3, { ...fitter, legible })
    return [text, size]
  }
  // Two lines can grow to 1.17 * 0.55 = 0.64 of the usual size. That still serves 0.6, but not
  // 0.8, where one line at min(1, 1.25 * 0.8) = 1 has room for 3 / 0.6 = 5 letters, "…" included.
  expect([0, 0.6, 0.8].map(written)).toEqual([
    ['Pack the\ninstrume…', 0.55],
    ['Pack the\ninstrum…', 0.6],
    ['Pack…', 1],
  ])
})
