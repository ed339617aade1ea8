// One day of a planner: its empty form, its file form, and whether anything stands on it.

import { canonicalJson, isRecord, type PlainRecord } from '../base/json.ts'
import { remembered, type Draft } from '../base/produce.ts'
import {
  DecodeError,
  isFlag,
  isText,
  isWhole,
  readAt,
  readFlag,
  readFree,
  readId,
  readList,
  readOptional,
  readRecord,
  readText,
  readTexts,
  readWhole,
  tidyId,
} from './reading.ts'
import type { DDay, Day, DayNote, Mark, Task, TaskFit } from './types.ts'

/** Ten minutes each, from 06:00 to 06:00. */
export const SLOT_COUNT = 144
export const EMPTY_SLOT = -1
export const MEMO_COUNT = 3

export function emptyDay(): Draft<Day> {
  return {
    tasks: [],
    slots: Array.from({ length: SLOT_COUNT }, () => EMPTY_SLOT),
    comment: '',
    memoTags: ['', '', ''],
    memos: ['', '', ''],
    notes: [],
    ddays: [],
    dayOff: false,
  }
}

/** Tasks, painted cells, texts, a colour or notes; D-days and the day-off stamp do not count. */
export function dayHasRecord(day: Day): boolean {
  return day.tasks.length > 0 || dayHasMoreThanTasks(day)
}

export function dayHasMoreThanTasks(day: Day): boolean {
  return (
    day.comment !== '' ||
    day.theme !== undefined ||
    day.notes.length > 0 ||
    day.memos.some((memo) => memo !== '') ||
    day.memoTags.some((tag) => tag !== '') ||
    day.slots.some((slot) => slot >= 0)
  )
}

export function dayIsEmpty(day: Day): boolean {
  return !dayHasRecord(day) && day.ddays.length === 0 && !day.dayOff
}

const fits: readonly unknown[] = ['wrap', 'shrink', 'auto'] satisfies TaskFit[]

const optionalOfTask = new Map<string, (value: unknown) => boolean>([
  ['cat', isWhole],
  ['carriedFrom', isText],
  ['row', isWhole],
  ['st', isText],
  ['sm', isWhole],
  ['sv', isWhole],
  ['sx', isFlag],
  ['fit', (value) => fits.includes(value)],
  ['pr', isWhole],
  ['cx', isFlag],
  ['rm', isText],
  ['dt', isText],
  ['cl', isText],
])
const taskFields = ['id', 'text', 'mark', ...optionalOfTask.keys()]

const isMark = (value: unknown): value is Mark =>
  value === 0 || value === 1 || value === 2 || value === 3 || value === 4
/** Most ids are seen to be tidy without writing them anew. */
const isTidy = (value: unknown) => isText(value) && (!/[a-f]/.test(value) || tidyId(value) === value)

const membersOfTask = new Map<string, (value: unknown) => boolean>([
  ...optionalOfTask,
  ['id', (value) => value !== '' && isTidy(value)],
  ['text', isText],
  ['mark', isMark],
  ['carriedFrom', isTidy],
])

/** With nothing to mend or to leave out. Nearly all are: they stay as they are, for copying those of ten years takes its time. */
function isWholeTask(record: object): record is Task {
  for (const name in record) if (!membersOfTask.get(name)?.((record as PlainRecord)[name])) return false
  return 'id' in record && 'text' in record && 'mark' in record
}

function decodeTask(value: unknown): Task {
  const record = readRecord(value)
  if (isWholeTask(record)) return record
  const task: Draft<Task> = { id: readId(record), text: readText(record, 'text'), mark: readMark(record) }
  readOptional(record, optionalOfTask, task)
  if (task.carriedFrom !== undefined) task.carriedFrom = tidyId(task.carriedFrom)
  return task
}

function readMark(record: PlainRecord): Mark {
  const { mark } = record
  if (mark === undefined) return 0
  if (typeof mark !== 'number') throw new DecodeError('.mark', 'not a number')
  return isMark(mark) ? mark : 0
}

const noteFields = ['id', 'kind', 'start', 'end', 'text', 'mk']

