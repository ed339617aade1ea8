// What it costs to write on inserted pages and to leaf through months, with a note on every day and full months.
import type { Bench } from '../../../tests/bench/bench.ts'
import { runInPage } from '../../../tests/bench/page.ts'

/**
 * The function to run is handed over by name as a string, so each name in the list must match an
 * export of the page file; the type checker cannot tell when one no longer does.
 */
const inPage = (name: string) => (planner: { readonly years: number }) =>
  runInPage('/src/paper/inserts/inserts.bench-page.tsx', name, planner.years)

/**
 * A goal of 0 components carries weight because `cellsDrawn` and `othersDrawn` throw when the
 * drawing they do expect goes uncounted.
 */
export default [
  { name: 'one key in a note', goal: { growth: 1.5 }, runs: 1, measure: inPage('keyInNote') },
  { name: 'draw the next month', goal: { growth: 1.3 }, runs: 1, measure: inPage('nextMonth') },
  { name: 'draw the next month of events', goal: { growth: 1.3 }, runs: 1, measure: inPage('nextEventMonth') },
  {
    name: 'the next month against the next week',
    unit: '×',
    goal: { most: 2 },
    runs: 1,
    measure: inPage('monthAgainstWeek'),
  },
  {
    name: 'day cells drawn for a key in a goal or the add field, a habit tick and a hover',
    unit: 'components',
    goal: { most: 0 },
    measure: inPage('cellsDrawn'),
  },
  {
    name: 'rulings and other fields drawn for a key in a month plan and in a task row',
    unit: 'components',
    goal: { most: 0 },
    measure: inPage('othersDrawn'),
  },
] satisfies Bench[]
