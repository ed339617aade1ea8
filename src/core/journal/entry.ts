// One step of page work as it is kept for later: the records that it changed, as they were before and after it.

import { deepCopy, type PlainRecord } from '../base/json.ts'
import { sameJson } from '../base/same.ts'
import { insertKindChoice } from '../inserts/kinds.ts'
import { INSERT_NS_RE, TASK_ITEM } from '../inserts/pages.ts'
import { writtenBeside } from '../edits/redate.ts'
import { recordsOnPage } from '../inserts/things.ts'
import { editedKeys } from '../base/tables.ts'
import { dayRecordOf } from '../page-plan/written-days.ts'
import { dayText, encodeDay } from '../records/day.ts'
import { extNamespace, extRecord } from '../records/ext-bag.ts'
import type { Day, DayKey, ExtRecord, IsoTime, PlannerData } from '../records/types.ts'

export const JOURNAL_OPS = ['redate', 'skip', 'restore', 'swap', 'delete'] as const
export type JournalOp = (typeof JOURNAL_OPS)[number]
export type EntryState = 'done' | 'undone'

/** Null where there was no such record. Days are in their file form. */
export interface JournalSlice {
  readonly days: Readonly<Record<DayKey, PlainRecord | null>>
  readonly ext: Readonly<Record<string, Readonly<Record<string, ExtRecord | null>>>>
}

export interface RedateJournalEntry {
  readonly id: string
  /** One of a later version is kept, and never offered. */
  readonly op: string
  readonly from: DayKey
  /** Of a skip the day that the view went on to. */
  readonly to: DayKey
  readonly at: IsoTime
  readonly state: EntryState
  readonly before: JournalSlice
  readonly after: JournalSlice
  /** The ids of what hung on inserted pages that moved: all else came there later. */
  readonly things?: readonly string[]
  /** Of an empty page that was moved onto a written day: what stands there was written before. */
  readonly met?: true
  /** Which of the journal's further files holds it, as it is large. */
  readonly file?: number
}

export interface PageWork {
  readonly op: JournalOp
  readonly from: DayKey
  readonly to: DayKey
}

export type RecordPlace = readonly [ns: string, id: string]

export interface BookChanges {
  readonly days: readonly DayKey[]
  readonly ext: readonly RecordPlace[]
}

export const isJournalOp = (op: string): op is JournalOp => (JOURNAL_OPS as readonly string[]).includes(op)

export const sameDay = (one: Day | undefined, other: Day | undefined): boolean =>
  one === other || (one !== undefined && other !== undefined && dayText(one) === dayText(other))

export function diffBookData(before: PlannerData, after: PlannerData): BookChanges {
  const days = editedKeys(before.days, after.days).filter(
    (day) => !sameDay(dayRecordOf(before, day), dayRecordOf(after, day)),
  )
  const ext = editedKeys(before.ext, after.ext)
    .sort()
    .flatMap((ns) =>
      editedKeys(extNamespace(before, ns), extNamespace(after, ns))
        .sort()
        .filter((id) => !sameJson(extRecord(before, ns, id), extRecord(after, ns, id)))
        .map((id): RecordPlace => [ns, id]),
    )
  return { days: days.sort(), ext }
}

export const hasChanges = ({ days, ext }: BookChanges): boolean => days.length + ext.length > 0

/** Null for a step that changed nothing. */
export function makeEntry(
  { op, from, to }: PageWork,
  before: PlannerData,
  after: PlannerData,
  id: string,
  at: IsoTime,
): RedateJournalEntry | null {
  const changes = diffBookData(before, after)
  if (!hasChanges(changes)) return null
  const sides = { before: sliceOf(before, changes), after: sliceOf(after, changes) }
  const thingsOn = (page: string) => recordsOnPage(before, page).map((thing) => thing.id)
  const moved = op === 'redate' && {
    ...(writtenBeside(before, from, to) && { met: true as const }),
    things: changes.ext.flatMap(([ns, page]) => (INSERT_NS_RE.test(ns) ? thingsOn(page) : [])),
  }
  return { id, op, from, to, at, state: 'done', ...sides, ...moved }
}

/** What a slice names, in order. */
export function placesOfSlice({ days, ext }: JournalSlice): BookChanges {
  return {
    days: Object.keys(days).sort(),
    ext: Object.keys(ext)
      .sort()
      .flatMap((ns) =>
        Object.keys(ext[ns]!)
          .sort()
          .map((id): RecordPlace => [ns, id]),
      ),
  }
}

/** The page type that a swap gave to its day. */
export function entryFaceChoice({ after, from }: RedateJournalEntry): string {
  const rule = Object.values(after.ext.layout ?? {}).find(
    (record) => record?.swap === true && record.from === from && record.on !== false && typeof record.k === 'string',
  )
  return rule ? insertKindChoice(rule.k as string, rule.look) : 'daily'
}

/** The inserted page that a deletion took. */
export function deletedPage({ before }: RedateJournalEntry): { readonly id: string; readonly item: ExtRecord } | null {
  const pages = Object.entries(before.ext).flatMap(([ns, records]) =>
    INSERT_NS_RE.test(ns) ? Object.entries(records).map(([id, item]) => ({ id, item })) : [],
  )
  return pages.find((page): page is { id: string; item: ExtRecord } => !!page.item && page.item.k !== TASK_ITEM) ?? null
}

function sliceOf(data: PlannerData, changes: BookChanges): JournalSlice {
  const days: Record<DayKey, PlainRecord | null> = {}
  for (const day of changes.days) {
    const record = dayRecordOf(data, day)
    days[day] = record ? deepCopy(encodeDay(record)) : null
  }
  const ext = new Map<string, Record<string, ExtRecord | null>>()
  for (const [ns, id] of changes.ext) {
    if (!ext.has(ns)) ext.set(ns, {})
    ext.get(ns)![id] = deepCopy(extRecord(data, ns, id))
  }
  return { days, ext: Object.fromEntries(ext) }
}
