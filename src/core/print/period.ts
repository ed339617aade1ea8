// The periods that the print form offers, and how much a choice comes to.
import { addDaysToKey, civilOfKey, daysInMonth, isDayKey } from '../calendar/day-key.ts'
import { type PeriodSource, periodOf } from '../calendar/period.ts'
import { firstDayOfWeek, type WeekStart } from '../calendar/weeks.ts'
import { weekdayHidesDay } from '../page-plan/hidden-days.ts'
import type { DayKey, PageKind } from '../records/types.ts'
import { layoutKindOf, type PrintLayout } from './layouts.ts'
import { inOrder, MAX_PRINT_PAGES, printPageSpan, printSheetDays } from './plan.ts'
import { printText } from './texts.ts'

/** The days that can be chosen. */
export interface PrintRange {
  readonly lo: DayKey
  readonly hi: DayKey
}
export type PrintPeriod = readonly [from: DayKey, to: DayKey]

export function printRange(book: PeriodSource | undefined, today: DayKey): PrintRange {
  // With no planner the limits lie 3650 days on either side of today.
  if (!book) return { lo: addDaysToKey(today, -3650), hi: addDaysToKey(today, 3650) }
  // An open-ended planner runs 365 days past today, or past its start if that is still to come: a
  // start of 2026-03-10 seen on 2026-03-11 gives 2027-03-11.
  const { start, end = addDaysToKey(start > today ? start : today, 365) } = periodOf(book)
  // An end before the start shrinks the range to one day, which keeps `lo <= hi` for the clamping
  // below.
  return { lo: start, hi: end < start ? start : end }
}

export const clampToRange = (day: DayKey, { lo, hi }: PrintRange): DayKey => (day < lo ? lo : day > hi ? hi : day)

export function currentPageRange(
  kind: PageKind,
  nav: { readonly day: DayKey; readonly week: DayKey; readonly front: string | null },
  range: PrintRange,
  weekStart: WeekStart,
): PrintPeriod {
  const shown = kind === 'weekly' ? nav.week : nav.day
  // A front page has no date, so it stands for the first day of the range, as does a key that
  // isn't a real day.
  const day = nav.front === null && isDayKey(shown) ? shown : range.lo
  return within(kind === 'weekly' ? weekAround(day, weekStart) : [day, day], range)
}

/** This week for days, this month for weeks and months. */
export function thisPeriodRange(kind: PageKind, today: DayKey, range: PrintRange, weekStart: WeekStart): PrintPeriod {
  if (kind === 'daily') return within(weekAround(today, weekStart), range)
  const [year, month] = civilOfKey(today)!
  // `slice(0, 8)` keeps "2026-03-"; the last day of a month has two digits anyway and needs no
  // padding.
  return within([`${today.slice(0, 8)}01`, `${today.slice(0, 8)}${daysInMonth(year, month)}`], range)
}

export function recordedDaysRange(recordKeys: readonly DayKey[], range: PrintRange): PrintPeriod | null {
  // `filter` makes a new array, so sorting leaves the caller's keys in their order. Sorted as
  // text, day keys are also in date order.
  const days = recordKeys.filter(isDayKey).sort()
  return days.length > 0 ? within([days[0]!, days.at(-1)!], range) : null
}

export function weeklyRangeText(from: DayKey, to: DayKey, weekStart: WeekStart): string {
  // Dropping the year leaves month and day, such as "3/9".
  const short = (day: DayKey) => civilOfKey(firstDayOfWeek(day, weekStart))!.slice(1).join('/')
  const [lo, hi] = inOrder(from, to)
  return printText('weeks', { first: short(lo), last: short(hi) })
}

interface HiddenDays {
  readonly hiddenKeys: readonly DayKey[]
  readonly weekendOff?: { readonly hide: readonly number[]; readonly except: readonly DayKey[] }
}

/** The days, weeks or months that will be printed; for a window that has only the planner's numbers. */
export function printPageCount(
  layout: PrintLayout,
  [from, to]: PrintPeriod,
  weekStart: WeekStart,
  { hiddenKeys, weekendOff }: HiddenDays,
): number {
  const span = printPageSpan(layout, from, to, weekStart)
  // A span over the limit is returned before a list of days is built; `planPrint` refuses the same
  // span.
  if (layoutKindOf(layout) !== 'daily' || span > MAX_PRINT_PAGES) return span
  const [skipped, except] = [new Set(hiddenKeys), new Set(weekendOff?.except)]
  // An exception brings back a day hidden by its weekday, but not one named in `hiddenKeys`.
  const isHidden = (day: DayKey) =>
    skipped.has(day) || (weekdayHidesDay(day, weekendOff?.hide ?? []) && !except.has(day))
  // When nothing is left the full span counts, as `dropHiddenDays` then keeps all the days. `from`
  // fills the place of today, which matters to monthly layouts alone.
  return printSheetDays(layout, from, to, from, weekStart).filter((day) => !isHidden(day)).length || span
}

/** `dated` are its days, weeks or months. */
export function printSummary(
  layout: PrintLayout,
  dated: number,
  inserts: number,
  sheets: number,
  front: boolean,
): string {
  const what = printText(`count.${layoutKindOf(layout)}`, { n: dated })
  const between = inserts > 0 ? printText('count.inserts', { n: inserts }) : ''
  return `${front ? printText('count.front') : ''}${what}${between} · ${printText(`sheets.${layout}`, { n: sheets })}`
}

/**
 * Each end is clamped by itself, so a period wholly outside the range becomes its nearest day
 * twice.
 */
const within = ([from, to]: PrintPeriod, range: PrintRange): PrintPeriod => [
  clampToRange(from, range),
  clampToRange(to, range),
]

function weekAround(day: DayKey, weekStart: WeekStart): PrintPeriod {
  const first = firstDayOfWeek(day, weekStart)
  return [first, addDaysToKey(first, 6)]
}
