// Regular payments: their record, and what each counts on a day and over any stretch of days.
import { cutCodeUnits } from '../base/text.ts'
import {
  civilOfDayNumber,
  civilOfKey,
  dayIndexOf,
  dayKeyOfIndex,
  daysInMonth,
  daysOfCivil,
  isDayKey,
  isoWeekdayOfIndex,
  isoWeekdayOfKey,
} from '../calendar/day-key.ts'
import { longestMonth } from '../calendar/months.ts'
import type { DayKey, ExtRecord, IsoTime } from '../records/types.ts'
import { storedCategoryName } from './categories.ts'
import { AMOUNT_CAP, type Currency, formatCents, parseAmount, roundedShare } from './money.ts'
import { type LedgerKind, ledgerKindOf, textOf } from './rows.ts'

export type PaymentCycle = 'w' | 'm' | 'y'

export interface LedgerSub {
  readonly id: string
  readonly name: string
  readonly amt: number
  readonly kind: LedgerKind
  readonly every: PaymentCycle
  /** A weekday from 1 (Monday), a day of the month, or month × 100 + day. */
  readonly on: number
  readonly cat: string
  readonly from: DayKey
  /** The last day on which it counts. */
  readonly to: DayKey | null
  /** The first day of its pause. */
  readonly off: DayKey | null
  readonly mode: 'once' | 'split'
  /** What a day's share of it is counted in: cents, or whole won. */
  readonly unit: number
}

export const SUB_NAME_MAX = 30

export const yearlyDate = (on: number): [month: number, day: number] => [Math.floor(on / 100), on % 100]

const isAmount = (amt: unknown): amt is number =>
  Number.isInteger(amt) && (amt as number) > 0 && (amt as number) <= AMOUNT_CAP

function isPaymentDay(every: unknown, on: unknown): boolean {
  if (typeof on !== 'number' || !Number.isInteger(on) || on < 1) return false
  const [month, day] = yearlyDate(on)
  if (every === 'y') return month >= 1 && month <= 12 && day >= 1 && day <= longestMonth(month)
  return every === 'w' ? on <= 7 : every === 'm' && on <= 31
}

export function parseLedgerSub(id: string, record: ExtRecord, currency: Currency | null): LedgerSub | null {
  const { k, amt, every, on, from, to, off } = record
  const name = cutCodeUnits(textOf(record.name).trim(), SUB_NAME_MAX)
  if (k !== 'sub' || !name || !isAmount(amt) || !isDayKey(from) || !isPaymentDay(every, on)) return null
  return {
    id,
    name,
    amt,
    kind: ledgerKindOf(record.kind),
    every: every as PaymentCycle,
    on: on as number,
    cat: textOf(record.cat).trim(),
    from,
    to: isDayKey(to) ? to : null,
    off: isDayKey(off) ? off : null,
    mode: record.mode === 'split' ? 'split' : 'once',
    unit: currency === 'USD' ? 1 : 100,
  }
}

// The form

/** A payment as it is typed. Empty texts are dates that are not set. */
export interface SubDraft extends Pick<LedgerSub, 'name' | 'every' | 'on' | 'cat' | 'from' | 'mode'> {
  /** Null for a new one. */
  readonly id: string | null
  readonly amt: string
  readonly kind: 'e' | 'i'
  readonly to: DayKey
}

export type SubError = 'name' | 'amount' | 'to' | 'on' | 'from'

export function newRecurringDraft(day: DayKey): SubDraft {
  const [on, from] = [defaultSubDay('m', day), isDayKey(day) ? day : '']
  return { id: null, name: '', amt: '', kind: 'e', every: 'm', on, cat: '', from, to: '', mode: 'once' }
}

export function draftOfRecurringItem({ off: _off, ...sub }: LedgerSub): SubDraft {
  return { ...sub, amt: formatCents(sub.amt), kind: sub.kind === 'i' ? 'i' : 'e', to: sub.to ?? '' }
}

export function defaultSubDay(every: PaymentCycle, day: DayKey): number {
  const [, month, date] = civilOfKey(day) ?? [0, 1, 1]
  return every === 'w' ? isoWeekdayOfKey(day) || 1 : every === 'm' ? date : month * 100 + date
}

