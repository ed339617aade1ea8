// The rows of a day's sheet: reading them, and the patches that rearrange them. In a patch null removes a field.
import { sameJson } from '../base/same.ts'
import { alignFieldKey, LEDGER_ROW_FIELDS, LEDGER_ROWS } from '../inserts/kinds.ts'
import type { ExtRecord } from '../records/types.ts'
import { isSavingCategory, type LedgerCategory } from './categories.ts'
import {
  type Currency,
  endsInCurrency,
  hasFigures,
  inHangul,
  isSurelyAmount,
  namesMoney,
  parseAmount,
  parseAnyAmount,
  signAmount,
  typedAmount,
} from './money.ts'

/** Expense, income or saving. */
export type LedgerKind = 'e' | 'i' | 's'

/** Money that moved on a day: a row, or what a regular payment counts on it. */
export interface LedgerEntry {
  readonly name: string
  readonly kind: LedgerKind
  readonly cat: string
  /** Null where no amount can be read. */
  readonly cents: number | null
}

export interface LedgerRow extends LedgerEntry {
  readonly row: number
  /** As it was typed. */
  readonly amount: string
  /** The sums lack it: it can't be read, or stands among the words alone. */
  readonly bad: boolean
}

/** The rows that a sheet shows. Stored ones beyond them count too. */
export const SHEET_ROWS = 12

export const ledgerKindOf = (stored: unknown): LedgerKind => (stored === 'i' || stored === 's' ? stored : 'e')

/** What an entry counts as: an expense under a saving category is a saving, income stays income. */
export function countedKind(
  { kind, cat }: Pick<LedgerEntry, 'kind' | 'cat'>,
  categories: readonly LedgerCategory[] | null,
): LedgerKind {
  return kind === 'e' && isSavingCategory(categories ?? [], cat) ? 's' : kind
}

/** Savings carry no sign. */
export const signByKind = (counted: LedgerKind, text: string): string =>
  counted === 's' ? text : signAmount(counted === 'i', text)

/** What a press on a row's chip writes; empty is an expense. */
export const toggledIncomeKind = (kind: LedgerKind): string => (kind === 'i' ? '' : 'i')

export const textOf = (stored: unknown): string => (typeof stored === 'string' ? stored : '')

/** A kind or a pen alone makes no row. */
export const isRowWritten = (sheet: ExtRecord | undefined, row: number): boolean =>
  ['li', 'lc', 'la'].some((field) => textOf(sheet?.[field + row]).trim() !== '')

export const rowsBelow = (count: number) => Array.from({ length: count }, (_, row) => row)

/** Null for a row in which nothing is written. */
export function readLedgerRow(sheet: ExtRecord | undefined, row: number, currency: Currency | null): LedgerRow | null {
  if (!isRowWritten(sheet, row)) return null
  const [name = '', cat = '', written = ''] = ['li', 'lc', 'la'].map((field) => textOf(sheet?.[field + row]))
  // Former programs have left some among the categories.
  const early = !written.trim() && isSurelyAmount(cat, currency) ? typedAmount(cat) : null
  const { kind, amount } = early ?? { amount: written }
  const cents = parseAmount(amount, currency)
  const bad = cents === null && (amount.trim() !== '' || [name, cat].some((text) => namesMoney(text, currency) > 0))
  return { row, kind: kind ?? ledgerKindOf(sheet?.[`lk${row}`]), name, cat: early ? '' : cat, amount, cents, bad }
}

export const ledgerRowsOf = (sheet: ExtRecord, currency: Currency | null): LedgerRow[] =>
  rowsBelow(LEDGER_ROWS).flatMap((row) => readLedgerRow(sheet, row, currency) ?? [])

const FIELDS = Object.keys(LEDGER_ROW_FIELDS)
const LEDGER_ROW_MOVE_KEYS = [...FIELDS, ...FIELDS.map(alignFieldKey)]

const unlessEmpty = (patch: ExtRecord) => (Object.keys(patch).length ? patch : null)

/** Brings the rows that the sheet cannot show into free ones, as far as there are any. */
export function overflowRowsPatch(sheet: ExtRecord): ExtRecord | null {
  const free = rowsBelow(SHEET_ROWS).filter(
    (row) => !isRowWritten(sheet, row) && sheet[`lk${row}`] === undefined && sheet[`lp${row}`] === undefined,
  )
  const patch: Record<string, unknown> = {}
  for (let row = SHEET_ROWS; row < LEDGER_ROWS && free.length; row++) {
    if (!isRowWritten(sheet, row)) continue
    const to = free.shift()!
    for (const field of FIELDS.filter((each) => sheet[each + row] !== undefined)) {
      patch[field + to] = sheet[field + row]
      patch[field + row] = null
    }
  }
  return unlessEmpty(patch)
}

