// The statistics show the last months, and should cost no more for the years before them.
import type { Bench } from '../../../tests/bench/bench.ts'
import { runInPage } from '../../../tests/bench/page.ts'

export default [
  {
    name: 'count and draw the statistics',
    goal: { growth: 1.3 },
    runs: 3,
    measure: ({ years }) => runInPage('/src/paper/stats/stats.bench-page.tsx', 'drawing', years),
  },
] satisfies Bench[]
