// What photos cost: coming in, lying beside the words, and in the hand.
import type { Bench } from '../../../tests/bench/bench.ts'
import { runInPage } from '../../../tests/bench/page.ts'

/**
 * `name` must be an export of the bench page. It is called with the years of the planner, which
 * `importing` and `longestStop` ignore.
 */
const inPage = (name: string) => (planner: { readonly years: number }) =>
  runInPage('/src/paper/photos/photos.bench-page.tsx', name, planner.years)

/**
 * For measurements that take their own median or count, or need no particular planner.
 */
const once = { anyPlanner: true, runs: 1 } as const

/**
 * Goals are upper limits. A drag may make one edit, that of its drop, and a key may draw no photo
 * again.
 */
export default [
  {
    name: 'import 24 megapixels, by decoding and encoding them once',
    unit: '×',
    goal: { most: 1 },
    ...once,
    measure: inPage('importing'),
  },
  { name: 'longest stop of the window meanwhile', goal: { most: 50 }, ...once, measure: inPage('longestStop') },
  {
    name: 'a key beside 4 photos and 10 MB, by one without',
    unit: '×',
    goal: { most: 1.3 },
    runs: 1,
    measure: inPage('typing'),
  },
  { name: 'photos drawn again by a key', unit: 'count', goal: { most: 0 }, ...once, measure: inPage('drawnByKey') },
  { name: 'edits of a 1 s drag of a photo', unit: 'count', goal: { most: 1 }, ...once, measure: inPage('dragEdits') },
  {
    name: 'layouts of the text in that drag',
    unit: 'count',
    goal: { most: 17 },
    ...once,
    measure: inPage('dragLayouts'),
  },
] satisfies Bench[]