/** What the sheet has no row for, by name and amount. */
export const hiddenRows = (sheet: ExtRecord | undefined): string[] =>
  rowsBelow(LEDGER_ROWS)
    .filter((row) => row >= SHEET_ROWS && isRowWritten(sheet, row))
    .map((row) => ['li', 'la'].map((field) => textOf(sheet?.[field + row]).trim()))
    .map((texts) => texts.filter(Boolean).join(' '))

export function moveRowPatch(sheet: ExtRecord, from: number, to: number): ExtRecord | null {
  const rows = rowsBelow(SHEET_ROWS)
  if (!rows.includes(from) || !rows.includes(to)) return null
  const patch: Record<string, unknown> = {}
  for (const [row, source] of rows.toSpliced(from, 1).toSpliced(to, 0, from).entries())
    for (const field of LEDGER_ROW_MOVE_KEYS) {
      const value = sheet[field + source] ?? null
      if (!sameJson(value, sheet[field + row] ?? null)) patch[field + row] = value
    }
  return unlessEmpty(patch)
}

/** The first empty row and what is written there at once; null on a full sheet. A saving is filed under its category. */
export function quickRowPatch(sheet: ExtRecord | undefined, kind: LedgerKind, savingCategory: string) {
  const row = rowsBelow(SHEET_ROWS).find((each) => !isRowWritten(sheet, each))
  return row === undefined ? null : { row, patch: kind === 's' ? { [`lc${row}`]: savingCategory } : {} }
}

/**
 * A sign belongs to an entry, and is stored with its first words. One that stands in an empty row is nobody's: it was left there, or somebody else
 * is about to write.
 */
export function signOfFirstWords(
  sheet: ExtRecord | undefined,
  field: string,
  text: string,
  kind: LedgerKind = 'e',
): ExtRecord | null {
  const [, row] = /^l[ica](\d+)$/.exec(field) ?? []
  if (!row || !text.trim() || isRowWritten(sheet, Number(row))) return null
  return { [`lk${row}`]: kind === 'i' ? 'i' : undefined }
}

const isBlank = (sheet: ExtRecord | undefined, field: string) => textOf(sheet?.[field]).trim() === ''

/** Nothing is written there but the `category` that a press has begun it with. */
export const isOnlyBegun = (sheet: ExtRecord | undefined, row: number, category?: string): boolean =>
  isBlank(sheet, `li${row}`) &&
  isBlank(sheet, `la${row}`) &&
  (isBlank(sheet, `lc${row}`) || sheet![`lc${row}`] === category)

/** What goes from a row that is left without words: its sign and its pen, which the next entry there would take over. */
export function leftRowPatch(sheet: ExtRecord | undefined, row: number, category?: string): ExtRecord | null {
  if (!isOnlyBegun(sheet, row, category)) return null
  const left = ['lk', 'lc', 'lp'].map((field) => field + row).filter((field) => sheet?.[field] !== undefined)
  return unlessEmpty(Object.fromEntries(left.map((field) => [field, null])))
}

/**
 * The next field of a column to write in; null below the last one. Who shares the ledger may just have filled the row below. An
 * amount or a category may still be missing in a row; an item begins a new one, unless amounts came first and get their items now.
 */
export function nextFreeField(
  sheet: ExtRecord | undefined,
  column: 'li' | 'lc' | 'la',
  row: number,
  begins = column === 'li' && isBlank(sheet, `la${row}`),
): string | null {
  const isFree = (each: number) => (begins ? !isRowWritten(sheet, each) : isBlank(sheet, column + each))
  const next = rowsBelow(SHEET_ROWS).find((each) => each > row && isFree(each))
  return next === undefined ? null : column + next
}

/** For whoever goes on writing: an amount that does not count is still to be written, as if it were not there. */
export function withoutUnread(sheet: ExtRecord | undefined, currency: Currency | null): ExtRecord {
  const unread = rowsBelow(SHEET_ROWS).filter(
    (row) => !isBlank(sheet, `li${row}`) && parseAmount(textOf(sheet![`la${row}`]), currency) === null,
  )
  return { ...sheet, ...Object.fromEntries(unread.map((row) => [`la${row}`, ''])) }
}

/**
 * Whoever has just written an amount goes on in the next row that still lacks its item or its amount: Tab leads to its item, as from any
 * amount. Null where all below are whole.
 */
export function nextOpenRow(sheet: ExtRecord | undefined, row: number): number | null {
  const isOpen = (each: number) => isBlank(sheet, `li${each}`) || isBlank(sheet, `la${each}`)
  return rowsBelow(SHEET_ROWS).find((each) => each > row && isOpen(each)) ?? null
}

/** Whoever has pressed something in a row, such as its sign, goes on with what it lacks, or in the next free row. */
export const nextFieldByPress = (sheet: ExtRecord | undefined, row: number): string | null =>
  [`li${row}`, `la${row}`].find((field) => isBlank(sheet, field)) ?? nextFreeField(sheet, 'li', row, true)

