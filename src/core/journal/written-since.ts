// A page that goes back to its old day leaves on the new one what was written there since, whatever it was written on.

import { isUuid, uuidV5 } from '../base/ids.ts'
import { isRecord } from '../base/json.ts'
import { sameJson } from '../base/same.ts'
import { sameWords, sharedEnds } from '../base/text-changes.ts'
import { editDayRecord } from '../edits/day.ts'
import { ensureKeepRecord, inkNamespaceOf } from '../inserts/attachments.ts'
import { alignFieldKey, INSERT_FIELDS, isLedgerRowField, ledgerRowFields } from '../inserts/kinds.ts'
import {
  findInsertPage,
  INSERT_NS_RE,
  insertPagesAt,
  insertPageWritten,
  promisedPageId,
  TASK_ITEM,
} from '../inserts/pages.ts'
import { recordsOnPage } from '../inserts/things.ts'
import { moveLocTo, type PadLoc } from '../pads/records.ts'
import { dayRecordOf } from '../page-plan/written-days.ts'
import { type ExtEntry, extPatch, extRecord, extRemove, extSet } from '../records/ext-bag.ts'
import type { DayKey, ExtRecord, PageKey, PlannerData, PlannerDraft } from '../records/types.ts'
import { timeLogNamespaceOf } from '../time-log/time-log.ts'
import type { RecordPlace, RedateJournalEntry } from './entry.ts'

export interface PageReturn {
  /** Where the page lies by now, and where it goes. */
  readonly left: DayKey
  readonly reached: DayKey
  readonly entry: RedateJournalEntry
  /** Its records as they go, as they came, and as they are now. */
  readonly mine: PlannerData
  readonly base: PlannerData
  readonly now: PlannerData
  readonly places: readonly RecordPlace[]
}

export function leaveWrittenSince(draft: PlannerDraft, back: PageReturn): void {
  partComment(draft, back)
  partEntry(draft, back, timeLogNamespaceOf, partWriting)
  partEntry(draft, back, () => 'links', partLinks)
  for (const [ns, id] of back.places) {
    const [mine, then, now] = [back.mine, back.base, back.now].map((data) => extRecord(data, ns, id))
    if (!mine || !then || !now) continue
    if (INSERT_NS_RE.test(ns) && now.k !== TASK_ITEM && mine.at !== then.at && now.at === then.at)
      partPage(draft, back, [ns, id], then, now)
    const [to, from, at] = [mine, then, now].map(({ loc }) => (isRecord(loc) ? loc.at : undefined))
    if (to !== from && at === from) extPatch(draft, ns, id, { loc: moveLocTo(now.loc as PadLoc, to as PageKey) })
  }
}

/** Whether a page would come to lie beside the one that was written there in its stead. */
export function meetsItsLike({ mine, base, now, places }: Pick<PageReturn, 'mine' | 'base' | 'now' | 'places'>) {
  return places.some(([ns, id]) => {
    const page = INSERT_NS_RE.test(ns) ? extRecord(mine, ns, id) : null
    if (!page?.r || page.at === extRecord(base, ns, id)?.at) return false
    return insertPagesAt(now, page.at as PageKey).some(
      (other) => other.id !== id && other.item.r === page.r && insertPageWritten(now, other.id),
    )
  })
}

type Parts = readonly [goes: ExtRecord, stays: ExtRecord]

/** Half of it stands there still. */
function isReworded(line: string, now: string): boolean {
  const [start, end] = sharedEnds([...line], [...now])
  return (start + end) * 2 >= [...line].length && line.trim() !== ''
}

/** Like a task, a line stays the same one when somebody goes on with it or corrects it. */
function asWordedNow(old: readonly string[], lines: readonly string[]): string[] {
  const since = lines.filter((line) => !old.includes(line))
  return old.map((line) => {
    const at = lines.includes(line) ? -1 : since.findIndex((now) => isReworded(line, now))
    return at < 0 ? line : since.splice(at, 1)[0]!
  })
}

/** Lines that stood there already go. New ones and those in place of others stay, and whoever deleted one finds it nowhere. */
function partText(then: string, now: string): [goes: string, stays: string] {
  const lines = now.split('\n')
  const old = asWordedNow(then.split('\n'), lines)
  const [goes, stays]: [string[], string[]] = [[], []]
  let [from, next] = [0, 0]
  for (const [at, place] of [...sameWords(old, lines), [old.length, lines.length] as const]) {
    const since = lines.slice(next, place)
    const isWritten = since.some((line) => line.trim())
    if (isWritten) stays.push(...since)
    goes.push(...(isWritten ? old.slice(from, at) : since), ...old.slice(at, at + 1))
    ;[from, next] = [at + 1, place + 1]
  }
  return [goes.join('\n'), stays.join('\n').replace(/^\n+|\n+$/g, '')]
}

