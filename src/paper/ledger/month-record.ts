// Changes the record of a month as it is stored at this moment.
import {
  ledgerMonthKey,
  ledgerRecord,
  type MonthChange,
  parseLedgerMonth,
  writeLedgerMonth,
} from '../../core/ledger/records.ts'
import type { PlannerData } from '../../core/records/types.ts'
import type { PlannerStore } from '../../store/planner-store.ts'

export function changeLedgerMonth(planner: PlannerStore, book: string, month: string, change: MonthChange): void {
  const id = ledgerMonthKey(month)
  const record = writeLedgerMonth(ledgerRecord(planner.getState().data, id), change, new Date().toISOString())
  planner.inserts.saveLedgerRec(book, id, record)
}

/** For a press on the box of a regular payment. */
export function tickPayment(planner: PlannerStore, book: string, month: string, payment: string): void {
  const isPaid = (data: PlannerData) =>
    parseLedgerMonth(ledgerRecord(data, ledgerMonthKey(month))).paid.includes(payment)
  // Somebody else may have done just that.
  if (planner.asSeen(isPaid) === isPaid(planner.getState().data))
    changeLedgerMonth(planner, book, month, { toggle: payment })
}
