// What the planner wizard costs beside a full planner.
import type { Bench } from '../../../tests/bench/bench.ts'
import { runInPage } from '../../../tests/bench/page.ts'

/**
 * Lists the measures of the wizard with their goals. Each one names an export of the page module,
 * which is run there with the years of the planner, so a renamed export must be renamed here too.
 */
const inPage = (name: string) => (planner: { readonly years: number }) =>
  runInPage('/src/views/compose/compose.bench-page.tsx', name, planner.years)

/**
 * Shared by the rows that answer a ratio or a count, not a time.
 */
const once = { runs: 1, anyPlanner: true } as const

export default [
  { name: 'one pick, until the order row is drawn', goal: { growth: 1.5 }, runs: 1, measure: inPage('picking') },
  { name: 'a key in the name, 2,000 pads by none', unit: '×', goal: { most: 1.2 }, ...once, measure: inPage('naming') },
  {
    name: 'most templates built in one frame',
    unit: 'count',
    goal: { most: 1 },
    ...once,
    measure: inPage('templatesInAFrame'),
  },
  {
    name: 'templates built before the first paint or on return, and photos fetched',
    unit: 'count',
    goal: { most: 0 },
    ...once,
    measure: inPage('templateWaste'),
  },
] satisfies Bench[]
