// What it costs to write by hand, in a diary and in a text box, in a planner with all three on every day.
import type { Bench } from '../../../tests/bench/bench.ts'
import { runInPage } from '../../../tests/bench/page.ts'

/**
 * Takes the name first and gives back a function of the planner, which is the shape `measure`
 * needs. Nothing runs until that function is called; it then starts the named measurement in a
 * page, with as many years of planner as it is handed.
 */
const inPage = (name: string) => (planner: { readonly years: number }) =>
  runInPage('/src/paper/ink/ink.bench-page.ts', name, planner.years)

const once = { anyPlanner: true, runs: 1 } as const
/**
 * The goal here is a growth and not an amount, for keys and strokes whose cost could rise with
 * what the planner already holds. The entries that spread `once` state a goal of their own or go
 * without one.
 */
const grows = { goal: { growth: 1.5 }, runs: 1 } as const

/**
 * `satisfies` checks the entries against `Bench` and keeps their narrower types.
 */
export default [
  {
    name: 'a pen move at the 5000th point on a full page, to one at the 50th on an empty one',
    unit: '×',
    goal: { most: 1.5 },
    ...once,
    measure: inPage('lateMove'),
  },
  {
    name: 'components drawn by a pen move',
    unit: 'components',
    goal: { most: 0 },
    ...once,
    measure: inPage('drawnByMove'),
  },
  {
    name: 'old strokes read or painted at a pen-up, its write and a drag',
    unit: 'count',
    goal: { most: 0 },
    ...once,
    measure: inPage('oldStrokes'),
  },
  { name: 'lift the pen after 5000 points', ...once, measure: inPage('longLift') },
  { name: 'paint a page full of ink for its picture', ...once, measure: inPage('fullPage') },
  { name: 'a key in the diary', ...grows, measure: inPage('diaryKey') },
  { name: 'a key in a text box', ...grows, measure: inPage('boxKey') },
  { name: 'a written stroke', ...grows, measure: inPage('writtenStroke') },
  {
    name: 'a key at the end of two full pages with four photos, to one in a short diary',
    unit: '×',
    goal: { most: 2 },
    ...once,
    measure: inPage('longDiaryKey'),
  },
] satisfies Bench[]
