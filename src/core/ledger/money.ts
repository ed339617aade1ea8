// Amounts as people write them and as pages show them. An amount is a whole number of hundredths of the currency.
import type { Language } from '../texts/translate.ts'

export type Currency = 'KRW' | 'USD'
export const AMOUNT_CAP = 1e15

export function ledgerCurrencyOf({ cur }: { readonly cur: Currency | null }, language: Language): Currency {
  return cur ?? (language === 'ko' ? 'KRW' : 'USD')
}

/** The soft keyboard for an amount. */
export type AmountKeyboard = 'decimal' | 'numeric'
export const amountKeyboard = (currency: Currency): AmountKeyboard => (currency === 'USD' ? 'decimal' : 'numeric')

/** Budgets that follow from others are rounded to this: a cent, or a hundred won. */
export const budgetUnitOf = (currency: Currency): number => (currency === 'USD' ? 1 : 10_000)

/** As receipts and envelopes have them: "일금 오만원정" and "金五萬圓整". */
const HANGUL = '일이삼사오육칠팔구십백천만억원정'
const HANJA = '一二三四五六七八九十百千萬億圓整壹貳參肆伍陸柒捌玖拾佰仟万億圓整'
export const inHangul = (text: string): string =>
  text.replace(/[一-龥]/g, (letter) => HANGUL[HANJA.indexOf(letter) % HANGUL.length] ?? letter)

