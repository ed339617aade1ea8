// What two pages cost beside one.
import { type Bench, timed } from '../../../../tests/bench/bench.ts'
import { runInPage } from '../../../../tests/bench/page.ts'
import { regionRects } from '../../../core/window/spread-region.ts'

/**
 * The name is that of an export of the bench page, which gets the years of the planner as its
 * argument.
 */
const inPage = (name: string) => (planner: { readonly years: number }) =>
  runInPage('/src/views/main/spread/spread.bench-page.tsx', name, planner.years)
const counted = { unit: 'count', anyPlanner: true } as const

/**
 * Both pages are there and nothing lies over the gutter, so this is the plain outline without
 * spans.
 */
const shape = { width: 1256, height: 973, left: true, right: true, covered: [], spans: [], coilOnEmpty: true, scale: 2 }

/**
 * A goal is the most that still passes. The ratios compare two measurements of one run, which
 * makes them depend less on the speed of the machine.
 */
export default [
  { name: 'two pages: a typed key ÷ on one page', unit: '×', goal: { most: 1.5 }, runs: 1, measure: inPage('typing') },
  {
    name: 'two pages: more components drawn for a key',
    goal: { most: 0 },
    ...counted,
    measure: inPage('drawnByTyping'),
  },
  { name: 'two pages: pictures for a turn', goal: { most: 2 }, ...counted, measure: inPage('picturesForTurn') },
  { name: 'two pages: textures after ten turns', goal: { most: 6 }, ...counted, measure: inPage('textures') },
  { name: 'two pages: GPU contexts after twenty changes', goal: { most: 1 }, ...counted, measure: inPage('contexts') },
  {
    name: 'two pages: a full day as a texture ÷ an empty picture',
    unit: '×',
    goal: { most: 2.3 },
    anyPlanner: true,
    runs: 1,
    measure: inPage('picture'),
  },
  {
    name: 'two pages: outline of the window at scale 2',
    goal: { most: 2 },
    anyPlanner: true,
    runs: 15,
    // The shape is built once outside, so the clock sees just the making of the rectangles.
    measure: () => timed(() => regionRects(shape)),
  },
] satisfies Bench[]
