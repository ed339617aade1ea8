// What a planner's painted time and marked tasks add up to. Only the days that a chart shows are counted, so that a planner of ten
// years costs what one of a single year does.
import { keysOf } from '../base/tables.ts'
import { civilOfKey, dayIndexOf, dayKeyOfIndex, daysInMonth, isDayKey, isoWeekdayOfIndex } from '../calendar/day-key.ts'
import { latestDayOf, type PeriodSource } from '../calendar/period.ts'
import { type WeekStart, weekStartNumber } from '../calendar/weeks.ts'
import { dayFace, hasLayout, isDayPageKind } from '../page-plan/faces.ts'
import { hiddenWeekdays, isSkipped, weekdayHidesDay } from '../page-plan/hidden-days.ts'
import { dayHasWriting, dayRecordOf } from '../page-plan/written-days.ts'
import { effectivePens, type Pen } from '../pens/pens.ts'
import { SLOT_COUNT } from '../records/day.ts'
import type { Day, DayKey, PlannerData } from '../records/types.ts'
import { untouchedRuleOf } from '../repeats/repeating-tasks.ts'
import { MARK } from '../tasks/marks.ts'
import { SLOTS_PER_HOUR } from '../timetable/slots.ts'

export interface StatsWeek {
  readonly start: DayKey
  readonly minutes: number
  /** For each of the planner's pens, in their order; 0 for those that do not count. */
  readonly byCategory: readonly number[]
}

export interface StatsCategory {
  readonly pen: Pen
  readonly minutes: number
}

export interface StatsHeatCell {
  /** The pen most often found in the cell. */
  readonly pen: Pen | null
  /** The share of days on which the cell was painted, 0 to 1. */
  readonly ratio: number
}

export interface StatsDay {
  readonly key: DayKey
  readonly minutes: number
  readonly recorded: boolean
  readonly theme: number | null
  readonly isToday: boolean
  readonly isFuture: boolean
  readonly dayOff: boolean
  readonly skipped: boolean
}

export type PlannerStats = ReturnType<typeof computeBookStats>

const WEEKS = 12
const CALENDAR_WEEKS = 5
const HEAT_DAYS = 28
const AVERAGE_DAYS = 56
const SLOT_MINUTES = 10

/**
 * Minutes are those of pens that count, unless it says otherwise. A planner that has ended is told as it was on its last day: counted
 * from today, all of it would be zero.
 */
export function computeBookStats(
  data: PlannerData,
  realToday: DayKey,
  weekStart: WeekStart = 'monday',
  book?: PeriodSource | null,
) {
  const today = book ? latestDayOf(book, realToday) : realToday
  const days = dayReader(data)
  const now = dayIndexOf(today)!
  const columnOf = (index: number) => (isoWeekdayOfIndex(index) - weekStartNumber(weekStart) + 7) % 7
  const thisWeek = now - columnOf(now)
  const first = firstRecordedDay(data, days)
  /** The last so many days, but none before the first recorded one. */
  const lately = (count: number) => days.between(Math.max(now - count + 1, first), now)
  const weeks = Array.from({ length: WEEKS }, (_, week): StatsWeek => {
    const start = thisWeek - 7 * (WEEKS - 1 - week)
    const own = days.between(start, start + 6)
    const byCategory = days.pens.map((pen) => (pen.counts ? penMinutes(own, pen) : 0))
    return { start: dayKeyOfIndex(start), minutes: sum(byCategory), byCategory }
  })
  const averaged = lately(AVERAGE_DAYS)
  const [todays] = days.between(now, now)
  return {
    today,
    hasEnded: today < realToday,
    weekStart,
    pens: days.pens,
    /** Its days to come too. */
    weekMinutes: weeks.at(-1)!.minutes,
    weeks,
    ...monthOf(data, days, today),
    streak: streakOf(data, days, now, first),
    streakIncludesToday: todays!.recorded,
    todayOff: todays!.day?.dayOff === true,
    /** By the columns of a week. */
    weekdayAverage: Array.from({ length: 7 }, (_, column) => {
      const own = averaged.filter(({ index }) => columnOf(index) === column)
      return average(own, own.length)
    }),
    ...heatOf(lately(HEAT_DAYS), days.pens),
    calendar: days
      .between(thisWeek - 7 * (CALENDAR_WEEKS - 1), thisWeek + 6)
      .map(({ index, key, minutes, recorded, day }): StatsDay => ({
        key,
        minutes,
        recorded,
        theme: day?.theme ?? null,
        isToday: index === now,
        isFuture: index > now,
        dayOff: day?.dayOff === true,
        skipped: days.isSkipped(key),
      })),
  }
}

interface CountedDay {
  readonly index: number
  readonly key: DayKey
  readonly day: Day | undefined
  readonly slots: Day['slots']
  /** By pen id. */
  readonly cells: ReadonlyMap<number, number>
  readonly minutes: number
  readonly recorded: boolean
}

type DayReader = ReturnType<typeof dayReader>

