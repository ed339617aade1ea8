// What a day, a week and a month come to, and where the money went.
import { groupBy } from '../base/lists.ts'
import { compareText } from '../base/text.ts'
import type { DayKey } from '../records/types.ts'
import {
  balanceOn,
  budgetOfDays,
  type BudgetUsage,
  budgetUsage,
  daysOfMonth,
  monthBudgetOf,
  sevenDaysFrom,
} from './budgets.ts'
import { findCategory, type LedgerCategory } from './categories.ts'
import { byName, type LedgerData, type RegularEntry, sumOf } from './ledger.ts'
import { type LedgerSub, nextPaymentDay, subAmountBetween } from './payments.ts'
import { ledgerMonthKey, parseLedgerMonth } from './records.ts'
import { countedKind, type LedgerEntry, type LedgerKind } from './rows.ts'

/** Income, expenses and savings. */
export type LedgerTotals = Readonly<Record<LedgerKind, number>>

export type CountedEntry = (LedgerEntry & { readonly cents: number; readonly mode?: undefined }) | RegularEntry

/** All pages reckon with it, so that savings are spending on none. */
export function totalsOf(entries: readonly CountedEntry[]): LedgerTotals {
  const totals = { i: 0, e: 0, s: 0 }
  for (const { kind, cents } of entries) totals[kind] += cents
  return totals
}

export interface DaySummary extends LedgerTotals {
  readonly day: DayKey
  /** The rows with an amount of all of the day's sheets, then its regular payments, each as what it counts as. */
  readonly items: readonly CountedEntry[]
  /** Somebody has marked it as a day without spending. */
  readonly marked: boolean
  /** It counts as one: it is marked, and no spending is written on it. A regular payment comes by itself, and takes it from nobody. */
  readonly ns: boolean
  /** Some row has an amount that cannot be read, so the sums lack it. */
  readonly bad: boolean
}

export function ledgerDaySummary(ledger: LedgerData, day: DayKey): DaySummary {
  const sheets = ledger.sheetsOn(day)
  const rows = sheets
    .flatMap((sheet) => sheet.rows.filter(({ cents }) => cents !== null) as CountedEntry[])
    .map((row) => ({ ...row, kind: countedKind(row, ledger.cfg.cl) }))
  const items = [...rows, ...ledger.regularEntriesOn(day)]
  const bad = sheets.some(({ rows }) => rows.some((row) => row.bad))
  const marked = sheets.some(({ ns }) => ns)
  return { day, items, marked, ns: marked && totalsOf(rows).e <= 0, bad, ...totalsOf(items) }
}

export interface PeriodSummary extends LedgerTotals {
  readonly days: readonly DaySummary[]
  readonly noSpend: number
}

export function sumDays(days: readonly DaySummary[]): PeriodSummary {
  const total = (kind: LedgerKind) => sumOf(days, (day) => day[kind])
  return { days, i: total('i'), e: total('e'), s: total('s'), noSpend: days.filter(({ ns }) => ns).length }
}

export const ledgerPeriodSummary = (ledger: LedgerData, days: readonly DayKey[]): PeriodSummary =>
  sumDays(days.map((day) => ledgerDaySummary(ledger, day)))

export function ledgerWeekSummary(ledger: LedgerData, first: DayKey, step: number) {
  const week = ledgerPeriodSummary(ledger, sevenDaysFrom(first))
  return { ...week, budget: budgetOfPeriod(ledger, week.days, step) }
}

export interface PeriodBudget extends BudgetUsage {
  /** The days that it is for, where the others have none. */
  readonly only?: readonly [first: DayKey, last: DayKey]
}

/** A budget is held against what its own days have spent: a week may reach into a month that has none. */
export function budgetOfPeriod(
  ledger: LedgerData,
  days: readonly DaySummary[],
  step: number,
  until = days.at(-1)!.day,
): PeriodBudget | null {
  const own = days.filter(({ day }) => monthBudgetOf(ledger, day.slice(0, 7), step) !== null)
  const cap = budgetOfDays(
    ledger,
    own.map(({ day }) => day),
    step,
  )
  const usage = budgetUsage(cap, sumDays(own.filter(({ day }) => day <= until)).e)
  return usage && { ...usage, ...(own.length < days.length && { only: [own[0]!.day, own.at(-1)!.day] }) }
}

export function ledgerMonthSummary(ledger: LedgerData, month: string, step: number) {
  const days = daysOfMonth(month)
  const whole = ledgerPeriodSummary(ledger, days)
  const budget = budgetUsage(monthBudgetOf(ledger, month, step), whole.e)
  return { ...whole, budget, net: whole.i - whole.e - whole.s, end: balanceOn(ledger, days.at(-1)!) }
}

