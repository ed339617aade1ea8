// A planner's whole ledger. What was read stays with its record and its namespace, so a key has one sheet read again.
import { groupBy } from '../base/lists.ts'
import { remembered, settled } from '../base/produce.ts'
import { rememberedFor } from '../base/remember.ts'
import { compareText } from '../base/text.ts'
import { addDaysToKey, isDayKey } from '../calendar/day-key.ts'
import { type PeriodSource, periodOf } from '../calendar/period.ts'
import { INSERT_NS_RE } from '../inserts/pages.ts'
import { paidUntil } from '../page-plan/hidden-days.ts'
import { extEntries, extNamespace, type ExtNamespace, type HasExt } from '../records/ext-bag.ts'
import { perNamespace } from '../records/per-namespace.ts'
import type { DayKey, ExtRecord, PlannerData } from '../records/types.ts'
import { type Currency, parseAmount } from './money.ts'
import { type LedgerSub, parseLedgerSub, subAmountBetween } from './payments.ts'
import { LEDGER_NS, type LedgerConfig, ledgerConfigOf, ledgerRecord, parseLedgerOrder } from './records.ts'
import { countedKind, type LedgerEntry, type LedgerRow, ledgerRowsOf, textOf } from './rows.ts'

export interface LedgerSheet {
  readonly id: string
  readonly day: DayKey
  readonly rows: readonly LedgerRow[]
  /** Marked as a day without spending. */
  readonly ns: boolean
  /** What its rows do to the balance. */
  readonly net: number
}

/** The sheets of one namespace that are anchored in one month. A sheet lies in the namespace of the month in which it was made. */
export interface SheetGroup {
  readonly month: string
  readonly sheets: readonly LedgerSheet[]
  readonly net: number
  readonly firstWritten: DayKey | undefined
}

export interface RegularEntry extends LedgerEntry {
  readonly id: string
  readonly cents: number
  readonly mode: LedgerSub['mode']
}

/** What is written in a ledger. */
export interface LedgerPages {
  readonly cfg: LedgerConfig
  /** In the order in which a day lists them. */
  readonly subs: readonly LedgerSub[]
  readonly groups: readonly SheetGroup[]
  readonly record: (id: string) => ExtRecord | null
  readonly sheetsOn: (day: DayKey) => readonly LedgerSheet[]
  /** By the days on which they are due. Each payment stands once, with all that it comes to. */
  readonly regularDue: (first: DayKey, last: DayKey) => readonly RegularEntry[]
}

/** A ledger as the pages of its planner count it. */
export interface LedgerData extends LedgerPages {
  /** The days whose regular payments belong to these ones: a day without a page leaves its own to another. */
  readonly daysPaid: (first: DayKey, last: DayKey) => readonly [first: DayKey, last: DayKey]
  readonly regularEntriesOn: (day: DayKey) => readonly RegularEntry[]
}

/** The same object until a sheet or one of the ledger's own records changes. */
export const collectLedgerPages = rememberedFor(
  (data: HasExt) => [extNamespace(data, LEDGER_NS), groupsOf(data)],
  (data): LedgerPages => {
    const groups = groupsOf(data).flat()
    const daysOf = keptByKey((month) => {
      const sheets = groups.filter((group) => group.month === month).flatMap((group) => group.sheets)
      return groupBy(sheets, ({ day }) => day)
    })
    const sheetsOn = (day: DayKey) => daysOf(day.slice(0, 7)).get(day) ?? []
    return { ...ownRecords(extNamespace(data, LEDGER_NS)), groups, sheetsOn }
  },
)

const EVERY_DAY: PeriodSource = periodOf({ start: '' })

/** The same object until the planner changes. */
export const countedLedger = (data: PlannerData, book: PeriodSource | null | undefined): LedgerData =>
  ledgerInPeriod({ data, period: book ? periodOf(book) : EVERY_DAY })

const ledgerInPeriod = rememberedFor(
  ({ data, period }: { readonly data: PlannerData; readonly period: PeriodSource }) => [settled(data), period],
  ({ data, period }): LedgerData => {
    const pages = collectLedgerPages(data)
    const daysPaid = (first: DayKey, last: DayKey) =>
      [addDaysToKey(paidUntil(data, period, addDaysToKey(first, -1)), 1), paidUntil(data, period, last)] as const
    return { ...pages, daysPaid, regularEntriesOn: (day) => pages.regularDue(...daysPaid(day, day)) }
  },
)