function decodeNote(value: unknown): DayNote {
  const record = readRecord(value)
  const slot = (name: string) => Math.min(Math.max(readWhole(record, name), 0), SLOT_COUNT - 1)
  return {
    id: readId(record),
    kind: record.kind === 'meal' ? 'meal' : 'text',
    start: slot('start'),
    end: slot('end'),
    text: readText(record, 'text'),
    ...(isText(record.mk) ? { mk: record.mk } : {}),
  }
}

const ddayFields = ['id', 'title', 'date', 'source', 'rep', 'att', 'wd']

export const knownMembers = { task: taskFields, note: noteFields, dday: ddayFields }

export function decodeDDay(value: unknown): Draft<DDay> {
  const record = readRecord(value)
  const dday: Draft<DDay> = { id: readId(record), title: readText(record, 'title'), date: readTime(record, 'date') }
  if (isText(record.source) && record.source) dday.source = tidyId(record.source)
  if (record.rep === null || isRecord(record.rep))
    dday.rep = readAt('.rep', () => readFree(record.rep)) as Record<string, unknown> | null
  if (isFlag(record.att)) dday.att = record.att
  if (isFlag(record.wd)) dday.wd = record.wd
  return dday
}

/** A date or a moment as files write it. One that names no day stays too: it must not cost the whole file. */
export function readTime(record: PlainRecord, name: string): string {
  const value = record[name]
  if (typeof value === 'string' && value) return value
  throw new DecodeError(`.${name}`, value === undefined ? 'missing' : 'not a date')
}

/** Fails with a `DecodeError` whose message begins with the path. */
export function decodeDay(value: unknown, path = ''): Day {
  return path ? readAt(path, () => readDay(value)) : readDay(value)
}

function readDay(value: unknown): Day {
  const record = readRecord(value)
  const day: Draft<Day> = {
    tasks: readList(record, 'tasks', decodeTask),
    slots: readSlots(record),
    comment: readText(record, 'comment'),
    memoTags: threeOrMore(readTexts(record, 'memoTags')),
    memos: threeOrMore(readTexts(record, 'memos')),
    notes: readList(record, 'notes', decodeNote),
    ddays: readList(record, 'ddays', decodeDDay),
    dayOff: readFlag(record, 'dayOff'),
  }
  if (isWhole(record.theme)) day.theme = record.theme
  return day
}

function readSlots(record: PlainRecord): number[] {
  const { slots } = record
  if (slots === undefined) return emptyDay().slots
  if (!Array.isArray(slots)) throw new DecodeError('.slots', 'not a list')
  const result: number[] = slots.length > SLOT_COUNT ? slots.slice(0, SLOT_COUNT) : slots
  for (let i = 0; i < result.length; i++)
    if (!isWhole(result[i])) throw new DecodeError(`.slots[${i}]`, 'not a whole number')
  while (result.length < SLOT_COUNT) result.push(EMPTY_SLOT)
  return result
}

const threeOrMore = (texts: string[]) =>
  texts.length < MEMO_COUNT ? Array.from({ length: MEMO_COUNT }, (_, at) => texts[at] ?? '') : texts

/** The file form: known members only; D-days and the day-off stamp only when there are any. */
export function encodeDay(day: Day): PlainRecord {
  return {
    tasks: day.tasks.map((task) => pick(task, taskFields)),
    slots: day.slots.map((slot) => (isWhole(slot) ? slot : EMPTY_SLOT)),
    comment: day.comment,
    memoTags: day.memoTags,
    memos: day.memos,
    notes: day.notes.map((note) => pick(note, noteFields)),
    ...(day.ddays.length ? { ddays: day.ddays.map(encodeDDay) } : {}),
    ...(day.dayOff ? { dayOff: true } : {}),
    ...(day.theme === undefined ? {} : { theme: day.theme }),
  }
}

export function encodeDDay(dday: DDay): PlainRecord {
  return pick(dday, ddayFields)
}

/** The canonical text of a day, kept with the record: after an edit only the changed days are written anew. */
export const dayText = remembered((day: Day) => canonicalJson(encodeDay(day)))

export function pick(record: object, names: readonly string[]): PlainRecord {
  const result: Record<string, unknown> = {}
  for (const name of names) {
    const value = (record as Record<string, unknown>)[name]
    if (value !== undefined) result[name] = value
  }
  return result
}
