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
  const time = new Date().toISOString()
  planner.inserts.saveLedgerRec(book, ledgerMonthKey(month), (old) => writeLedgerMonth(old, change, time))
}

/** For a press on the box of a regular payment. */
export function tickPayment(planner: PlannerStore, book: string, month: string, payment: string): void {
  const isPaid = (data: PlannerData) =>
    parseLedgerMonth(ledgerRecord(data, ledgerMonthKey(month))).paid.includes(payment)
  changeLedgerMonth(planner, book, month, { toggle: payment, on: !planner.asSeen(isPaid) })
}
