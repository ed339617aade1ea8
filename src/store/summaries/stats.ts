// What a planner holds, in numbers. An edit only counts its month anew.
import { forEditedMonths } from '../../core/base/months.ts'
import { remembered } from '../../core/base/produce.ts'
import { bookHasDay, type PeriodSource } from '../../core/calendar/period.ts'
import {
  effectiveHiddenWeekdays,
  isDayForcedShown,
  isDayHidden,
  weekdayHidesDay,
  writtenDaysOff,
} from '../../core/page-plan/hidden-days.ts'
import { dayHasRecord } from '../../core/records/day.ts'
import { extNamespace } from '../../core/records/ext-bag.ts'
import type { Day, DayKey, PlannerData } from '../../core/records/types.ts'

export interface BookStats {
  readonly tasks: number
  readonly paintedMinutes: number
  readonly customThemeDays: number
  /** By the id of a current pen. */
  readonly penUsage: Readonly<Record<string, { readonly cells: number; readonly tasks: number }>>
  /** Copies on days, by the id of the saved D-day. */
  readonly ddayUsage: Readonly<Record<string, number>>
  readonly recordKeys: readonly DayKey[]
  /** Skipped days that stay hidden. */
  readonly hiddenKeys: readonly DayKey[]
  /** Days to come from which a repeating task was taken, by the id of its rule. */
  readonly repeatsGone?: Readonly<Record<string, readonly DayKey[]>>
  /** Present while weekdays or holidays are off: which, and the days that show nevertheless. */
  readonly weekendOff?: { readonly hide: readonly number[]; readonly except: readonly DayKey[] }
}

const MINUTES_OF_CELL = 10

/** Counts by the id of a pen or of a saved D-day. */
type Counts<Id> = Map<Id, number>

const countMonth = forEditedMonths(({ keys, days }: { keys: readonly DayKey[]; days: readonly Day[] }) => {
  const cells: Counts<number> = new Map()
  const tasksOfPens: Counts<number> = new Map()
  const ddays: Counts<string> = new Map()
  let tasks = 0
  let customThemeDays = 0
  for (const day of days) {
    for (const pen of day.slots) if (pen >= 0) add(cells, pen, 1)
    for (const { cat } of day.tasks) if (cat !== undefined) add(tasksOfPens, cat, 1)
    for (const { source } of day.ddays) if (source !== undefined) add(ddays, source, 1)
    tasks += day.tasks.length
    if (day.theme !== undefined) customThemeDays++
  }
  const recordKeys = keys.filter((_, i) => dayHasRecord(days[i]!))
  return { cells, tasksOfPens, ddays, tasks, customThemeDays, recordKeys }
})

function add<Id>(counts: Counts<Id>, id: Id, count: number): void {
  counts.set(id, (counts.get(id) ?? 0) + count)
}

function sum<Id>(all: readonly Counts<Id>[]): Counts<Id> {
  const total: Counts<Id> = new Map()
  for (const counts of all) for (const [id, count] of counts) add(total, id, count)
  return total
}

const totalsOf = remembered((days: PlannerData['days']) => {
  const months = countMonth(days)
  return {
    months,
    cells: sum(months.map((month) => month.cells)),
    tasks: sum(months.map((month) => month.tasksOfPens)),
    ddays: sum(months.map((month) => month.ddays)),
    // Many times faster than flatMap, and this runs after every key.
    recordKeys: ([] as DayKey[]).concat(...months.map((month) => month.recordKeys)),
  }
})

export function bookStats(data: PlannerData, period: PeriodSource | null): BookStats {
  const { months, cells, tasks, ddays, recordKeys } = totalsOf(data.days)
  const penUsage = data.prefs.categories.map(
    ({ id }) => [id, { cells: cells.get(id) ?? 0, tasks: tasks.get(id) ?? 0 }] as const,
  )
  const hide = effectiveHiddenWeekdays(data, period)
  return {
    tasks: months.reduce((all, month) => all + month.tasks, 0),
    paintedMinutes: penUsage.reduce((all, [, pen]) => all + pen.cells, 0) * MINUTES_OF_CELL,
    customThemeDays: months.reduce((all, month) => all + month.customThemeDays, 0),
    penUsage: Object.fromEntries(penUsage),
    ddayUsage: Object.fromEntries(ddays),
    recordKeys,
    hiddenKeys: Object.keys(extNamespace(data, 'skip')).filter(
      (day) => bookHasDay(period, day) && isDayHidden(data, day, period, hide),
    ),
    ...(hide.length && { weekendOff: { hide, except: shownNevertheless(data, hide) } }),
  }
}

/** Days that are off by their weekday or as a holiday, and show because somebody asked for it or wrote on them. */
function shownNevertheless(data: PlannerData, hide: readonly number[]): DayKey[] {
  const asked = Object.keys(extNamespace(data, 'shown')).filter(
    (day) => weekdayHidesDay(day, hide) && isDayForcedShown(data, day),
  )
  return [...new Set([...writtenDaysOff(data, hide), ...asked])].sort()
}
