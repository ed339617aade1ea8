// What turning a page costs. Without a GPU the times of whole frames say nothing, so none is measured here.
import type { Bench } from '../../../tests/bench/bench.ts'
import { runInPage } from '../../../tests/bench/page.ts'

const inPage = (name: string) => () => runInPage('/src/views/main/turning.bench-page.tsx', name)
const once = { anyPlanner: true, runs: 3 } as const

export default [
  { name: 'turn a page: key until it moves', goal: { most: 50 }, ...once, measure: inPage('firstMove') },
  {
    name: 'turn a page: key until it moves, after an edit',
    goal: { most: 200 },
    ...once,
    measure: inPage('firstMoveAfterEdit'),
  },
  { name: 'turn a page: script of one frame', ...once, measure: inPage('glideFrame') },
  { name: 'turn a page: longest block by its pictures', goal: { most: 50 }, ...once, measure: inPage('longestBlock') },
  { name: 'turn a page: memory of its pictures', unit: 'MB', ...once, measure: inPage('pictureMemory') },
  { name: 'page as a picture with its fonts', goal: { most: 30 }, ...once, measure: inPage('svgPicture') },
] satisfies Bench[]
