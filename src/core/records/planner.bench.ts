// Writing and reading a planner's file, against the least that any program must do for it.
import { type Bench, timed } from '../../../tests/bench/bench.ts'
import { produce } from '../base/produce.ts'
import { bookTextPieces, encodePlannerData, parseBookText } from './planner.ts'

/** Single writes of a small planner are too short to compare. */
const ROUNDS = 10

export default [
  {
    name: 'write a planner after one edit, of JSON.stringify',
    goal: { most: 0.25 },
    unit: '×',
    async measure({ data, day }) {
      const file = encodePlannerData(data)
      let edited = data
      let ours = 0
      let plain = 0
      for (let round = 0; round < ROUNDS; round++) {
        edited = produce(edited, (draft) => {
          draft.days[day]!.comment += 'x'
        })
        // A save hands the pieces over as they are; all in one text would mostly measure the memory for it.
        ours += await timed(() => bookTextPieces(edited))
        plain += await timed(() => JSON.stringify(file).charCodeAt(0))
      }
      return ours / plain
    },
  },
  {
    name: 'read a planner, of JSON.parse',
    goal: { most: 1.5 },
    unit: '×',
    runs: 21,
    measure: async ({ text }) => {
      const plain = await timed(() => JSON.parse(text) as unknown)
      return (await timed(() => parseBookText(text))) / plain
    },
  },
  {
    name: 'edit one day',
    measure: ({ data, day }) =>
      timed(() =>
        produce(data, (draft) => {
          draft.days[day]!.tasks[0]!.text += 'x'
        }),
      ),
  },
] satisfies Bench[]
