// Changes the record of a month as it is stored at this moment.
import { ledgerMonthKey, ledgerRecord, type MonthChange, writeLedgerMonth } from '../../core/ledger/records.ts'
import type { PlannerStore } from '../../store/planner-store.ts'

export function changeLedgerMonth(planner: PlannerStore, book: string, month: string, change: MonthChange): void {
  const id = ledgerMonthKey(month)
  const record = writeLedgerMonth(ledgerRecord(planner.getState().data, id), change, new Date().toISOString())
  planner.inserts.saveLedgerRec(book, id, record)
}
