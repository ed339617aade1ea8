// What a full cover costs: 8 photos, 6 texts and 30 stickers.
import type { Bench } from '../../../tests/bench/bench.ts'
import { runInPage } from '../../../tests/bench/page.ts'

const inPage = (name: string) => (planner: { readonly years: number }) =>
  runInPage('/src/paper/cover/cover.bench-page.tsx', name, planner.years)

export default [
  {
    name: 'one move of a dragged photo, full cover by one photo',
    unit: '×',
    goal: { most: 1.5 },
    runs: 1,
    anyPlanner: true,
    measure: inPage('dragging'),
  },
  {
    name: 'writes and other layers drawn by that drag',
    unit: 'count',
    goal: { most: 0 },
    anyPlanner: true,
    measure: inPage('sideEffects'),
  },
  { name: 'nudge a photo, with 100 steps to undo', goal: { growth: 1.5 }, runs: 1, measure: inPage('nudging') },
  { name: 'a key on a day, full cover by none', unit: '×', goal: { most: 1.1 }, runs: 1, measure: inPage('typing') },
] satisfies Bench[]
