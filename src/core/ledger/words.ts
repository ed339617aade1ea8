// Words of the ledger that have no counterpart in the other language, or that are stored and recognised in both.
import type { Language } from '../texts/translate.ts'

export const DEFAULT_LEDGER_CATEGORIES: Readonly<Record<Language, readonly string[]>> = {
  ko: ['식비', '교통', '생활', '구독', '쇼핑', '문화', '의료', '기타', '저축'],
  en: ['Food', 'Transport', 'Living', 'Subscriptions', 'Shopping', 'Culture', 'Health', 'Other', 'Savings'],
}

export const SAVING_CATEGORY_NAMES: readonly string[] = ['저축', '적금', 'Savings', 'Saving']

/** Korean counts the weeks of a month in words. */
export const WEEK_OF_MONTH_WORDS = ['첫', '둘', '셋', '넷', '다섯']

/** Above a Korean calendar whose amounts are written without their currency. */
export const WON_UNIT_LINE = '단위: 원'
