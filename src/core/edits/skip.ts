// Taking a day out of the daily pages and bringing it back.
import { settled } from '../base/produce.ts'
import { entriesOf } from '../base/tables.ts'
import { isDayKey } from '../calendar/day-key.ts'
import { dayOfStamp } from '../calendar/local-dates.ts'
import { bookHasDay, type PeriodSource } from '../calendar/period.ts'
import { savedDDayOf } from '../ddays/ddays.ts'
import { padInkCount } from '../inserts/attachments.ts'
import { insertKindChoice } from '../inserts/kinds.ts'
import { deleteInsertPage, insertPagesAt, insertPageWritten, removeItemsAt } from '../inserts/pages.ts'
import { ledgerRowsOf } from '../ledger/rows.ts'
import { itemsAt } from '../pads/on-page.ts'
import { dayFaceOf, nextCarryTarget } from '../page-plan/faces.ts'
import {
  hiddenByWeekendRule,
  isDayHidden,
  isSkipped,
  nextVisibleDay,
  setDayShownIn,
  setSkippedIn,
} from '../page-plan/hidden-days.ts'
import { dayHasLinks, dayHasWriting, dayRecordOf } from '../page-plan/written-days.ts'
import { extNamespace, extRecord, extRemove } from '../records/ext-bag.ts'
import type { DayKey, PlannerData, PlannerDraft, Task } from '../records/types.ts'
import { untouchedRuleOf } from '../repeats/repeating-tasks.ts'
import { carriesOver, isUntouchedCopy } from '../tasks/carry.ts'
import { timeLogMemo, timeLogNamespaceOf } from '../time-log/time-log.ts'
import { findCarriedCopy } from './carry.ts'
import { takeTaskTo } from './day.ts'
import { dropStampedDDays } from './dday-stamps.ts'
import { releaseOccurrences } from './repeats.ts'
import { keepDayForm } from './swap.ts'

/** What skipping a day would erase. */
export interface DaySummary {
  readonly tasks: readonly string[]
  readonly notes: number
  readonly painted: boolean
  readonly comment: boolean
  readonly links: boolean
  /** Of a time log. */
  readonly memo: boolean
  readonly color: boolean
  readonly ddays: readonly string[]
  readonly pads: number
  readonly decos: number
  /** Its written inserted pages. */
  readonly inserts: readonly {
    readonly choice: string
    /** What was spent or earned, on a page of the ledger. */
    readonly entries: number
  }[]
  /** Groups of pen strokes on its pads. */
  readonly ink?: number
}

export function canSkipDay(data: PlannerData, period: PeriodSource | null, day: DayKey): boolean {
  if (!isDayKey(day) || !bookHasDay(period, day) || isSkipped(data, day)) return false
  if (hiddenByWeekendRule(data, day, period) && !dayHasWriting(data, day)) return false
  return nextVisibleDay(data, period, day, 1) !== null || nextVisibleDay(data, period, day, -1) !== null
}

export function daySummary(data: PlannerData, period: PeriodSource | null, day: DayKey): DaySummary {
  const record = dayRecordOf(data, day)
  const moving = new Set(copiesCarriedInto(data, period, day).map((task) => task.id))
  const stays = (task: Task) =>
    !task.text.trim() ||
    moving.has(task.id) ||
    untouchedRuleOf(data, day, task) !== null ||
    (carriesOver(task) && findCarriedCopy(data, period, day, task.id) !== null)
  const { pads, decos } = itemsAt(data, `d:${day}`)
  const ink = padInkCount(
    data,
    pads.map((pad) => pad.id),
  )
  const hasLinks = extRecord(data, 'links', day)
    ? dayHasLinks(data, day)
    : !!record && [...record.memos, ...record.memoTags].some((text) => text !== '')
  return {
    tasks: (record?.tasks ?? []).filter((task) => !stays(task)).map((task) => task.text),
    notes: record?.notes.length ?? 0,
    painted: !!record?.slots.some((slot) => slot >= 0),
    comment: !!record?.comment,
    links: hasLinks,
    memo: timeLogMemo(data, day).trim() !== '',
    color: record?.theme !== undefined,
    ddays: (record?.ddays ?? [])
      .filter((dday) => !savedDDayOf(data, dday) && !standsElsewhere(data, day, dday))
      .map((dday) => dday.title),
    pads: pads.length,
    decos: decos.length,
    inserts: pagesOfDay(data, day)
      .filter(({ id }) => insertPageWritten(data, id))
      .map(({ item }) => ({ choice: insertKindChoice(item.k, item.look), entries: ledgerRowsOf(item, null).length })),
    ...(ink ? { ink } : {}),
  }
}

