// What may be spent in a month and in a week, and the balance.
import { clamp01 } from '../base/numbers.ts'
import { pad2 } from '../base/text.ts'
import { addDaysToKey } from '../calendar/day-key.ts'
import { monthLength } from '../calendar/months.ts'
import type { DayKey } from '../records/types.ts'
import { type LedgerData, type LedgerPages, sumOf } from './ledger.ts'
import { percentOf, roundToUnit } from './money.ts'
import { subAmountBetween } from './payments.ts'
import { ledgerMonthKey, parseLedgerMonth } from './records.ts'

export const daysOfMonth = (month: string): DayKey[] =>
  Array.from({ length: monthLength(month) }, (_, at) => `${month}-${pad2(at + 1)}`)

export const sevenDaysFrom = (first: DayKey): DayKey[] => Array.from({ length: 7 }, (_, at) => addDaysToKey(first, at))

/** The month's own, else that of every month, else its share of the weekly one. One that rounds to nothing is none. */
export function monthBudgetOf({ cfg, record }: LedgerData, month: string, step: number): number | null {
  const own = parseLedgerMonth(record(ledgerMonthKey(month))).mb ?? cfg.mb
  return own ?? (roundToUnit(BigInt(cfg.wb ?? 0) * BigInt(monthLength(month)), step, 7) || null)
}

/** Every length of a month divides it, so the shares of two months add up without a fraction. */
const COMMON_MONTH = 377_580

/** Each day brings its share of its own month's budget. */
export function budgetOfDays(ledger: LedgerData, days: readonly DayKey[], step: number): number | null {
  let shares = 0n
  for (const month of days.map((day) => day.slice(0, -3)))
    shares += BigInt(monthBudgetOf(ledger, month, step) ?? 0) * BigInt(COMMON_MONTH / monthLength(month))
  return roundToUnit(shares, step, COMMON_MONTH) || null
}

export interface BudgetUsage {
  readonly cap: number
  readonly used: number
  readonly left: number
  /** A whole number. */
  readonly pct: number
  /** How much of a bar is filled. */
  readonly frac: number
  readonly over: boolean
}

export function budgetUsage(cap: number | null, used: number): BudgetUsage | null {
  if (cap === null) return null
  return { cap, used, left: cap - used, pct: percentOf(used, cap), frac: clamp01(used / cap), over: used > cap }
}

export function ledgerStartDay({ cfg, groups, subs }: LedgerPages): DayKey | null {
  if (cfg.from) return cfg.from
  let start: DayKey | null = null
  for (const day of [...groups.map(({ firstWritten }) => firstWritten), ...subs.map(({ from }) => from)])
    if (day && (start === null || day < start)) start = day
  return start
}

/** At the end of the day. Savings leave the balance as expenses do. */
export function balanceOn(ledger: LedgerData, day: DayKey): number {
  const start = ledger.cfg.from ?? ''
  if (day < start) return ledger.cfg.open
  const until = ledger.daysPaid(day, day)[1]
  const paidFrom = start && ledger.daysPaid(start, start)[0]
  const [firstMonth, lastMonth] = [start.slice(0, 7), day.slice(0, 7)]
  const written = sumOf(ledger.groups, ({ month, sheets, net }) => {
    if (month < firstMonth || month > lastMonth) return 0
    if (month > firstMonth && month < lastMonth) return net
    return sumOf(sheets, (sheet) => (sheet.day >= start && sheet.day <= day ? sheet.net : 0))
  })
  const regular = sumOf(
    ledger.subs,
    (sub) => (sub.kind === 'i' ? 1 : -1) * subAmountBetween(sub, paidFrom || sub.from, until),
  )
  return ledger.cfg.open + written + regular
}

/** Of the budget; without one the balance after the counted days; null for a ledger in which nothing is written. */
export function ledgerMonthLeft(ledger: LedgerData, month: string, counted: number, spent: number, step: number) {
  const budget = monthBudgetOf(ledger, month, step)
  if (budget !== null) return budget - spent
  if (ledgerStartDay(ledger) === null && !ledger.cfg.open) return null
  return balanceOn(ledger, lastCountedDay(month, counted))
}

/** Of a month that has not begun it is the last day before it. */
export const lastCountedDay = (month: string, counted: number): DayKey => addDaysToKey(`${month}-01`, counted - 1)
