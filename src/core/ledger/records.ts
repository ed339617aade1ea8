// The ledger's own records: its settings, and what is kept for a month and for a week. A damaged one reads as its defaults.
import { isRecord } from '../base/json.ts'
import { remembered } from '../base/produce.ts'
import { cutCodeUnits } from '../base/text.ts'
import { addDaysToKey, isDayKey, isoWeekdayOfKey } from '../calendar/day-key.ts'
import { monthLength } from '../calendar/months.ts'
import { extEntries, extRecord, type HasExt } from '../records/ext-bag.ts'
import type { DayKey, ExtRecord, IsoTime } from '../records/types.ts'
import type { Language } from '../texts/translate.ts'
import {
  colouredPenKey,
  colourInTurn,
  knownAs,
  type LedgerCategory,
  ledgerCategoriesOf,
  storedCategories,
  storedCategoryName,
  tidyCategoryName,
} from './categories.ts'
import type { Currency } from './money.ts'
import { textOf } from './rows.ts'

export const LEDGER_NS = 'lgr'
export const ledgerMonthKey = (month: string): string => `m-${month}`
/** By the first day as the week is shown. */
export const ledgerWeekKey = (day: DayKey): string => `w-${day}`

export const ledgerRecord = (data: HasExt, id: string): ExtRecord | null => extRecord(data, LEDGER_NS, id)

/** The key of the week's record. One from before weeks began on another day, or from a device where they do, goes on. */
export function ledgerWeekKeyIn(data: HasExt, first: DayKey): string {
  const elsewhere = ledgerWeekKey(addDaysToKey(first, isoWeekdayOfKey(first) === 7 ? 1 : -1))
  const own = ledgerWeekKey(first)
  return ledgerRecord(data, elsewhere) && !ledgerRecord(data, own) ? elsewhere : own
}

export interface LedgerConfig {
  /** The balance before the first day. */
  readonly open: number
  readonly from: DayKey | null
  /** Names beside the usual categories, from before there was a list. */
  readonly cats: readonly string[]
  /** The budgets of every week and of every month. */
  readonly wb: number | null
  readonly mb: number | null
  readonly cur: Currency | null
  readonly cl: readonly LedgerCategory[] | null
  /** The saving goal of a month. */
  readonly sg: number | null
}

const NO_RECORD: ExtRecord = {}

/** The same object for as long as the settings are. */
export const ledgerConfigOf = (data: HasExt): LedgerConfig => parseLedgerConfig(ledgerRecord(data, 'cfg') ?? NO_RECORD)

export const parseLedgerConfig = remembered(({ open, from, cats, wb, mb, cur, cl, sg }: ExtRecord): LedgerConfig => ({
  open: Number.isSafeInteger(open) ? (open as number) : 0,
  from: isDayKey(from) ? from : null,
  cats: distinctTexts(distinctTexts(cats).map(tidyCategoryName)),
  wb: positive(wb),
  mb: positive(mb),
  cur: cur === 'KRW' || cur === 'USD' ? cur : null,
  cl: Array.isArray(cl) ? readCategories(cl) : null,
  sg: positive(sg),
}))

/** The usual categories, as a list would store them, in the language in which somebody stored the first one. */
export function usualCategoriesOf(first: readonly unknown[], cats: unknown) {
  const names = first.map((entry) => isRecord(entry) && entry.n)
  const [ko, en] = [usualCategoriesIn('ko', cats), usualCategoriesIn('en', cats)]
  const common = (list: typeof ko) => list.filter(({ n }) => names.includes(n)).length
  return common(en) > common(ko) ? en : ko
}

const usualCategoriesIn = (language: Language, cats: unknown) =>
  storedCategories(ledgerCategoriesOf(parseLedgerConfig({ cats }), language))

function readCategories(stored: readonly unknown[]): LedgerCategory[] {
  const byName = new Map<string, LedgerCategory>()
  for (const { n, c, b, s, w, f } of stored.filter(isRecord)) {
    const name = storedCategoryName(textOf(n))
    if (name && !byName.has(name))
      byName.set(name, {
        name,
        color: colouredPenKey(c) ?? colourInTurn(byName.size),
        budget: positive(b),
        ...(s === true && { saving: true }),
        ...(Array.isArray(w) && { was: distinctTexts(w) }),
        ...knownAs(textOf(f) || name, name, [...byName.values()]),
      })
  }
  return [...byName.values()]
}

