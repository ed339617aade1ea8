// What the tilt and the 3D views cost. Without a GPU times say nothing, so the work is counted.
import type { Bench } from '../../../../tests/bench/bench.ts'
import { runInPage } from '../../../../tests/bench/page.ts'

/**
 * Curried so that the list below only fixes the name; the page runs once a planner is handed over,
 * and of that planner just `years` is passed on.
 */
const inPage = (name: string) => (planner: { readonly years: number }) =>
  runInPage('/src/devices/touch/desk/tilt.bench-page.tsx', name, planner.years)
/**
 * Makes a row whose count may be at most `most`, so 0 leaves no room for even one. `measure` is
 * the name given to the page.
 */
const count = (name: string, most: number, measure: string): Bench => ({
  name: `3D: ${name}`,
  unit: 'count',
  goal: { most },
  anyPlanner: true,
  measure: inPage(measure),
})

/**
 * The textures row sets `unit` after the spread, or 'count' would win. The row for selecting is
 * written out since it goes without `anyPlanner`.
 */
export default [
  count('draw calls of the dearest layout', 6, 'drawCalls'),
  count('triangles of the dearest layout', 48_000, 'triangles'),
  { ...count('textures of the dearest layout', 30, 'textures'), unit: 'MB', runs: 1 },
  count('shaders, uploads and page components in a tilt', 0, 'tiltWork'),
  count('frames and frame requests in 2 s at rest', 0, 'restWork'),
  {
    name: '3D: files read and covers made by selecting among 20',
    unit: 'count',
    goal: { most: 0 },
    measure: inPage('selecting'),
  },
  count('draw calls for each book on the shelf', 8, 'shelfCalls'),
  count('textures and buffers gained, contexts left after 20 rounds', 0, 'leftBehind'),
] satisfies Bench[]
