// The pages of a run of days in the order in which they are turned, for a look at a composition.
import { addDaysToKey, isoWeekdayOfKey } from '../calendar/day-key.ts'
import { bookHasDay, periodOf, type PeriodSource } from '../calendar/period.ts'
import type { WeekStartNumber } from '../calendar/weeks.ts'
import { noteLookOf, type NoteLook } from '../inserts/kinds.ts'
import { findPlanPage, requestInsertPage } from '../inserts/pages.ts'
import type { DayKey, PlannerData } from '../records/types.ts'
import { hiddenWeekdays, isDayForcedShown } from './hidden-days.ts'
import { pagesAroundDay, type PlanPage } from './sequence.ts'

export interface PageOrderEntry {
  readonly day: DayKey
  /** 0 is the day's own page. */
  readonly slot: number
  readonly kind: string
  /** Of notes only. */
  readonly look?: NoteLook
  /** Its weekday is off. */
  readonly hidden?: true
}

export interface DayRun {
  readonly first: DayKey
  readonly days: number
  readonly weekStart: WeekStartNumber
}

/** It ends with the planner. */
export function dayPageOrder(data: PlannerData, book: PeriodSource, run: DayRun): PageOrderEntry[] {
  const days = Array.from({ length: run.days }, (_, at) => addDaysToKey(run.first, at))
  return days
    .filter((day) => bookHasDay(book, day))
    .flatMap((day) => {
      const { before, main, after } = pagesAroundDay(data, book, day, run.weekStart)
      const hidden = hiddenWeekdays(data).includes(isoWeekdayOfKey(day)) && !isDayForcedShown(data, day)
      return [...before, main, ...after].map((page, at) => ({
        day,
        slot: at - before.length,
        kind: page?.kind ?? 'daily',
        ...(page?.kind === 'note' && { look: lookOf(data, page) }),
        ...(hidden && at === before.length && { hidden }),
      }))
    })
}

const lookOf = (data: PlannerData, page: PlanPage) =>
  noteLookOf(findPlanPage(data, page)?.item.look ?? page.look ?? requestInsertPage(data, page).look)

/** The day itself, or the planner's nearest. */
export function dayInPeriod(book: PeriodSource, day: DayKey): DayKey {
  const { start, end = day } = periodOf(book)
  return day < start ? start : day > end ? end : day
}

/** The first such weekday from the day on. */
export const nextDayOfWeekday = (day: DayKey, weekday: number): DayKey =>
  addDaysToKey(day, (weekday - isoWeekdayOfKey(day) + 7) % 7)
