/*
 * Checks where a text box lands on squared, ruled and free note paper when it is placed, moved,
 * resized or widened. The table compares whole places, so a leftover `ln` or `fs` from another
 * paper would fail too. A last test goes down the rules one by one and counts the rows left below.
 */
import { expect, test } from 'vitest'
import type { TextBoxPlace } from '../inserts/attachments.ts'
import { insertPageForm } from '../inserts/forms.ts'
import { moveTextBox, resizeTextBox, snapTextBox, textBoxFrame, textBoxRuling } from './placing.ts'

const [grid, lines, blank] = ['grid', 'line', 'blank'].map((look) => insertPageForm('note', look)) as [Form, Form, Form]
type Form = ReturnType<typeof insertPageForm>

/**
 * A square is about 50.3 wide, ten of them making 503, so a move by 30 rounds to one square and
 * one by -20 to none.
 */
const onGrid = { x: 163, y: 369, w: 503, ln: 2 }
const onLines = { x: 200, y: 344, w: 600, ln: 1 }
const free = { x: 200, y: 100, w: 600, fs: 80 }

// oxfmt-ignore
const cases: [name: string, place: TextBoxPlace, wanted: TextBoxPlace][] = [
  ['begins two squares from the end of a grid, and inside it', snapTextBox(grid, 1215, 1870), { x: 1119, y: 1777, w: 101, ln: 2 }],
  ['begins on the pressed rule', snapTextBox(lines, 200, 400), { x: 200, y: 344, w: 1019, ln: 1 }],
  ['begins around a point of free paper, and on the page', snapTextBox(blank, 1270, 10), { x: 1157, y: 0, w: 120, fs: 40 }],
  ['moves by whole squares', moveTextBox(grid, onGrid, 30, -20), { x: 214, y: 369, w: 503, ln: 2 }],
  ['gets narrower at the end of the rules', moveTextBox(lines, onLines, 700, 80), { x: 900, y: 420, w: 319, ln: 1 }],
  ['keeps the size of its writing on its way onto a grid', moveTextBox(grid, free, 0, 400), { x: 214, y: 520, w: 604, ln: 4 }],
  ['and on its way off the rules', moveTextBox(lines, onLines, 0, -300), { x: 200, y: 44, w: 600, fs: 50 }],
  ['grows by a rule', resizeTextBox(lines, onLines, 1), { ...onLines, ln: 2 }],
  ['grows no larger than 200', resizeTextBox(blank, { ...free, fs: 190 }, 1), { ...free, fs: 200 }],
  ['is widened by whole squares up to the last', textBoxFrame(grid, onGrid, 5000), { ...onGrid, w: 1056 }],
  ['keeps a least width', textBoxFrame(blank, free, -40), { ...free, w: 120 }],
]
// The places are worked out while the table is built, so an error thrown there stops the whole
// file, not one test.
for (const [name, place, wanted] of cases) test(`a text box ${name}`, () => expect(place).toEqual(wanted))

test('a box may fill its ruling down to the end, wherever its stored corner was rounded to', () => {
  for (let row = 0; row < 21; row++) {
    const box = snapTextBox(lines, 100, 270 + 76.12 * row)
    // The first rule leaves all 21 rows and the last leaves one; a corner rounded to whole units
    // must not cost a row.
    expect(textBoxRuling(lines, box)).toMatchObject({ ruling: 'line', region: { count: 21 - row } })
  }
})
