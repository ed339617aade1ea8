// A month in the ledger look: its calendar and then its summary, or the summary alone.
import { monthCalendarOfSlot, pageLooks } from '../../../core/page-plan/looks.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import type { MonthLookProps } from '../../monthly/monthly-face.tsx'
import { useInviting } from '../use-ledger.ts'
import { MonthLedgerCalendar } from './calendar.tsx'
import { MonthLedgerSummary } from './summary.tsx'

/**
 * Chooses which page of a month to show: the summary when the planner's settings give no calendar
 * for this slot, the calendar otherwise. Presses work just when the face is interactive and
 * useInviting agrees; the 'sched' setting adds events to the calendar.
 */
export function LedgerMonthFace({ month, slot, interactive }: MonthLookProps) {
  const summary = usePlannerStore(({ data }) => monthCalendarOfSlot(data.ext, slot) === null)
  const events = usePlannerStore(({ data }) => pageLooks(data.ext).mc === 'sched')
  const live = useInviting() && interactive
  return summary ? (
    <MonthLedgerSummary month={month} live={live} />
  ) : (
    <MonthLedgerCalendar month={month} live={live} events={events} />
  )
}
