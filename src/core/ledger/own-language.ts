// A ledger keeps the currency and the usual categories with which its first amount is written, whatever language opens it later.
import { remembered } from '../base/produce.ts'
import { extEntries, type HasExt } from '../records/ext-bag.ts'
import type { ExtRecord } from '../records/types.ts'
import type { Language } from '../texts/translate.ts'
import { ledgerCategoriesOf, storedCategories } from './categories.ts'
import { collectLedgerPages, type LedgerPages } from './ledger.ts'
import { type Currency, ledgerCurrencyOf } from './money.ts'
import { LEDGER_NS, ledgerConfigOf } from './records.ts'
import { DEFAULT_LEDGER_CATEGORIES } from './words.ts'

/** So many sheets tell in which language a ledger from before was written. */
const SHEETS_TO_READ = 100

const rowsToRead = ({ groups }: LedgerPages) =>
  groups
    .flatMap(({ sheets }) => sheets)
    .slice(0, SHEETS_TO_READ)
    .flatMap((sheet) => sheet.rows)

/** Of payments, budgets, goals and the opening balance. */
const amountsBesideRows = (data: HasExt) =>
  extEntries(data, LEDGER_NS)
    .flatMap(([, { amt, mb, wb, sg, open }]) => [amt, mb, wb, sg, open])
    .filter((amount) => typeof amount === 'number' && amount !== 0) as number[]

/** The settings to store beside an amount; null where they are stored, or where earlier amounts leave the language open. */
export function settingsOfFirstAmount(data: HasExt, current: Language): ExtRecord | null {
  const config = ledgerConfigOf(data)
  if (config.cur && config.cl) return null
  const language = writtenLanguage(data, current)
  const cur = currencyOf(data) ?? (language && ledgerCurrencyOf(config, language))
  if (!cur || (config.cur && !language)) return null
  const cl = language && (config.cl ?? ledgerCategoriesOf(config, language))
  return { cur, ...(cl && { cl: storedCategories(cl) }) }
}

/** The stored currency. Of a ledger from before there was one: that which its amounts show by a sign or by cents. */
export const currencyOf = (data: HasExt): Currency | null =>
  ledgerConfigOf(data).cur ??
  shownBySigns(collectLedgerPages(data)) ??
  (hasCents(amountsBesideRows(data)) ? 'USD' : null)

const hasCents = (amounts: readonly (number | null)[]) => amounts.some((amount) => (amount ?? 0) % 100 !== 0)

const shownBySigns = remembered((ledger: LedgerPages): Currency | null => {
  const rows = rowsToRead(ledger)
  const isWon = rows.some(({ amount }) => /[₩￦원십백천만억]/.test(amount))
  const isDollars = hasCents(rows.map(({ cents }) => cents)) || rows.some(({ amount }) => amount.includes('$'))
  return isWon === isDollars ? null : isWon ? 'KRW' : 'USD'
})

function writtenLanguage(data: HasExt, current: Language): Language | null {
  const rows = rowsToRead(collectLedgerPages(data))
  const hasAmounts = amountsBesideRows(data).length > 0 || rows.some(({ cents }) => cents !== null)
  const listed = hasAmounts ? (ledgerConfigOf(data).cl ?? []) : []
  const names = [...rows.map(({ cat }) => cat), ...listed.map(({ name }) => name)]
  const languages = (['ko', 'en'] as const).filter((language) =>
    names.some((name) => DEFAULT_LEDGER_CATEGORIES[language].includes(name)),
  )
  if (languages.length === 1) return languages[0]!
  return hasAmounts ? null : current
}
