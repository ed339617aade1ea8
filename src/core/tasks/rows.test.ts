/*
 * Checks how tasks get and keep their rows, with days written as strings such as "Aa0 b1". dayOf
 * reads such a string, the function under test repairs the day or edits a draft of it, and written
 * prints the tasks for comparison with the wanted string. That one comparison covers rows,
 * highlighters and the order of the tasks. The last tests look at the layout directly: that it is
 * reused for the same tasks, and how many lines a text takes.
 */
import { expect, test } from 'vitest'
import { produce, type Draft } from '../base/produce.ts'
import type { Day, Task } from '../records/types.ts'
import {
  addTaskAtRow,
  bringTogether,
  dayTaskLayout,
  insertTaskAtRow,
  partnerTaskIds,
  placeNewTask,
  regroupTask,
  withNormalisedRows,
  withRowsApart,
} from './rows.ts'

/**
 * Must stay long enough to take exactly two lines when wrapped; many expected rows below count on
 * that.
 */
const long = '아주 긴 할 일이라서 한 줄에 다 들어가지 않고 아랫줄로 넘어가요'

/** "a0 b1 c" is three tasks: a on row 0, b on row 1, c without a row. A capital letter before the name is its highlighter. */
function dayOf(tasks: string): Day {
  const read = (text: string): Task => {
    // The parts are an optional capital, a lower-case id and an optional row, which may be
    // negative. The row is still text when tested, so "0" counts as given and "a0" really gets row
    // 0. The id long brings the long text with it, also after a capital as in "Along0".
    const [, pen, id, row] = /^([A-Z]?)([a-z]+)(-?\d*)$/.exec(text)!
    return {
      id: id!,
      text: id === 'long' ? long : id!,
      mark: 0,
      ...(pen ? { cat: pen.charCodeAt(0) - 65 } : {}),
      ...(row ? { row: Number(row) } : {}),
    }
  }
  // Tasks stay in the order written, even when their rows run otherwise, so that sorting can be
  // tested. Dropping empty pieces lets an empty string give a day without tasks.
  const tasksOf = tasks.split(' ').filter(Boolean).map(read)
  return { tasks: tasksOf, slots: [], comment: '', memoTags: [], memos: [], notes: [], ddays: [], dayOff: false }
}
/**
 * Prints in the order of the list, not of the rows, so a wrong order fails too. The highlighter is
 * compared with undefined because A is 0, which a plain truth test would miss.
 */
const written = (day: Day) =>
  day.tasks.map(({ id, cat, row }) => `${cat === undefined ? '' : String.fromCharCode(65 + cat)}${id}${row}`).join(' ')
const task = (text: string) => dayOf(text).tasks[0]!

/**
 * In the third case b has an absurd row, gets the lowest free one, 0, and so comes before a. In
 * the last, long covers 0 and 1, which leaves 2 for b.
 */
const repairs: [name: string, from: string, to: string][] = [
  ['a repeated row moves to the lowest free one', 'a0 b0 c3', 'a0 b1 c3'],
  ['a negative row counts as missing', 'a-2 b5', 'a0 b5'],
  ['a row of a damaged file does too', 'a2 b1000000000', 'b0 a2'],
  ['old tasks without rows are grouped by highlighter', 'Aa b Ac Bd', 'Aa0 Ac1 b2 Bd3'],
  ['and follow the lines that their texts take', 'long b', 'long0 b2'],
]
for (const [name, from, to] of repairs)
  test(`repairing rows: ${name}`, () => expect(written(withNormalisedRows(dayOf(from)))).toBe(to))

// In the first case b and c keep 5 and 6, while d and e go on to 7 and 8. In the third, long finds
// only row 6 free before b on 7 and needs two lines, so it goes to 8.
test.each([
  ['below the other one', 'a0 b5 c6 d5 e6', 'a0 b5 c6 d7 e8'],
  ['below a long text', 'a5 b5 long6', 'a5 long6 b8'],
  ['where a long text has all its lines', 'a5 long5 b7', 'a5 b7 long8'],
  ['up when the page is full below', 'a0 b14 c14', 'a0 c1 b14'],
])('of two who have written on one row the second goes on %s', (_, from, to) =>
  expect(written(withRowsApart(dayOf(from)))).toBe(to),
)

// Who wrote a line is told by its first letter.
test.each([
  ['stay together, and the first stays', 'xa0 ya0 xb1 yb1 xc2', 'xa0 xb1 xc2 ya3 yb4'],
  ['or whoever began further up', 'xa0 ya1 xb1 yb2', 'xa0 xb1 ya2 yb3'],
  ['go on below what stood there before', 'xa0 yb1 xc2 yc2 xd3 yd3', 'xa0 yb1 yc2 yd3 xc4 xd5'],
  ['make way alone where a free line is between them', 'xa0 ya0 yb2', 'xa0 ya1 yb2'],
  [
    'stand above where they have room only there',
    'xa9 ya9 xb10 yb10 xc11 yc11 xd12 yd12',
    'ya0 yb1 yc2 yd3 xa9 xb10 xc11 xd12',
  ],
  [
    'keep their order on further rows where they have none',
    'xa3 xb4 xc5 xd6 xe7 xf8 xg9 xh10 xi11 xj12 ya3 yb4 yc5 yd6',
    'xa3 xb4 xc5 xd6 xe7 xf8 xg9 xh10 xi11 xj12 ya13 yb14 yc15 yd16',
  ],
])('of two lists that were begun apart the lines %s', (_, from, to) =>
  expect(written(withRowsApart(dayOf(from), ({ id }) => id[0]))).toBe(to),
)

