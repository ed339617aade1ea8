// The steps of the picker for a task's time. What a person typed is read; what the picker wrote itself is stored as it is, since a
// text does not always read back as the same range.

import { DAY_MINUTES, type TimeLogEntry, timeRangeText } from './time-log.ts'
import { parseTimeRange, type TimeError } from './typed-times.ts'

export interface TimePickerState {
  /** The task's time when the picker opened. */
  readonly before: TimeLogEntry | null
  readonly range: TimeLogEntry
  readonly text: string
  /** The text is the person's own. */
  readonly typed: boolean
  /** The end stays when the start moves. */
  readonly endChosen: boolean
}

export function openTimePicker(before: TimeLogEntry | null, otherwise: TimeLogEntry): TimePickerState {
  const text = before ? timeRangeText(before) : ''
  return { before, range: before ?? otherwise, text, typed: false, endChosen: before !== null }
}

export const typeTime = (state: TimePickerState, text: string): TimePickerState => ({ ...state, text, typed: true })

/** What the picker shows, and its buttons go on from: what was typed, also where it is only the beginning yet. */
export function readTyped(state: TimePickerState): TimePickerState {
  const read = parseTimeRange(state.typed ? state.text : '')
  if ('start' in read) return pickStart({ ...state, endChosen: false }, read.start)
  return 's' in read ? pick(state, read, true) : state
}

/** Why nothing can go on from what was typed. */
export function unreadTime({ text, typed }: TimePickerState): TimeError | null {
  const read = parseTimeRange(typed ? text : '')
  return 'error' in read && !('start' in read) ? read.error : null
}

/** What closing the picker stores: a text to read, or the picked range. */
export function chosenTime({ before, range, text, typed }: TimePickerState): string | TimeLogEntry {
  return typed && (text.trim() || before) ? text : range
}

/** Whether that is the range which the picker shows: a text may be only half of one yet, or none. */
export function takesRange(state: TimePickerState): boolean {
  const chosen = chosenTime(state)
  return typeof chosen !== 'string' || 's' in parseTimeRange(chosen)
}

const HOUR = 60
const wrap = (value: number, size: number) => ((value % size) + size) % size

function pick(state: TimePickerState, range: TimeLogEntry, endChosen = state.endChosen): TimePickerState {
  // Both ends at one time would be no time at all.
  const e = range.e === range.s ? Math.min(range.s + 10, DAY_MINUTES) : range.e
  const next = { s: range.s, e }
  return { ...state, range: next, text: timeRangeText(next), typed: false, endChosen }
}

function pickStart(state: TimePickerState, s: number): TimePickerState {
  return pick(state, { s, e: state.endChosen ? state.range.e : Math.min(s + HOUR, DAY_MINUTES) })
}

export const startAt = (state: TimePickerState, minute: number): TimePickerState =>
  pickStart(readTyped(state), Math.floor(minute / 10) * 10)

/** From the start that was typed. Where it cannot be read, nothing changes. */
export function lastFor(state: TimePickerState, minutes: number): TimePickerState {
  if (unreadTime(state)) return state
  const { s } = readTyped(state).range
  return pick(state, { s, e: Math.min(s + minutes, DAY_MINUTES) }, true)
}

export type TimePart = 'startHour' | 'startMinute' | 'endHour' | 'endMinute'

export function stepTime(typed: TimePickerState, part: TimePart, step: 1 | -1): TimePickerState {
  const state = readTyped(typed)
  const { s, e } = state.range
  const [startHour, startMinute, endHour, endMinute] = [Math.trunc(s / HOUR), s % HOUR, Math.trunc(e / HOUR), e % HOUR]
  const end = (minute: number) => pick(state, { s, e: Math.min(Math.max(minute, 10), DAY_MINUTES) }, true)
  switch (part) {
    case 'startHour':
      return pickStart(state, wrap(startHour + step, 24) * HOUR + startMinute)
    case 'startMinute':
      return pickStart(state, startHour * HOUR + wrap(startMinute + 10 * step, HOUR))
    case 'endHour': {
      const hour = wrap(endHour + step, 25)
      return end(hour * HOUR + (hour === 24 ? 0 : endMinute))
    }
    case 'endMinute':
      return endHour === 24 ? typed : end(endHour * HOUR + wrap(endMinute + 10 * step, HOUR))
  }
}
