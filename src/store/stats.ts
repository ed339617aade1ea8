// What a planner holds, in numbers. What was counted on a day is kept with that day's record, so an edit costs one day.
import { remembered } from '../core/base/produce.ts'
import { bookHasDay, type PeriodSource } from '../core/calendar/period.ts'
import { effectiveHiddenWeekdays, isDayForcedShown, isDayHidden, weekdayHidesDay } from '../core/pageplan/hiddendays.ts'
import { dayHasWriting, daysWithPageItems } from '../core/pageplan/writtendays.ts'
import { dayHasRecord } from '../core/records/day.ts'
import { extNamespace } from '../core/records/extbag.ts'
import type { Day, DayKey, PlannerData } from '../core/records/types.ts'

export interface BookStats {
  readonly recordedDays: number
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
  /** Present while weekdays or holidays are off: which, and the days that show nevertheless. */
  readonly weekendOff?: { readonly hide: readonly number[]; readonly except: readonly DayKey[] }
}

const MINUTES_OF_CELL = 10

interface DayCounts {
  readonly recorded: boolean
  /** Painted cells and tasks by pen. */
  readonly cells: ReadonlyMap<number, number>
  readonly tasks: ReadonlyMap<number, number>
}

const countDay = remembered((day: Day): DayCounts => {
  const cells = new Map<number, number>()
  const tasks = new Map<number, number>()
  for (const pen of day.slots) if (pen >= 0) cells.set(pen, (cells.get(pen) ?? 0) + 1)
  for (const { cat } of day.tasks) if (cat !== undefined) tasks.set(cat, (tasks.get(cat) ?? 0) + 1)
  return { recorded: dayHasRecord(day), cells, tasks }
})

export function bookStats(data: PlannerData, period: PeriodSource | null): BookStats {
  const pens = new Map(data.prefs.categories.map((pen) => [pen.id, { cells: 0, tasks: 0 }]))
  const ddays = new Map<string, number>()
  const recordKeys: DayKey[] = []
  let tasks = 0
  let painted = 0
  let customThemeDays = 0
  for (const [key, day] of Object.entries(data.days)) {
    const counts = countDay(day)
    if (counts.recorded) recordKeys.push(key)
    if (day.theme !== undefined) customThemeDays++
    tasks += day.tasks.length
    for (const [id, cells] of counts.cells) {
      const pen = pens.get(id)
      if (!pen) continue
      pen.cells += cells
      painted += cells
    }
    for (const [id, count] of counts.tasks) {
      const pen = pens.get(id)
      if (pen) pen.tasks += count
    }
    for (const { source } of day.ddays) if (source !== undefined) ddays.set(source, (ddays.get(source) ?? 0) + 1)
  }
  const hide = effectiveHiddenWeekdays(data, period)
  return {
    recordedDays: recordKeys.length,
    tasks,
    paintedMinutes: painted * MINUTES_OF_CELL,
    customThemeDays,
    penUsage: Object.fromEntries(pens),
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
  const candidates = new Set([
    ...Object.keys(data.days),
    ...Object.keys(extNamespace(data, 'shown')),
    ...daysWithPageItems(data),
  ])
  return [...candidates]
    .filter((day) => weekdayHidesDay(day, hide) && (isDayForcedShown(data, day) || dayHasWriting(data, day)))
    .sort()
}
