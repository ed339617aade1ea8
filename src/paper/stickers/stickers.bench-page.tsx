// Opens the sticker tab, and measures it; see `stickers.bench.ts`.
import { timed } from '../../../tests/bench/bench.ts'
import { fullPlanner } from '../../../tests/bench/full-planner.ts'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import type { ExtRecord } from '../../core/records/types.ts'
import { BOOK_SHEETS } from '../../core/stickers/sheets.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { MemoDrawer } from '../pads/drawer/drawer.tsx'

/**
 * Fills a planner of the given number of years with three stickers a day, then opens the sticker
 * drawer 21 times and resolves to the median time. Each round first empties the root, sticks one
 * more star on the middle day and waits for a frame; only then does the clock start, so neither
 * the unmounting nor the sticking is counted. The added stars stay, so the book grows a little
 * from round to round.
 */
export async function opening(years: number): Promise<number> {
  const { entry, data, day: middle } = fullPlanner(years)
  const refs = BOOK_SHEETS.flatMap(({ stickers }) => stickers.map(({ ref }) => ref))
  const on = (day: string) => ({ at: `d:${day}`, pg: 'd', x: 300, y: 300 }) as const
  const ext: Record<string, Record<string, ExtRecord>> = {}
  // Records are grouped under `deco-` and the first seven characters of the day. Day 2 takes refs
  // 6, 7 and 8, wrapping round at the end of the list.
  for (const [index, day] of Object.keys(data.days).entries())
    for (const n of [0, 1, 2])
      (ext[`deco-${day.slice(0, 7)}`] ??= {})[`${day} ${n}`] = { loc: on(day), k: refs[(3 * index + n) % refs.length] }
  plannerStore.useMemoryBook(entry, { ...data, ext })
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  const times: number[] = []
  for (let round = 0; round < 21; round++) {
    flushSync(() => root.render(null))
    if (!plannerStore.pads.createDeco(entry.id, { loc: on(middle), k: 'base/star' }).ok)
      throw new Error('No sticker was stuck')
    await new Promise(requestAnimationFrame)
    times.push(
      await timed(() => [
        flushSync(() => root.render(<MemoDrawer tab="deco" />)),
        document.body.getBoundingClientRect(),
      ]),
    )
  }
  // For 21 sorted times, `21 >> 1` is 10: the middle one, which a single slow round cannot shift
  // far.
  return times.toSorted((a, b) => a - b)[times.length >> 1]!
}
