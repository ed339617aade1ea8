// Undoing or redoing a step of page work long after it, as a merge in which all that was written since stays.

import { isUuid, movedTaskId } from '../base/ids.ts'
import { deepCopy, isRecord } from '../base/json.ts'
import { produce } from '../base/produce.ts'
import { sameJson } from '../base/same.ts'
import { hasDDay, MAX_DDAYS } from '../ddays/ddays.ts'
import { editDayRecord, setCommentIn } from '../edits/day.ts'
import { dropStampedDDays, handmadeDDays } from '../edits/dday-stamps.ts'
import { writtenBeside } from '../edits/redate.ts'
import { dropOccurrences, renameTask } from '../edits/repeats.ts'
import { alignFieldKey, cutInsertValue, INSERT_FIELDS, isLedgerRowField, ledgerRowFields } from '../inserts/kinds.ts'
import { INSERT_NS_RE, TASK_ITEM } from '../inserts/pages.ts'
import { photoImageNamespace } from '../inserts/photos.ts'
import { storedDayLinks } from '../links/day-links.ts'
import { mergeSnapshots } from '../merge/moves.ts'
import { isSkipped, isSkippedButWritten } from '../page-plan/hidden-days.ts'
import { dayRecordOf } from '../page-plan/written-days.ts'
import { decodeDay, EMPTY_SLOT, emptyDay } from '../records/day.ts'
import { extEntries, extPatch, extRecord, extRemove, extSet, KEEP_ID } from '../records/ext-bag.ts'
import type { Day, DayDraft, DayKey, ExtRecord, PlannerData, PlannerDraft } from '../records/types.ts'
import { madeNamespaceOf } from '../repeats/repeating-tasks.ts'
import { cutTimeLogMemo, TIME_LOG_NS_RE, timeLogKey, timeLogMemo, timeLogNamespaceOf } from '../time-log/time-log.ts'
import {
  type BookChanges,
  diffBookData,
  hasChanges,
  type JournalSlice,
  placesOfSlice,
  type RecordPlace,
  type RedateJournalEntry,
  sameDay,
} from './entry.ts'
import { leaveWrittenSince, meetsItsLike } from './written-since.ts'

export type AppliedEntry =
  /** `kept`: something that was written since stays where it is. */
  | { readonly outcome: 'changed'; readonly data: PlannerData; readonly kept: boolean }
  /**
   * "occupied": something would come to lie over what was put in its place since. "changedMeanwhile": all that the step would take was
   * worked on since, and stays.
   */
  | { readonly outcome: 'already' | 'occupied' | 'changedMeanwhile' }

export function applyEntry(current: PlannerData, entry: RedateJournalEntry, undo: boolean): AppliedEntry {
  const [target, source] = undo ? [entry.before, entry.after] : [entry.after, entry.before]
  const [left, reached] = undo ? [entry.to, entry.from] : [entry.from, entry.to]
  const moves = entry.op === 'redate'
  const mine = withSlice(current, target)
  const [data, base] = [current, withBlankRecords(mine, withSlice(current, source), current, target)].map((side) =>
    moves ? withTaskIdsOf(mine, side, left, reached) : side,
  ) as [PlannerData, PlannerData]
  const places = placesOfSlice(target)
  const sides: Sides = [mine, base, data]
  const joints = joinedInPlace(sides, places)
  const page = { left, reached, entry, mine, base, now: data, places: places.ext }
  const isTaken = (moves ? [reached] : places.days).some((day) => wouldOverwrite(sides, day, moves))
  if (isTaken || (moves && meetsItsLike(page)) || joints.some(({ fits }) => !fits)) return { outcome: 'occupied' }

  let result = mergeSnapshots(mine, withoutEditedLeftovers(mine, base, data, places.days), data)
  if (moves) result = withTimesFollowing(result, data, left, reached)
  result = produce(result, (draft) => {
    for (const { write } of joints) write(draft)
    if (moves) leaveWrittenSince(draft, page)
  })
  const held = withHolders(result, data, places.ext)
  if (!hasChanges(diffBookData(data, held)))
    return { outcome: hasChanges(diffBookData(data, mine)) ? 'changedMeanwhile' : 'already' }
  const kept = moves
    ? !(undo && entry.met) && writtenBeside(held, reached, left)
    : held !== result ||
      isWrittenSince(base, data) ||
      (isSkippedButWritten(held, entry.from) && !isSkipped(data, entry.from))
  return { outcome: 'changed', data: held, kept }
}

