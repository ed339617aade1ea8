// What it costs to zoom and move a full day on the tablet.
import type { Bench } from '../../../tests/bench/bench.ts'
import { runInPage } from '../../../tests/bench/page.ts'

/**
 * Takes the name of a function exported by the page and returns the measurement, which passes on
 * nothing of the planner but its years.
 */
const inPage = (name: string) => (planner: { readonly years: number }) =>
  runInPage('/src/devices/tablet/tablet.bench-page.tsx', name, planner.years)
/**
 * Shared by the two counts: a single component drawn or picture taken during the gesture already
 * misses the goal.
 */
const none = { unit: 'count', goal: { most: 0 }, anyPlanner: true } as const

export default [
  { name: 'tablet: components drawn in a pinch and a pan', ...none, measure: inPage('drawn') },
  { name: 'tablet: pictures taken in a pinch and a pan', ...none, measure: inPage('pictures') },
  {
    name: 'tablet: frame of a pinch ÷ an idle frame',
    unit: '×',
    goal: { most: 1.2 },
    runs: 1,
    measure: inPage('frames'),
  },
] satisfies Bench[]
