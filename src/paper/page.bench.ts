// What it costs to leaf through a full planner and to write in it.
import type { Bench } from '../../tests/bench/bench.ts'
import { runInPage } from '../../tests/bench/page.ts'

const inPage = (name: string) => (planner: { readonly years: number }) =>
  runInPage('/src/paper/page.bench-page.tsx', name, planner.years)

/** Whatever a person does all day costs the same after ten years. */
const grows = { goal: { growth: 1.5 }, runs: 3 } as const

export default [
  { name: 'a key in a task', ...grows, measure: inPage('key') },
  { name: 'a key in a memo pad', ...grows, measure: inPage('padKey') },
  { name: 'a tick', ...grows, measure: inPage('tick') },
  { name: 'a highlighter stroke', ...grows, measure: inPage('stroke') },
  { name: 'a step taken back', ...grows, measure: inPage('undo') },
  { name: 'a turn to another day', ...grows, measure: inPage('turn') },
  { name: 'draw the next day', goal: { most: 33 }, runs: 1, measure: inPage('leafing') },
  { name: 'draw the next week', runs: 1, measure: inPage('leafingWeeks') },
  { name: 'draw a typed character', runs: 1, measure: inPage('typing') },
  { name: 'drawn for the next day', unit: 'components', measure: inPage('drawnByLeafing') },
  { name: 'drawn for a typed character', unit: 'components', measure: inPage('drawnByTyping') },
] satisfies Bench[]