export interface LedgerMonth {
  /** Two lines about the month to come. */
  readonly next: string
  /** The regular payments that are ticked. */
  readonly paid: readonly string[]
  readonly mb: number | null
}

const ofKind = (record: ExtRecord | null, k: string): ExtRecord => (record?.k === k ? record : { k })

export function parseLedgerMonth(record: ExtRecord | null): LedgerMonth {
  const { next, paid, mb } = ofKind(record, 'lm')
  return { next: textOf(next), paid: distinctTexts(paid).sort(), mb: positive(mb) }
}

/** The day up to which a regular payment counts as paid: today, or the end of a later month in which it is ticked. */
export function paidUpTo(data: HasExt, payment: string, today: DayKey): DayKey {
  const ticked = extEntries(data, LEDGER_NS).flatMap(([id, record]) => {
    const month = id.slice(2)
    const isTicked = id === ledgerMonthKey(month) && parseLedgerMonth(record).paid.includes(payment)
    return isTicked && isDayKey(`${month}-01`) ? [`${month}-${monthLength(month)}`] : []
  })
  return [today, ...ticked].sort().at(-1)!
}

export const parseLedgerWeek = (record: ExtRecord | null) => ({ one: textOf(ofKind(record, 'lw').one) })
export const parseLedgerOrder = (record: ExtRecord | null): string[] => distinctTexts(ofKind(record, 'so').ids)

/** In code units, for both lines and the break between them. */
const NOTE_MAX = 200

export interface MonthChange {
  readonly toggle?: string
  /** Whether that payment is ticked then; without it the other way round than before. */
  readonly on?: boolean
  readonly next?: string
  /** Anything but an amount above 0 takes the month's own budget away. */
  readonly mb?: number | null
}

export function writeLedgerMonth(old: ExtRecord | null, { toggle, on, next, mb }: MonthChange, t: IsoTime): ExtRecord {
  const record: Record<string, unknown> = { ...ofKind(old, 'lm'), t }
  const { paid } = parseLedgerMonth(old)
  const others = paid.filter((id) => id !== toggle)
  if (toggle) record.paid = (on ?? others.length === paid.length) ? [...others, toggle].sort() : others
  if (next !== undefined) record.next = cutCodeUnits(next, NOTE_MAX)
  if (positive(mb)) record.mb = mb
  else if (mb !== undefined) delete record.mb
  return record
}

export function writeLedgerWeek(old: ExtRecord | null, { one }: { readonly one: string }, t: IsoTime): ExtRecord {
  return { ...ofKind(old, 'lw'), one: cutCodeUnits(one, NOTE_MAX), t }
}

export const ledgerOrderRecord = (ids: readonly string[], t: IsoTime): ExtRecord => ({ k: 'so', ids: [...ids], t })

/** Two people may have written more lines than there are: the second one holds the rest. */
export function noteLines(note: string): [string, string] {
  const [first = '', ...rest] = note.split(/\r?\n/)
  return [first, rest.filter(Boolean).join(' ')]
}

/** How long a line of a note may get without pushing the other one out. */
export function noteLineRoom(note: string, line: 0 | 1): number {
  const other = noteLines(note)[1 - line]!
  return Math.max(0, NOTE_MAX - other.length - (line || other ? 1 : 0))
}

export function withNoteLine(note: string, line: 0 | 1, text: string): string {
  const [first, second] = noteLines(note).with(
    line,
    cutCodeUnits(text.replace(/\r?\n/g, ' '), noteLineRoom(note, line)),
  )
  return second ? `${first}\n${second}` : first!
}

const positive = (value: unknown) => (Number.isSafeInteger(value) && (value as number) > 0 ? (value as number) : null)

function distinctTexts(list: unknown): string[] {
  return Array.isArray(list) ? [...new Set(list.map(textOf).filter(Boolean))] : []
}
