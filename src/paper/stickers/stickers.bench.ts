// What the sticker book costs in a planner that has three stickers on every day.
import type { Bench } from '../../../tests/bench/bench.ts'
import { runInPage } from '../../../tests/bench/page.ts'

export default [
  {
    name: 'open the sticker tab after sticking one',
    goal: { growth: 1.5 },
    runs: 1,
    measure: ({ years }) => runInPage('/src/paper/stickers/stickers.bench-page.tsx', 'opening', years),
  },
] satisfies Bench[]
