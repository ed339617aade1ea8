// What it costs to paint a timetable.
import type { Bench } from '../../../tests/bench/bench.ts'
import { runInPage } from '../../../tests/bench/page.ts'

const inPage = (name: string) => (planner: { readonly years: number }) =>
  runInPage('/src/paper/timetable/timetable.bench-page.ts', name, planner.years)

/**
 * The name has to be that of an export of the bench page, which gets the planner's years. Only the
 * stroke has a goal.
 */
export default [
  { name: 'longest frame of a highlighter stroke', goal: { most: 16 }, runs: 3, measure: inPage('longestFrame') },
  { name: 'lift the highlighter', runs: 3, measure: inPage('lifting') },
] satisfies Bench[]
