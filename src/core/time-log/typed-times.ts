// Spans of time as a person types them: "9-10:30", "0930-1100", "오후 3시-5시", "11pm-1".

import { HALF_DAY, parseTimeText, plainTimeText, type TimeReading } from '../calendar/typed-time.ts'
import { DAY_MINUTES, minutesBetween, type TimeLogEntry, timeRangeText } from './time-log.ts'

export type TimeError = 'format' | 'range' | 'end' | 'zero'

export type TimeRange =
  | (TimeLogEntry & { readonly ok: true; readonly text: string })
  | { readonly ok: false; readonly error: TimeError }
  | { readonly ok: false; readonly error: 'end'; readonly start: number }
  | { readonly clear: true }

/** A range such as "9-10:30". Hours without "am" or "pm" are read as the person most likely means them. */
export function parseTimeRange(typed: string | null | undefined): TimeRange {
  const text = plainTimeText(typed ?? '')
    .replace(/\s*까지$/, '')
    .replace(/ to /g, '-')
    .trim()
  if (!text) return { clear: true }
  const parts = text.split(/\s*(?:[\u2010-\u2015\u2212~\u301c\u223c-]|부터)\s*/)
  const fail = (error: TimeError): TimeRange => ({ ok: false, error })
  const [first = '', second = ''] = parts
  if (parts.length > 2 || !first) return fail('format')
  const start = parseTimeText(first)
  if ('error' in start) return fail(parts.length === 1 ? 'format' : start.error)
  if (!second) return { ok: false, error: 'end', start: startOf(start.minute) }
  const end = parseTimeText(second)
  if ('error' in end) return fail(end.error)
  return rangeOf(...nearestReading(start, end))
}

function nearestReading(start: TimeReading, end: TimeReading): [start: number, end: number] {
  if (start.mod && !end.mod && end.loose)
    return [start.minute, nearer(end.base, (m) => minutesBetween(start.minute, m))]
  if (end.mod && !start.mod && start.loose)
    return [nearer(start.base, (m) => minutesBetween(m, end.minute)), end.minute]
  if (!start.mod && !end.mod && end.late) {
    const later = minutesBetween(start.minute, end.minute + HALF_DAY)
    const long = minutesBetween(start.minute, end.minute)
    if (long > HALF_DAY && later > 0 && later < long) return [start.minute, end.minute + HALF_DAY]
  }
  return [start.minute, end.minute]
}

/** The morning or the afternoon time, whichever gives the shorter range that is not empty. */
function nearer(base: number, length: (minute: number) => number): number {
  const morning = length(base) || DAY_MINUTES
  const afternoon = length(base + HALF_DAY) || DAY_MINUTES
  return afternoon < morning ? base + HALF_DAY : base
}

const round = (minute: number) => Math.floor((minute + 5) / 10) * 10

/** 24 o'clock begins a day; a minute before midnight that is rounded up does not. */
const startOf = (minute: number) => Math.min(round(minute === DAY_MINUTES ? 0 : minute), DAY_MINUTES - 10)

function rangeOf(start: number, end: number): TimeRange {
  const s = startOf(start)
  const rounded = Math.min(round(end), DAY_MINUTES)
  if (minutesBetween(s, rounded) === 0 && !(s === 0 && rounded === DAY_MINUTES)) return { ok: false, error: 'zero' }
  const e = rounded || DAY_MINUTES
  return { ok: true, s, e, text: timeRangeText({ s, e }) }
}
