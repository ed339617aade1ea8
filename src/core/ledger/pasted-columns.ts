// What the columns of a pasted table hold: each means the same in all rows, so all of them together tell where the money stands.
import { type Currency, parseAnyAmount, typedAmount } from './money.ts'

/** "2026.10.27 09:12", "20261027", "10/27", "27.10.2026", "27 Oct", "10월 27일": how the lines of an account begin. */
const DAY =
  /^(?:(?:(?:19|20)\d)?\d([-./ ]+)\d\d?\1\d\d?|\d\d?[/-]\d\d?|\d\d?\.\d\d?\.\d{4}|(?:19|20)\d{6}(?:\d{6})?|\d\d? ?[A-Z][a-z]{2,8}|[A-Z][a-z]{2,8}\.? \d\d?|\d\d?월 ?\d\d?일)(?!\d)/
const isDay = (cell: string): boolean => DAY.test(cell)

/** Other programs write less than nothing as "△500" or "(500)", too. */
export const signedCell = (cell: string) => typedAmount(cell.replace(/^(?:△|\((?=.+\)$))(.+?)\)?$/, '-$1'))

/** What may be an amount; null for dates and all else. */
function readCell(cell = ''): number | null {
  const { kind, amount } = signedCell(cell)
  const cents = isDay(cell) ? null : parseAnyAmount(amount)
  return cents && kind === 'e' ? -cents : cents
}

/** An amount without any sign of one. So is written what counts, numbers or identifies a line, too: "3", "3.", "(3)", "207", "30012345". */
const isWhole = (cell: string) => /^\(?\d+[.)]?$/.test(cell)
const isWord = (cell: string) => /\p{L}/u.test(cell) && !isDay(cell) && readCell(cell) === null

const LEFT = /잔액|balance/i
const PAID_IN = /수입|입금|맡기신|income|deposit|credit|paid in|money in/i
const PAID =
  /금액|가격|지출|출금|찾으신|합계|월세|amount|price|cost|rent|total|expense|spent|debit|withdrawal|paid out|money out/i
/** For one of several pieces: the amount only where there is no other. */
const FOR_EACH = /단가|unit price|each/i
const COUNTS = /번호|순번|수량|호실|예상|\b(?:no|nr|lot|room|unit|qty|quantity|estimate)\b|^#$/i
const DESCRIBES =
  /날짜|일자|일시|내용|적요|품목|품명|상품|항목|거래처|구분|분류|비고|\b(?:date|item|description|details|name|category|notes?|memo|payee|tenant)\b/i

const isMoneyHead = (head: string) => [LEFT, PAID_IN, PAID, FOR_EACH].some((each) => each.test(head))
const isHead = (cell: string) => isMoneyHead(cell) || COUNTS.test(cell) || DESCRIBES.test(cell)

type Rows = readonly (readonly string[])[]

/** The first row, where it names the columns. */
function headsOf([first = [], ...rows]: Rows): readonly string[] {
  const isNamed = first.some(
    (cell, at) => (isMoneyHead(cell) || COUNTS.test(cell)) && rows.some((cells) => readCell(cells[at]) !== null),
  )
  return isNamed && first.filter(isHead).length > 1 && !/\d/.test(first.join('')) ? first : []
}

/** Nothing is bought for two won, and "12.24" is a day in Korea. */
const isTooLittle = (cell: string, currency: Currency | null) => currency === 'KRW' && /^\d\d?(?:\.\d\d?)?$/.test(cell)

/** How surely a column holds amounts. */
function sureness(column: number, rows: Rows, head: string, currency: Currency | null): 0 | 1 | 2 {
  const filled = rows.filter((cells) => readCell(cells[column]) !== null)
  if (!filled.length) return 0
  if (FOR_EACH.test(head)) return 1
  if (COUNTS.test(head)) return 0
  if (isMoneyHead(head)) return 2
  const cells = filled.map((each) => each[column]!)
  if (cells.every((cell) => isTooLittle(cell, currency))) return 0
  if (!cells.every(isWhole)) return 2
  const numbers = cells.map((cell) => Number(cell.replace(/\D/g, '')))
  const isLarge = numbers.some((number) => number >= 1000)
  const asAmounts = currency === 'KRW' ? /\d[,.]\d{3}/ : /\d[,.]\d\d/
  if (isLarge && rows.some((each) => each.some((cell) => asAmounts.test(cell) && readCell(cell) !== null))) return 0
  // In front of the words stand lots, rooms and positions, unless all are as round as prices.
  const isInFront =
    filled.some((each) => each.slice(column + 1).some(isWord)) &&
    !filled.some((each) => each.slice(0, column).some(isWord))
  if (isInFront && !(isLarge && numbers.every((number) => number % 10 === 0))) return 0
  return numbers.some((number) => number > 99) ? 2 : 1
}

