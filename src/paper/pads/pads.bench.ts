// What pads and stickers cost in a planner that has a pad and three stickers on every day.
import type { Bench } from '../../../tests/bench/bench.ts'
import { runInPage } from '../../../tests/bench/page.ts'

/**
 * Lists the measurements with their goals and binds each to a function that runs in the browser
 * page. The function is named by a string, so renaming an export there means changing it here too;
 * only the planner's `years` are passed on.
 */
const inPage = (name: string) => (planner: { readonly years: number }) =>
  runInPage('/src/paper/pads/pads.bench-page.tsx', name, planner.years)

/**
 * Counts with a goal of 0 allow no exception: one other item drawn, or one path parsed again,
 * misses it.
 */
export default [
  { name: 'draw a key typed in a pad', goal: { growth: 1.5 }, runs: 1, measure: inPage('typing') },
  {
    name: 'edits of a 1 s drag among 40 items',
    unit: 'count',
    goal: { most: 12 },
    anyPlanner: true,
    measure: inPage('dragEdits'),
  },
  {
    name: 'other items drawn by that drag',
    unit: 'count',
    goal: { most: 0 },
    anyPlanner: true,
    measure: inPage('othersDrawn'),
  },
  {
    name: 'open a day with 40 items, by a bare day',
    unit: '×',
    goal: { most: 2.5 },
    runs: 1,
    measure: inPage('opening'),
  },
  {
    name: 'paths read when that day opens again',
    unit: 'count',
    goal: { most: 0 },
    anyPlanner: true,
    measure: inPage('pathsReadAgain'),
  },
] satisfies Bench[]
