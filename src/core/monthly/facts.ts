// All that the cells of a month show, read from the planner. A cell stays the same object until its own day changes.

import { sameItems } from '../base/lists.ts'
import { sameJson } from '../base/same.ts'
import { compareText } from '../base/text.ts'
import { dayOfStamp } from '../calendar/local-dates.ts'
import { bookHasDay, type PeriodSource } from '../calendar/period.ts'
import type { WeekStartNumber } from '../calendar/weeks.ts'
import { ddayRepeatRule } from '../ddays/ddays.ts'
import { openedDay } from '../edits/opened-days.ts'
import { insertPagesAt, insertPageWritten } from '../inserts/pages.ts'
import { effectiveHiddenWeekdays, isSkipped, weekdayHidesDay } from '../page-plan/hidden-days.ts'
import { dayRecordOf } from '../page-plan/written-days.ts'
import { effectivePens } from '../pens/pens.ts'
import type { DayKey, PlannerData, Task } from '../records/types.ts'
import { occurrencesBetween } from '../repeats/rules.ts'
import { minutesByPen } from '../timetable/pen-minutes.ts'
import { type CellTask, type MonthCellContent, monthCellTasks } from './cell.ts'
import { monthGrid, type MonthGrid, type MonthGridCell } from './layout.ts'

/**
 * Gathers everything the monthly page shows of a planner into one MonthFacts, and keeps object
 * identity wherever the content is unchanged. A request first looks for a kept answer; failing
 * that, the month is read afresh, its cells are laid out by monthCellTasks, and the result is
 * compared with the previous one so that equal parts are handed back as the old objects. Callers
 * can therefore compare by reference, and must not change what they get, since it is shared
 * through the module's map.
 */
export interface MonthDDay {
  readonly date: DayKey
  readonly title: string
}

export interface MonthCell extends MonthGridCell {
  readonly inBook: boolean
  readonly today: boolean
  /** The day is skipped, or one of the planner's days off. */
  readonly veil: 'skip' | 'off' | 'none'
  readonly tasks: readonly CellTask[]
  readonly ddays: readonly MonthDDay[]
  readonly layout: MonthCellContent
  readonly theme: number
}

export interface MonthFacts {
  readonly grid: MonthGrid
  readonly cells: readonly MonthCell[]
  readonly ddays: readonly MonthDDay[]
}

const MAX_KEPT_MONTHS = 48
/**
 * The planner is held weakly, so a kept month does not keep an old planner in memory; its facts
 * stay for the comparison.
 */
const kept = new Map<string, { data: WeakRef<PlannerData>; period: PeriodSource | null; facts: MonthFacts }>()

/** Null for a text that names no month. The answer is the same object while nothing in it changes. */
export function monthFacts(
  data: PlannerData,
  month: string,
  weekStart: WeekStartNumber,
  today: DayKey,
  period: PeriodSource | null,
): MonthFacts | null {
  // `today` belongs in the key because the cells are marked with it; after midnight the month is
  // read anew.
  const key = `${period?.id} ${month} ${weekStart} ${today}`
  const before = kept.get(key)
  // The key holds only the period's id, so the period itself is compared too, in case it was
  // replaced under the same id.
  if (before?.data.deref() === data && before.period === period) return before.facts
  const grid = before?.facts.grid ?? monthGrid(month, weekStart)
  if (!grid) return null
  const facts = sameAsBefore(before?.facts, readFacts(data, grid, today, period))
  // Clearing everything is harmless to the result: `before` has already been read, and other
  // months are simply worked out again.
  if (kept.size >= MAX_KEPT_MONTHS) kept.clear()
  kept.set(key, { data: new WeakRef(data), period, facts })
  return facts
}

