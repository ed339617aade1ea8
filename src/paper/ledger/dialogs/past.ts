// A regular payment counts on every day since its start, so that a change of it may recount what has been paid.
import { addDaysToKey } from '../../../core/calendar/day-key.ts'
import { collectLedgerPages } from '../../../core/ledger/ledger.ts'
import { subAmountBetween } from '../../../core/ledger/payments.ts'
import { ledgerRecord, paidUpTo } from '../../../core/ledger/records.ts'
import { ledgerText } from '../../../core/ledger/texts.ts'
import { dayLabel } from '../../../core/texts/dates.ts'
import { todayKey } from '../../../store/nav/moves.ts'
import { plannerStore, type PlannerStore } from '../../../store/planner-store.ts'
import { undoAction } from '../../../ui/overlays/toast.ts'

/** Runs the change and tells when it reached what has been paid, with a way to keep that. Answers whether the change happened. */
export function tellingOfPast(
  planner: PlannerStore,
  book: string,
  id: string,
  money: (amount: number) => string,
  change: () => boolean,
): boolean {
  const until = paidUpTo(planner.getState().data, id, todayKey())
  const stored = () => {
    const { data } = planner.getState()
    const sub = collectLedgerPages(data).subs.find((each) => each.id === id)
    const past = sub ? subAmountBetween(sub, sub.from, until) : 0
    return { sub, past, record: ledgerRecord(data, id) }
  }
  const before = stored()
  if (!change()) return false
  const now = stored()
  if (!before.sub || before.past === now.past || planner !== plannerStore) return true
  const deleted = !now.sub
  const paused = { ...before.record, off: before.sub.off ?? addDaysToKey(until, 1) }
  const undo = undoAction()
  const notice = planner.pushNotice({
    level: 'info',
    message: ledgerText(deleted ? 'pastDeleted' : 'pastChanged', {
      name: before.sub.name,
      before: money(before.past),
      after: money(now.past),
      to: dayLabel(until),
    }),
    action: deleted
      ? { label: ledgerText('pauseInstead'), run: () => void planner.inserts.saveLedgerSub(book, id, paused) }
      : undo,
  })
  // It waits for its answer, whatever is done next.
  const stop = undo.onGone(() => {
    stop()
    planner.dismissNotice(notice)
  })
  return true
}
