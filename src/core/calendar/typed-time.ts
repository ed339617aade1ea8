// A time of day as a person types it, in either language: "9", "930", "14.30", "2:30 pm", "오후 3시 반", "밤 11시". Every field that
// takes a time reads it here.

import { pad2 } from '../base/text.ts'
import { textTable } from '../texts/text-table.ts'

export interface TimeReading {
  readonly minute: number
  readonly mod: 'am' | 'pm' | null
  /** The hour may stand for one of a 12-hour clock. */
  readonly loose: boolean
  /** The same for hours 1 to 11. */
  readonly late: boolean
  /** Read as a time of the morning. */
  readonly base: number
}

const MARK_BEFORE = /^(오전|오후|새벽|아침|낮|저녁|밤|a\.m\.|p\.m\.|am|pm)\s*/
const MARK_AFTER = /(?<=[\d시분반])\s*(a\.m\.|p\.m\.|am|pm|a|p)$/
export const HALF_DAY = 720
const NAMED: ReadonlyMap<string, string> = new Map([
  ['정오', '12pm'],
  ['noon', '12pm'],
  ['자정', '12am'],
  ['midnight', '12am'],
])

/** A night goes on after midnight, and a day begins before noon. */
function halfOf(mark: string, hour: number): 'am' | 'pm' {
  if (/밤/.test(mark)) return hour > 5 && hour < 12 ? 'pm' : 'am'
  if (/낮/.test(mark)) return hour > 6 && hour < 12 ? 'am' : 'pm'
  return /^(오전|새벽|아침|a)/.test(mark) ? 'am' : 'pm'
}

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

/** One time, already plain. */
export function parseTimeText(text: string): TimeReading | { readonly error: 'format' | 'range' } {
  let time = NAMED.get(text.trim()) ?? text.trim()
  const before = MARK_BEFORE.exec(time)?.[1]
  if (before) time = time.replace(MARK_BEFORE, '')
  const after = MARK_AFTER.exec(time)?.[1]
  if (after) time = time.replace(MARK_AFTER, '')
  if (before && after) return { error: 'format' }
  const mark = before ?? after
  for (const [pattern, read] of forms) {
    const parts = pattern.exec(time)
    if (parts) return readingOf(...read(parts), mark)
  }
  return { error: 'format' }
}

function readingOf(
  written: string,
  minutes: number,
  plain: boolean,
  mark: string | undefined,
): TimeReading | { readonly error: 'format' | 'range' } {
  const hour = Number(written)
  const base = (hour % 12) * 60 + minutes
  if (minutes > 59) return { error: 'range' }
  const mod = mark ? halfOf(mark, hour) : null
  if (mod) {
    if (hour < 1 || hour > 12) return { error: 'range' }
    return { minute: base + (mod === 'pm' ? HALF_DAY : 0), mod, loose: false, late: false, base }
  }
  if (hour > 24 || (hour === 24 && minutes > 0)) return { error: 'range' }
  const loose = plain && hour >= 1 && hour <= 12 && !written.startsWith('0')
  return { minute: hour * 60 + minutes, mod, loose, late: loose && hour < 12, base }
}

/** Without what differs only to the eye. */
export const plainTimeText = (typed: string): string =>
  typed.normalize('NFKC').toLowerCase().replace(/\s+/g, ' ').trim()

/** "HH:MM", or null for what is no time of a day. */
export function parseClockText(typed: string): string | null {
  const read = parseTimeText(plainTimeText(typed))
  if ('error' in read || read.minute >= 2 * HALF_DAY) return null
  return `${pad2(Math.floor(read.minute / 60))}:${pad2(read.minute % 60)}`
}

/** Whether something was typed that is no time. */
export const isUnreadClock = (typed: string): boolean => typed.trim() !== '' && parseClockText(typed) === null

export const clockFieldText = textTable({
  unread: ['시각을 읽지 못했어요 (예: 오후 3시 · 15:00)', 'Couldn’t read that time (e.g. 3 pm or 15:00)'],
})
