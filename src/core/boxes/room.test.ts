/*
 * Checks how texts on one page leave each other room, with places from `snapTextBox` and rows from
 * `textBoxRuling` as in real use. The first tests look at the width and rows that a text ends up
 * with beside words or a photo, the next at whether new words may be taken in. The last two deal
 * with the caret and with which text a press means.
 */
import { expect, test } from 'vitest'
import { insertPageForm } from '../inserts/forms.ts'
import type { RuledRows } from '../lettering/ruled-text.ts'
import { TextFit } from '../lettering/text-fit.ts'
import { pressedRooms } from '../lettering/words-on-rows.ts'
import { snapTextBox, textBoxRuling } from './placing.ts'
import { type FreeText, hasRoomFor, layFreeTexts, wordsNear } from './room.ts'

const forms = {
  grid: insertPageForm('note', 'grid'),
  line: insertPageForm('note', 'line'),
  blank: insertPageForm('note', 'blank'),
}
type Look = keyof typeof forms

/** Written where it was pressed, as wide as the paper goes. */
const text = (look: Look, x: number, y: number, words: string): FreeText => ({
  id: `${x} ${y}`,
  place: snapTextBox(forms[look], x, y),
  text: words,
  al: 'l',
})

const lay = (look: Look, ...texts: FreeText[]) =>
  texts.map((own) => {
    // All texts are laid together and each is then looked up by its id, which `text` makes from
    // the pressed point; two texts pressed at one point would share an entry.
    const { width, words } = layFreeTexts(forms[look], texts, 'classic').get(own.id)!
    // A width below that of the ruling shows that the text gave way to something on its right.
    return { isWhole: width === textBoxRuling(forms[look], own.place).region.width, rows: words.length }
  })

const long = 'positive control of salt and water'

// oxfmt-ignore
const cases: [name: string, beside: [x: number, y: number, words: string][], wanted: { isWhole: boolean; rows: number }][] = [
  ['stays as wide as it was placed beside a word that it does not reach', [[900, 700, 'A3']], { isWhole: true, rows: 1 }],
  ['wraps before a word that it would run into', [[560, 700, 'A2']], { isWhole: false, rows: 2 }],
  ['and before the nearest of them', [[900, 700, 'A3'], [560, 700, 'A2']], { isWhole: false, rows: 2 }],
  ['stays as it is where wrapping would lead it over another', [[560, 700, 'A2'], [200, 800, 'B1']], { isWhole: true, rows: 1 }],
]
// Rows differ in height, about 100.6 on the grid and 76.12 on free paper, yet the same points must
// lead to the same wrapping.
for (const look of ['grid', 'line', 'blank'] as const)
  for (const [name, beside, wanted] of cases)
    test(`a text on ${look} paper ${name}`, () =>
      expect(lay(look, text(look, 200, 700, long), ...beside.map((each) => text(look, ...each)))[0]).toEqual(wanted))

test('a text wraps before a photo, which would hide its words', () => {
  const own = text('line', 200, 700, long)
  // Tall enough to stand beside both rows, so the second one has to stay clear of it as well.
  const photo = { x0: 560, x1: 900, y0: 600, y1: 1000 }
  const { width, words } = layFreeTexts(forms.line, [own], 'classic', [photo]).get(own.id)!
  expect(words).toHaveLength(2)
  expect(own.place.x + width).toBeLessThan(photo.x0)
  expect(hasRoomFor(forms.line, [], { ...own, text: 'salt' }, long, 'classic', [photo])).toBe(true)
})

test('a text grows below a neighbour’s words, but into none, unless it already lay there', () => {
  const own = text('grid', 200, 700, 'A1')
  const takes = (words: string, ...others: FreeText[]) => hasRoomFor(forms.grid, others, own, words, 'classic')
  const [right, below] = [text('grid', 560, 700, 'A2'), text('grid', 200, 800, 'B1')]
  // Beside A2 the words wrap, and above B1 they stay on one row. With both, wrapping would hit B1
  // and not wrapping A2. In the last case a line break alone opens a row where B1 stands.
  expect([takes(long, right), takes(long, below), takes(long, right, below), takes('A1\n', below)]).toEqual([
    true,
    true,
    false,
    false,
  ])
  // Five units away the two already overlap, and words met before the change do not count against
  // it.
  expect(takes(long, { ...below, place: { ...own.place, x: own.place.x + 5 } })).toBe(true)
})

test('the caret is seen behind any number of blanks', () => {
  const rows = textBoxRuling(forms.grid, text('grid', 200, 700, '').place).region
  const [near, far] = ['a', `a${' '.repeat(20)}`].map((words) => pressedRooms(words, 'l', rows, [], 'classic')[0]!)
  expect(far!.x1 - near!.x1).toBeCloseTo(20 * TextFit.width(' ', rows.fs, 'classic'))
})

test('a press means a text on its words and a square beyond, but not on the words of its neighbour', () => {
  const [own, near] = [text('grid', 200, 700, 'A1 low\nlonger'), text('grid', 270, 700, 'A2')]
  const rows: RuledRows = textBoxRuling(forms.grid, own.place).region
  const others = wordsNear(layFreeTexts(forms.grid, [own, near], 'classic'), own.id, rows.pitch)
  const [first, second] = pressedRooms(own.text, own.al, rows, others, 'classic')
  // The neighbour's word ends the room of the first row.
  expect(first!.x1).toBeCloseTo(near.place.x, 0)
  expect(second!.x1).toBeGreaterThan(near.place.x)
  // The second row has no neighbour, but its room ends soon after its word, not at the end of the
  // paper.
  expect(second!.x1).toBeLessThan(rows.left + 220)
})
