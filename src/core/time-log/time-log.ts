// The times that the tasks of a day took, and the day's memo beside them. A time log day runs from 06:00 to 06:00.

import { isRecord } from '../base/json.ts'
import { sameItems } from '../base/lists.ts'
import { cutAfter, cutCharacters, pad2 } from '../base/text.ts'
import { extNamespace, extRecord, extRemove, extSet, type HasExt, monthNamespaces } from '../records/ext-bag.ts'
import { SLOT_COUNT } from '../records/day.ts'
import type { Day, DayKey, PlannerDraft } from '../records/types.ts'

export const TIME_LOG_LIMITS = { memoChars: 200, memoLines: 3, step: 10 } as const
export const TIME_LOG_NS_RE = monthNamespaces('tlog')
export const DAY_MINUTES = 1440

/** Minutes of the day in steps of ten. An end before the start runs past midnight; 1440 is 24:00. */
export interface TimeLogEntry {
  readonly s: number
  readonly e: number
}

export function timeLogNamespaceOf(day: DayKey): string {
  return `tlog-${day.slice(0, 7)}`
}

export function timeLogKey(day: DayKey, taskId: string): string {
  return `${day}/${taskId}`
}

export function readTimeLogEntry(value: unknown): TimeLogEntry | null {
  if (!isRecord(value)) return null
  const { s, e } = value
  const fits = isStep(s) && isStep(e) && s >= 0 && s < DAY_MINUTES && e > 0 && e <= DAY_MINUTES && s !== e
  return fits ? { s, e } : null
}

function isStep(value: unknown): value is number {
  return Number.isInteger(value) && (value as number) % TIME_LOG_LIMITS.step === 0
}

export function timeLogEntryOf(data: HasExt, day: DayKey, taskId: string): TimeLogEntry | null {
  return readTimeLogEntry(extRecord(data, timeLogNamespaceOf(day), timeLogKey(day, taskId)))
}

/** Minutes from a to b, going round the clock. */
export function minutesBetween(a: number, b: number): number {
  return (((b - a) % DAY_MINUTES) + DAY_MINUTES) % DAY_MINUTES
}

export function timeLogLength({ s, e }: TimeLogEntry): number {
  return e > s ? e - s : e + DAY_MINUTES - s
}

/** The stored cell that holds a minute of the day: 06:00 is cell 0. */
export function slotOfMinute(minute: number): number {
  return ((Math.floor(minute / 10) % SLOT_COUNT) - 36 + SLOT_COUNT) % SLOT_COUNT
}

/** The stored cells that the entry covers, going on from 05:50 to 06:00. */
export function slotsOfTimeLog(entry: TimeLogEntry): number[] {
  const first = slotOfMinute(entry.s)
  return Array.from({ length: timeLogLength(entry) / 10 }, (_, i) => (first + i) % SLOT_COUNT)
}

/**
 * "9:00–10:30". The end of a range longer than half a day gets a leading zero where its hour could be read as one of the
 * afternoon, so that the text reads back as the same range.
 */
export function timeRangeText(entry: TimeLogEntry): string {
  const end = clockText(entry.e)
  const hour = Math.floor((entry.e % DAY_MINUTES) / 60)
  const ambiguous = timeLogLength(entry) > 720 && hour >= 1 && hour <= 11
  return `${clockText(entry.s)}–${ambiguous ? end.padStart(5, '0') : end}`
}

/** "9:00 › 10:30 · 1h 30m", shown while painting. */
export function timeStripRangeText(start: number, end: number): string {
  const length = minutesBetween(start, end) || DAY_MINUTES
  const hours = Math.floor(length / 60)
  const minutes = length % 60
  const size = [hours ? `${hours}h` : '', minutes ? `${minutes}m` : ''].filter(Boolean).join(' ')
  return `${clockText(start)} › ${clockText(end || DAY_MINUTES)} · ${size}`
}

function clockText(minute: number): string {
  return `${Math.floor(minute / 60)}:${pad2(minute % 60)}`
}

/** An hour from the end of the task before, else from now, else from 9:00. */
export function defaultTimeRange(previousEnd: number | null, currentMinute: number | null): TimeLogEntry {
  const s = previousEnd !== null ? previousEnd % DAY_MINUTES : currentMinute !== null ? roundDown(currentMinute) : 540
  return { s, e: Math.min(s + 60, DAY_MINUTES) }
}

function roundDown(minute: number): number {
  return Math.floor(minute / TIME_LOG_LIMITS.step) * TIME_LOG_LIMITS.step
}

export function timeLogMemo(data: HasExt, day: DayKey): string {
  const memo = extRecord(data, timeLogNamespaceOf(day), day)?.memo
  return typeof memo === 'string' ? memo : ''
}

export function cutTimeLogMemo(text: string): string {
  return cutCharacters(text.split('\n').slice(0, TIME_LOG_LIMITS.memoLines).join('\n'), TIME_LOG_LIMITS.memoChars)
}

export function setTimeLogMemo(data: PlannerDraft, day: DayKey, text: string): void {
  const ns = timeLogNamespaceOf(day)
  const memo = cutAfter(timeLogMemo(data, day), text, cutTimeLogMemo)
  if (memo.trim()) extSet(data, ns, day, { ...extRecord(data, ns, day), memo })
  else extRemove(data, ns, day)
}

/** A memo, or a time of one of the day's tasks. */
export function hasTimeLog(day: Day | undefined, data: HasExt, key: DayKey): boolean {
  return timeLogMemo(data, key).trim() !== '' || hasTimes(day, data, key)
}

export function hasTimes(day: Day | undefined, data: HasExt, key: DayKey): boolean {
  return !!day?.tasks.some((task) => timeLogEntryOf(data, key, task.id))
}

/** No task has this id. */
const handKey = (day: DayKey) => timeLogKey(day, 'hand')

/**
 * The cells that a person painted in the very pen in which the time of a task paints them: by their colour alone they would be the log's.
 * What earlier versions painted is not noted.
 */
export function handPaintedSlots(data: HasExt, day: DayKey): readonly number[] {
  const slots = extRecord(data, timeLogNamespaceOf(day), handKey(day))?.slots
  return Array.isArray(slots) ? slots.filter(Number.isInteger) : []
}

export function setHandPaintedSlots(data: PlannerDraft, day: DayKey, slots: readonly number[]): void {
  if (sameItems(slots, handPaintedSlots(data, day))) return
  if (slots.length) extSet(data, timeLogNamespaceOf(day), handKey(day), { slots })
  else extRemove(data, timeLogNamespaceOf(day), handKey(day))
}

/** Drops the times of tasks that are no longer on the day. */
export function cleanTimeLog(data: PlannerDraft, day: DayKey): void {
  const ns = timeLogNamespaceOf(day)
  const tasks = Object.hasOwn(data.days, day) ? data.days[day]!.tasks : []
  const kept = new Set([handKey(day), ...tasks.map((task) => timeLogKey(day, task.id))])
  for (const id of Object.keys(extNamespace(data, ns)))
    if (id.startsWith(`${day}/`) && !kept.has(id)) extRemove(data, ns, id)
}
