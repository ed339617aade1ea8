// The figures that both pages of a month share. They count its days up to today.
import { MONTHS_LONG } from '../../../core/calendar/date-texts.ts'
import { budgetUsage, daysOfMonth, monthBudgetOf } from '../../../core/ledger/budgets.ts'
import { ledgerPeriodSummary } from '../../../core/ledger/sums.ts'
import { useToday } from '../../../ui/state/today.ts'
import { useLedgerModel, useLedgerMoney } from '../use-ledger.ts'

export interface MonthPageProps {
  /** "YYYY-MM". */
  readonly month: string
  readonly live: boolean
}

export type LedgerMonthFigures = ReturnType<typeof useLedgerMonth>

export function useLedgerMonth(month: string) {
  const ledger = useLedgerModel()
  const today = useToday()
  const { step } = useLedgerMoney()
  const days = daysOfMonth(month)
  const counted = ledgerPeriodSummary(
    ledger,
    days.filter((day) => day <= today),
  )
  const budget = budgetUsage(monthBudgetOf(ledger, month, step), counted.e)
  const [year, number] = [Number(month.slice(0, 4)), Number(month.slice(5))]
  const name = MONTHS_LONG[number - 1]?.toUpperCase() ?? ''
  return { ledger, month, year, number, name, length: days.length, today, counted, budget }
}
