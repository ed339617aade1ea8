// Moving a whole page to another day: what is written on the day, what hangs on its pages, and the day's own page.
import { deepCopy } from '../base/json.ts'
import { settled } from '../base/produce.ts'
import { addDaysToKey, isDayKey } from '../calendar/day-key.ts'
import { bookHasDay, periodOf, type PeriodSource } from '../calendar/period.ts'
import { MAX_DDAYS } from '../ddays/ddays.ts'
import { listInsertPages } from '../inserts/pages.ts'
import { listDecos, listPads, moveLocTo, type PadLoc } from '../pads/records.ts'
import { isDayHidden, isSkipped, setSkippedIn } from '../page-plan/hidden-days.ts'
import { daySwapRules, setPagePlanRule, type PagePlanRule } from '../page-plan/rules.ts'
import { dayHasWriting, dayRecordOf, daysWithPageItems } from '../page-plan/written-days.ts'
import { emptyDay } from '../records/day.ts'
import { extList, extNamespace, extPatch, extRecord, extRemove, extSet } from '../records/ext-bag.ts'
import type { DayDraft, DayKey, ExtRecord, PlannerData, PlannerDraft, Task } from '../records/types.ts'
import { carriesOver, isUntouchedCopy } from '../tasks/carry.ts'
import { partnerTaskIds, groupPensOn, placeNewTask } from '../tasks/rows.ts'
import { timeLogNamespaceOf } from '../time-log/time-log.ts'
import { carriedCopiesOn, findCarriedCopy, settleCopy } from './carry.ts'
import { deleteTaskIn, editDayRecord } from './day.ts'
import { dropStampedDDays, handmadeDDays } from './dday-stamps.ts'
import { dropOccurrences } from './repeats.ts'
import { swapRuleId } from './skip.ts'

/** How far forward a page can move. */
export interface ForwardLimit {
  readonly max: DayKey | null
  /** Any later day. */
  readonly open: boolean
  /** The next written day. */
  readonly next: DayKey | null
}

/** Carried copies of the page's own tasks leave with it and do not stand in its way. */
function writtenBeside(data: PlannerData, page: DayKey, day: DayKey): boolean {
  return dayHasWriting(data, day, new Set(carriedCopiesOn(data, page, day).map((task) => task.id)))
}

export function redateForwardLimit(data: PlannerData, period: PeriodSource | null, page: DayKey): ForwardLimit {
  const end = period ? periodOf(period).end : undefined
  const candidates = new Set([
    ...Object.keys(settled(data).days),
    ...daysWithPageItems(data),
    ...Object.keys(extNamespace(data, 'links')),
  ])
  const later = [...candidates].filter((day) => day > page && isDayKey(day)).sort()
  const next = later.find((day) => writtenBeside(data, page, day)) ?? null
  const room = next && (dayHasWriting(data, page) ? addDaysToKey(next, -1) : next)
  const max = room && end && room > end ? end : (room ?? end ?? null)
  if (!max) return { max: null, open: true, next }
  return { max: max > page ? max : null, open: false, next }
}

/** A written page may go back to an earlier day that holds nothing. */
export function canRedateBack(data: PlannerData, period: PeriodSource | null, page: DayKey, day: DayKey): boolean {
  return (
    isDayKey(day) &&
    isDayKey(page) &&
    day < page &&
    bookHasDay(period, day) &&
    bookHasDay(period, page) &&
    !isSkipped(data, page) &&
    dayHasWriting(data, page) &&
    !dayHasWriting(data, day)
  )
}

function canMove(data: PlannerData, period: PeriodSource | null, from: DayKey, to: DayKey): boolean {
  if (to < from) return canRedateBack(data, period, from, to)
  if (to === from || !isDayKey(to) || !isDayKey(from) || isSkipped(data, from)) return false
  const { max, open } = redateForwardLimit(data, period, from)
  return bookHasDay(period, from) && bookHasDay(period, to) && (open || (max !== null && to <= max))
}

/**
 * Moves a page and leaves its day out of the daily pages; going forward, so are the empty days in between. Refused when the
 * other day cannot take everything.
 */
