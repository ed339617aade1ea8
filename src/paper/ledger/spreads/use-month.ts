// The figures that both pages of a month share. They count its days up to today.
import { MONTHS_LONG } from '../../../core/calendar/date-texts.ts'
import {
  budgetUsage,
  daysOfMonth,
  lastCountedDay,
  ledgerMonthLeft,
  ledgerStartDay,
  monthBudgetOf,
} from '../../../core/ledger/budgets.ts'
import { ledgerPeriodSummary } from '../../../core/ledger/sums.ts'
import { balanceText, ledgerText } from '../../../core/ledger/texts.ts'
import { PAPER_INK } from '../../../core/page/colours.ts'
import { useToday } from '../../../ui/state/today.ts'
import { HIGHLIGHTS, OVER_INK } from '../inks.ts'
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
  const left = ledgerMonthLeft(ledger, month, counted.days.length, counted.e, step)
  return { ledger, month, year, number, name, length: days.length, today, counted, budget, left }
}

/** Up to which day the figures count. Empty for a month that is over. */
export function countedNote({ counted, length }: LedgerMonthFigures): string {
  const d = counted.days.length
  return d === length ? '' : ledgerText(d ? 'countedTo' : 'countedFrom', { d })
}

/** Without a budget what is left comes from all months so far, and cannot be reckoned from the figures beside it. */
export function leftNote({ ledger, month, counted, budget, left }: LedgerMonthFigures): string {
  return budget || left === null ? '' : balanceText(ledgerStartDay(ledger), lastCountedDay(month, counted.days.length))
}

/** What is left of the budget, or else of the balance. */
export function leftFigure({ budget, left }: LedgerMonthFigures, write: (amount: number) => string) {
  if (left === null) return { text: '—', fill: PAPER_INK.faint }
  return {
    text: budget?.over ? ledgerText('overBy', { amount: write(-left) }) : write(left),
    fill: left < 0 ? OVER_INK : PAPER_INK.text,
    highlight: { colour: left < 0 ? HIGHLIGHTS.over : HIGHLIGHTS.green },
  }
}
