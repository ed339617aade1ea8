/*
 * Checks strokes over a timetable without a pointer: a stroke is started on a small day, its end
 * is put in directly, and the cells, marker spans and words that come of it are compared. Cells go
 * in as shown and come out as stored, so a second clock that begins at midnight keeps the two
 * numberings apart.
 */
import { expect, test } from 'vitest'
import { emptyDay } from '../records/day.ts'
import { standardClock, TimetableClock, type SlotRange } from './clock.ts'
import { markerStroke, startStroke, strokeAt, strokeWords, type TimetableToolWord } from './strokes.ts'

/**
 * Shown cell 0 is stored cell 108 here and shown 36 is stored 0, so a range across 36 falls into
 * two stored pieces.
 */
const midnight = new TimetableClock(0)
const empty = emptyDay().slots
const painted = (...cells: [slot: number, pen: number][]) =>
  cells.reduce((day, [slot, pen]) => day.with(slot, pen), empty)
const tool = (word: TimetableToolWord, pen = 2) => ({ word, pen, marker: 'meal' })
/**
 * The paint is settled by the cell under `from`; only the end is replaced afterwards, so `to`
 * never changes the colour.
 */
const drag = (word: TimetableToolWord, day: readonly number[], from: number, to: number, clock = standardClock) => ({
  ...startStroke(tool(word), clock, day, from),
  current: to,
  moved: true,
})

test('a pen paints what it is drawn over, and clears where it begins on its own colour', () => {
  const day = painted([10, 2], [12, 5])
  const cells = (from: number, to: number, word: TimetableToolWord = 'pen') =>
    strokeAt(day, drag(word, day, from, to)).slice(9, 14)
  expect(cells(9, 12)).toEqual([2, 2, 2, 2, -1])
  expect(cells(12, 9)).toEqual([2, 2, 2, 2, -1])
  // Cell 10 already has pen 2, so the whole stroke clears, the 5 in cell 12 included.
  expect(cells(10, 12)).toEqual([-1, -1, -1, -1, -1])
  expect(cells(12, 13, 'eraser')).toEqual([-1, 2, -1, -1, -1])
  // Dragged back, the stroke uncovers what was there.
  expect(cells(9, 9)).toEqual([2, 2, -1, 5, -1])
  // `toBe` asks for the very same list: a note has no paint, so the day comes back uncopied.
  expect(strokeAt(day, drag('note', day, 0, 40))).toBe(day)
})

test('on a page from midnight a stroke covers the cells that it is drawn over', () => {
  const day = strokeAt(empty, drag('pen', empty, 34, 37, midnight))
  // Shown 34 to 37 are stored 142, 143, 0 and 1, collected here in stored order.
  expect(day.flatMap((pen, slot) => (pen === 2 ? slot : []))).toEqual([0, 1, 142, 143])
})

const markers: [name: string, clock: TimetableClock, from: number, to: number | null, SlotRange, SlotRange | null][] = [
  ['a tap takes an hour', standardClock, 100, null, [100, 105], null],
  ['a tap takes no more than the page has', standardClock, 141, null, [141, 143], null],
  ['a tap before 06:00 goes on behind it', midnight, 33, null, [141, 143], [0, 2]],
  ['a tap at the end of the page stays there', midnight, 143, null, [107, 107], null],
  ['a drag of more than half a day covers what it was drawn over', midnight, 0, 73, [108, 143], [0, 37]],
  ['a drag upwards keeps the side where it began', midnight, 41, 30, [0, 5], [138, 143]],
]
for (const [name, clock, from, to, span, carry] of markers)
  test(`markers: ${name}`, () => {
    // Without an end the stroke stays unmoved, which makes it a tap. From shown 33 the hour is 33
    // to 38: stored 141 to 143, then 0 to 2 as the carry.
    const stroke = to === null ? startStroke(tool('meal'), clock, empty, from) : drag('meal', empty, from, to, clock)
    expect(markerStroke(stroke)).toMatchObject({ anchor: clock.storedSlot(from), span, carry })
  })

test('a stroke is told in the hours of its page', () => {
  expect(strokeWords(drag('pen', empty, 18, 26)).label).toBe('9:00 > 10:30 · 1시간 30분')
  expect(strokeWords(startStroke(tool('meal'), midnight, empty, 33)).label).toBe('5:30 > 6:30 · 1시간')
  // Whole hours widen 20 to 25 into 18 to 29, twelve cells.
  const hours = { ...startStroke(tool('pen'), standardClock, empty, 20, true), current: 25 }
  expect(strokeWords(hours).label).toBe('9:00 > 11:00 · 2시간')
})
