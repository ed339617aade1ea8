// What partners' plans and the usage statistics cost beside a full planner.
import type { Bench } from '../../tests/bench/bench.ts'
import type { FullPlanner } from '../../tests/bench/full-planner.ts'
import { runInPage } from '../../tests/bench/page.ts'

/**
 * `name` must be an export of the bench page. Only the number of years is handed over; the
 * function in the page builds its planner from that.
 */
const inPage = (name: string) => (planner: FullPlanner) =>
  runInPage('/src/online/online.bench-page.tsx', name, planner.years)

/**
 * Two of these measure ratios formed within the page. Ten times the events should take about ten
 * times as long, so a limit of 12 leaves little room for faster growth.
 */
export default [
  {
    name: 'online: planner files read by a round of polling and a tick',
    unit: 'count',
    goal: { most: 0 },
    measure: inPage('filesRead'),
  },
  {
    name: 'online: a keystroke with statistics, to one without',
    unit: '×',
    goal: { most: 1.05 },
    runs: 1,
    measure: inPage('typing'),
  },
  { name: 'online: apply one event of a partner', goal: { growth: 1.5 }, runs: 3, measure: inPage('oneEvent') },
  {
    name: 'online: 5,000 events by title, to 500',
    unit: '×',
    goal: { most: 12 },
    runs: 1,
    measure: inPage('manyByTitle'),
  },
] satisfies Bench[]
