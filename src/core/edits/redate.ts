// Moving a whole page to another day: what is written on the day, what hangs on its pages, and the day's own page.
import { deepCopy } from '../base/json.ts'
import { settled } from '../base/produce.ts'
import { moveBookmarksIn } from '../bookmarks/bookmarks.ts'
import { addDaysToKey, isDayKey } from '../calendar/day-key.ts'
import { bookHasDay, periodOf, type PeriodSource } from '../calendar/period.ts'
import type { WeekStartNumber } from '../calendar/weeks.ts'
import { hasDDay, MAX_DDAYS } from '../ddays/ddays.ts'
import { listInsertPages } from '../inserts/pages.ts'
import { spotInDiary } from '../pads/day-boxes.ts'
import { clampPageIndex } from '../pads/on-page.ts'
import { listDecos, listPads, moveLocTo, normalizeDeco, type PadLoc } from '../pads/records.ts'
import { dayFaceOf, nextCarryTarget } from '../page-plan/faces.ts'
import { isDayHidden, isSkipped, setMovedIn, setSkippedIn } from '../page-plan/hidden-days.ts'
import { weeklyLookOfSlot, weekPageCount } from '../page-plan/looks.ts'
import { daySwapRules, setPagePlanRule, type PagePlanRule } from '../page-plan/rules.ts'
import { candidateDays, dayHasWriting, dayRecordOf } from '../page-plan/written-days.ts'
import { emptyDay } from '../records/day.ts'
import { extMove, extNamespace, extPatch, extRecord, extRemove } from '../records/ext-bag.ts'
import type { DayDraft, DayKey, DDay, ExtRecord, PlannerData, PlannerDraft, Task } from '../records/types.ts'
import { reminderAfterMove } from '../reminders/moved.ts'
import { type RepeatingTask, ruleOfOccurrence } from '../repeats/repeating-tasks.ts'
import { carriesOver, carriesUnder, type TaskPlace } from '../tasks/carry.ts'
import { partnerTaskIds, groupPensOn, placeNewTask } from '../tasks/rows.ts'
import { timeLogNamespaceOf } from '../time-log/time-log.ts'
import { carriedCopiesOn, findCarriedCopy, isUntouched, settleCopy } from './carry.ts'
import { deleteTaskIn, editDayRecord, taskOn } from './day.ts'
import { dropStampedDDays, handmadeDDays } from './dday-stamps.ts'
import { redateOccurrences } from './repeats.ts'
import { keepDayForm, swapRuleId } from './swap.ts'

/** How far forward a page can move. */
export interface ForwardLimit {
  readonly max: DayKey | null
  /** Any later day. */
  readonly open: boolean
  /** The next written day. */
  readonly next: DayKey | null
}

/** Carried copies of the page's own tasks leave with it and do not stand in its way. */
export function writtenBeside(data: PlannerData, page: DayKey, day: DayKey): boolean {
  return dayHasWriting(data, day, new Set(carriedCopiesOn(data, page, day).map((task) => task.id)))
}

