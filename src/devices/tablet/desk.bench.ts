// What the desk costs the person who writes on it.
import type { Bench } from '../../../tests/bench/bench.ts'
import { runInPage } from '../../../tests/bench/page.ts'

/**
 * `name` must be an export of the page module; it is called there with the planner's years.
 */
const inPage = (name: string) => (planner: { readonly years: number }) =>
  runInPage('/src/devices/tablet/desk.bench-page.tsx', name, planner.years)
/**
 * For counts that must stay at zero, whatever planner is open.
 */
const none = { unit: 'count', goal: { most: 0 }, anyPlanner: true } as const
/**
 * The measures are ratios already, so 1.3 allows the lit desk 30 percent more time. One run is
 * enough, because `litByPlain` repeats its themes itself.
 */
const asOnPlainDesk = { unit: '×', goal: { most: 1.3 }, runs: 1 } as const

export default [
  { name: 'desk: tasks over 50 ms while a desk, a room and a scene are made', ...none, measure: inPage('longTasks') },
  { name: 'desk: keystroke on a lit desk ÷ on the plain one', ...asOnPlainDesk, measure: inPage('keystroke') },
  { name: 'desk: frame of a pinch on a lit desk ÷ on the plain one', ...asOnPlainDesk, measure: inPage('pinch') },
  {
    name: 'desk: paintings caused by typing, turning, zooming and the keyboard',
    ...none,
    measure: inPage('paintings'),
  },
  {
    name: 'desk: light computed anew for a layout or a later dusk, rooms traced again',
    ...none,
    measure: inPage('repeated'),
  },
] satisfies Bench[]
