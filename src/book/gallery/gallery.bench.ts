// What the gallery, its search, the bookmark tabs and the date menu cost, with full days and a written insert on each.

import type { Bench } from '../../../tests/bench/bench.ts'
import { runInPage } from '../../../tests/bench/page.ts'

/**
 * Takes the name of a function that the bench page exports and returns the measure, which passes
 * on only the number of years. A renamed export has to be renamed here too, because the name is a
 * plain string that no type checks.
 */
const inPage = (name: string) => (planner: { readonly years: number }) =>
  runInPage('/src/book/gallery/gallery.bench-page.tsx', name, planner.years)

/**
 * Rows without a unit give milliseconds. Those with × give a ratio that `firstKey` has already
 * divided out, the key over the opening in the same page, so the speed of the machine largely
 * cancels.
 */
export default [
  { name: 'open the gallery after an edit', goal: { growth: 2 }, runs: 1, measure: inPage('opening') },
  { name: 'a key in the search, with 300 hits drawn', goal: { growth: 1.5 }, runs: 1, measure: inPage('searchKey') },
  { name: 'the first key against the opening', unit: '×', goal: { most: 2 }, runs: 1, measure: inPage('firstKey') },
  { name: 'the first key a second later', unit: '×', goal: { most: 2 }, runs: 1, measure: inPage('laterKey') },
  { name: 'most cells at 4 columns', unit: 'count', goal: { growth: 1 }, measure: inPage('cellsAtFour') },
  { name: 'most cells at 16 columns', unit: 'count', goal: { growth: 1 }, measure: inPage('cellsAtSixteen') },
  { name: 'most small pages drawn in a frame', unit: 'count', goal: { most: 1 }, measure: inPage('drawnInAFrame') },
  { name: 'small pages drawn again on the way back', unit: 'count', goal: { most: 0 }, measure: inPage('drawnAgain') },
  { name: 'tabs drawn for a key on the day', unit: 'count', goal: { most: 0 }, measure: inPage('tabsDrawn') },
  { name: 'open the date menu after an edit', goal: { growth: 1.3 }, runs: 1, measure: inPage('dateMenu') },
] satisfies Bench[]