function standsElsewhere(data: PlannerData, day: DayKey, dday: { title: string; date: string }): boolean {
  const date = dayOfStamp(dday.date)
  return entriesOf(settled(data).days).some(
    ([other, record]) =>
      other !== day && record.ddays.some((one) => one.title === dday.title && dayOfStamp(one.date) === date),
  )
}

function pagesOfDay(data: PlannerData, day: DayKey) {
  return insertPagesAt(data, `d:${day}`)
}

/** Ink alone does not count: it lies on pads that do. */
export function isDaySummaryEmpty(summary: DaySummary): boolean {
  const { ink: _ink, ...parts } = summary
  return Object.values(parts).every((part) => (Array.isArray(part) ? part.length === 0 : !part))
}

/** Untouched copies that were carried into the day from earlier ones, and can go on to a later day. */
function copiesCarriedInto(data: PlannerData, period: PeriodSource | null, day: DayKey): readonly Task[] {
  if (!nextCarryTarget(data, period, day)) return []
  return (dayRecordOf(data, day)?.tasks ?? []).filter((copy) => sourceOf(data, day, copy) !== null)
}

/** The earlier day of the task that this one is still an untouched copy of. */
function sourceOf(data: PlannerData, day: DayKey, copy: Task): DayKey | null {
  if (copy.carriedFrom === undefined) return null
  const found = entriesOf(settled(data).days).find(
    ([earlier, record]) =>
      earlier < day &&
      record.tasks.some(
        (task) => task.id === copy.carriedFrom && isUntouchedCopy({ day, task: copy }, { day: earlier, task }),
      ),
  )
  return found?.[0] ?? null
}

function moveCopies(
  data: PlannerDraft,
  period: PeriodSource | null,
  from: DayKey,
  to: DayKey,
  copies: readonly Task[],
): void {
  const form = dayFaceOf(data, to)
  for (const { id } of copies) takeTaskTo(data, from, id, to)
  keepDayForm(data, period, to, form)
}

/** Takes a day out of the daily pages and erases what stands on it. Tasks that were only carried here go on. */
export function skipDayIn(data: PlannerDraft, period: PeriodSource | null, day: DayKey): boolean {
  if (!canSkipDay(data, period, day)) return false
  const next = nextCarryTarget(data, period, day)
  if (next) moveCopies(data, period, day, next, copiesCarriedInto(data, period, day))
  releaseOccurrences(data, day)
  dropStampedDDays(data, day)
  delete data.days[day]
  eraseDayExtras(data, day)
  setSkippedIn(data, day, true)
  return true
}

/** Removes everything that hangs on a day beside its record. */
function eraseDayExtras(data: PlannerDraft, day: DayKey): void {
  for (const { id } of pagesOfDay(data, day)) deleteInsertPage(data, id)
  removeItemsAt(data, `d:${day}`)
  extRemove(data, 'links', day)
  const ns = timeLogNamespaceOf(day)
  for (const id of Object.keys(extNamespace(data, ns))) if (id.startsWith(day)) extRemove(data, ns, id)
}

/** Brings a skipped day back, with the tasks that went on from it while nobody worked on them. */
export function restoreDayIn(
  data: PlannerDraft,
  day: DayKey,
  { book }: { readonly book: PeriodSource | null },
): boolean {
  const next = nextCarryTarget(data, book, day)
  if (!setSkippedIn(data, day, false)) return false
  if (isDayHidden(data, day, book)) setDayShownIn(data, day, true)
  if (next) {
    const back = (dayRecordOf(data, next)?.tasks ?? []).filter((copy) => {
      const source = sourceOf(data, day, copy)
      return source !== null && nextCarryTarget(data, book, source) === day
    })
    moveCopies(data, book, next, day, back)
  }
  return true
}