/** Whether a deleted page that is said to be back is not, or not with all its words: then they stand nowhere else. */
export const holdsLostWords = (now: PlannerData, entry: RedateJournalEntry): boolean =>
  entry.op === 'delete' && ['changed', 'occupied'].includes(applyEntry(now, entry, true).outcome)

/** What opening a day writes there by itself, its repeats and saved D-days, is no writing. */
function isWrittenSince(base: PlannerData, now: PlannerData): boolean {
  const { days, ext } = diffBookData(base, now)
  if (ext.some(([ns, id]) => ns !== madeNamespaceOf(id.slice(-10)))) return true
  const [then, present] = [base, now].map((data) =>
    produce(data, (draft) => {
      for (const day of days) {
        dropOccurrences(draft, day)
        dropStampedDDays(draft, day)
      }
    }),
  )
  return days.some((day) => !sameDay(dayRecordOf(then!, day) ?? emptyDay(), dayRecordOf(present!, day) ?? emptyDay()))
}

/** Makes the working copy of `before` hold what `after` holds. */
export function writeChanges(draft: PlannerDraft, before: PlannerData, after: PlannerData): void {
  const { days, ext } = diffBookData(before, after)
  for (const day of days) setDay(draft, day, dayRecordOf(after, day))
  for (const [ns, id] of ext) setRecord(draft, ns, id, extRecord(after, ns, id))
}

function setDay(draft: PlannerDraft, day: DayKey, record: Day | undefined): void {
  if (record) draft.days[day] = deepCopy(record) as DayDraft
  else delete draft.days[day]
}

function setRecord(draft: PlannerDraft, ns: string, id: string, record: ExtRecord | null): void {
  if (record) extSet(draft, ns, id, deepCopy(record))
  else extRemove(draft, ns, id)
}

/** Records that hold the same already stay the very same, which is how the merge knows them. */
function withSlice(data: PlannerData, slice: JournalSlice): PlannerData {
  const { days, ext } = placesOfSlice(slice)
  return produce(data, (draft) => {
    for (const day of days) {
      const stored = slice.days[day]
      const record = stored ? decodeDay(deepCopy(stored)) : undefined
      if (!sameDay(record, dayRecordOf(data, day))) setDay(draft, day, record)
    }
    for (const [ns, id] of ext) {
      const record = slice.ext[ns]![id] ?? null
      if (!sameJson(record, extRecord(data, ns, id))) setRecord(draft, ns, id, record)
    }
  })
}

/**
 * A page that was deleted and got a line is stored again, and stays so when that line is cleared. Such a record alone is no writing: it counts as
 * known before, so that only the words in it stand against what comes or goes.
 */
function withBlankRecords(mine: PlannerData, base: PlannerData, now: PlannerData, slice: JournalSlice): PlannerData {
  return produce(base, (draft) => {
    for (const [ns, id] of placesOfSlice(slice).ext) {
      const [own, then, present] = [mine, base, now].map((data) => extRecord(data, ns, id))
      const blank = present && !own !== !then && !sameJson(then, present) && blankRecord(ns, present, !then)
      if (blank) setRecord(draft, ns, id, blank)
    }
  })
}

/** What is left of a page, or of a day's links, when all that was written there is cleared. */
function blankRecord(ns: string, record: ExtRecord, isNew: boolean): ExtRecord | null {
  // Links that go with their day and were deleted there stay deleted.
  if (ns === 'links') return isNew ? { ...record, links: [] } : null
  if (!INSERT_NS_RE.test(ns) || record.k === TASK_ITEM) return null
  const words = new Set([...INSERT_FIELDS, ...INSERT_FIELDS.map(alignFieldKey), 'ns'])
  return Object.fromEntries(Object.entries(record).filter(([name]) => !words.has(name)))
}

