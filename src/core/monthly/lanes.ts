// Events and due tasks as the month shows them: bars in the lanes of each week, and the list of one day.

import { compareText } from '../base/text.ts'
import { addDaysToKey, dayIndexOf, isDayKey } from '../calendar/day-key.ts'
import type { MonthTaskDue } from '../inserts/month-tasks.ts'
import type { DayKey } from '../records/types.ts'
import { occurrencesBetween } from '../repeats/rules.ts'
import type { MonthEvent } from './events.ts'
import { EVENT_LANES, type MonthGrid } from './layout.ts'

interface Span {
  readonly id: string
  readonly text: string
  readonly s: DayKey
  readonly e: DayKey
  readonly t: string
}

/** One time that an event takes place, or a task on the day that it is due. */
export type DayItem =
  | (Span & { readonly kind: 'event'; readonly c: number; readonly tm?: string })
  | (Span & { readonly kind: 'due'; readonly done: boolean; readonly tm?: undefined })

export interface EventBar {
  readonly item: DayItem
  readonly row: number
  readonly col: number
  readonly span: number
  readonly lane: number
  /** The item begins, and ends, in this week. */
  readonly head: boolean
  readonly tail: boolean
}

export interface MonthEventLanes {
  readonly bars: readonly EventBar[]
  /** How many items of a day found no lane. */
  readonly more: Readonly<Record<DayKey, number>>
}

const daysFrom = (from: DayKey, to: DayKey) => (dayIndexOf(to) ?? 0) - (dayIndexOf(from) ?? 0)

/** The times at which an event takes place that touch these days. */
export function expandMonthEvent(event: MonthEvent, from: DayKey, to: DayKey): MonthEvent[] {
  if (!event.rp) return event.s <= to && event.e >= from ? [event] : []
  const length = daysFrom(event.s, event.e)
  const earliest = addDaysToKey(from, -length)
  return occurrencesBetween(event.rp, earliest > event.s ? earliest : event.s, to).map((s) => ({
    ...event,
    s,
    e: addDaysToKey(s, length),
  }))
}

function itemsBetween(
  events: readonly MonthEvent[],
  dues: readonly MonthTaskDue[],
  from: DayKey,
  to: DayKey,
): DayItem[] {
  return [
    ...events
      .flatMap((event) => expandMonthEvent(event, from, to))
      .map(({ id, text, s, e, t, c, tm }): DayItem => ({ kind: 'event', id, text, s, e, t, c, ...(tm && { tm }) })),
    ...dues
      .filter(({ due, text }) => due >= from && due <= to && text.trim())
      .map(({ id, text, due, t, done }): DayItem => ({ kind: 'due', id, text: text.trim(), s: due, e: due, t, done })),
  ]
}

const eventsFirst = (a: DayItem, b: DayItem) => Number(a.kind === 'due') - Number(b.kind === 'due')

/** The earlier first, and of two that begin together the longer. */
const byDays = (a: DayItem, b: DayItem) =>
  compareText(a.s, b.s) || compareText(b.e, a.e) || compareText(a.t, b.t) || compareText(a.id, b.id)

/** Events of the whole day, then those at a time, then due tasks. */
export function eventsOnDay(events: readonly MonthEvent[], dues: readonly MonthTaskDue[], day: DayKey): DayItem[] {
  if (!isDayKey(day)) return []
  return itemsBetween(events, dues, day, day).sort(
    (a, b) => eventsFirst(a, b) || compareText(a.tm ?? '', b.tm ?? '') || byDays(a, b),
  )
}

/** Each week gives out its lanes anew. */
export function monthEventLanes(
  events: readonly MonthEvent[],
  dues: readonly MonthTaskDue[],
  grid: MonthGrid,
  maxLanes = EVENT_LANES,
): MonthEventLanes {
  const items = itemsBetween(events, dues, grid.first, grid.last).sort((a, b) => eventsFirst(a, b) || byDays(a, b))
  const spans = items.map((item) => ({ item, from: daysFrom(grid.first, item.s), to: daysFrom(grid.first, item.e) }))
  const bars: EventBar[] = []
  const more: Record<DayKey, number> = {}
  for (let row = 0; row < grid.rows; row++) {
    const [weekFirst, weekLast] = [7 * row, 7 * row + 6]
    // For each lane a bit for every column that is taken.
    const taken = Array.from({ length: maxLanes }, () => 0)
    for (const { item, from, to } of spans) {
      if (from > weekLast || to < weekFirst) continue
      const [first, last] = [Math.max(from, weekFirst), Math.min(to, weekLast)]
      const [col, span] = [first - weekFirst, last - first + 1]
      const columns = (2 ** span - 1) << col
      const lane = taken.findIndex((used) => !(used & columns))
      if (lane < 0) for (const { key } of grid.cells.slice(first, last + 1)) more[key] = (more[key] ?? 0) + 1
      else {
        taken[lane]! |= columns
        bars.push({ item, row, col, span, lane, head: from >= weekFirst, tail: to <= weekLast })
      }
    }
  }
  return { bars, more }
}
