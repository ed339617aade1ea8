// Which days hold writing. Such a day is never hidden, and no other page is moved onto it.

import { settled } from '../base/produce.ts'
import { rememberedFor } from '../base/remember.ts'
import { keysOf } from '../base/tables.ts'
import { isDayKey } from '../calendar/day-key.ts'
import { insertPagesAt, insertPageWritten, listInsertPages } from '../inserts/pages.ts'
import { hasItemsAt, keysWithItems } from '../pads/on-page.ts'
import { dayHasMoreThanTasks } from '../records/day.ts'
import { extBagOf, extNames, extNamespace, extRecord, type HasExt } from '../records/ext-bag.ts'
import type { Day, DayKey, PlannerData } from '../records/types.ts'
import { untouchedRuleOf } from '../repeats/repeating-tasks.ts'
import { hasTimeLog, TIME_LOG_NS_RE, timeLogNamespaceOf } from '../time-log/time-log.ts'

/** Whether the day carries a pad, a sticker, a written inserted page or a time log memo. */
function dayHasPageItems(data: HasExt, day: DayKey): boolean {
  const memo = extRecord(data, timeLogNamespaceOf(day), day)?.memo
  return (
    hasItemsAt(data, `d:${day}`) ||
    insertPagesAt(data, `d:${day}`).some(({ id }) => insertPageWritten(data, id)) ||
    (typeof memo === 'string' && memo.trim() !== '')
  )
}

/** Days that anything at all hangs on, written or not. */
function daysWithAnchors(data: HasExt): DayKey[] {
  const anchors = [...keysWithItems(data), ...listInsertPages(data).map(({ item }) => item.at)]
  return [
    ...anchors.filter((at) => at.startsWith('d:')).map((at) => at.slice(2)),
    ...extNames(data, TIME_LOG_NS_RE).flatMap((ns) => Object.keys(extNamespace(data, ns)).filter(isDayKey)),
  ]
}

/** All days that carry page items. Goes through the whole planner after any edit: not for what runs with every key press. */
export const daysWithPageItems = rememberedFor(
  (data: HasExt) => [extBagOf(data)],
  (data): ReadonlySet<DayKey> => new Set(daysWithAnchors(data).filter((day) => dayHasPageItems(data, day))),
)

/** Saved links with an address. */
export function dayHasLinks(data: HasExt, day: DayKey): boolean {
  const links = extRecord(data, 'links', day)?.links
  return Array.isArray(links) && links.some((link: { u?: unknown } | null) => typeof link?.u === 'string' && link.u)
}

/**
 * Whether anything stands on the day or hangs on its pages, but for the tasks to ignore and those that a repeat wrote and
 * nobody touched.
 */
export function dayHasWriting(data: PlannerData, day: DayKey, ignoredTaskIds?: ReadonlySet<string>): boolean {
  // The day's own record answers for most days, and costs far less than what hangs on its pages.
  const record = dayRecordOf(data, day)
  const inRecord =
    record !== undefined &&
    (record.tasks.some((task) => !ignoredTaskIds?.has(task.id) && !untouchedRuleOf(data, day, task)) ||
      dayHasMoreThanTasks(record) ||
      hasTimeLog(record, data, day))
  return inRecord || dayHasPageItems(data, day) || dayHasLinks(data, day)
}

export function dayRecordOf(data: PlannerData, day: DayKey): Day | undefined {
  const { days } = settled(data)
  return Object.hasOwn(days, day) ? days[day] : undefined
}

/** `dayHasWriting` for asking about many days of one state of the planner. */
export function writtenDayTest(data: PlannerData): (day: DayKey) => boolean {
  const plain = settled(data)
  return (day) => dayHasWriting(plain, day)
}

/** The only days that can hold writing, in order; for whoever needs to look at just a few of them. */
export function candidateDays(data: PlannerData, wanted: (day: string) => boolean = () => true): DayKey[] {
  const days = [...keysOf(settled(data).days), ...daysWithAnchors(data), ...Object.keys(extNamespace(data, 'links'))]
  return [...new Set(days.filter(wanted))].sort()
}

/** Every day that holds writing, in order. */
export function writtenDays(data: PlannerData): DayKey[] {
  return candidateDays(data).filter(writtenDayTest(data))
}