test('a day in order stays the same record', () => {
  const day = dayOf('a0 b4')
  // Identity, not equality: a day that needs no repair must not look changed.
  expect(withNormalisedRows(day)).toBe(day)
  // The same list of tasks has to give the very same layout object, not just an equal one.
  expect(dayTaskLayout(day.tasks)).toBe(dayTaskLayout(day.tasks))
})

/**
 * A task on each row from 0 to 14, with x and y at the two ends, so there is no free line to bring
 * them together on. It serves as both start and wanted result.
 */
const fullDay = 'x0 a1 b2 c3 d4 e5 f6 g7 h8 i9 j10 k11 l12 m13 y14'
/**
 * Pushing stops at the first free line: x inserted at 3 moves a to 4 and b to 5, and c stays on 6.
 * A pushed long text still needs two lines, so in "Aa0 long1 b3 c5" it goes to 2 and b to 4, while
 * c stays on 5.
 */
const placings: [name: string, from: string, edit: (day: Draft<Day>) => unknown, want: string][] = [
  [
    'a line covered by a long text gives the next free one',
    'long0',
    (day) => addTaskAtRow(day, task('x'), 1),
    'long0 x2',
  ],
  ['a row beyond the page is kept', 'a0', (day) => addTaskAtRow(day, task('x'), 20), 'a0 x20'],
  ['inserting pushes the unbroken run below', 'a3 b4 c6', (day) => insertTaskAtRow(day, task('x'), 3), 'x3 a4 b5 c6'],
  ['a carried task goes under its highlighter', 'Aa0 Bb1 c5', (day) => placeNewTask(day, task('Ax')), 'Aa0 Ax1 Bb2 c5'],
  ['or after the last line', 'Aa0 Bb1 c5', (day) => placeNewTask(day, task('Ax'), false), 'Aa0 Bb1 c5 Ax6'],
  ['or into a gap further up', 'a0 b14', (day) => placeNewTask(day, task('x'), false), 'a0 x1 b14'],
  ['a new highlighter takes the first free line', 'Aa0 Bb2', (day) => placeNewTask(day, task('Cx')), 'Aa0 Cx1 Bb2'],
  [
    'a long text passes a place that is too small',
    'a0 b2 c5',
    (day) => placeNewTask(day, task('Dlong')),
    'a0 b2 Dlong3 c5',
  ],
  [
    'but stays on the line that was asked for where long texts shrink',
    'a0 b2',
    (day) => addTaskAtRow(day, task('long'), 1, 'shrink'),
    'a0 long1 b2',
  ],
  [
    'and pushes down what stands where it runs on',
    'Aa0 b2',
    (day) => placeNewTask(day, task('Along')),
    'Aa0 Along1 b3',
  ],
  [
    'one that is pushed down keeps its lines, too',
    'Aa0 long1 b3 c5',
    (day) => placeNewTask(day, task('Ax')),
    'Aa0 Ax1 long2 b4 c5',
  ],
  [
    'or goes up where the page is full below',
    'Aa9 b10 c11 d12 e13 f14',
    (day) => placeNewTask(day, task('Along')),
    'Along0 Aa9 b10 c11 d12 e13 f14',
  ],
  [
    'what came at once stands together below a gap that is too small',
    'a0 x1 Bb2 Bc3 y4',
    (day) => bringTogether(day, ['x', 'y']),
    'a0 Bb2 Bc3 x4 y5',
  ],
  ['or above, where the page is full below', 'a3 b13 x14 y0', (day) => bringTogether(day, ['x', 'y']), 'x0 y1 a3 b13'],
  ['or stays where the day has no such place', fullDay, (day) => bringTogether(day, ['x', 'y']), fullDay],
  ['regrouping leaves a neighbour alone', 'Aa0 Ab1 Bc2', (day) => regroupTask(day, 'b'), 'Aa0 Ab1 Bc2'],
  ['and fetches one that stands apart', 'Aa0 Bc1 Ab5', (day) => regroupTask(day, 'b'), 'Aa0 Ab1 Bc2'],
]
for (const [name, from, edit, want] of placings)
  test(`placing: ${name}`, () => expect(written(produce(dayOf(from), edit))).toBe(want))

test('a task of a partner plan stays on one line', () => {
  const day = dayOf('long0 b5')
  // The ids are compared in capitals, so "Long" becomes LONG. The record whose key starts with e:
  // belongs to an event, and its task b is left out.
  const partner = partnerTaskIds({ 'partner-items': { one: { t: 'Long' }, 'e:two': { t: 'b' } } })
  expect(partner).toEqual(new Set(['LONG']))
  expect(dayTaskLayout(day.tasks).items[0]!.span).toBe(2)
  // The same text took two lines without the set; its id being in the set is what holds it to one.
  expect(dayTaskLayout(day.tasks, 'wrap', 'daily', partner).items[0]).toMatchObject({ span: 1, oneLine: true })
})
