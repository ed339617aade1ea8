// Writing and reading a planner's file, against the least that any program must do for it.
import { type Bench, timed } from '../../../tests/bench/bench.ts'
import { produce } from '../base/produce.ts'
import { bookToText, encodePlannerData, parseBookText } from './planner.ts'

export default [
  {
    name: 'write a planner after one edit, of JSON.stringify',
    unit: '×',
    runs: 21,
    async measure({ data, day }) {
      bookToText(data)
      const edited = produce(data, (draft) => {
        draft.days[day]!.comment += 'x'
      })
      const file = encodePlannerData(edited)
      const ours = await timed(() => bookToText(edited).charCodeAt(0))
      return ours / (await timed(() => JSON.stringify(file)))
    },
  },
  {
    name: 'read a planner, of JSON.parse',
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