/**
 * The column with what was left on an account, or -1. Without heads it is the last one of dated lines, unless that follows from the others as
 * a total does.
 */
function leftColumn(rows: Rows, heads: readonly string[], sure: readonly number[]): number {
  if (heads.length) return heads.findIndex((head) => LEFT.test(head))
  const last = sure.lastIndexOf(2)
  const moved = sure.flatMap((each, at) => (each === 2 && at !== last ? [at] : []))
  const full = rows.filter((cells) => readCell(cells[last]) !== null && moved.some((at) => readCell(cells[at])))
  const totals = full.filter((cells) => {
    const others = cells.flatMap((cell, at) => (sure[at] && at !== last ? (readCell(cell) ?? []) : []))
    const product = others.reduce((all, amount) => (all * amount) / 100, 100)
    return [product, others.reduce((all, amount) => all + amount, 0)].includes(readCell(cells[last])!)
  })
  return totals.length * 2 < full.length && full.some((cells) => cells.some(isDay)) ? last : -1
}

/** Beside the amounts of other rows their sum would count twice. */
const TOTAL = /^(?:총 ?)?(?:합계|총계|총액|소계|계)$|^(?:grand |sub-?)?total(?: due)?:?$/i
const isTotal = (cells: readonly string[]) => cells.some((cell) => TOTAL.test(cell)) && !cells.some(isDay)

/** An amount that is not understood gets its mark. Other numbers, such as "80-120" and "09:30", belong to the words. */
const isUnread = (cell = '') =>
  readCell(cell) === null && /^\P{L}*\d/u.test(cell) && !isDay(cell) && !/\d ?(?:[-–~:/] ?\d|%)/.test(cell)

export interface PastedLine {
  /** All but the amount, such as a date or the number of a lot. */
  readonly words: readonly string[]
  /** As it was written; empty where there is none. */
  readonly amount: string
  /** As the column's name or a word on an account tells. */
  readonly isPaidIn: boolean
}

/** The rows of a table, and whether they are lines of an account. */
export function readTable(
  lines: Rows,
  currency: Currency | null,
): { readonly lines: readonly PastedLine[]; readonly onAccount: boolean } {
  const heads = headsOf(lines)
  const rows = heads.length ? lines.slice(1) : lines
  const columns = Array.from({ length: Math.max(...rows.map((cells) => cells.length)) }, (_, column) => column)
  const sure = columns.map((column) => sureness(column, rows, heads[column] ?? '', currency))
  const left = leftColumn(rows, heads, sure)
  const most = Math.max(...sure.filter((_, column) => column !== left))
  const likely = most ? columns.filter((column) => column !== left && sure[column] === most).toReversed() : []
  const [main = -1] = likely
  // Whole numbers beside an amount say how many.
  const counting = columns.filter(
    (column) =>
      column !== main &&
      rows.some((cells) => readCell(cells[main]) && readCell(cells[column]) && isWhole(cells[column]!)),
  )
  const read = (cells: readonly string[], at: number) =>
    counting.includes(at) && isWhole(cells[at] ?? '') ? null : readCell(cells[at])
  /** Each row fills only one of them, as with money that came in and went out. */
  const money: number[] = []
  for (const column of likely)
    if (!rows.some((cells) => read(cells, column) && money.some((other) => read(cells, other)))) money.push(column)

  /** A shorter row ends in its amount, too: that stands where others have their words, and no number beside an amount. */
  const endOfShorter = (cells: readonly string[]) => {
    const end = cells.findLastIndex(Boolean)
    const isAmount =
      end !== left &&
      !counting.includes(end) &&
      !COUNTS.test(heads[end] ?? '') &&
      readCell(cells[end]) !== null &&
      !isTooLittle(cells[end]!, currency)
    return isAmount && main >= 0 && cells.slice(0, end).some(isWord) ? end : -1
  }
  const hasPrices = rows.some((cells) => !isTotal(cells) && money.some((at) => read(cells, at)))
  const lineOf = (cells: readonly string[]): PastedLine => {
    if (hasPrices && isTotal(cells)) return { words: cells.filter(Boolean), amount: '', isPaidIn: false }
    const filled = money.filter((at) => read(cells, at) !== null)
    const last = main < 0 ? cells.length - 1 : main
    const at =
      filled.find((each) => read(cells, each)) ?? filled[0] ?? (isUnread(cells[last]) ? last : endOfShorter(cells))
    const isIn = heads.length ? PAID_IN.test(heads[at] ?? '') : left >= 0 && cells.some((cell) => PAID_IN.test(cell))
    return {
      words: cells.filter((cell, each) => cell && each !== at && each !== left && !filled.includes(each)),
      amount: cells[at] ?? '',
      isPaidIn: isIn && read(cells, at)! > 0,
    }
  }
  return { lines: rows.map(lineOf), onAccount: left >= 0 }
}
