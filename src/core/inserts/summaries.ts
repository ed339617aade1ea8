// What the reviews of a week and of a month count.

import { bookHasDay, type PeriodSource } from '../calendar/period.ts'
import { hoursMinutesText } from '../monthly/cell.ts'
import { isDayHidden, isSkipped } from '../page-plan/hidden-days.ts'
import { dayRecordOf } from '../page-plan/written-days.ts'
import { effectivePens } from '../pens/pens.ts'
import type { Category, DayKey, PlannerData } from '../records/types.ts'
import { MARK } from '../tasks/marks.ts'
import { countedMinutes } from '../timetable/day-options.ts'
import { penMinutesRanking } from '../timetable/pen-minutes.ts'

export interface ReviewedDay {
  readonly day: DayKey
  /** Of the pens that count. */
  readonly minutes: number
  /** With any pen. */
  readonly painted: boolean
  readonly done: number
  readonly marked: number
  /** Outside the planner, or without a page. */
  readonly hidden: boolean
  readonly dayOff: boolean
  readonly theme?: number
}

export interface Review {
  readonly days: readonly ReviewedDay[]
  readonly minutes: number
  /** Painted days that are not skipped. */
  readonly painted: number
  readonly average: number
  readonly done: number
  readonly marked: number
  /** The most used first. */
  readonly pens: readonly { readonly pen: Category; readonly minutes: number }[]
}

/** Of the days of a week or a month. */
export function reviewOfDays(data: PlannerData, period: PeriodSource | null, keys: readonly DayKey[]): Review {
  const pens = effectivePens(data)
  const days = keys.map((day): ReviewedDay => {
    const { slots = [], tasks = [], dayOff = false, theme } = dayRecordOf(data, day) ?? {}
    const marked = tasks.filter(({ cx, mark }) => !cx && mark !== MARK.none)
    return {
      day,
      minutes: countedMinutes(slots, pens),
      painted: slots.some((pen) => pen >= 0),
      done: marked.filter(({ mark }) => mark === MARK.done).length,
      marked: marked.length,
      hidden: !bookHasDay(period, day) || isDayHidden(data, day, period),
      dayOff,
      ...(theme !== undefined && { theme }),
    }
  })
  const sum = (name: 'minutes' | 'done' | 'marked') => days.reduce((total, day) => total + day[name], 0)
  const painted = days.filter((day) => day.painted && !isSkipped(data, day.day)).length
  return {
    days,
    minutes: sum('minutes'),
    painted,
    average: painted ? Math.floor(sum('minutes') / painted) : 0,
    done: sum('done'),
    marked: sum('marked'),
    pens: penMinutesRanking(
      keys.map((day) => dayRecordOf(data, day)?.slots ?? []),
      pens,
    ),
  }
}

/** "0", "45m", "2h" or "1h 30m". */
export const minutesText = (minutes: number): string => hoursMinutesText(minutes).toLowerCase() || '0'
