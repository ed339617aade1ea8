// What is written and not seen any more once pages have another look. It stays stored.
import { listInsertPages } from '../inserts/pages.ts'
import type { ExtEntry } from '../records/ext-bag.ts'
import { weekIsWritten } from '../records/planner.ts'
import type { DayKey, PlannerData } from '../records/types.ts'
import { pagesShowing } from './changed-pages.ts'
import { type DayWriting, dayFaceOf, writingLeftOut } from './faces.ts'
import type { PagePlan } from './page-plan.ts'
import { usesLedger } from './plan-days.ts'
import { candidateDays } from './written-days.ts'
import { writtenRecords } from './written-planner.ts'

type Looks = Pick<PagePlan, 'w' | 'm' | 'mv' | 'mc'> & Partial<Pick<PagePlan, 'base' | 'inserts'>>

/** The looks that show it. */
const shows = {
  goals: ({ w }) => w !== 'diary' && w !== 'none',
  diary: ({ w }) => w === 'diary' || w === 'both',
  weekBudget: ({ w }) => w === 'ledger',
  onWeeks: ({ w }) => w !== 'none',
  events: ({ m, mv, mc }) => m === 'events' || (m === 'ledger' && mv !== 'sum' && mc !== 'amt'),
  monthPlan: ({ m }) => m !== 'ledger',
  monthBudget: ({ m }) => m === 'ledger',
  payments: ({ base = [], inserts = [], w, m }) => usesLedger({ base, inserts, w, m }),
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

/** What is written on a day, and shown by no page that can be opened. */
function unseenOnDay(data: PlannerData, day: DayKey): readonly DayWriting[] {
  return writingLeftOut(data, day, dayFaceOf(data, day))
}

/** What goes out of sight on the days of a planner that is arranged anew. */
export function unseenDayWriting(before: PlannerData, after: PlannerData): DayWriting[] {
  if (before === after) return []
  const gone = candidateDays(before).flatMap((day) => {
    const unseen = unseenOnDay(after, day)
    const already = unseen.length ? unseenOnDay(before, day) : []
    return unseen.filter((part) => !already.includes(part))
  })
  return [...new Set(gone)]
}

function partOf(data: PlannerData, { ns, id, item }: ExtEntry): SpanWriting | null {
  if (ns.startsWith('wdia-')) return 'diary'
  if (ns.startsWith('mev-')) return 'events'
  if (ns.startsWith('month-')) return 'monthPlan'
  // A sheet of the ledger that is written stays, and shows them.
  if (ns === 'lgr' && item.k === 'sub')
    return listInsertPages(data).some((page) => String(page.item.k).startsWith('ledger')) ? null : 'payments'
  if (ns === 'lgr')
    return item.k === 'lw' && item.one ? 'weekBudget' : item.k === 'lm' && item.next ? 'monthBudget' : null
  return pagesShowing(data, ns, id, item)[0]?.startsWith('w:') ? 'onWeeks' : null
}
