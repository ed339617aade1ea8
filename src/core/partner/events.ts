// What a partner tells of the person's study, and where its spans of time fall on a timetable.
import { isRecord } from '../base/json.ts'
import { clamp } from '../base/numbers.ts'
import { dayKeyOfIndex, dayIndexOf, isDayKey } from '../calendar/day-key.ts'
import { SLOT_COUNT } from '../records/day.ts'
import { isWhole } from '../records/reading.ts'
import type { DayKey, IsoTime } from '../records/types.ts'
import { DAY_MINUTES, slotOfMinute, type TimeLogEntry } from '../time-log/time-log.ts'
import { encodeCursor } from './api.ts'
import { isBoundedText, isItemId, isRecordId } from './plan.ts'

export interface PartnerEvent {
  /** Repeats and later states of one event share it. */
  readonly key: string
  readonly kind: string
  readonly status: string
  readonly at: IsoTime
  readonly itemId?: string
  readonly title?: string
  readonly date?: DayKey
  readonly startedAt?: IsoTime
  readonly endedAt?: IsoTime
  /** Questions of a quiz. */
  readonly planned?: number
  readonly solved?: number
}

export interface PartnerEventsAnswer {
  readonly events: readonly PartnerEvent[]
  readonly cursor: string | null
  /** Seconds. */
  readonly pollAfter: number | null
}

const MOST_EVENTS = 5000

/** Such stamps compare as texts. */
export const isStamp = (value: unknown): value is IsoTime =>
  typeof value === 'string' && /^.{10}T(?:[01]\d|2[0-3]):[0-5]\d:[0-5]\dZ$/.test(value) && isDayKey(value.slice(0, 10))

export function readEventsAnswer(value: unknown): PartnerEventsAnswer | null {
  if (!isRecord(value) || !Array.isArray(value.events)) return null
  const { cursor, pollAfter } = value
  return {
    events: value.events.slice(0, MOST_EVENTS).flatMap((event) => readEvent(event) ?? []),
    // One that cannot be sent back would end the polling for good.
    cursor: typeof cursor === 'string' && cursor.length <= 512 && encodeCursor(cursor) !== null ? cursor : null,
    pollAfter: isWhole(pollAfter) && pollAfter > 0 && pollAfter <= 86_400 ? pollAfter : null,
  }
}

function readEvent(value: unknown): PartnerEvent | null {
  if (!isRecord(value)) return null
  const { kind, status, at, itemId, title, date, startedAt, endedAt, planned, solved } = value
  const key = isRecordId(value.key, /^[\w:.-]{1,64}$/) ? value.key : isItemId(itemId) ? itemId : null
  if (key === null || typeof kind !== 'string' || typeof status !== 'string' || !isStamp(at)) return null
  return {
    key,
    kind,
    status,
    at,
    ...(isItemId(itemId) && { itemId }),
    ...(isBoundedText(title, 200) && { title }),
    ...(isDayKey(date) && { date }),
    ...(isStamp(startedAt) && { startedAt }),
    ...(isStamp(endedAt) && { endedAt }),
    ...(isWhole(planned) && { planned }),
    ...(isWhole(solved) && { solved }),
  }
}

export type Span = readonly [start: IsoTime, end: IsoTime]

const CELL_MINUTES = 10
const CELL_MS = CELL_MINUTES * 60_000
const EPOCH_DAY = dayIndexOf('1970-01-01')!

/** Local cells of ten minutes since 1970, with their fraction. `tzMin` is how far local time is ahead of UTC. */
const cellAt = (time: IsoTime, tzMin: number) => (Date.parse(time) + tzMin * 60_000) / CELL_MS
const minuteOf = (cell: number) => (cell - Math.floor(cell / SLOT_COUNT) * SLOT_COUNT) * CELL_MINUTES
const dayOf = (cell: number) => dayKeyOfIndex(EPOCH_DAY + Math.floor(cell / SLOT_COUNT))

export const localDayOf = (time: IsoTime, tzMin: number): DayKey => dayOf(cellAt(time, tzMin))

function cellsOf([start, end]: Span, tzMin: number, most: number): number[] {
  const first = Math.floor(cellAt(start, tzMin))
  const length = end > start ? Math.min(Math.ceil(cellAt(end, tzMin)) - first, most) : 0
  return Array.from({ length }, (_, at) => first + at)
}

/** What comes after midnight lies on the next day's page. Nobody studied for longer than a day. */
export function eventCells(span: Span, tzMin: number): { date: DayKey; slot: number }[] {
  if (cellAt(span[1], 0) - cellAt(span[0], 0) > SLOT_COUNT) return []
  return cellsOf(span, tzMin, Infinity).map((cell) => ({ date: dayOf(cell), slot: slotOfMinute(minuteOf(cell)) }))
}

/** It begins with the first span and is as long as all of them together. */
export function spanTimeRange(spans: readonly Span[], tzMin: number): TimeLogEntry | null {
  const cells = [...new Set(spans.flatMap((span) => cellsOf(span, tzMin, SLOT_COUNT)))]
  if (!cells.length) return null
  const s = minuteOf(cells.reduce((a, b) => Math.min(a, b)))
  const e = s + clamp(cells.length * CELL_MINUTES, CELL_MINUTES, DAY_MINUTES - CELL_MINUTES)
  return { s, e: e > DAY_MINUTES ? e - DAY_MINUTES : e }
}