/**
 * Down the column. Where that would begin a row, the one with an item gets its amount first, and the next is begun at its item. So it is behind
 * words that were corrected: what is written next is no part of those below. From the item that fills a sheet Enter leads to its amount.
 */
export function nextFieldByEnter(
  sheet: ExtRecord | undefined,
  column: 'li' | 'lc' | 'la',
  row: number,
  written: boolean,
): string | null {
  const isCorrected = written && column !== 'la'
  const next = isCorrected
    ? nextFreeField(sheet, 'li', row, true)
    : written && row + 1 < SHEET_ROWS
      ? `la${row + 1}`
      : nextFreeField(sheet, column, row)
  const begins = next === null || !isRowWritten(sheet, Number(next.slice(2)))
  if (!begins || isBlank(sheet, `li${row}`)) return next
  const isFull = nextFreeField(sheet, 'li', -1, true) === null
  if ((column === 'lc' || (column === 'li' && isFull)) && isBlank(sheet, `la${row}`)) return `la${row}`
  return next && `li${next.slice(2)}`
}

/** An amount that is still being written, such as "3 만 5" or "만 오", has no others. */
const LETTER = /[^\P{L}일이삼사오육칠팔구십백천만억원]|[일이삼사오육칠팔구](?!$|[십백천만억])/u
/** One that stands alone behind a number may have slipped in, and is no word in "3 x 12.50". */
const LONE_LETTER = /(?<=[\p{N}십백천만억원]\s?)[a-z](?!\p{L})/giu

/**
 * What stands in an amount's place is a figure, whether it can be read as "300" or not, as "300x50" and "12 eur", or holds words: "Food" and
 * "12 each".
 */
export const holdsWords = (text: string): boolean =>
  LETTER.test(inHangul(text).replace(/^일금/, '').replace(LONE_LETTER, '')) &&
  parseAnyAmount(text) === null &&
  !endsInCurrency(text)

/**
 * The amount that is written among the words of a row which has none yet. Nearly everybody writes it right behind the item: in the category's
 * place any number is one that `isName` does not know. An item may be a number, such as the bus "7730".
 */
export function amountAmongWords(
  column: 'li' | 'lc',
  typed: string,
  currency: Currency,
  isName: (text: string) => boolean,
): ReturnType<typeof typedAmount> | null {
  const text = typed.trim()
  const signed = typedAmount(text)
  // No name begins with a sign.
  const isAny = signed.kind !== null || column === 'lc'
  const isAmount = isAny ? hasFigures(text) && parseAmount(text, currency) !== null : isSurelyAmount(text, currency)
  return isAmount && !isName(text) ? signed : null
}

/**
 * What is typed in an amount's place stays in its row, whether it can be read or not. Words are the category or the item that the row lacks, as
 * "103동 커피" and "2 coffees" where a press on a total has begun it. Null for all else, such as "3개 2천원" and "later".
 */
export function placeOfWords(
  sheet: ExtRecord | undefined,
  row: number,
  typed: string,
  currency: Currency,
  categories: readonly LedgerCategory[],
): { readonly column: 'li' | 'lc'; readonly text: string } | null {
  const text = typed.trim()
  if (!holdsWords(text) || namesMoney(text, currency) === 2) return null
  const category = categories.find(({ name }) => name.toLowerCase() === text.toLowerCase())
  if (category && isBlank(sheet, `lc${row}`)) return { column: 'lc', text: category.name }
  return isBlank(sheet, `li${row}`) ? { column: 'li', text } : null
}

/** What a row without an amount is known by, if something among its words surely is one, such as "lunch 12.50" and "€12". */
export function uncountedWords(sheet: ExtRecord | undefined, row: number, currency: Currency): string | undefined {
  const { name = '', cat = '', amount = '', bad } = readLedgerRow(sheet, row, currency) ?? {}
  const isSure = bad && !amount.trim() && (namesMoney(name, currency) === 2 || namesMoney(cat, currency) > 0)
  return isSure ? name.trim() || cat.trim() : undefined
}

/**
 * Where a thumb goes on writing: from the item to its amount, and from there to the item of the next row. What is there already is
 * passed over, so that nothing is typed on at its end.
 */
export function nextFieldByThumb(
  sheet: ExtRecord | undefined,
  column: 'li' | 'lc' | 'la',
  row: number,
  written: boolean,
): string | null {
  if (column !== 'la' && isBlank(sheet, `la${row}`)) return `la${row}`
  if (written) return nextFreeField(sheet, 'li', row, true)
  const open = nextOpenRow(sheet, row)
  return open === null ? null : `${isBlank(sheet, `li${open}`) ? 'li' : 'la'}${open}`
}
