// What is written on weeks and months, and not seen any more once they have another look. It stays stored.
import type { ExtEntry } from '../records/ext-bag.ts'
import { weekIsWritten } from '../records/planner.ts'
import type { PlannerData } from '../records/types.ts'
import { pagesShowing } from './changed-pages.ts'
import type { PagePlan } from './page-plan.ts'
import { writtenRecords } from './written-planner.ts'

type Looks = Pick<PagePlan, 'w' | 'm' | 'mv' | 'mc'>

/** The looks that show it. */
const shows = {
  goals: ({ w }) => w !== 'diary' && w !== 'none',
  diary: ({ w }) => w === 'diary' || w === 'both',
  weekBudget: ({ w }) => w === 'ledger',
  onWeeks: ({ w }) => w !== 'none',
  events: ({ m, mv, mc }) => m === 'events' || (m === 'ledger' && mv !== 'sum' && mc !== 'amt'),
  monthPlan: ({ m }) => m !== 'ledger',
  monthBudget: ({ m }) => m === 'ledger',
} satisfies Record<string, (looks: Looks) => boolean>

export type SpanWriting = keyof typeof shows

export function unseenWriting(data: PlannerData, from: Looks, to: Looks): SpanWriting[] {
  const gone = (Object.keys(shows) as SpanWriting[]).filter((part) => shows[part](from) && !shows[part](to))
  if (!gone.length) return []
  const written = new Set<SpanWriting | null>()
  if (Object.values(data.weeks).some(weekIsWritten)) written.add('goals')
  for (const entry of writtenRecords(data)) written.add(partOf(data, entry))
  return gone.filter((part) => written.has(part))
}

function partOf(data: PlannerData, { ns, id, item }: ExtEntry): SpanWriting | null {
  if (ns.startsWith('wdia-')) return 'diary'
  if (ns.startsWith('mev-')) return 'events'
  if (ns.startsWith('month-')) return 'monthPlan'
  if (ns === 'lgr')
    return item.k === 'lw' && item.one ? 'weekBudget' : item.k === 'lm' && item.next ? 'monthBudget' : null
  return pagesShowing(data, ns, id, item)[0]?.startsWith('w:') ? 'onWeeks' : null
}
