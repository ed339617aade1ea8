// What repeating tasks, D-days and the calendar link cost, with 50 rules and 30 saved D-days.
import type { Bench } from '../../../tests/bench/bench.ts'
import { runInPage } from '../../../tests/bench/page.ts'

/**
 * The returned function hands the page only the planner's years. The name is a plain string, so a
 * misspelt one still compiles and is noticed only when the bench runs.
 */
const inPage = (name: string) => (planner: { readonly years: number }) =>
  runInPage('/src/paper/repeats/repeats.bench-page.tsx', name, planner.years)

/**
 * The two ratios compare a pair of costs: with a most of 1.1, a key typed in a task may cost a
 * tenth more with rules than without. A count with a most of 0 allows no write or change at all.
 */
export default [
  {
    name: 'a key in a task ÷ one without rules',
    unit: '×',
    goal: { most: 1.1 },
    runs: 1,
    measure: inPage('keyWithRules'),
  },
  {
    name: 'a key in a D-day’s name ÷ one in a task',
    unit: '×',
    goal: { most: 1.5 },
    runs: 1,
    measure: inPage('keyInDDay'),
  },
  {
    name: 'repeats looked for while a task is typed',
    unit: 'count',
    goal: { most: 0 },
    measure: inPage('writesByTyping'),
  },
  { name: 'open the D-day sheet', goal: { growth: 1.15 }, runs: 1, measure: inPage('openingSheet') },
  { name: 'open the repeat editor', goal: { growth: 1.15 }, runs: 1, measure: inPage('openingEditor') },
  { name: 'changes for a week never opened', unit: 'count', goal: { most: 1 }, measure: inPage('changesForNewWeek') },
  { name: 'changes for that week again', unit: 'count', goal: { most: 0 }, measure: inPage('changesForKnownWeek') },
  { name: 'a calendar run that imports 500 events', goal: { growth: 1.5 }, runs: 1, measure: inPage('importing') },
] satisfies Bench[]
