// Which days hold writing. Such a day is never hidden, and no other page is moved onto it.

import { settled } from '../base/produce.ts'
import { rememberedFor } from '../base/remember.ts'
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

/** All such days. Goes through the whole planner after any edit: not for what runs with every key press. */
export const daysWithPageItems = rememberedFor(
  (data: HasExt) => [extBagOf(data)],
  (data): ReadonlySet<DayKey> => {
    const anchors = [...keysWithItems(data), ...listInsertPages(data).map(({ item }) => item.at)]
    const days = [
      ...anchors.filter((at) => at.startsWith('d:')).map((at) => at.slice(2)),
      ...extNames(data, TIME_LOG_NS_RE).flatMap((ns) => Object.keys(extNamespace(data, ns)).filter(isDayKey)),
    ]
    return new Set(days.filter((day) => dayHasPageItems(data, day)))
  },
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
  if (dayHasPageItems(data, day) || dayHasLinks(data, day)) return true
  const record = dayRecordOf(data, day)
  if (!record) return false
  return (
    record.tasks.some((task) => !ignoredTaskIds?.has(task.id) && !untouchedRuleOf(data, day, task)) ||
    dayHasMoreThanTasks(record) ||
    hasTimeLog(record, data, day)
  )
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

/** Every day that holds writing, in order. */
export function writtenDays(data: PlannerData): DayKey[] {
  const candidates = new Set([
    ...Object.keys(settled(data).days),
    ...daysWithPageItems(data),
    ...Object.keys(extNamespace(data, 'links')),
  ])
  return [...candidates].filter(writtenDayTest(data)).sort()
}
