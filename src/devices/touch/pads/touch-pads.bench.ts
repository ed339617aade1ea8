// What the pads on the touch desk cost in a planner that has one beside every day and twenty pinned ones.
import type { Bench } from '../../../../tests/bench/bench.ts'
import { runInPage } from '../../../../tests/bench/page.ts'

/**
 * Lists the benchmarks of the touch desk and shelf, each with a goal and a function that measures
 * it. inPage turns the name of an export of the bench page into such a function: it passes on the
 * planner's years and runs that export in the browser. The names are plain strings, so renaming an
 * export there needs the same change here.
 */
const inPage = (name: string) => (planner: { readonly years: number }) =>
  runInPage('/src/devices/touch/pads/touch-pads.bench-page.tsx', name, planner.years)
/**
 * Shared by the counts that should be zero. A goal written after the spread replaces this one, as
 * for the drag, which may make one edit.
 */
const none = { unit: 'count', goal: { most: 0 }, anyPlanner: true } as const

export default [
  { name: 'touch desk: a key in a task, phone', goal: { growth: 1.2 }, runs: 3, measure: inPage('phoneKey') },
  { name: 'touch desk: a key in a task, tablet', goal: { growth: 1.2 }, runs: 3, measure: inPage('tabletKey') },
  { name: 'touch desk: pads drawn by those keys', ...none, measure: inPage('padsDrawnByKeys') },
  { name: 'touch desk: edits of a drag in 60 steps', ...none, goal: { most: 1 }, measure: inPage('dragEdits') },
  { name: 'touch desk: other pads and page parts drawn by it', ...none, measure: inPage('othersDrawn') },
  { name: 'touch desk: edits and components drawn in a pinch', ...none, measure: inPage('pinch') },
  { name: 'touch desk: open the list of all pads', goal: { growth: 2 }, runs: 1, measure: inPage('listing') },
  { name: 'touch shelf: components drawn in the frames of a tilt', ...none, measure: inPage('shelfDrawn') },
] satisfies Bench[]