/** As other programs, banks and shops write amounts: with marks that nobody sees, narrow blanks, and the names of both currencies. */
const AS_TYPED: readonly (readonly [written: RegExp, typed: string])[] = [
  [/[\u200B-\u200F\u202A-\u202E\u2060-\u2069]/g, ''],
  // Tabs part the cells of a table, and no thousands.
  [/[^\S\t\r\n\u2028\u2029]/g, ' '],
  [/−/g, '-'],
  [/(?<=\d)['’](?=\d{3}(?!\d))/g, ','],
  [/(?<!\p{L})(?:usd|us(?=\$)|(?:us )?dollars?)(?!\p{L})|달러|불/giu, '$'],
  // "dnjs" is 원 on a keyboard that was left in Latin.
  [/(?<!\p{L})(?:krw|won|dnjs)(?!\p{L})|￦/giu, '₩'],
  [/^([ $₩]*)(?:일금|[一壹]?金)(?=[ \d십백천만억])/, '$1'],
  [/(?<=[원$₩] ?)정(?= *$)/, ''],
]
const SAID_DIGITS = '일이삼사오육칠팔구'
/** "오천원" is 5천원. */
const SAID_DIGIT = /[일이삼사오육칠팔구](?=[십백천만억])/g
/** Most amounts. All of them are read whenever a page sums up many years. */
const TYPED = /^[\d,. ₩$원십백천만억+-]*$/
function typedForm(text: string): string {
  if (TYPED.test(text)) return text
  const narrow = inHangul(text)
    .replace(/[０-９，．－＋]/g, (wide) => wide.normalize('NFKC'))
    .replace(SAID_DIGIT, (said) => `${SAID_DIGITS.indexOf(said) + 1}`)
  return AS_TYPED.reduce((form, [written, typed]) => form.replace(written, typed), narrow)
}

const SIGNS = /[₩$원]/g
/** Blanks part thousands as in "12 000"; else they part amounts of their own, as lines that were pasted. */
const BLANK_THOUSANDS = /(?<![\d.,])\d{1,3}(?: \d{3})+(?!\d)/g
/** So do the signs of a currency: "500원 700원" is no 500,700. "3만원 5천원" is 35,000 whether it means one amount or two. */
const APART = /\d[ ₩$원]+\d|원 *[십백천만억]/
/** By "3만5" people mean 35,000, and it says 30,005. */
const HALF_SAID = /(?:\d천|[만억])\d$/
/** A comma that does not part thousands may be meant as a decimal point: "4,50" is never 450. */
const NUMBER = /^(\d*|\d+(?:,\d{3})+)(?:\.(\d{0,2}))?$/
const DECIMAL_COMMA = /^([+-]? ?\d{1,3}(?:[. ]?\d{3})*),(\d\d?)$/
/** It surely is one where thousands are parted otherwise, and among dollars: "1.064,50", "12,50 $", and "12,50" in a ledger that counts them. */
const MEANS_DECIMALS = /\d[. ]\d{3},|\$/
const CENTS = /,\d\d$/

const MOST_DIGITS = 15
const KOREAN_SMALL_UNITS: Readonly<Record<string, number>> = { 십: 10, 백: 100, 천: 1000 }
const KOREAN_LARGE_UNITS: Readonly<Record<string, number>> = { 만: 1e4, 억: 1e8 }
const ONE = 100

/** What stands beside an amount of the other currency. */
const FOREIGN_SIGNS: Readonly<Record<Currency, RegExp>> = { KRW: /\$/, USD: /[₩원]/ }

/**
 * Reads "4,500", "$12.30", "1만 2천" and their full-width forms; null for anything else, such as an amount in another currency. A
 * ledger from before it kept its currency takes the signs of all.
 */
export function parseAmount(text: unknown, currency: Currency | null): number | null {
  if (typeof text !== 'string') return null
  const written = typedForm(text)
  if (currency && FOREIGN_SIGNS[currency].test(written)) return null
  if (APART.test(written.replace(BLANK_THOUSANDS, '0'))) return null
  const amount = written.replace(SIGNS, '').trim()
  const hasCents = MEANS_DECIMALS.test(written) || (currency === 'USD' && CENTS.test(amount))
  const [, units, cents] = (hasCents && DECIMAL_COMMA.exec(amount)) || []
  const plain = (units ? `${units.replaceAll('.', '')}.${cents}` : amount).replaceAll(' ', '')
  const unsigned = plain.replace(/^[+-]/, '')
  if (!/[\d십백천만억]/.test(unsigned) || HALF_SAID.test(unsigned)) return null

  // Numbers and numerals take turns; the last piece is a number, which may be empty.
  const pieces = unsigned.split(/([십백천만억])/)
  let total = 0
  /** What stands before the next 만 or 억; null while nothing is written for it. */
  let group: number | null = null
  // Each piece is smaller than the numeral before it: "2만8천29000" is an old amount and a new one, and never their sum.
  let [below, groupBelow] = [Infinity, Infinity]
  for (let at = 0; at < pieces.length; at += 2) {
    const [digits, numeral = ''] = [pieces[at]!, pieces[at + 1]]
    const [matched, grouped = '', fraction = ''] = NUMBER.exec(digits) ?? []
    const whole = grouped.replaceAll(',', '')
    if (matched === undefined || whole.length > MOST_DIGITS) return null
    const number = digits ? Number(whole) * ONE + Number(fraction.padEnd(2, '0')) : null
    const [small, large] = [KOREAN_SMALL_UNITS[numeral], KOREAN_LARGE_UNITS[numeral]]
    const piece = small ? (number ?? ONE) * small : number
    if (piece !== null && piece >= below) return null
    if (piece !== null) group = (group ?? 0) + piece
    // Nothing goes on behind "1.5만".
    below = fraction ? 0 : (small ?? large ?? 0) * ONE
    if (small || (!large && group === null)) continue
    const written: number = (group ?? ONE) * (large ?? 1)
    if (written >= groupBelow) return null
    total += written
    groupBelow = below
    group = null
  }
  if (total > AMOUNT_CAP) return null
  return plain.startsWith('-') && total ? -total : total
}

/** Korean ones that are things to buy as well are left out. */
const CURRENCY_WORDS =
  'usd dollars krw won eur euros gbp pounds jpy yen cny yuan chf francs cad aud nzd hkd sgd sek nok dkk pln inr 달러 유로 위안 엔 불'.split(
    ' ',
  )
const CURRENCY = new RegExp(
  `[a-z]{0,2}\\$|\\p{Sc}|원|(?<![a-z])(?:${CURRENCY_WORDS.map((word) => word.replace(/s$/, 's?')).join('|')})(?![a-z])`,
  'giu',
)

/** In whichever currency, such as "18,40 €" and "EUR 1.018,40". */
export const parseAnyAmount = (text: string): number | null => parseAmount(`$${text.replace(CURRENCY, '$')}`, null)

/** What names seldom have: parted thousands, 만 or 천, or the sign of a currency. */
const MONEY = /\d[., ]\d{3}(?!\d)|\d *[십백천만억]|[₩$원]/
/** No year, no telephone, and no name such as "4711". Won end in 0. */
const LONG_NUMBER: Readonly<Record<Currency, RegExp>> = {
  KRW: /^[1-9]\d{4,}$|^(?!0|19|20)\d{3}0$/,
  USD: /^[1-9]\d{4,}$/,
}

/** "만" and "사천" are words, too; "만오천" is none. */
const FIGURES = /\p{N}|[십백천만억](?: ?원(?: ?정)?|.*[십백천만억])$/u
export const hasFigures = (text: string): boolean => FIGURES.test(text.trim())

/** Whether it can be nothing but an amount, wherever it is written. "2027" and "101" may be names, and so may "7.25" among won: a day. */
export function isSurelyAmount(text: string, currency: Currency | null): boolean {
  if (!hasFigures(text) || parseAmount(text, currency) === null) return false
  const written = typedForm(text)
    .trim()
    .replace(/^[+-] ?/, '')
  const isLong = LONG_NUMBER[currency ?? 'USD'].test(written)
  return MONEY.test(written) || isLong || (currency === 'USD' && /[.,]\d\d$/.test(written))
}

const isForeign = (text: string) => text.replace(CURRENCY, '') !== text && parseAnyAmount(text) !== null

/** "7800원현금", "5만x2" and "점심7800" hold more words than they have blanks. */
const BETWEEN_WORDS = /[^\p{L}\p{N}\p{Sc}.,]+|(?<=[\d십백천만억])x(?=\d)|(?<=\d[십백천만억]*원)|(?<=[가-힣])(?=\d)/iu
const FIGURE = /^\d[\d.,]*k?$/i
/** Nothing is bought for less. */
const LEAST_DIGITS: Readonly<Record<Currency, number>> = { KRW: 3, USD: 2 }

/**
 * How surely a text tells what was paid, whether that can be read or not: "7800원 현금" and "12k" do, "lunch 45" may, and "3층", "A4 500매" and
 * "2 coffees" do not.
 */
export function namesMoney(text: string, currency: Currency | null): 0 | 1 | 2 {
  if (!hasFigures(text)) return 0
  if (FIGURE.test(text.trim()) || parseAnyAmount(text) !== null) return 2
  const words = typedForm(text).split(BETWEEN_WORDS)
  const isMoney = (word: string) => {
    const number = word.replace(CURRENCY, '')
    return isSurelyAmount(word, currency) || (number !== word && (FIGURE.test(number) || isForeign(word)))
  }
  if (words.some(isMoney)) return 2
  const least = LEAST_DIGITS[currency ?? 'USD']
  return words.some((word) => FIGURE.test(word) && word.replace(/\D/g, '').length >= least) ? 1 : 0
}

/** By the names of the ledger's texts. */
export type WhyUnread = 'ledgerBad' | `ledgerForeign.${Currency}` | `ledgerMarks.${Currency}`

/** Digits, with marks and blanks that part neither thousands nor cents. */
const MARKED = /^(?=.*\d)[\d., +-]+$/

/** Of an amount for which `parseAmount` answers null. */
export function whyUnread(text: string, currency: Currency): WhyUnread {
  if (isForeign(text)) return `ledgerForeign.${currency}`
  return MARKED.test(typedForm(text).replace(SIGNS, '')) ? `ledgerMarks.${currency}` : 'ledgerBad'
}

/** "12 eur" is an amount that can't be read, and no name. Neither is "12 e" yet, from which it may come. */
export function endsInCurrency(typed: string): boolean {
  const word = /^[\P{L}십백천만억]*\p{N}[\s십백천만억]*(\p{L}+)\s*$/u.exec(typed)?.[1]!.toLowerCase()
  return word !== undefined && [...CURRENCY_WORDS, 'cents'].some((each) => each.startsWith(word))
}

/** What may be set aside: nothing for an empty field; null for less than that, as for what is no amount. */
export function parseBudget(text: string, currency: Currency): number | null {
  const amount = text.trim() ? parseAmount(text, currency) : 0
  return amount !== null && amount < 0 ? null : amount
}

/** Behind the sign of a currency, too. Phones and other programs write a minus as one of several dashes. */
const SIGN = /^([\s₩￦$]*)(?:([+＋])|[-−－‐‑‒–—][\s\-−－‐‑‒–—]*)/

/**
 * An amount as somebody has typed it now. Pages show an expense with a minus and income with a plus, so that is what a sign means here: it
 * answers the kind, and the amount without its minus. One that was stored with a minus is a refund.
 */
export function typedAmount(typed: string): { readonly kind: 'e' | 'i' | null; readonly amount: string } {
  const [sign, before, plus] = SIGN.exec(typed) ?? []
  if (sign === undefined) return { kind: null, amount: typed }
  return plus ? { kind: 'i', amount: typed } : { kind: 'e', amount: before + typed.slice(sign.length) }
}

/** Sums may pass the size from which numbers are written with an exponent. */
export const groupThousands = (whole: number): string => String(BigInt(whole)).replace(/\B(?=(\d{3})+$)/g, ',')

/** As a field shows it: "1,234.50", but "1,000". */
export function formatCents(amount: number): string {
  const size = Math.abs(amount)
  const cents = size % 100
  const whole = groupThousands(Math.round((size - cents) / 100))
  return `${amount < 0 ? '-' : ''}${whole}${cents ? `.${String(cents).padStart(2, '0')}` : ''}`
}

/** Without the currency: whole won, and dollars with their cents. */
export function plainAmount(amount: number, currency: Currency): string {
  if (currency === 'USD') return formatCents(amount) + (amount % 100 ? '' : '.00')
  const won = roundedShare(Math.abs(amount), 1, 100)
  return `${amount < 0 && won ? '-' : ''}${groupThousands(won)}`
}

export const WON_UNIT = '원'

export function formatMoney(amount: number, currency: Currency): string {
  if (currency !== 'USD') return plainAmount(amount, currency) + WON_UNIT
  return `${amount < 0 ? '-' : ''}$${plainAmount(Math.abs(amount), currency)}`
}

/** For narrow cells: won lose their word. */
export const shortAmount = (amount: number, currency: Currency): string =>
  currency === 'USD' ? formatMoney(amount, currency) : plainAmount(amount, currency)

/** Nothing has no sign, and a refund turns the sign round. */
export function signAmount(plus: boolean, text: string): string {
  if (!/[1-9]/.test(text)) return text
  const refund = text.startsWith('-')
  return (plus === refund ? '−' : '+') + (refund ? text.slice(1) : text)
}

/** amount × times ÷ over, rounded half up. Worked out in whole numbers: through a fraction 14.5 comes out as 14. */
export function roundedShare(amount: number | bigint, times: number, over: number): number {
  const [top, bottom] = [2n * BigInt(amount) * BigInt(times) + BigInt(over), 2n * BigInt(over)]
  return Number(top / bottom - (top % bottom < 0n ? 1n : 0n))
}

/** amount ÷ over, to the nearest multiple of the step. */
export const roundToUnit = (amount: number | bigint, step: number, over = 1): number =>
  roundedShare(amount, 1, over * step) * step

export const percentOf = (part: number, whole: number): number => roundedShare(part, 100, whole)