export function redateDay(
  data: PlannerDraft,
  period: PeriodSource | null,
  from: DayKey,
  to: DayKey,
  makeId: () => string,
): boolean {
  if (!canMove(data, period, from, to)) return false
  // An empty page moved onto a written day has nothing to bring.
  const brings = dayHasWriting(data, from) || !dayHasWriting(data, to)
  if (brings && handmadeDDays(data, from).length + handmadeDDays(data, to).length > MAX_DDAYS) return false
  const left = [from]
  for (let day = addDaysToKey(from, 1); day < to; day = addDaysToKey(day, 1))
    if (!isDayHidden(data, day, period) && !writtenBeside(data, from, day)) left.push(day)
  const carried = brings ? withdrawCopies(data, period, from) : []
  if (brings) {
    moveRecord(data, from, to)
    moveExtras(data, period, from, to)
  }
  setSkippedIn(data, to, false)
  for (const day of left) setSkippedIn(data, day, true)
  for (const task of carried) settleCopy(data, to, task, { period, withdraw: 'now', spareId: makeId() })
  return true
}

/** Takes back the untouched copies of the day's open tasks; answers those tasks, to carry them again from their new day. */
function withdrawCopies(data: PlannerDraft, period: PeriodSource | null, day: DayKey): readonly Task[] {
  return (dayRecordOf(data, day)?.tasks ?? []).filter(carriesOver).filter((task) => {
    const copy = findCarriedCopy(data, period, day, task.id)
    if (!copy || !isUntouchedCopy(copy.task, task)) return false
    deleteTaskIn(data, copy.day, copy.task.id)
    return true
  })
}

/** The other day keeps its own repeats and the D-days that write themselves. */
function moveRecord(data: PlannerDraft, from: DayKey, to: DayKey): void {
  const ddays = deepCopy(handmadeDDays(data, from))
  const { ddays: stamped = [], tasks: repeats = [] } = deepCopy(dayRecordOf(data, to)) ?? {}
  dropOccurrences(data, from)
  dropStampedDDays(data, from)
  const record = deepCopy(dayRecordOf(data, from) ?? emptyDay()) as DayDraft
  for (const task of record.tasks) {
    delete task.st
    delete task.sm
    delete task.sv
    delete task.sx
  }
  record.ddays = [...ddays, ...stamped].slice(0, MAX_DDAYS) as DayDraft['ddays']
  delete data.days[from]
  delete data.days[to]
  editDayRecord(data, to, (day) => {
    Object.assign(day, record)
    for (const { row: _row, ...task } of repeats)
      if (!day.tasks.some((one) => one.id === task.id))
        placeNewTask(day, task, groupPensOn(data.prefs), partnerTaskIds(data.ext))
  })
}

function moveExtras(data: PlannerDraft, period: PeriodSource | null, from: DayKey, to: DayKey): void {
  const [old, at] = [`d:${from}`, `d:${to}`]
  for (const { ns, id, item } of [...listPads(data), ...listDecos(data)]) {
    const loc = item.loc as PadLoc | undefined
    if (loc?.at === old) extPatch(data, ns, id, { loc: moveLocTo(loc, at) })
  }
  for (const { ns, id, item } of [...listInsertPages(data), ...extList(data, /^bmk$/)])
    if (item.at === old) extPatch(data, ns, id, { at })
  moveEntry(data, 'links', from, 'links', to)
  moveTimeLog(data, from, to)
  moveSwap(data, period, from, to)
}

function moveEntry(data: PlannerDraft, ns: string, id: string, toNs: string, toId: string): void {
  const record = extRecord(data, ns, id)
  if (!record) return
  extSet(data, toNs, toId, deepCopy(settled(record) as ExtRecord))
  extRemove(data, ns, id)
}

function moveTimeLog(data: PlannerDraft, from: DayKey, to: DayKey): void {
  const [ns, toNs] = [timeLogNamespaceOf(from), timeLogNamespaceOf(to)]
  if (Object.keys(extNamespace(data, toNs)).some((id) => id.startsWith(to))) return
  for (const id of Object.keys(extNamespace(data, ns)))
    if (id.startsWith(from)) moveEntry(data, ns, id, toNs, to + id.slice(from.length))
}

/** The face chosen for the day goes along; one chosen for the other day gives way. */
function moveSwap(data: PlannerDraft, period: PeriodSource | null, from: DayKey, to: DayKey): void {
  const swaps = daySwapRules(data).filter((rule) => rule.from === from || rule.from === to)
  const own = swaps.filter((rule) => rule.from === from).at(-1)
  const record = own && (deepCopy(settled(extRecord(data, 'layout', own.id))) as unknown as PagePlanRule)
  for (const rule of swaps) setPagePlanRule(data, rule.id, null)
  if (record) setPagePlanRule(data, swapRuleId((period && periodOf(period).id) ?? '', to), { ...record, from: to, to })
}
