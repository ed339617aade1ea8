// Undoing or redoing a step of page work long after it, as a merge in which all that was written since stays.

import { deepCopy, isRecord } from '../base/json.ts'
import { produce } from '../base/produce.ts'
import { sameJson } from '../base/same.ts'
import { photoImageNamespace } from '../inserts/photos.ts'
import { storedDayLinks } from '../links/day-links.ts'
import { mergeSnapshots } from '../merge/moves.ts'
import { dayRecordOf } from '../page-plan/written-days.ts'
import { decodeDay, EMPTY_SLOT, emptyDay } from '../records/day.ts'
import { extEntries, extRecord, extRemove, extSet, KEEP_ID } from '../records/ext-bag.ts'
import type { Day, DayDraft, DayKey, ExtRecord, PlannerData, PlannerDraft } from '../records/types.ts'
import { timeLogKey, timeLogMemo, timeLogNamespaceOf } from '../time-log/time-log.ts'
import {
  diffBookData,
  hasChanges,
  type JournalSlice,
  placesOfSlice,
  type RecordPlace,
  type RedateJournalEntry,
  sameDay,
} from './entry.ts'

export type AppliedEntry =
  /** `kept`: something was written since, and stays. */
  | { readonly outcome: 'changed'; readonly data: PlannerData; readonly kept: boolean }
  /** "occupied": the page would come to lie over what its day has got since. */
  | { readonly outcome: 'already' | 'occupied' }

export function applyEntry(data: PlannerData, entry: RedateJournalEntry, undo: boolean): AppliedEntry {
  const [target, source] = undo ? [entry.before, entry.after] : [entry.after, entry.before]
  const [left, reached] = undo ? [entry.to, entry.from] : [entry.from, entry.to]
  const mine = withSlice(data, target)
  const base = withSlice(data, source)
  const moves = entry.op === 'redate'
  if (moves && wouldOverwrite(mine, base, data, reached)) return { outcome: 'occupied' }

  const places = placesOfSlice(target)
  let result = mergeSnapshots(mine, withoutEditedLeftovers(mine, base, data, places.days), data)
  if (moves) result = withTimesFollowing(result, data, left, reached)
  const held = withHolders(result, data, places.ext)
  if (!hasChanges(diffBookData(data, held))) return { outcome: 'already' }
  return { outcome: 'changed', data: held, kept: held !== result || hasChanges(diffBookData(base, data)) }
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

/** A day has one place for each of these, so the merge could keep only one of two. */
function wouldOverwrite(mine: PlannerData, base: PlannerData, now: PlannerData, day: DayKey): boolean {
  const [brought, then, present] = [mine, base, now].map((data) => {
    const { comment, slots, memos, memoTags } = dayRecordOf(data, day) ?? emptyDay()
    const links = (storedDayLinks(data, day) ?? []).map(({ u }) => u).join('\n')
    const cells = slots.map((pen) => (pen === EMPTY_SLOT ? '' : String(pen)))
    return [comment, links, timeLogMemo(data, day), ...cells, ...memos.flatMap((memo, at) => [memo, memoTags[at]])]
  })
  return brought!.some((own, at) => own && present![at] && present![at] !== own && present![at] !== then![at])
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
