// A ledger keeps the currency and the usual categories with which its first amount is written, whatever language opens it later.
import type { HasExt } from '../records/ext-bag.ts'
import type { ExtRecord } from '../records/types.ts'
import type { Language } from '../texts/translate.ts'
import { ledgerCategoriesOf, storedCategories } from './categories.ts'
import { collectLedgerPages } from './ledger.ts'
import { ledgerCurrencyOf } from './money.ts'
import { ledgerConfigOf } from './records.ts'
import { DEFAULT_LEDGER_CATEGORIES } from './words.ts'

/** So many sheets tell in which language a ledger from before was written. */
const SHEETS_TO_READ = 100

/** The settings to store beside an amount; null where they are stored, or where earlier amounts leave the language open. */
export function settingsOfFirstAmount(data: HasExt, current: Language): ExtRecord | null {
  const config = ledgerConfigOf(data)
  if (config.cur && config.cl) return null
  const language = writtenLanguage(data, current)
  return (
    language && {
      cur: ledgerCurrencyOf(config, language),
      cl: config.cl ? storedCategories(config.cl) : storedCategories(ledgerCategoriesOf(config, language)),
    }
  )
}

function writtenLanguage(data: HasExt, current: Language): Language | null {
  const rows = collectLedgerPages(data)
    .groups.flatMap(({ sheets }) => sheets)
    .slice(0, SHEETS_TO_READ)
    .flatMap((sheet) => sheet.rows)
  const languages = (['ko', 'en'] as const).filter((language) =>
    rows.some(({ cat }) => DEFAULT_LEDGER_CATEGORIES[language].includes(cat)),
  )
  if (languages.length === 1) return languages[0]!
  return rows.some(({ cents }) => cents !== null) ? null : current
}
