// What laying out handwritten text costs.
import { type Bench, timed } from '../../../tests/bench/bench.ts'
import { runInPage } from '../../../tests/bench/page.ts'
import { dayTaskLayout } from '../../core/tasks/rows.ts'

export default [
  {
    name: 'wrap 80 Korean characters : measure them on a canvas',
    goal: { most: 1 },
    unit: '×',
    anyPlanner: true,
    runs: 3,
    measure: () => runInPage('/src/paper/text/text.bench-page.ts', 'wrappingToCanvas'),
  },
  {
    name: 'lay out the tasks of a day again : for the first time',
    goal: { most: 0.1 },
    unit: '×',
    anyPlanner: true,
    // The task arrays are copied once and both passes get the same copies, so the second pass
    // meets the very arrays that the first one laid out. The result is a share: 0.1 means that the
    // repeat took a tenth of the time.
    async measure({ data }) {
      const lists = Object.values(data.days).map(({ tasks }) => [...tasks])
      const first = await timed(() => lists.forEach((tasks) => dayTaskLayout(tasks)))
      return (await timed(() => lists.forEach((tasks) => dayTaskLayout(tasks)))) / first
    },
  },
] satisfies Bench[]