function dayReader(data: PlannerData) {
  const all = effectivePens(data)
  const twins = renamedBack(all)
  const pens = twins.size ? all.filter(({ id }) => !twins.has(id)) : all
  const known = new Set(all.map(({ id }) => id))
  const off = hiddenWeekdays(data)
  const skipped = (key: DayKey) =>
    isSkipped(data, key) || (weekdayHidesDay(key, off, data) && !dayHasWriting(data, key))
  const isRecorded = (key: DayKey) =>
    dayRecordOf(data, key)?.slots.some((id) => known.has(id)) === true && !skipped(key)
  const counted = new Map<number, CountedDay>()
  function count(index: number): CountedDay {
    const key = dayKeyOfIndex(index)
    const day = dayRecordOf(data, key)
    const painted = day?.slots ?? []
    const slots = twins.size ? painted.map((id) => twins.get(id) ?? id) : painted
    const cells = new Map<number, number>()
    for (const id of slots) cells.set(id, (cells.get(id) ?? 0) + 1)
    const minutes = sum(pens.map((pen) => (pen.counts ? penMinutes([{ cells }], pen) : 0)))
    const whole = { index, key, day, slots, cells, minutes, recorded: isRecorded(key) }
    counted.set(index, whole)
    return whole
  }
  return {
    pens,
    isSkipped: skipped,
    isRecorded,
    /** Both included; none when the first lies after the last. */
    between: (first: number, last: number): CountedDay[] =>
      Array.from(
        { length: Math.max(0, last - first + 1) },
        (_, step) => counted.get(first + step) ?? count(first + step),
      ),
  }
}

/** Earlier pens that look like another: whoever renames a pen for the days to come, and then back, has one pen again. */
function renamedBack(pens: readonly Pen[]): ReadonlyMap<number, number> {
  const twins = new Map<number, number>()
  for (const pen of pens.filter(({ earlier }) => earlier)) {
    const alike = pens.filter(({ name, hex, counts }) => name === pen.name && hex === pen.hex && counts === pen.counts)
    const { id } = alike.find(({ earlier }) => !earlier) ?? alike[0]!
    if (id !== pen.id) twins.set(pen.id, id)
  }
  return twins
}

const sum = (numbers: readonly number[]) => numbers.reduce((total, each) => total + each, 0)
const totalOf = (days: readonly CountedDay[]) => sum(days.map(({ minutes }) => minutes))
const average = (days: readonly CountedDay[], count: number) => (count ? Math.trunc(totalOf(days) / count) : 0)

const penMinutes = (days: readonly Pick<CountedDay, 'cells'>[], { id }: Pen) =>
  SLOT_MINUTES * sum(days.map(({ cells }) => cells.get(id) ?? 0))

/** Endlessly far ahead when nothing is recorded. */
function firstRecordedDay(data: PlannerData, days: DayReader): number {
  let first: DayKey | null = null
  for (const key of keysOf(data.days))
    if ((first === null || key < first) && isDayKey(key) && days.isRecorded(key)) first = key
  return dayIndexOf(first) ?? Infinity
}

function monthOf(data: PlannerData, days: DayReader, today: DayKey) {
  const [year, month, date] = civilOfKey(today)!
  const length = daysInMonth(year, month)
  const first = dayIndexOf(today)! - date + 1
  const own = days.between(first, first + length - 1)
  const monthDays = own.filter(({ recorded }) => recorded).length
  // What a repeat wrote ahead, and nobody has touched, is no task yet.
  const marks = own.flatMap(({ key, day }) =>
    (day?.tasks ?? [])
      .filter((task) => !task.cx && !(key > today && untouchedRuleOf(data, key, task)))
      .map(({ mark }) => mark),
  )
  const markCounts = [MARK.done, MARK.partial, MARK.missed, MARK.moved].map(
    (mark) => marks.filter((each) => each === mark).length,
  )
  return {
    month,
    daysInMonth: length,
    /** Skipped days add their minutes, but no recorded day. */
    monthMinutes: totalOf(own),
    monthDays,
    dailyAverage: average(own, monthDays),
    /** Done, partly done, missed and moved. */
    markCounts,
    marked: sum(markCounts),
    /** Also of pens that do not count; the longest first. */
    categories: days.pens
      .map((pen): StatsCategory => ({ pen, minutes: penMinutes(own, pen) }))
      .filter(({ pen, minutes }) => minutes > 0 || !(pen.retired || pen.inactive))
      .sort((a, b) => b.minutes - a.minutes),
  }
}

/** A planner without timetables bridges every day; a stray record in the year 1 must not be walked to. */
const LONGEST_BRIDGE_DAYS = 3660

/** Days on which nothing could or should be painted neither add to it nor end it. Today may still be painted. */
function streakOf(data: PlannerData, days: DayReader, today: number, first: number): number {
  const arranged = hasLayout(data)
  const isBridged = (key: DayKey) =>
    dayRecordOf(data, key)?.dayOff === true ||
    days.isSkipped(key) ||
    (arranged && !isDayPageKind(dayFace(data, key)?.k ?? 'daily'))
  let streak = 0
  for (let index = today, last = today; index >= first && last - index <= LONGEST_BRIDGE_DAYS; index--) {
    const key = dayKeyOfIndex(index)
    if (days.isRecorded(key)) {
      streak++
      last = index
    } else if (index < today && !isBridged(key)) break
  }
  return streak
}

function heatOf(days: readonly CountedDay[], pens: readonly Pen[]) {
  const painted = days.flatMap(({ slots, recorded }) => (recorded ? [slots] : []))
  const counting = pens.filter((pen) => pen.counts)
  const hours = Array.from({ length: SLOT_COUNT / SLOTS_PER_HOUR }, () => 0)
  const heat = Array.from({ length: SLOT_COUNT }, (_, slot): StatsHeatCell => {
    const counts = counting.map(({ id }) => painted.filter((slots) => slots[slot] === id).length)
    const total = sum(counts)
    hours[Math.trunc(slot / SLOTS_PER_HOUR)]! += total
    return total
      ? { pen: counting[counts.indexOf(Math.max(...counts))]!, ratio: total / days.length }
      : { pen: null, ratio: 0 }
  })
  const most = Math.max(...hours)
  return {
    /** In the order in which cells are stored. */
    heat,
    /** The stored row of the timetable in which most is painted. */
    peakHour: most ? hours.indexOf(most) : null,
  }
}
