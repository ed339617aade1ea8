// Counts the leaves of a planner's book of days, weeks or months.
import { addDaysToKey, dayIndexOf, isDayKey } from '../calendar/day-key.ts'
import { periodOf, type PeriodSource } from '../calendar/period.ts'
import type { WeekStartNumber } from '../calendar/weeks.ts'
import { extNamespace } from '../records/ext-bag.ts'
import type { PageKind, PlannerData } from '../records/types.ts'
import { hiddenWeekdays, isDayHidden } from './hidden-days.ts'
import { bookSequence, type BookSequence, type LeafPager, spreadPager } from './leaves.ts'
import { monthPageCount, weekPageCount } from './looks.ts'
import { hasPagePlan } from './rules.ts'
import { type DatedSequence, datedSequenceOf } from './sequence.ts'

export interface BookToCount {
  readonly kind: PageKind
  readonly data: PlannerData
  readonly planner: PeriodSource
  readonly weekStart: WeekStartNumber
  /** The index of the last day, week or month; null for a planner without an end. */
  readonly last: number | null
  /** Of such a planner, the index of the latest day that is shown or asked for. */
  readonly latest: number
}

const DAYS_AHEAD = 400

/** In long steps, so that turning page by page does not count anew each time. */
export const countedUpTo = (latest: number): number => (Math.ceil(Math.max(0, latest) / DAYS_AHEAD) + 1) * DAYS_AHEAD

export function countBook({ kind, data, planner, weekStart, last, latest }: BookToCount): BookSequence {
  if (kind !== 'daily') {
    const pages = kind === 'weekly' ? weekPageCount(data.ext) : monthPageCount(data.ext)
    return bookSequence(kind, last, [], pages > 1 ? spreadPager(last, pages) : null)
  }
  const { start } = periodOf(planner)
  if (hasPagePlan(data) || hiddenWeekdays(data).length > 0) {
    const reach = last ?? countedUpTo(latest)
    const counted = datedSequenceOf(data, planner, addDaysToKey(start, reach), weekStart)
    return bookSequence(kind, last, [], datedPager(counted, last !== null))
  }
  const hidden = Object.keys(extNamespace(data, 'skip')).filter(
    (day) => isDayKey(day) && isDayHidden(data, day, planner),
  )
  return bookSequence(
    kind,
    last,
    hidden.map((day) => dayIndexOf(day)! - dayIndexOf(start)!),
  )
}

function datedPager(counted: DatedSequence, ends: boolean): LeafPager {
  const lastPage = Math.max(0, counted.count - 1)
  return {
    count: ends ? counted.count : null,
    at: (page) => counted.at(page),
    of(index, slot) {
      const own = counted.of(index, 0)
      if (own >= 0) {
        const page = own + slot
        return page >= 0 && page <= lastPage && counted.at(page).index === index ? page : own
      }
      // A day without a page stands on the next one that has.
      for (let next = index + 1, end = counted.at(lastPage).index; next <= end; next++)
        if (counted.of(next, 0) >= 0) return counted.of(next, 0)
      return lastPage
    },
  }
}
