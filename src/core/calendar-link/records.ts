// Reads the links of a planner, their tasks, and which device may write for a calendar.
import { settled } from '../base/produce.ts'
import { rememberedFor } from '../base/remember.ts'
import { keysOf } from '../base/tables.ts'
import { DAY_MS } from '../base/waits.ts'
import { extEntries, extNamespace, extRecord, type HasExt } from '../records/ext-bag.ts'
import type { DayKey, PlannerData, Task } from '../records/types.ts'
import { MARK, progressOf } from '../tasks/marks.ts'
import { type CalendarLink, DEVICE_CALENDAR_NS } from './links.ts'

const LEASE_MS = 3 * DAY_MS

export type CalendarLinks = ReadonlyMap<string, CalendarLink>

/** Members of later versions are carried along; damaged records are left out. */
export const calendarLinks = rememberedFor(
  (data: HasExt) => [extNamespace(data, DEVICE_CALENDAR_NS.links)],
  (data): CalendarLinks =>
    new Map(
      extEntries(data, DEVICE_CALENDAR_NS.links)
        .filter(([, { key, st, d }]) => [key, st, d].every((value) => typeof value === 'string'))
        .map(([id, record]) => [id, { tm: null, ed: null, via: null, ...record, id } as CalendarLink]),
    ),
)

export interface LinkedTask {
  readonly day: DayKey
  readonly text: string
  /** It holds something that only the planner has, so it is never removed for its event's sake. */
  readonly touched: boolean
}

export type LinkedTasks = ReadonlyMap<string, LinkedTask>

export const isTaskTouched = (task: Task): boolean =>
  task.mark !== MARK.none || task.cat !== undefined || progressOf(task) !== null || Boolean(task.dt) || task.cx === true

/** A task may have been moved to any day, so this goes through the whole planner: once for all links. */
export function linkedTasks(data: PlannerData, links: CalendarLinks = calendarLinks(data)): Map<string, LinkedTask> {
  const found = new Map<string, LinkedTask>()
  if (!links.size) return found
  const days = settled(data.days)
  for (const day of keysOf(days))
    for (const task of days[day]!.tasks)
      if (links.has(task.id) && !found.has(task.id))
        found.set(task.id, { day, text: task.text, touched: isTaskTouched(task) })
  return found
}

export function untouchedImportIds(links: CalendarLinks, tasks: LinkedTasks): string[] {
  const untouched = [...links.values()].filter(
    ({ id, own, st }) => !own && st === 'on' && tasks.get(id)?.touched === false,
  )
  return untouched.map(({ id }) => id).sort()
}

export const untouchedImportCount = (data: PlannerData): number =>
  untouchedImportIds(calendarLinks(data), linkedTasks(data)).length

/** Two devices that read one calendar would each carry out every change; only the holder of its lease does. */
export interface Lease {
  readonly dev: string | null
  readonly at: number
}

export const leaseId = (source: string): string => `lease-${source}`

export function leaseOf(data: HasExt, source: string): Lease {
  const { dev, at } = extRecord(data, DEVICE_CALENDAR_NS.settings, leaseId(source)) ?? {}
  return { dev: typeof dev === 'string' && dev ? dev : null, at: typeof at === 'number' ? at : 0 }
}

export const leaseFree = ({ dev, at }: Lease, device: string, now: number): boolean =>
  dev === null || dev === device || now - at > LEASE_MS
