// A planner's recent page work, which can be undone after a restart too: its limits, its order, and reading its file.

import { uuidV5 } from '../base/ids.ts'
import { isRecord } from '../base/json.ts'
import { sameJson } from '../base/same.ts'
import { DAY_MS } from '../base/waits.ts'
import { isDayKey } from '../calendar/day-key.ts'
import { decodeDay } from '../records/day.ts'
import { type EntryState, isJournalOp, type JournalSlice, placesOfSlice, type RedateJournalEntry } from './entry.ts'

export interface RedateJournal {
  readonly v: 1
  /** The planner's id in upper case. */
  readonly book: string
  /** The newest first. */
  readonly entries: readonly RedateJournalEntry[]
}

export interface JournalRow {
  readonly entry: RedateJournalEntry
  readonly action: 'undo' | 'redo' | null
  /** Newer steps must be undone first. */
  readonly older: boolean
}

const KEEP_MS = 14 * DAY_MS
const KEEP_COUNT = 20
/** Every step writes the whole journal. What holds photos or much ink is larger, and is written once. */
const MOST_INSIDE = 50_000

export const emptyJournal = (book: string): RedateJournal => ({ v: 1, book: book.toUpperCase(), entries: [] })

/** The names of the files that hold large steps, each a journal of one. */
export const stepFiles = (book: string): readonly string[] =>
  Array.from({ length: KEEP_COUNT }, (_, file) => uuidV5(book, `undo/${file}`))

/** Earlier versions, which know of no further files, keep a step of this kind and never offer it. */
const IN_OWN_FILE = 'file'

/** As the journal's own file has it: a large step is only named there. */
export function withoutLarge(journal: RedateJournal): RedateJournal {
  const nothing = { days: {}, ext: {} }
  const named = ({ id, from, to, at, state, file }: RedateJournalEntry) =>
    ({ id, op: IN_OWN_FILE, from, to, at, state, file, before: nothing, after: nothing }) as RedateJournalEntry
  return { ...journal, entries: journal.entries.map((entry) => (entry.file === undefined ? entry : named(entry))) }
}

/** One flaw costs the whole file: its steps stand on each other. */
export function readJournal(text: string | null, book: string): RedateJournal {
  const empty = emptyJournal(book)
  try {
    const file: unknown = JSON.parse(text ?? 'null')
    if (!isRecord(file) || file.v !== 1 || typeof file.book !== 'string') return empty
    const { entries } = file
    if (file.book.toUpperCase() !== empty.book || !Array.isArray(entries) || !entries.every(checkEntry)) return empty
    return new Set(entries.map(({ id }) => id)).size === entries.length ? { ...empty, entries } : empty
  } catch {
    return empty
  }
}

export function trimJournal(journal: RedateJournal, now: number): RedateJournal {
  const entries = journal.entries.filter(({ at }) => Date.parse(at) >= now - KEEP_MS).slice(0, KEEP_COUNT)
  return entries.length === journal.entries.length ? journal : { ...journal, entries }
}

/** A new step ends the chance to redo those that were undone. What `isNeeded` stays all the same. */
export function addEntry(
  journal: RedateJournal,
  entry: RedateJournalEntry,
  now: number,
  isNeeded: (entry: RedateJournalEntry) => boolean = () => false,
): RedateJournal {
  const others = journal.entries.filter((each) => each.state === 'done' || isNeeded(each)).slice(0, KEEP_COUNT - 1)
  const taken = new Set(others.map(({ file }) => file))
  const free = stepFiles(journal.book).findIndex((_, file) => !taken.has(file))
  const added = JSON.stringify(entry).length > MOST_INSIDE ? { ...entry, file: free } : entry
  return trimJournal({ ...journal, entries: [added, ...others] }, now)
}

export function setEntryState(journal: RedateJournal, id: string, state: EntryState): RedateJournal {
  const at = journal.entries.findIndex((entry) => entry.id === id && entry.state !== state)
  return at < 0 ? journal : { ...journal, entries: journal.entries.with(at, { ...journal.entries[at]!, state }) }
}

export function journalRows({ entries }: RedateJournal): JournalRow[] {
  // A deleted page finds its place again whatever came after it. The other steps stand on each other.
  const others = entries.filter(({ op }) => op !== 'delete')
  const found = others.findIndex(({ state }) => state === 'done')
  const newest = found < 0 ? others.length : found
  return entries.map((entry) => {
    const isDone = entry.state === 'done'
    if (entry.op === 'delete') return { entry, action: isDone ? 'undo' : 'redo', older: false }
    const at = others.indexOf(entry)
    const action = !isJournalOp(entry.op) ? null : at === newest ? 'undo' : at === newest - 1 ? 'redo' : null
    return { entry, action, older: at > newest && isDone }
  })
}

const UTC_TIME = /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d(?:\.\d+)?Z$/

function checkEntry(value: unknown): value is RedateJournalEntry {
  if (!isRecord(value)) return false
  const { id, op, from, to, at, state, before, after, things = [] } = value
  return (
    typeof id === 'string' &&
    id !== '' &&
    typeof op === 'string' &&
    isDayKey(from) &&
    isDayKey(to) &&
    typeof at === 'string' &&
    UTC_TIME.test(at) &&
    !Number.isNaN(Date.parse(at)) &&
    (state === 'done' || state === 'undone') &&
    Array.isArray(things) &&
    checkSlice(before) &&
    checkSlice(after) &&
    sameJson(placesOfSlice(before), placesOfSlice(after))
  )
}

/** Throws for a day that cannot be read. */
function checkSlice(value: unknown): value is JournalSlice {
  if (!isRecord(value) || !isRecord(value.days) || !isRecord(value.ext)) return false
  return (
    Object.entries(value.days).every(([day, record]) => isDayKey(day) && (record === null || decodeDay(record))) &&
    Object.values(value.ext).every(
      (records) => isRecord(records) && Object.values(records).every((record) => record === null || isRecord(record)),
    )
  )
}
