// What a page of the ledger reads from its own planner, and how it tells the tools that it is shown.
import { useEffect, useMemo } from 'react'
import { type LedgerCategory, ledgerCategoriesOf } from '../../core/ledger/categories.ts'
import { type LedgerData, countedLedger, type LedgerSheet, type RegularEntry } from '../../core/ledger/ledger.ts'
import { budgetUnitOf, type Currency, formatMoney, ledgerCurrencyOf, signAmount } from '../../core/ledger/money.ts'
import { currencyOf, settingsOfFirstAmount } from '../../core/ledger/own-language.ts'
import { ledgerConfigOf } from '../../core/ledger/records.ts'
import { ledgerText } from '../../core/ledger/texts.ts'
import { pageLooks } from '../../core/page-plan/looks.ts'
import { pagesAroundDay } from '../../core/page-plan/sequence.ts'
import { paletteColour } from '../../core/page/colours.ts'
import type { DayKey } from '../../core/records/types.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { bringFirstAmountRule } from '../../store/actions/first-amount.ts'
import { weekStartDay } from '../../store/nav/position.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import type { PlannerState } from '../../store/types.ts'
import { openLedgerToolsView } from '../../ui/state/ledger-tools.ts'
import { usePaperView } from '../frame/page-context.ts'

bringFirstAmountRule(settingsOfFirstAmount)

/** Its reader is drawn again for every key on any sheet. */
export const useLedgerModel = (): LedgerData => usePlannerStore(ledgerShown)

export const ledgerShown = ({ data, activeBook }: PlannerState): LedgerData => countedLedger(data, activeBook())

/** Days with several sheets list them as their pages follow each other. */
export function useLedgerInBook(days: readonly DayKey[]): LedgerData {
  const ledger = useLedgerModel()
  const order = usePlannerStore((planner) => {
    const book = planner.activeBook()
    const several = days.filter((day) => book && ledger.sheetsOn(day).length > 1)
    const pages = several.flatMap((day) => {
      const { before, main, after } = pagesAroundDay(planner.data, book!, day, weekStartDay())
      return [...before, ...(main ? [main] : []), ...after]
    })
    return pages.map(({ page }) => page).join()
  })
  const placeOf = ({ id }: LedgerSheet) => order.indexOf(id)
  return { ...ledger, sheetsOn: (day) => ledger.sheetsOn(day).toSorted((a, b) => placeOf(a) - placeOf(b)) }
}

/** The regular payments on a day's sheet. */
export const useRegularEntries = (day: DayKey): readonly RegularEntry[] =>
  usePlannerStore((planner) => ledgerShown(planner).regularEntriesOn(day))

export interface LedgerMoney {
  readonly currency: Currency
  /** Null until the first amount settles it. */
  readonly settled: Currency | null
  readonly step: number
  readonly categories: readonly LedgerCategory[]
  readonly money: (amount: number) => string
  /** With the sign of an expense, and of income. */
  readonly spent: (amount: number) => string
  readonly earned: (amount: number) => string
}

/** Follows the settings alone, once there is a currency. */
export function useLedgerMoney(): LedgerMoney {
  const config = usePlannerStore(({ data }) => ledgerConfigOf(data))
  const cur = usePlannerStore(({ data }) => currencyOf(data))
  const language = currentLanguage()
  return useMemo(() => {
    const currency = ledgerCurrencyOf({ cur }, language)
    const money = (amount: number) => formatMoney(amount, currency)
    return {
      currency,
      settled: config.cur,
      step: budgetUnitOf(currency),
      categories: ledgerCategoriesOf(config, language),
      money,
      spent: (amount) => signAmount(false, money(amount)),
      earned: (amount) => signAmount(true, money(amount)),
    }
  }, [config, cur, language])
}

/** Hints show on a sheet that turns too, which takes no input; not in pictures and print. */
export const useInviting = (): boolean => usePaperView().mode === 'live'

/** The month has a place for budgets only in the ledger's look, and nothing else counts those of the categories. */
export const useHasBudgets = (): boolean => usePlannerStore(({ data }) => pageLooks(data.ext).m) === 'ledger'

/** Where a budget is set. */
export const useBudgetHint = (onLedgerMonth: 'ledgerNoBudget' | 'budgetNote' = 'ledgerNoBudget'): string =>
  ledgerText(useHasBudgets() ? onLedgerMonth : 'budgetElsewhere')

export const usePlannerTint = (): string => usePlannerStore(({ data }) => paletteColour(data.prefs.defaultTheme).tint)

/** Not the kind's `hold`: that lets go when the first writing stores the page, and the category in hand would drop. */
export function useActiveLedgerView(live: boolean, day: boolean): void {
  useEffect(() => (live ? openLedgerToolsView(day).off : undefined), [live, day])
}