/** A repeated task gets another id when its page moves: it is known by the one to which the step leads. */
function withTaskIdsOf(mine: PlannerData, side: PlannerData, left: DayKey, reached: DayKey): PlannerData {
  const idsOn = (data: PlannerData, day: DayKey) =>
    (dayRecordOf(data, day)?.tasks ?? []).map(({ id }) => id).filter(isUuid)
  const ids = idsOn(mine, reached)
  const renamed = idsOn(side, left).flatMap((id) => {
    const known = ids.find((own) => own === movedTaskId(id, reached) || id === movedTaskId(own, left))
    return known ? [[id, known] as const] : []
  })
  return produce(side, (draft) => {
    for (const [id, known] of renamed) renameTask(draft, left, id, known)
  })
}

/** What comes to the planner, what that is compared with, and what stands there now. */
type Sides = readonly [mine: PlannerData, base: PlannerData, now: PlannerData]

/** Something comes back to a place that has got something else since. */
const meetsOther = ([own, then, present]: readonly unknown[]): boolean =>
  !!own && own !== then && !!present && present !== own && present !== then

/** A day has one place for each of these, so the merge could keep only one of two. A page moves to no day that has texts of its own. */
function wouldOverwrite(sides: Sides, day: DayKey, moves: boolean): boolean {
  const [brought, then, present] = sides.map((data) => {
    const { comment, slots, memos, memoTags } = dayRecordOf(data, day) ?? emptyDay()
    const texts = moves ? [comment, timeLogMemo(data, day)] : []
    const links = (storedDayLinks(data, day) ?? []).map(({ u }) => u).join('\n')
    const cells = slots.map((pen) => (pen === EMPTY_SLOT ? '' : String(pen)))
    return [...texts, links, ...cells, ...memos.flatMap((memo, at) => [memo, memoTags[at]])]
  })
  return brought!.some((own, at) => meetsOther([own, then![at], present![at]]))
}

type DDays = Day['ddays']

interface Joint {
  readonly fits: boolean
  write(data: PlannerDraft): void
}

/** What comes back to where something else stands by now: both stay, the older one first. */
function joinedInPlace(sides: Sides, { days, ext }: BookChanges): Joint[] {
  const join = (
    read: (data: PlannerData) => unknown,
    write: (data: PlannerDraft, text: string) => void,
    { between = '\n', cut = (text: string) => text } = {},
  ) => {
    const texts = sides.map(read)
    if (!meetsOther(texts)) return []
    const [own, , present] = texts as [string, string, string]
    const text = own.includes(present) ? own : present.includes(own) ? present : own + between + present
    return [{ fits: cut(text) === text, write: (data: PlannerDraft) => write(data, text) }]
  }
  const comments = days.flatMap((day) =>
    join(
      (data) => dayRecordOf(data, day)?.comment,
      (data, text) => setCommentIn(data, day, text),
    ),
  )
  const ddays = days.flatMap((day) => {
    const [own, then, present] = sides.map((data) => dayRecordOf(data, day)?.ddays ?? []) as [DDays, DDays, DDays]
    if (!own.length || sameJson(then, present)) return []
    const both = [...own, ...present.filter((dday) => !hasDDay(own, dday))]
    // As when a page moves: the D-days that write themselves give way.
    const handmade = new Set([sides[0], sides[2]].flatMap((data) => handmadeDDays(data, day)).map(({ id }) => id))
    const staying = both.toSorted((one, other) => +handmade.has(other.id) - +handmade.has(one.id)).slice(0, MAX_DDAYS)
    const write = (data: PlannerDraft) =>
      editDayRecord(data, day, (record) => void (record.ddays = deepCopy(staying) as DayDraft['ddays']))
    return [{ fits: both.filter(({ id }) => handmade.has(id)).length <= MAX_DDAYS, write }]
  })
  const fields = ext.flatMap(([ns, id]) => {
    const kind = String(extRecord(sides[2], ns, id)?.k)
    const names = INSERT_NS_RE.test(ns) ? INSERT_FIELDS : TIME_LOG_NS_RE.test(ns) ? ['memo'] : []
    return names.flatMap((name) => {
      if (name === 'wx' || name === 'mood') return []
      const cut = (text: string) => {
        if (name === 'memo') return cutTimeLogMemo(text)
        // No amount stands beside another one, nor beside another item.
        return isLedgerRowField(name) ? '' : cutInsertValue(name, text, kind)
      }
      const together = isLedgerRowField(name) ? ledgerRowFields(Number(name.slice(2))) : [name]
      return join(
        (data) => together.flatMap((field) => extRecord(data, ns, id)?.[field] || []).join('\n'),
        (data, text) => extPatch(data, ns, id, { [name]: text }),
        { between: /^(?:text|cue|sum|memo|d\d)$/.test(name) ? '\n' : ' ', cut },
      )
    })
  })
  return [...comments, ...ddays, ...fields]
}

