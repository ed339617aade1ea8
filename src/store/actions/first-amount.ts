// What is stored beside the first amount of a ledger. The rule comes with the ledger's pages, the only places where amounts are
// written, so that a start does without the ledger.
import type { HasExt } from '../../core/records/ext-bag.ts'
import type { ExtRecord } from '../../core/records/types.ts'
import { currentLanguage, type Language } from '../../core/texts/translate.ts'

type FirstAmountRule = (data: HasExt, current: Language) => ExtRecord | null

let rule: FirstAmountRule = () => null

export function bringFirstAmountRule(own: FirstAmountRule): void {
  rule = own
}

export const settingsOfFirstAmount = (data: HasExt): ExtRecord | null => rule(data, currentLanguage())
