// The inks of amounts, and the highlighters behind words.
import { categoryColourOf, LEDGER_PENS, type LedgerCategory } from '../../core/ledger/categories.ts'
import { SAVING_CATEGORY_NAMES } from '../../core/ledger/words.ts'
import { PAPER_INK } from '../../core/page/colours.ts'

export const LEDGER_INKS = { income: PAPER_INK.red, spend: '#2F6FD0', noSpend: '#3A7D44' } as const
export const KIND_INKS = { e: LEDGER_INKS.spend, i: LEDGER_INKS.income, s: PAPER_INK.text } as const

export const HIGHLIGHTS = {
  none: LEDGER_PENS.ink.tint,
  over: LEDGER_PENS.red.tint,
  green: LEDGER_PENS.green.tint,
  purple: LEDGER_PENS.purple.tint,
} as const

/** The paper's own red would vanish on the red band of an overrun. */
export const OVER_INK = '#A81F27'

/** A saving that is filed under no listed category is green all the same. */
export function categoryHighlight(categories: readonly LedgerCategory[], name: string): string {
  const unlisted = SAVING_CATEGORY_NAMES.includes(name.trim()) ? 'green' : 'ink'
  return LEDGER_PENS[categoryColourOf(categories, name) ?? unlisted].tint
}
