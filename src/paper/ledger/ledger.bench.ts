// What the ledger costs with eight rows on every day and twenty regular payments.
import type { Bench } from '../../../tests/bench/bench.ts'
import { runInPage } from '../../../tests/bench/page.ts'

/**
 * Binds the name of an export of the bench page and gives back the measure, which passes the years
 * of the planner on to it. The name is a plain string here, so no type check ties it to the
 * export.
 */
const inPage = (name: string) => (planner: { readonly years: number }) =>
  runInPage('/src/paper/ledger/ledger.bench-page.tsx', name, planner.years)

/**
 * Shared by the timed measures. One run is enough, since `medianMs` takes 41 samples within it.
 */
const flat = { goal: { growth: 1.5 }, runs: 1 }

/**
 * Counts are held to fixed limits: one sheet parsed, and nothing else touched.
 */
export default [
  { name: 'one key in an amount', ...flat, measure: inPage('keyInAmount') },
  { name: 'sheets parsed for that key', unit: 'count', goal: { most: 1 }, measure: inPage('sheetsParsed') },
  {
    name: 'other rows, rulings and messages to the palette for that key',
    unit: 'count',
    goal: { most: 0 },
    measure: inPage('othersTouched'),
  },
  { name: 'the ledger week after an edit of the first day', ...flat, measure: inPage('weekAfterEdit') },
  { name: 'the ledger calendar after an edit of the first day', ...flat, measure: inPage('calendarAfterEdit') },
  { name: 'the month sheet after an edit of the first day', ...flat, measure: inPage('monthSheetAfterEdit') },
  {
    name: 'the balance with payments from the year 1 against ten years',
    unit: '×',
    goal: { most: 2 },
    runs: 1,
    measure: inPage('ancientBalance'),
  },
] satisfies Bench[]
