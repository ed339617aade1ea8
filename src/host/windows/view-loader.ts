import type { ViewName } from '../../bridge/contract.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import type { ViewAddress } from '../desktop/contract.ts'

/** The address of a view: the language of this run comes first, then the window's own values. */
export const viewAddress = (view: ViewName, query: Record<string, string> = {}): ViewAddress => ({
  view,
  query: { lang: currentLanguage(), ...query },
})
