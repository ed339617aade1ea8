// Rows of a spreadsheet, or lines of an account, that are pasted into a ledger.
import { cellsOf } from '../base/pasted-cells.ts'
import { withoutBreaks } from '../base/text.ts'
import type { ExtRecord } from '../records/types.ts'
import { CATEGORY_NAME_MAX, findCategory, type LedgerCategory } from './categories.ts'
import type { Currency } from './money.ts'
import { type PastedLine, readTable, signedCell } from './pasted-columns.ts'
import { isRowWritten, rowsBelow, SHEET_ROWS } from './rows.ts'

type TextColumn = 'li' | 'lc' | 'la'
type Fields = Readonly<Record<string, string>>

/** A category is known by its name, or comes behind the item where there is nothing else. */
function fieldsOfLine(
  { words, amount, isPaidIn }: PastedLine,
  hasPairs: boolean,
  categories: readonly LedgerCategory[],
): Fields {
  const named = words.findLastIndex((cell) => findCategory(categories, cell))
  const isPair =
    hasPairs &&
    words.length === 2 &&
    words.every((cell) => /^[^\d\p{L}]*\p{L}/u.test(cell)) &&
    words[1]!.length <= CATEGORY_NAME_MAX
  const category = named < 0 && isPair ? 1 : named
  return {
    li: words.toSpliced(category, category < 0 ? 0 : 1).join(' '),
    lc: words[category] ?? '',
    la: amount,
    ...(isPaidIn && { lk: 'i' }),
  }
}

/**
 * On an account, and in most lists, what was spent has the minus, and surely where income has a plus. In a list of purchases the odd one with a
 * minus was refunded.
 */
function withoutSigns(rows: readonly Fields[], onAccount: boolean): Fields[] {
  const typed = rows.map((fields) => ({ fields, ...signedCell(fields.la ?? '') }))
  const spent = typed.filter(({ kind }) => kind === 'e').length
  const hasPlus = typed.some(({ kind }) => kind === 'i')
  const hasSign = spent > 0 && (onAccount || hasPlus || spent * 2 >= typed.filter(({ amount }) => amount).length)
  return typed.map(({ fields, kind, amount }) => {
    if (kind === 'e') return { ...fields, la: hasSign ? amount : `-${amount}` }
    return kind === 'i' || (amount && hasSign && !hasPlus) ? { ...fields, lk: 'i' } : fields
  })
}

/** An amount stays on the line of its name where a notice breaks. */
const nameOfRow = ({ li, lc, la }: Fields) => [li || lc, la].filter(Boolean).join('\u00a0')

/**
 * Lines that are pasted into a column, each in a free row from the given one on, and those that found none, as a person knows them. Where too few
 * lie below, they begin as far up as they must. Null for a text that goes into its own field as it is.
 */
export function pastedRows(
  sheet: ExtRecord | undefined,
  column: TextColumn,
  row: number,
  text: string,
  categories: readonly LedgerCategory[],
  currency: Currency | null = null,
): { readonly fields: Fields; readonly left: readonly string[] } | null {
  const all = cellsOf(text).map((cells) => cells.map((cell) => withoutBreaks(cell)))
  if (all.length < 2 && !text.trim().includes('\t')) return null
  const { lines, onAccount } = readTable(all, currency)
  const hasPairs = !onAccount && lines.every(({ words }) => words.length < 3)
  const isList = all.every((cells) => cells.length === 1)
  const fields = isList
    ? all.map(([cell = '']): Fields => ({ [column]: cell }))
    : lines.map((line) => fieldsOfLine(line, hasPairs, categories))
  const rows = withoutSigns(fields, onAccount)
  const unwritten = rowsBelow(SHEET_ROWS).filter((each) => !isRowWritten(sheet, each))
  const below = unwritten.filter((each) => each >= row)
  const free = below.length < rows.length ? unwritten.slice(-rows.length) : below
  const patch: Record<string, string> = {}
  for (const [at, row] of rows.slice(0, free.length).entries())
    for (const [name, value] of Object.entries(row)) if (value) patch[name + free[at]!] = value
  return { fields: patch, left: rows.slice(free.length).map(nameOfRow) }
}