function sameAsBefore(before: MonthFacts | undefined, facts: MonthFacts): MonthFacts {
  if (!before) return facts
  // Cells are matched by position, which works because the earlier grid is reused for the same
  // key.
  const cells = facts.cells.map((cell, at) => (sameJson(cell, before.cells[at]) ? before.cells[at]! : cell))
  const ddays = sameJson(facts.ddays, before.ddays) ? before.ddays : facts.ddays
  // The old object comes back only if the D-days and every cell are the old ones; one changed cell
  // gives new facts around the other old cells.
  return ddays === before.ddays && sameItems(cells, before.cells) ? before : { ...facts, cells, ddays }
}

const NOT_PAINTED: readonly number[] = []

function readFacts(data: PlannerData, grid: MonthGrid, today: DayKey, period: PeriodSource | null): MonthFacts {
  const all = monthDDays(data, grid)
  const pens = effectivePens(data)
  const daysOff = effectiveHiddenWeekdays(data, period)
  const cells = grid.cells.map((cell): MonthCell => {
    const { key } = cell
    const day = openedDay(data, period, key, today)
    const inBook = bookHasDay(period, key)
    const tasks = cellTasks(day?.tasks ?? [])
    // Days of the neighbouring months in the grid get none, since monthDDays keeps only dates of
    // the month itself.
    const ddays = all.filter(({ date }) => date === key)
    const minutes = minutesByPen(day?.slots ?? NOT_PAINTED)
    const diary = insertPagesAt(data, `d:${key}`).some(
      ({ id, item }) => item.k === 'diary' && insertPageWritten(data, id),
    )
    return {
      ...cell,
      inBook,
      today: key === today,
      veil: !inBook ? 'none' : isSkipped(data, key) ? 'skip' : weekdayHidesDay(key, daysOff, data) ? 'off' : 'none',
      tasks,
      ddays,
      layout: monthCellTasks(grid, { tasks, minutes, pens, ddays, diary, dayOff: day?.dayOff ?? false }),
      theme: day?.theme ?? data.prefs.defaultTheme,
    }
  })
  return { grid, cells, ddays: all }
}

function cellTasks(tasks: readonly Task[]): CellTask[] {
  // Filtering makes a new array, so the sort does not reorder the planner's own tasks. Tasks
  // without a row count as row 0.
  return tasks
    .filter(({ text }) => text.trim())
    .sort((a, b) => (a.row ?? 0) - (b.row ?? 0))
    .map(({ text, mark, cat, cx }) => ({ text, mark, ...(cat !== undefined && { cat }), cancel: cx === true }))
}

/** The saved D-days that fall into the month, and those that its days carry of their own; by date and title, each once. */
export function monthDDays(data: PlannerData, { month, cells }: MonthGrid): MonthDDay[] {
  const days = cells.filter(({ inMonth }) => inMonth).map(({ key }) => key)
  // A repeating D-day gives one entry for each occurrence in the month, a plain one just its own
  // date, which the loop below drops if it lies elsewhere.
  const saved = data.prefs.ddays.flatMap((dday) => {
    const rule = ddayRepeatRule(dday)
    const dates = rule ? occurrencesBetween(rule, days[0]!, days.at(-1)!) : [dayOfStamp(dday.date)]
    return dates.map((date) => ({ date, title: dday.title }))
  })
  // D-days with a `source` are left out here; one whose date cannot be read falls on the day that
  // carries it.
  const own = days.flatMap((day) =>
    (dayRecordOf(data, day)?.ddays ?? [])
      .filter(({ source }) => !source)
      .map(({ date, title }) => ({ date: dayOfStamp(date) ?? day, title })),
  )
  // Date and title together are the key, so a D-day both saved and carried by a day appears once.
  // Dates have a fixed length, so sorting by this key sorts by date, then title.
  const marks = new Map<string, MonthDDay>()
  for (const { date, title } of [...saved, ...own])
    if (date?.startsWith(month)) marks.set(date + title, { date, title })
  return [...marks].sort(([a], [b]) => compareText(a, b)).map(([, mark]) => mark)
}
