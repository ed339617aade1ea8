/*
 * Checks the order, lowest first, that pileOf gives to overlapping pads from their sizes, the
 * order of pressing and the pad being written.
 */
import { expect, test } from 'vitest'
import { pileOf } from './pile.ts'

const pad = (id: string, x: number, y: number, s: number, h = s) => ({ id, x, y, s, h })
const large = pad('large', 0, 0, 240)
const folded = pad('folded', 10, 100, 160, 57)
/**
 * Reaches to 310, past the 252 that large covers with its sliver of 12, so large never lifts it as
 * it does folded.
 */
const beside = pad('beside', 150, 150, 160)

const cases: [name: string, pressed: string[], written: string | undefined, pile: string[]][] = [
  ['lie as they come', [], undefined, ['large', 'folded', 'beside']],
  ['lie as they were pressed', ['beside', 'folded'], undefined, ['large', 'beside', 'folded']],
  ['never hide a smaller one', ['folded', 'large'], undefined, ['beside', 'large', 'folded']],
  ['are seen whole while they are written', ['folded', 'large'], 'large', ['beside', 'folded', 'large']],
]
test.each(cases)('pads %s', (_, pressed, written, pile) => {
  expect(pileOf([large, folded, beside], pressed, written)).toEqual(pile)
})

test('the smallest of three lies on top, though only the one between would hide it', () => {
  // Outer covers up to 252: it holds middle, which ends at 250, but not inner, which ends at 262.
  // Inner rises only because the raised middle would hide it.
  const [outer, middle, inner] = [pad('outer', 0, 0, 240), pad('middle', 90, 90, 160), pad('inner', 150, 150, 112)]
  expect(pileOf([outer, middle, inner], ['inner', 'middle', 'outer'])).toEqual(['outer', 'middle', 'inner'])
})