const ownRecords = remembered((records: ExtNamespace) => {
  const data = { ext: { [LEDGER_NS]: records } }
  const order = new Map(parseLedgerOrder(ledgerRecord(data, 'so')).map((id, place) => [id, place]))
  const placeOf = ({ id }: LedgerSub) => order.get(id) ?? order.size
  const cfg = ledgerConfigOf(data)
  const subs = extEntries(data, LEDGER_NS)
    .flatMap(([id, record]) => (record.k === 'sub' && parseLedgerSub(id, record, cfg.cur)) || [])
    .map((sub) => ({ ...sub, kind: countedKind(sub, cfg.cl) }))
    .sort((a, b) => placeOf(a) - placeOf(b) || byName(a, b))
  const entriesOf = keptByKey((days) => {
    const [first, last] = days.split(' ') as [DayKey, DayKey]
    return subs.flatMap((sub): RegularEntry[] => {
      const { id, name, kind, cat, mode } = sub
      const cents = subAmountBetween(sub, first, last)
      return cents ? [{ id, name, kind, cat, mode, cents }] : []
    })
  })
  const regularDue = (first: DayKey, last: DayKey) => entriesOf(`${first} ${last}`)
  return { cfg, subs, regularDue, record: (id: string) => ledgerRecord(data, id) }
})

type Named = Pick<LedgerSub, 'name' | 'id'>
export const byName = (a: Named, b: Named): number => compareText(a.name, b.name) || compareText(a.id, b.id)

export const sumOf = <Item>(items: readonly Item[], amountOf: (item: Item) => number): number =>
  items.reduce((sum, item) => sum + amountOf(item), 0)

/** Whether another row has that as its item or category, beside an amount of its own. Some have theirs written in both places. */
export const isNameElsewhere = ({ groups, cfg }: LedgerPages, text: string, id: string, at: number): boolean =>
  groups.some(({ sheets }) =>
    sheets.some((sheet) =>
      sheet.rows.some(
        ({ row, name, cat, cents }) =>
          cents !== null &&
          (sheet.id !== id || row !== at) &&
          [name.trim(), cat.trim()].includes(text) &&
          parseAmount(text, cfg.cur) !== cents,
      ),
    ),
  )

function readSheet(record: ExtRecord, currency: Currency | null): Omit<LedgerSheet, 'id'> | null {
  const at = textOf(record.at)
  const day = at.slice(2)
  if (!at.startsWith('d:') || !isDayKey(day)) return null
  const rows = ledgerRowsOf(record, currency)
  const net = sumOf(rows, ({ kind, cents }) => (kind === 'i' ? 1 : -1) * (cents ?? 0))
  return { day, rows, ns: record.ns === true, net }
}

function groupsIn(currency: Currency | null) {
  const read = remembered((record: ExtRecord) => readSheet(record, currency))
  return perNamespace(INSERT_NS_RE, (entries): SheetGroup[] => {
    const all = entries.flatMap(({ id, item }) => {
      const sheet = item.k === 'ledger' && read(item)
      return sheet ? [{ ...sheet, id }] : []
    })
    return Array.from(
      groupBy(all, ({ day }) => day.slice(0, 7)),
      ([month, sheets]) => ({
        month,
        sheets,
        net: sumOf(sheets, ({ net }) => net),
        firstWritten: sheets.flatMap(({ day, rows }) => (rows.length ? [day] : [])).sort()[0],
      }),
    )
  })
}

const groupsByCurrency = { KRW: groupsIn('KRW'), USD: groupsIn('USD'), open: groupsIn(null) }
const groupsOf = (data: HasExt) => groupsByCurrency[ledgerConfigOf(data).cur ?? 'open'](data)

function keptByKey<Result extends object>(compute: (key: string) => Result): (key: string) => Result {
  const kept = new Map<string, Result>()
  return (key) => {
    let result = kept.get(key)
    if (!result) kept.set(key, (result = compute(key)))
    return result
  }
}

/** The order of all regular payments after one was moved among those that a day shows; null when nothing moves. */
export function moveRegularOrder(
  ledger: LedgerPages,
  entries: readonly RegularEntry[],
  from: number,
  to: number,
): string[] | null {
  const shown = entries.map(({ id }) => id)
  const moved = shown[from]
  if (!moved || !shown[to] || from === to) return null
  const others = shown.toSpliced(from, 1)
  const all = ledger.subs.map(({ id }) => id).filter((id) => id !== moved)
  const following = others[to]
  return all.toSpliced(following ? all.indexOf(following) : all.indexOf(others[to - 1]!) + 1, 0, moved)
}