/** What the form does not show stays as it is in `stored`: the pause, and whatever a later version has written. */
export function buildLedgerSub(
  draft: SubDraft,
  stored: ExtRecord | null,
  currency: Currency,
  t: IsoTime,
): { readonly item: ExtRecord; readonly error?: undefined } | { readonly error: SubError } {
  const { kind, every, on, from, to, mode } = draft
  const name = cutCodeUnits(draft.name.trim(), SUB_NAME_MAX)
  const [amt, cat] = [parseAmount(draft.amt, currency), storedCategoryName(draft.cat)]
  if (!name) return { error: 'name' }
  if (!isAmount(amt)) return { error: 'amount' }
  if (to && (!isDayKey(to) || to < from)) return { error: 'to' }
  if (!isDayKey(from)) return { error: 'from' }
  if (!isPaymentDay(every, on)) return { error: 'on' }
  const { cat: _cat, to: _to, ...kept } = stored ?? {}
  return {
    item: { ...kept, k: 'sub', name, amt, kind, every, on, from, mode, t, ...(cat && { cat }), ...(to && { to }) },
  }
}

// Counting

/** A day within the week, calendar month or calendar year that a payment is counted by. */
interface PlaceInPeriod {
  /** Periods follow each other with whole numbers. */
  readonly period: number
  readonly length: number
  /** Both from 0. */
  readonly day: number
  readonly due: number
}

function placeOf({ every, on }: LedgerSub, index: number): PlaceInPeriod {
  if (every === 'w') {
    const day = (isoWeekdayOfIndex(index) - on + 7) % 7
    return { period: Math.floor((index - day) / 7), length: 7, day, due: 0 }
  }
  const [year, month, date] = civilOfDayNumber(index)
  if (every === 'm') {
    const length = daysInMonth(year, month)
    return { period: year * 12 + month, length, day: date - 1, due: Math.min(on, length) - 1 }
  }
  const first = daysOfCivil(year, 1, 1)
  const [dueMonth, dueDate] = yearlyDate(on)
  const due = daysOfCivil(year, dueMonth, Math.min(dueDate, daysInMonth(year, dueMonth))) - first
  return { period: year, length: daysOfCivil(year + 1, 1, 1) - first, day: index - first, due }
}

/** A split payment is shared evenly in whole units; what is less than one comes on the last day. */
function countedBefore({ amt, unit, mode }: LedgerSub, { length, day, due }: PlaceInPeriod): number {
  return mode === 'split' ? roundedShare(amt - (amt % unit), day, length * unit) * unit : day > due ? amt : 0
}

function activeBetween({ from, to, off }: LedgerSub, first: DayKey, last: DayKey): [first: number, last: number] {
  const ends = [dayIndexOf(last)!, to ? dayIndexOf(to)! : Infinity, off ? dayIndexOf(off)! - 1 : Infinity]
  return [Math.max(dayIndexOf(from)!, dayIndexOf(first)!), Math.min(...ends)]
}

/** What a payment counts from the first day to the last. It costs the same for a day as for centuries. */
export function subAmountBetween(sub: LedgerSub, first: DayKey, last: DayKey): number {
  const [start, end] = activeBetween(sub, first, last)
  if (!(start <= end)) return 0
  const [from, until] = [placeOf(sub, start), placeOf(sub, end + 1)]
  return (until.period - from.period) * sub.amt + countedBefore(sub, until) - countedBefore(sub, from)
}

const LAST_DAY = '9999-12-31'

/** The first day from `day` on which it is due; a split payment has such days too. */
export function nextPaymentDay(sub: LedgerSub, day: DayKey): DayKey | null {
  const [start, end] = activeBetween(sub, day, LAST_DAY)
  const place = placeOf(sub, start)
  const nextPeriod = start - place.day + place.length
  const due = place.day <= place.due ? start - place.day + place.due : nextPeriod + placeOf(sub, nextPeriod).due
  return due <= end ? dayKeyOfIndex(due) : null
}
