// This week or this month, written on, in each of their looks.
import { produce } from '../../base/produce.ts'
import type { PageLooks } from '../../page-plan/looks.ts'
import type { PlannerDraft } from '../../records/types.ts'
import { ledgerPreviewPlanner } from './ledger.ts'
import { type PreviewClock, samplePreviewPlanner, setLooks, type ShownPlanner, todayOf, weekOf } from './planners.ts'
import { addSampleEvents, addSampleWeekDiary } from './writing.ts'

/** One of the two. */
export type Look = Partial<Pick<PageLooks, 'w' | 'm'>>

/**
 * A weekly look wins where both are given: it picks the planner and makes the page a weekly one.
 * Only a ledger look takes the household; the others start from the sample planner.
 */
export function lookPreview(look: Look, clock: PreviewClock): ShownPlanner {
  const { w, m } = look
  const { book, data } = ((w ?? m) === 'ledger' ? ledgerPreviewPlanner : samplePreviewPlanner)(clock)
  const day = todayOf(clock)
  return {
    book,
    data: produce(data, (working) => {
      const draft = working as PlannerDraft
      setLooks(draft, look)
      if (m === 'events') addSampleEvents(draft, day)
      // The look 'both' shows two pages, slots 0 and 1, so it needs the diary written as well.
      if (w === 'diary' || w === 'both') addSampleWeekDiary(draft, weekOf(clock))
    }),
    pages: (w === 'both' ? [0, 1] : [0]).map((slot) => ({ kind: w ? 'weekly' : 'monthly', day, slot })),
  }
}
