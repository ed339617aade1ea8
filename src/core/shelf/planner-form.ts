// A planner's name, colour and days while they are being edited, and what follows from them.
import { civilOfKey, dayIndexOf, dayKeyOfIndex, isDayKey } from '../calendar/day-key.ts'
import { defaultPeriodEnd } from '../calendar/period-choices.ts'
import { bookHasDay, periodOf, type PeriodSource } from '../calendar/period.ts'
import type { DaySpan } from '../page-plan/page-keys.ts'
import type { BookEntry, DayKey } from '../records/types.ts'

export const MAX_PLANNER_NAME = 60

export interface PlannerForm {
  readonly name: string
  readonly cover: number
  readonly start: DayKey
  readonly endOn: boolean
  /** Kept while it is switched off. */
  readonly end: DayKey
}

/** What is saved. */
export interface PlannerValues {
  readonly name: string
  readonly start: DayKey
  readonly end: DayKey | null
  readonly cover: number
}

export function plannerFormOf(book: BookEntry): PlannerForm {
  const { start, end } = periodOf(book)
  return { name: book.name, cover: book.cover, start, endOn: end !== undefined, end: end ?? defaultPeriodEnd(start) }
}

export function judgePlannerForm(form: PlannerForm, others: readonly BookEntry[]) {
  const { start, endOn, cover } = form
  const name = form.name.trim()
  const end = endOn ? form.end : null
  const endBeforeStart = end !== null && end < start
  const daysAreValid = isDayKey(start) && (end === null || isDayKey(end)) && !endBeforeStart
  const years = [start, ...(daysAreValid && end ? [end] : [])].flatMap((day) => civilOfKey(day)?.[0] ?? [])
  const values: PlannerValues = { name, start, end, cover }
  return {
    values,
    nameMissing: name === '',
    /** Only a warning: two planners may have one name. */
    nameTaken: others.some((book) => book.name.trim() === name),
    endBeforeStart,
    canSave: name !== '' && daysAreValid,
    yearCaption: [...new Set(years)].join(' – '),
  }
}

export function changedValues(before: PlannerForm, after: PlannerForm): Partial<PlannerValues> {
  const [old, values] = [before, after].map((form) => judgePlannerForm(form, []).values) as [
    PlannerValues,
    PlannerValues,
  ]
  return Object.fromEntries(
    Object.entries(values).filter(([name, value]) => value !== old[name as keyof PlannerValues]),
  )
}

/**
 * An end that the new start would pass moves along with it. `before` is the period as it was when the field took the focus: a year that
 * is typed passes through the years 2, 20 and 202, and measured from there the planner would last for centuries.
 */
export function movedStart(before: PlannerForm, start: DayKey): Pick<PlannerForm, 'start' | 'end'> {
  const [from, to, next] = [before.start, before.end, start].map(dayIndexOf)
  if (from == null || to == null || next == null || to >= next) return { start, end: before.end }
  return { start, end: before.endOn ? dayKeyOfIndex(next + Math.max(0, to - from)) : defaultPeriodEnd(start) }
}

/** What holds writing in a planner. */
export interface WrittenPages {
  readonly days: readonly DayKey[]
  /** The weeks, months and years with writing on pages of their own. */
  readonly spans: readonly DaySpan[]
  /** Pages at the back of the book. */
  readonly back: number
}

export const NOTHING_WRITTEN: WrittenPages = { days: [], spans: [], back: 0 }

/**
 * How many written days, weeks and longer spans, and pages the planner shows now, and would not with the new period. A week or a month
 * stays as long as one of its days does. Null where it would show them all.
 */
export function leftOutBy(
  written: WrittenPages,
  book: PeriodSource,
  { start, end }: Pick<PlannerValues, 'start' | 'end'>,
): Readonly<Record<keyof WrittenPages, number>> | null {
  const old = periodOf(book)
  const shown = written.days.filter((day) => bookHasDay(book, day))
  const days = daysOutsidePeriod(shown, start, end)
  const touches = ({ first, last }: DaySpan, from: DayKey, to: DayKey | null = null) =>
    last >= from && (to === null || first <= to)
  const spans = written.spans.filter((span) => touches(span, old.start, old.end) && !touches(span, start, end)).length
  const back = end === null && old.end !== undefined ? written.back : 0
  return days + spans + back > 0 ? { days, spans, back } : null
}

/** How many of the days lie before the start or after the end. */
export function daysOutsidePeriod(days: readonly string[], start: DayKey, end: DayKey | null): number {
  if (!isDayKey(start)) return 0
  return days.filter((day) => isDayKey(day) && (day < start || (end !== null && day > end))).length
}