/** A task or note that the step would erase stays once it was worked on: missing in the base, it counts as new. */
function withoutEditedLeftovers(mine: PlannerData, base: PlannerData, now: PlannerData, days: readonly DayKey[]) {
  const itemsOn = (data: PlannerData, day: DayKey) => {
    const record = dayRecordOf(data, day)
    return record ? [...record.tasks, ...record.notes] : []
  }
  const staying = new Set(days.flatMap((day) => itemsOn(mine, day).map(({ id }) => id)))
  const table = { ...base.days }
  for (const day of days) {
    const record = dayRecordOf(base, day)
    if (!record || record === dayRecordOf(now, day)) continue
    const present = new Map(itemsOn(now, day).map((item) => [item.id, item]))
    const counts = (item: { readonly id: string }) =>
      staying.has(item.id) ||
      !present.has(item.id) ||
      sameJson({ ...item, row: 0 }, { ...present.get(item.id), row: 0 })
    table[day] = { ...record, tasks: record.tasks.filter(counts), notes: record.notes.filter(counts) }
  }
  return { ...base, days: table }
}

/** Times are kept by day and task, so those that were set or changed since would stay behind. */
function withTimesFollowing(result: PlannerData, now: PlannerData, left: DayKey, reached: DayKey): PlannerData {
  const were = new Set(dayRecordOf(now, left)?.tasks.map(({ id }) => id))
  return produce(result, (draft) => {
    for (const { id } of dayRecordOf(result, reached)?.tasks ?? []) {
      if (!were.has(id)) continue
      const time = extRecord(now, timeLogNamespaceOf(left), timeLogKey(left, id))
      setRecord(draft, timeLogNamespaceOf(reached), timeLogKey(reached, id), time)
      extRemove(draft, timeLogNamespaceOf(left), timeLogKey(left, id))
    }
  })
}

/** Brings back the pages, pads and pictures without which records that stay would never be seen again. */
function withHolders(result: PlannerData, now: PlannerData, places: readonly RecordPlace[]): PlannerData {
  const gone = new Map<string, RecordPlace>()
  for (const [ns, id] of places)
    if (id !== KEEP_ID && extRecord(now, ns, id) && !extRecord(result, ns, id)) gone.set(holderName(ns, id), [ns, id])
  if (!gone.size) return result
  const staying = Object.keys(result.ext).flatMap((ns) => extEntries(result, ns).map(([, record]) => record))
  return produce(result, (draft) => {
    // The list grows on the way: ink holds its pad, and that pad its page.
    for (const record of staying)
      for (const name of holdersOf(record)) {
        const place = gone.get(name)
        if (!place) continue
        gone.delete(name)
        const holder = extRecord(now, ...place)!
        setRecord(draft, ...place, holder)
        staying.push(holder)
      }
  })
}

const holderName = (ns: string, id: string): string =>
  ns.startsWith('ins-') ? `i:${id}` : ns.startsWith('pad-') ? `p:${id}` : ns

function holdersOf({ loc, in: page, img }: ExtRecord): string[] {
  return [
    isRecord(loc) && loc.at,
    typeof page === 'string' && `i:${page}`,
    typeof img === 'string' && photoImageNamespace(img),
  ].filter((name) => typeof name === 'string')
}
