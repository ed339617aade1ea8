// What is written and not seen any more once pages have another look. It stays stored.
import { entriesOf } from '../base/tables.ts'
import type { ExtEntry } from '../records/ext-bag.ts'
import { weekIsWritten } from '../records/planner.ts'
import type { DayKey, PlannerData } from '../records/types.ts'
import { hasTimeLog } from '../time-log/time-log.ts'
import { pagesShowing } from './changed-pages.ts'
import { dayFaceOf } from './faces.ts'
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

/** Whether tasks lose the times beside them: only a memo keeps the form of its day. */
export function hidesTimes(before: PlannerData, after: PlannerData): boolean {
  const losesLog = (day: DayKey) => dayFaceOf(before, day) === 'tlog' && dayFaceOf(after, day) !== 'tlog'
  return entriesOf(before.days).some(([day, record]) => hasTimeLog(record, before, day) && losesLog(day))
}

function partOf(data: PlannerData, { ns, id, item }: ExtEntry): SpanWriting | null {
  if (ns.startsWith('wdia-')) return 'diary'
  if (ns.startsWith('mev-')) return 'events'
  if (ns.startsWith('month-')) return 'monthPlan'
  if (ns === 'lgr')
    return item.k === 'lw' && item.one ? 'weekBudget' : item.k === 'lm' && item.next ? 'monthBudget' : null
  return pagesShowing(data, ns, id, item)[0]?.startsWith('w:') ? 'onWeeks' : null
}
