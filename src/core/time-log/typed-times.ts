// Times as a person types them: "9-10:30", "0930-1100", "오후 3시-5시", "11pm-1".

import { DAY_MINUTES, minutesBetween, type TimeLogEntry, timeRangeText } from './time-log.ts'

export type TimeError = 'format' | 'range' | 'end' | 'zero'

interface Reading {
  readonly minute: number
  readonly mod: 'am' | 'pm' | null
  /** The hour may stand for one of a 12-hour clock. */
  readonly loose: boolean
  /** The same for hours 1 to 11. */
  readonly late: boolean
  /** Read as a time of the morning. */
  readonly base: number
}

export type TimeRange =
  | (TimeLogEntry & { readonly ok: true; readonly text: string })
  | { readonly ok: false; readonly error: TimeError }
  | { readonly clear: true }

const MARK_BEFORE = /^(오전|오후|a\.m\.|p\.m\.|am|pm)\s*/
const MARK_AFTER = /(?<=[\d시분반])\s*(a\.m\.|p\.m\.|am|pm|a|p)$/
const HALF_DAY = 720

/** Hours and minutes, and whether the hour was written without a leading zero as on a 12-hour clock. */
const forms: readonly [
  pattern: RegExp,
  read: (parts: RegExpExecArray) => [hour: string, minute: number, plain: boolean],
][] = [
  [
    /^(\d{1,2})\s*시(?:\s*(?:(\d{1,2})\s*분?|(반)))?$/,
    (parts) => [parts[1]!, parts[3] ? 30 : Number(parts[2] ?? 0), true],
  ],
  [/^(\d{1,2})[:.](\d\d)$/, (parts) => [parts[1]!, Number(parts[2]), true]],
  [/^(\d{1,2})(\d\d)$/, (parts) => [parts[1]!, Number(parts[2]), false]],
  [/^(\d{1,2})$/, (parts) => [parts[1]!, 0, true]],
]

/** One time, already in lower case. */
export function parseTimeText(text: string): Reading | { readonly error: TimeError } {
  let time = text.trim()
  const before = MARK_BEFORE.exec(time)?.[1]
  if (before) time = time.replace(MARK_BEFORE, '')
  const after = MARK_AFTER.exec(time)?.[1]
  if (after) time = time.replace(MARK_AFTER, '')
  if (before && after) return { error: 'format' }
  const mark = before ?? after
  for (const [pattern, read] of forms) {
    const parts = pattern.exec(time)
    if (parts) return readingOf(...read(parts), mark ? (/^(오전|a)/.test(mark) ? 'am' : 'pm') : null)
  }
  return { error: 'format' }
}

function readingOf(
  written: string,
  minutes: number,
  plain: boolean,
  mod: 'am' | 'pm' | null,
): Reading | { readonly error: TimeError } {
  const hour = Number(written)
  const base = (hour % 12) * 60 + minutes
  if (minutes > 59) return { error: 'range' }
  if (mod) {
    if (hour < 1 || hour > 12) return { error: 'range' }
    return { minute: base + (mod === 'pm' ? HALF_DAY : 0), mod, loose: false, late: false, base }
  }
  if (hour > 24 || (hour === 24 && minutes > 0)) return { error: 'range' }
  const loose = plain && hour >= 1 && hour <= 12 && !written.startsWith('0')
  return { minute: hour * 60 + minutes, mod, loose, late: loose && hour < 12, base }
}

/** A range such as "9-10:30". Hours without "am" or "pm" are read as the person most likely means them. */
export function parseTimeRange(typed: string | null | undefined): TimeRange {
  const text = (typed ?? '')
    .normalize('NFKC')
    .toLowerCase()
    .replace(/\s+/g, ' ')
    .trim()
    .replace(/\s*까지$/, '')
    .replace(/ to /g, '-')
    .trim()
  if (!text) return { clear: true }
  const parts = text.split(/\s*(?:[\u2010-\u2015\u2212~\u301c\u223c-]|부터)\s*/)
  const fail = (error: TimeError): TimeRange => ({ ok: false, error })
  const [first = '', second = ''] = parts
  if (parts.length === 1) return fail('error' in parseTimeText(first) ? 'format' : 'end')
  if (parts.length > 2 || !first || !second) return fail(parts.length === 2 && first && !second ? 'end' : 'format')
  const start = parseTimeText(first)
  if ('error' in start) return fail(start.error)
  const end = parseTimeText(second)
  if ('error' in end) return fail(end.error)
  return rangeOf(...nearestReading(start, end))
}

function nearestReading(start: Reading, end: Reading): [start: number, end: number] {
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

function rangeOf(start: number, end: number): TimeRange {
  const round = (minute: number) => Math.floor((minute + 5) / 10) * 10
  // 24 o'clock begins a day; a minute before midnight that is rounded up does not.
  const from = start === DAY_MINUTES ? 0 : start
  const s = Math.min(round(from), DAY_MINUTES - 10)
  const rounded = Math.min(round(end), DAY_MINUTES)
  if (minutesBetween(s, rounded) === 0 && !(s === 0 && rounded === DAY_MINUTES)) return { ok: false, error: 'zero' }
  const e = rounded || DAY_MINUTES
  return { ok: true, s, e, text: timeRangeText({ s, e }) }
}