/** The month's budget against what was spent from its first day to this one. */
export function monthBudgetToDate(ledger: LedgerData, day: DayKey, step: number) {
  const month = day.slice(0, 7)
  const cap = monthBudgetOf(ledger, month, step)
  const days = cap === null ? [] : daysOfMonth(month).filter((each) => each <= day)
  return budgetUsage(cap, ledgerPeriodSummary(ledger, days).e)
}

// Categories

export interface CategorySum {
  /** Empty for what is filed under none. */
  readonly name: string
  readonly cents: number
  /** Stands for so many categories that found no place. */
  readonly more?: number
}

/** The expenses by category, largest first. */
export function categorySums({ days }: PeriodSummary, categories: readonly LedgerCategory[]): CategorySum[] {
  const expenses = days.flatMap(({ items }) => items).filter(({ kind }) => kind === 'e')
  const written = [...groupBy(expenses, ({ cat }) => cat.trim())]
  return Array.from(
    groupBy(written, ([name]) => findCategory(categories, name)?.name ?? name),
    ([name, spellings]) => ({ name, cents: sumOf(spellings, ([, items]) => sumOf(items, ({ cents }) => cents)) }),
  ).sort((a, b) => b.cents - a.cents || Number(!a.name) - Number(!b.name) || compareText(a.name, b.name))
}

/** As many as there are places; the last one takes all that would be left out. */
export function topCategories(sums: readonly CategorySum[], places: number): readonly CategorySum[] {
  if (sums.length <= places) return sums
  const rest = sums.slice(places - 1)
  return [...sums.slice(0, places - 1), { name: '', more: rest.length, cents: sumOf(rest, ({ cents }) => cents) }]
}

/** A category with a budget is listed also in a week in which nothing went to it. */
export function weekCategoryList(week: PeriodSummary, categories: readonly LedgerCategory[]): CategorySum[] {
  const sums = categorySums(week, categories)
  const unused = categories.filter(({ name, budget }) => budget && sums.every((sum) => sum.name !== name))
  return [...sums, ...unused.map(({ name }) => ({ name, cents: 0 }))]
}

export function categoriesWithBudgets(sums: readonly CategorySum[], categories: readonly LedgerCategory[]) {
  return sums.map((sum) => {
    const budget = categories.find(({ name }) => name === sum.name)?.budget ?? null
    return { ...sum, budget, over: budget === null ? 0 : Math.max(0, sum.cents - budget) }
  })
}

// Regular payments of a month

export interface MonthOfPayment extends LedgerSub {
  /** What it counts in the month. */
  readonly month: number
  readonly next: DayKey | null
}

function paymentsIn({ subs }: LedgerData, month: string, nextOf: (sub: LedgerSub) => DayKey | null): MonthOfPayment[] {
  const last = daysOfMonth(month).at(-1)!
  return subs
    .map((sub) => ({ ...sub, month: subAmountBetween(sub, `${month}-01`, last), next: nextOf(sub) }))
    .sort((a, b) => Number(!a.next) - Number(!b.next) || compareText(a.next ?? '', b.next ?? '') || byName(a, b))
}

const monthTotal = (rows: readonly MonthOfPayment[]) => sumOf(rows, ({ month }) => month)

export function regularItemsOfMonth(ledger: LedgerData, month: string, today: DayKey) {
  const rows = paymentsIn(ledger, month, (sub) => nextPaymentDay(sub, today)).map((row) => ({
    ...row,
    paused: row.off !== null && today >= row.off,
  }))
  const i = monthTotal(rows.filter(({ kind }) => kind === 'i'))
  return { rows, total: { i, e: monthTotal(rows.filter(({ kind }) => kind !== 'i')) } }
}

/** What has to be paid in the month, by the day on which it is first due. */
export function fixedExpensesOfMonth(ledger: LedgerData, month: string) {
  const ticked = parseLedgerMonth(ledger.record(ledgerMonthKey(month))).paid
  const dueInMonth = (sub: LedgerSub) => {
    const next = nextPaymentDay(sub, `${month}-01`)
    return next?.startsWith(month) ? next : null
  }
  const rows = paymentsIn(ledger, month, dueInMonth)
    .filter((row) => row.kind !== 'i' && row.month !== 0)
    .map((row) => ({ ...row, paid: ticked.includes(row.id) }))
  return { rows, paid: monthTotal(rows.filter(({ paid }) => paid)), left: monthTotal(rows.filter(({ paid }) => !paid)) }
}

export type RegularItems = ReturnType<typeof regularItemsOfMonth>
export type FixedExpenses = ReturnType<typeof fixedExpensesOfMonth>
