// Whether a page has to be pictured again is asked after every edit.
import { type Bench, timed } from '../../../tests/bench/bench.ts'
import type { FullPlanner } from '../../../tests/bench/full-planner.ts'
import { produce } from '../../core/base/produce.ts'
import type { PlannerData } from '../../core/records/types.ts'
import { bookRenderKey } from './content-key.ts'

/**
 * Keyed by the planner itself, so that repeated measurements of one planner start from the same
 * decorated data and build it once.
 */
const decorated = new WeakMap<FullPlanner, PlannerData>()

/** A sticker on every day, and some namespaces of each month. */
function withStickers(planner: FullPlanner): PlannerData {
  let data = decorated.get(planner)
  if (!data) {
    const ext: Record<string, Record<string, Record<string, unknown>>> = {}
    for (const day of Object.keys(planner.data.days)) {
      const month = day.slice(0, 7)
      // A day such as 2025-03-14 goes into "deco-2025-03", "tlog-2025-03" and so on. For the page
      // key, the tlog and month names count by month, deco by the place in `loc.at`, and made not
      // at all.
      for (const name of ['deco', 'tlog', 'month', 'made'])
        (ext[`${name}-${month}`] ??= {})[day] = { loc: { at: `d:${day}`, x: 0 } }
    }
    // The planner's own `ext` is replaced, not merged.
    data = { ...planner.data, ext } as PlannerData
    decorated.set(planner, data)
  }
  return data
}

export default [
  {
    name: 'ask 100 times whether a page changed after a sticker moved',
    async measure(planner) {
      const { day, entry } = planner
      let data = withStickers(planner)
      const page = { kind: 'daily', day, week: day, front: null } as const
      // Each step edits the result of the one before, with x from 0 to 99. This happens ahead of
      // `timed`, so the edits stay out of the measurement.
      const moved = Array.from({ length: 100 }, (_, x) => {
        data = produce(data, (draft) => void (draft.ext[`deco-${day.slice(0, 7)}`]![day]!.loc = { at: `d:${day}`, x }))
        return data
      })
      return timed(() => {
        for (const each of moved) bookRenderKey(entry, each, page)
      })
    },
  },
] satisfies Bench[]