function partValue(then: unknown, now: unknown): [goes: unknown, stays: unknown] {
  if (now === undefined || sameJson(then, now)) return [now, undefined]
  if (typeof then !== 'string' || typeof now !== 'string') return [then, now]
  const [goes, stays] = partText(then, now)
  return [goes || undefined, stays || undefined]
}

/** A line of a ledger is one thing, like a task: it goes as it is now when any of it stood there before. */
function partWriting(then: ExtRecord, now: ExtRecord): Parts {
  const [goes, stays]: [Record<string, unknown>, Record<string, unknown>] = [{ ...now }, {}]
  for (const name of [...INSERT_FIELDS, 'ns', 'memo']) {
    const row = isLedgerRowField(name) ? ledgerRowFields(Number(name.slice(2))) : []
    if (row.some((field) => then[field] !== undefined)) continue
    const align = alignFieldKey(name)
    ;[goes[name], stays[name]] = partValue(then[name], now[name])
    if (stays[name] !== undefined) stays[align] = now[align]
    if (goes[name] === undefined) goes[align] = undefined
  }
  return [goes, stays]
}

function partLinks(then: ExtRecord, now: ExtRecord): Parts {
  const [old, links] = [then.links, now.links].map((list) => (Array.isArray(list) ? list.filter(isRecord) : []))
  const stood = ({ u }: ExtRecord) => old!.some((link) => link.u === u)
  const stays = links!.filter((link) => !stood(link))
  return [{ ...now, links: links!.filter(stood) }, stays.length ? { ...now, links: stays } : {}]
}

function partComment(draft: PlannerDraft, { left, reached, base, now }: PageReturn): void {
  const [before, present] = [base, now].map((data) => dayRecordOf(data, left)?.comment ?? '')
  if (!before || !present || before === present) return
  const [goes, stays] = partText(before, present)
  editDayRecord(draft, reached, (day) => void (day.comment = goes))
  editDayRecord(draft, left, (day) => void (day.comment = stays))
}

/** Of what has one record for each day. */
function partEntry(
  draft: PlannerDraft,
  { left, reached, base, now }: PageReturn,
  namespaceOf: (day: DayKey) => string,
  part: (then: ExtRecord, now: ExtRecord) => Parts,
): void {
  const [before, present] = [base, now].map((data) => extRecord(data, namespaceOf(left), left))
  if (!before || !present || sameJson(before, present)) return
  const [goes, stays] = part(before, present)
  extSet(draft, namespaceOf(reached), reached, written(goes))
  if (Object.keys(written(stays)).length) extSet(draft, namespaceOf(left), left, written(stays))
  else extRemove(draft, namespaceOf(left), left)
}

const written = (record: ExtRecord): ExtRecord =>
  Object.fromEntries(Object.entries(record).filter(([, value]) => value !== undefined))

/** What stays gets a page of its own, the one that the day would have had. */
function partPage(draft: PlannerDraft, back: PageReturn, [ns, id]: RecordPlace, then: ExtRecord, now: ExtRecord): void {
  const { entry, now: data } = back
  const [goes, stays] = partWriting(then, now)
  // An entry of an earlier version does not know what hung there.
  const things = entry.things ? recordsOnPage(data, id).filter((thing) => !entry.things!.includes(thing.id)) : []
  if (!Object.keys(written(stays)).length && !things.length) return

  const { k, pos, r, swap, look, pp, t } = now
  const promised = promisedPageId(r as string | undefined, then.at as PageKey, pos as string)
  const free = promised && !findInsertPage(data, promised) ? promised : null
  const own = free ?? (isUuid(id) ? uuidV5(id, `since/${entry.id}`) : `${id}-${entry.id}`)
  extPatch(draft, ns, id, { ...goes, at: extRecord(back.mine, ns, id)!.at })
  extSet(draft, ns, own, written({ k, at: then.at, pos, r, swap, look, pp, t, ...stays }))
  for (const thing of things) hangOn(draft, thing, [id, own])
}

function hangOn(
  draft: PlannerDraft,
  { ns, id, item }: ExtEntry,
  [from, to]: readonly [page: string, page: string],
): void {
  if (item.in === from) return extPatch(draft, ns, id, { in: to })
  const record = { ...item, loc: { ...(item.loc as ExtRecord), at: `i:${to}` } }
  if (ns !== inkNamespaceOf(`i:${from}`)) return extSet(draft, ns, id, record)
  const ink = inkNamespaceOf(`i:${to}`)
  ensureKeepRecord(draft, ink)
  extSet(draft, ink, id, record)
  extRemove(draft, ns, id)
}
