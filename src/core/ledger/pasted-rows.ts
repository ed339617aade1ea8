// Rows of a spreadsheet, or lines of an account, that are pasted into a ledger.
import { cellsOf } from '../base/pasted-cells.ts'
import { withoutBreaks } from '../base/text.ts'
import type { ExtRecord } from '../records/types.ts'
import { CATEGORY_NAME_MAX, findCategory, type LedgerCategory } from './categories.ts'
import { parseAnyAmount, typedAmount } from './money.ts'
import { isRowWritten, rowsBelow, SHEET_ROWS } from './rows.ts'

type TextColumn = 'li' | 'lc' | 'la'

/** "2026.10.27 09:12", "20261027", "10/27", "27.10.2026", "27 Oct": how the lines of an account begin. */
const DAY =
  /^(?:(?:(?:19|20)\d)?\d([-./ ]+)\d\d?\1\d\d?|\d\d?[/-]\d\d?|\d\d?\.\d\d?\.\d{4}|(?:19|20)\d{6}(?:\d{6})?|\d\d? ?[A-Z][a-z]{2,8}|[A-Z][a-z]{2,8}\.? \d\d?)(?!\d)/
const BALANCE = /잔액|balance/i
const PAID_IN = /입금|맡기신|deposit|credit|paid in|money in/i
const isQuantity = (cell: string) => /^[1-9]\d?$/.test(cell)

/** Other programs write less than nothing as "△500" or "(500)", too. */
const signedCell = (cell: string) => typedAmount(cell.replace(/^(?:△|\((?=.+\)$))(.+?)\)?$/, '-$1'))
function readCell(cell: string): number | null {
  const { kind, amount } = signedCell(cell)
  const cents = parseAnyAmount(amount)
  return cents && kind === 'e' ? -cents : cents
}

/**
 * What moved in a line of an account: its last amount is what was left there, unless it follows from the others as a total does. The
 * heads of the columns, or a word in the line, tell money that came in; null for any other line.
 */
function movedOnAccount(cells: readonly string[], heads: readonly string[]) {
  const read = cells.map((cell) => (DAY.test(cell) ? null : readCell(cell)))
  const sums = cells.flatMap((cell, at) => (read[at] === null || isQuantity(cell) ? [] : [at]))
  const left = heads.length ? heads.findIndex((head) => BALANCE.test(head)) : (sums.at(-1) ?? -1)
  const moved = sums.findLast((at) => at !== left && read[at] !== 0)
  if (moved === undefined || left < 0) return null
  if (!heads.length) {
    const others = read.filter((amount, at) => amount !== null && at !== left) as number[]
    const product = others.reduce((all, amount) => (all * amount) / 100, 100)
    const isTotal = [product, others.reduce((all, amount) => all + amount, 0)].includes(read[left]!)
    if (isTotal || !cells.some((cell) => DAY.test(cell))) return null
  }
  const isIn =
    read[moved]! > 0 && (heads.length ? PAID_IN.test(heads[moved] ?? '') : cells.some((cell) => PAID_IN.test(cell)))
  return {
    words: cells.filter((cell, at) => cell && !sums.includes(at)),
    fields: { la: cells[moved]!, ...(isIn && { lk: 'i' }) },
  }
}

interface PastedRow {
  readonly fields: Readonly<Record<string, string>>
  readonly onAccount: boolean
}

/**
 * Cells from a spreadsheet: the last amount is the row's, in whichever currency, since one that is not understood gets its mark. How many
 * were bought may stand behind it. A category is known by its name, or comes behind the item. All the rest, such as a date, stays with the item.
 */
function fieldsOfCells(
  cells: readonly string[],
  heads: readonly string[],
  column: TextColumn,
  categories: readonly LedgerCategory[],
): PastedRow {
  if (cells.length === 1) return { fields: { [column]: cells[0]! }, onAccount: false }
  const account = movedOnAccount(cells, heads)
  const price = cells.findLastIndex((cell) => readCell(cell) !== null && !isQuantity(cell))
  const read = price < 0 ? cells.findLastIndex(isQuantity) : price
  const amount = read < 0 && /\d/.test(cells.at(-1)!) ? cells.length - 1 : read
  const words = account?.words ?? cells.filter((cell, at) => cell && at !== amount)
  const named = words.findLastIndex((cell) => findCategory(categories, cell))
  const isPair =
    !account &&
    words.length === 2 &&
    words.every((cell) => /\p{L}/u.test(cell)) &&
    words[1]!.length <= CATEGORY_NAME_MAX
  const category = named < 0 && isPair ? 1 : named
  const fields = {
    li: words.toSpliced(category, category < 0 ? 0 : 1).join(' '),
    lc: words[category] ?? '',
    ...(account?.fields ?? { la: cells[amount] ?? '' }),
  }
  return { fields, onAccount: account !== null }
}

/** On an account, and in most lists, what was spent has the minus. In a list of purchases the odd one with a minus was refunded. */
function withoutSigns(rows: readonly PastedRow[]): PastedRow['fields'][] {
  const typed = rows.map(({ fields, onAccount }) => ({ fields, onAccount, ...signedCell(fields.la ?? '') }))
  const isSigned = (onAccount: boolean) => {
    const alike = typed.filter((row) => row.amount && row.onAccount === onAccount)
    const spent = alike.filter(({ kind }) => kind === 'e').length
    return spent > 0 && (onAccount || spent * 2 >= alike.length)
  }
  const signed = { account: isSigned(true), list: isSigned(false) }
  return typed.map(({ fields, onAccount, kind, amount }) => {
    const hasSign = onAccount ? signed.account : signed.list
    if (kind === 'e') return { ...fields, la: hasSign ? amount : `-${amount}` }
    return kind === 'i' || (amount && hasSign) ? { ...fields, lk: 'i' } : fields
  })
}

/**
 * Lines that are pasted into a column, each in a free row from the given one on, and how many found none. Null for a text that goes
 * into its own field as it is.
 */
export function pastedRows(
  sheet: ExtRecord | undefined,
  column: TextColumn,
  row: number,
  text: string,
  categories: readonly LedgerCategory[],
): { readonly fields: Readonly<Record<string, string>>; readonly left: number } | null {
  const all = cellsOf(text).map((cells) => cells.map((cell) => withoutBreaks(cell)))
  if (all.length < 2 && !text.trim().includes('\t')) return null
  // The heads of an account's columns are no row.
  const heads = all[0]!
  const hasHeads =
    all.length > 1 && heads.length > 1 && heads.some((cell) => BALANCE.test(cell)) && !/\d/.test(heads.join())
  const lines = hasHeads ? all.slice(1) : all
  const under = hasHeads ? heads : []
  const rows = withoutSigns(lines.map((cells) => fieldsOfCells(cells, under, column, categories)))
  const free = rowsBelow(SHEET_ROWS).filter((each) => each >= row && !isRowWritten(sheet, each))
  const fields: Record<string, string> = {}
  for (const [at, row] of rows.slice(0, free.length).entries())
    for (const [name, value] of Object.entries(row)) if (value) fields[name + free[at]!] = value
  return { fields, left: Math.max(0, lines.length - free.length) }
}
