// A full planner that also has what the demo planners show, month after month: diaries, inserted pages, ink, pads and stickers.
import { buildDemoPlanner } from '../../src/core/samples/demos/build.ts'
import { DEMO_KINDS } from '../../src/core/samples/demos/catalogue.ts'
import { bookToText } from '../../src/core/records/planner.ts'
import type { ExtRecord } from '../../src/core/records/types.ts'
import { type FullPlanner, withDeskPads } from './full-planner.ts'

/** Only records that are kept by month or year are taken: the others would arrange the planner in five ways at once. */
export function withEveryKind(planner: FullPlanner): FullPlanner {
  const data = withDeskPads(planner)
  const ext: Record<string, Record<string, ExtRecord>> = structuredClone(data.ext)
  for (let month = 0; month < 12 * planner.years; month++)
    for (const kind of DEMO_KINDS) {
      const demo = buildDemoPlanner(kind, new Date(2025, month + 1, 0))
      const ofMonth = demo.book.end!.slice(0, 7)
      for (const [namespace, records] of Object.entries(demo.data.ext))
        if (namespace.includes(ofMonth) || namespace.endsWith(ofMonth.slice(0, 4)))
          Object.assign((ext[namespace] ??= {}), records)
    }
  return { ...planner, data: { ...data, ext }, text: bookToText({ ...data, ext }) }
}