export function redateForwardLimit(data: PlannerData, period: PeriodSource | null, page: DayKey): ForwardLimit {
  const end = period ? periodOf(period).end : undefined
  const tomorrow = addDaysToKey(page, 1)
  const stops = (day: DayKey) => isDayKey(day) && writtenBeside(data, page, day)
  const next = stops(tomorrow) ? tomorrow : (candidateDays(data, (day) => day > page).find(stops) ?? null)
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

/** "ddays": the day could take the page, but not the D-days of both. */
export type RedateRefusal = 'day' | 'ddays'

/** Null when the page can move there. Whoever asks about many days gives the page's `limit`. */
export function redateRefusal(
  data: PlannerData,
  period: PeriodSource | null,
  from: DayKey,
  to: DayKey,
  limit?: ForwardLimit,
): RedateRefusal | null {
  if (!canMove(data, period, from, to, limit)) return 'day'
  return ddaysOfBoth(data, from, to).length > MAX_DDAYS && bringsAnything(data, from, to) ? 'ddays' : null
}

/** Those that a person put on one of the days. */
function ddaysOfBoth(data: PlannerData, from: DayKey, to: DayKey): DDay[] {
  const come = handmadeDDays(data, from)
  return [...come, ...handmadeDDays(data, to).filter((dday) => !hasDDay(come, dday))]
}

function canMove(data: PlannerData, period: PeriodSource | null, from: DayKey, to: DayKey, limit?: ForwardLimit) {
  if (to < from) return canRedateBack(data, period, from, to)
  if (to === from || !isDayKey(to) || !isDayKey(from) || isSkipped(data, from)) return false
  const { max, open } = limit ?? redateForwardLimit(data, period, from)
  return bookHasDay(period, from) && bookHasDay(period, to) && (open || (max !== null && to <= max))
}

/** An empty page moved onto a written day has nothing to bring. */
const bringsAnything = (data: PlannerData, from: DayKey, to: DayKey) =>
  dayHasWriting(data, from) || !dayHasWriting(data, to)

/** Whether a page of the planner stands between those of two days. */
export function hasDayBetween(data: PlannerData, period: PeriodSource | null, one: DayKey, other: DayKey): boolean {
  const [first, last] = one < other ? [one, other] : [other, one]
  for (let day = addDaysToKey(first, 1); day < last; day = addDaysToKey(day, 1))
    if (!isDayHidden(data, day, period)) return true
  return false
}

/** The days in between that a move forward takes out of the daily pages. */
export function daysPassedOver(data: PlannerData, period: PeriodSource | null, from: DayKey, to: DayKey): DayKey[] {
  const days: DayKey[] = []
  for (let day = addDaysToKey(from, 1); day < to; day = addDaysToKey(day, 1))
    if (!isDayHidden(data, day, period) && !writtenBeside(data, from, day)) days.push(day)
  return days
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
  unnotedWeekStart: WeekStartNumber = 1,
): boolean {
  if (redateRefusal(data, period, from, to)) return false
  const brings = bringsAnything(data, from, to)
  const passed = daysPassedOver(data, period, from, to)

  const form = dayFaceOf(data, from)
  const repeats = brings ? redateOccurrences(data, from, to) : []
  const carried = brings ? withdrawCopies(data, period, from) : []
  if (brings) {
    moveRecord(data, from, to, repeats)
    moveExtras(data, period, from, to, unnotedWeekStart)
    keepDayForm(data, period, to, form)
  }
  setSkippedIn(data, to, false)
  setMovedIn(data, from, to)
  for (const day of passed) setSkippedIn(data, day, true)
  for (const { id } of carried)
    settleCopy(data, to, taskOn(data, to, id)!, { period, withdraw: 'now', spareId: makeId() })
  return true
}

interface Carried {
  readonly task: Task
  readonly copy: TaskPlace
}

/** The day's open tasks whose copies nobody has worked on. */
function carriedFrom(data: PlannerData, period: PeriodSource | null, day: DayKey): readonly Carried[] {
  return (dayRecordOf(data, day)?.tasks ?? []).filter(carriesOver).flatMap((task) => {
    const copy = findCarriedCopy(data, period, day, task.id)
    return copy && isUntouched(data, copy, { day, task }) ? [{ task, copy }] : []
  })
}

/** Takes those copies back; answers their tasks, to carry them again from their new day. */
function withdrawCopies(data: PlannerDraft, period: PeriodSource | null, day: DayKey): readonly Task[] {
  const carried = carriedFrom(data, period, day)
  for (const { copy } of carried) deleteTaskIn(data, copy.day, copy.task.id)
  return carried.map(({ task }) => task)
}

/** How many tasks that were carried over from a page go on to another day when it moves, and to which; null when none does. */
export function carriedByMove(
  data: PlannerData,
  period: PeriodSource | null,
  from: DayKey,
  to: DayKey,
): { n: number; day: DayKey } | null {
  const next = nextCarryTarget(data, period, to)
  // Its own day is left out from then on.
  const day = next === from ? nextCarryTarget(data, period, from) : next
  const n = carriedFrom(data, period, from).filter(
    ({ task, copy }) => carriesUnder(task, data.prefs) && copy.day !== day,
  ).length
  return day && n ? { n, day } : null
}

/** The other day keeps the D-days that write themselves and its own repeats, but for those of the rules that `come` along. */
function moveRecord(data: PlannerDraft, from: DayKey, to: DayKey, come: readonly RepeatingTask[]): void {
  const ddays = deepCopy(ddaysOfBoth(data, from, to))
  const { ddays: theirs = [], tasks: repeats = [] } = deepCopy(dayRecordOf(data, to)) ?? {}
  const stamped = theirs.filter((dday) => !hasDDay(ddays, dday))
  dropStampedDDays(data, from)
  const record = deepCopy(dayRecordOf(data, from) ?? emptyDay()) as DayDraft
  for (const task of record.tasks) {
    if (task.rm) task.rm = reminderAfterMove(task.rm, from, to)
    delete task.st
    delete task.sm
    delete task.sv
    delete task.sx
  }
  record.ddays = [...ddays, ...stamped].slice(0, MAX_DDAYS) as DayDraft['ddays']
  const own = repeats.filter((task) => !come.some(({ id }) => id === ruleOfOccurrence(data, to, task)?.id))
  delete data.days[from]
  delete data.days[to]
  editDayRecord(data, to, (day) => {
    Object.assign(day, record)
    for (const { row: _row, ...task } of own)
      if (!day.tasks.some((one) => one.id === task.id))
        placeNewTask(day, task, groupPensOn(data.prefs), partnerTaskIds(data.ext))
  })
}

/** What was stuck on a weekly diary before its spot in its day was kept could not be found again on another day. */
function withSpot(data: PlannerDraft, item: ExtRecord, from: DayKey, weekStart: WeekStartNumber): PadLoc {
  const loc = item.loc as PadLoc
  const { pg, pk, x, y, spot } = normalizeDeco(item)
  const isInDiary = pg === 'w' && weeklyLookOfSlot(data.ext, clampPageIndex(pk, weekPageCount(data.ext))) === 'diary'
  return isInDiary && !spot ? { ...loc, spot: { x, y, ...spotInDiary(from, { x, y }, weekStart) } } : loc
}

function moveExtras(
  data: PlannerDraft,
  period: PeriodSource | null,
  from: DayKey,
  to: DayKey,
  weekStart: WeekStartNumber,
): void {
  moveAttached(data, from, to, weekStart)
  extMove(data, 'links', from, 'links', to)
  moveTimeLog(data, from, to)
  moveSwap(data, period, from, to)
}

/** Whatever is stuck on the day's page, lies behind it or marks it. */
export function moveAttached(data: PlannerDraft, from: DayKey, to: DayKey, weekStart: WeekStartNumber): void {
  const [old, at] = [`d:${from}`, `d:${to}`]
  for (const { ns, id, item } of [...listPads(data), ...listDecos(data)]) {
    const loc = item.loc as PadLoc | undefined
    if (loc?.at === old) extPatch(data, ns, id, { loc: moveLocTo(withSpot(data, item, from, weekStart), at) })
  }
  for (const { ns, id, item } of listInsertPages(data)) if (item.at === old) extPatch(data, ns, id, { at })
  moveBookmarksIn(data, old, at)
}

function moveTimeLog(data: PlannerDraft, from: DayKey, to: DayKey): void {
  const [ns, toNs] = [timeLogNamespaceOf(from), timeLogNamespaceOf(to)]
  // The other day holds no writing, so what is logged for it belongs to tasks that are gone.
  for (const id of Object.keys(extNamespace(data, toNs))) if (id.startsWith(to)) extRemove(data, toNs, id)
  for (const id of Object.keys(extNamespace(data, ns)))
    if (id.startsWith(from)) extMove(data, ns, id, toNs, to + id.slice(from.length))
}

/** The face chosen for the day goes along; one chosen for the other day gives way. */
function moveSwap(data: PlannerDraft, period: PeriodSource | null, from: DayKey, to: DayKey): void {
  const swaps = daySwapRules(data).filter((rule) => rule.from === from || rule.from === to)
  const own = swaps.filter((rule) => rule.from === from).at(-1)
  const record = own && (deepCopy(settled(extRecord(data, 'layout', own.id))) as unknown as PagePlanRule)
  for (const rule of swaps) setPagePlanRule(data, rule.id, null)
  if (record) setPagePlanRule(data, swapRuleId((period && periodOf(period).id) ?? '', to), { ...record, from: to, to })
}
