// Moving a task itself to another day, and writing a task from a text that came from elsewhere.
import { extPatch, extRecord, extSet } from '../records/ext-bag.ts'
import { isDayKey } from '../calendar/day-key.ts'
import { bookHasDay, type PeriodSource } from '../calendar/period.ts'
import { dayFaceOf, hasPageForTasks } from '../page-plan/faces.ts'
import { isDayHidden } from '../page-plan/hidden-days.ts'
import type { DayKey, PlannerData, PlannerDraft } from '../records/types.ts'
import { MARK } from '../tasks/marks.ts'
import { PARTNER_ITEMS, partnerItemOfTask, partnerLinkOfTask } from '../tasks/partner-locks.ts'
import { partnerTaskIds, addTaskAtRow, dayTaskLayout, groupPensOn, placeNewTask } from '../tasks/rows.ts'
import {
  readTimeLogEntry,
  timeLogEntryOf,
  timeLogKey,
  timeLogNamespaceOf,
  type TimeLogEntry,
} from '../time-log/time-log.ts'
import { findCarriedCopy, isUntouched } from './carry.ts'
import { deleteTaskIn, editTask, readDayRecord, takeTaskTo, taskOn } from './day.ts'
import { keepDayForm } from './swap.ts'
import { addTaskAfterLastIn, taskLineOf } from './tasks.ts'

export function canSendToDay(data: PlannerData, period: PeriodSource | null, day: DayKey): boolean {
  return isDayKey(day) && bookHasDay(period, day) && !isDayHidden(data, day, period) && hasPageForTasks(data, day)
}

export type MoveRefusal = 'missing' | 'arrow' | 'hidden' | 'noRow'

/** Why a task cannot move to another day; null when it can. */
export function carryRefusal(
  data: PlannerData,
  period: PeriodSource | null,
  from: DayKey,
  id: string,
  to: DayKey,
): MoveRefusal | null {
  const task = taskOn(data, from, id)
  if (!task) return 'missing'
  if (task.mark === MARK.moved) return 'arrow'
  if (to === from || !canSendToDay(data, period, to)) return 'hidden'
  return dayTaskLayout(readDayRecord(data, to).tasks, 'wrap', 'daily', partnerTaskIds(data.ext)).owners.includes(null)
    ? null
    : 'noRow'
}

/** Moves a task to another day; its copies in other planners stay. False when refused. */
export function carryTaskTo(
  data: PlannerDraft,
  period: PeriodSource | null,
  from: DayKey,
  id: string,
  to: DayKey,
): boolean {
  if (carryRefusal(data, period, from, id, to)) return false
  const lock = partnerItemLock(data, from, id)
  const source = taskOn(data, from, id)!
  const form = dayFaceOf(data, to)
  // It goes itself now.
  const copy = findCarriedCopy(data, period, from, id)
  if (copy && isUntouched(data, copy, { day: from, task: source })) deleteTaskIn(data, copy.day, copy.task.id)
  takeTaskTo(data, from, id, to, (record, moved) => {
    const { st: _text, sm: _mark, sv: _version, sx: _strike, carriedFrom: _from, ...task } = moved
    if (lock?.day === to) addTaskAtRow(record, task, lock.row ?? -1, 'wrap', 'daily', partnerTaskIds(data.ext))
    else placeNewTask(record, task, groupPensOn(data.prefs), partnerTaskIds(data.ext))
  })
  if (lock) releasePartnerItemLock(data, lock, to, id)
  keepDayForm(data, period, to, form)
  return true
}

/** A task of a partner's plan goes on itself, without its mark: the plan knows only one of it. False for any other task. */
export function moveOnPlanned(
  data: PlannerDraft,
  period: PeriodSource | null,
  from: DayKey,
  id: string,
  to: DayKey,
): boolean {
  if (!partnerLinkOfTask(data, id) || !carryTaskTo(data, period, from, id, to)) return false
  editTask(data, to, id, (task) => void (task.mark = MARK.none))
  return true
}

/** Where a task of a partner's plan belongs while it is away from there. */
export interface PartnerItemLock {
  /** The plan item's record. */
  readonly key: string
  readonly day: DayKey
  readonly row: number | null
  readonly time: TimeLogEntry | null
}

/** The place that the item's task had at first; noted now, when it leaves that place for the first time. */
export function partnerItemLock(data: PlannerDraft, day: DayKey, id: string): PartnerItemLock | null {
  const key = partnerItemOfTask(data, id)
  const item = key === null ? null : extRecord(data, PARTNER_ITEMS, key)
  if (key === null || !item) return null
  const { ld, lr, ls, le } = item
  if (typeof ld === 'string' && /^\d{4}-\d{2}-\d{2}$/.test(ld)) {
    const row = Number.isInteger(lr) && (lr as number) >= 0 ? (lr as number) : null
    return { key, day: ld, row, time: readTimeLogEntry({ s: ls, e: le }) }
  }
  const row = readDayRecord(data, day).tasks.find((task) => task.id === id)?.row ?? null
  const time = timeLogEntryOf(data, day, id)
  extPatch(data, PARTNER_ITEMS, key, {
    ld: day,
    ...(row === null ? {} : { lr: row }),
    ...(time ? { ls: time.s, le: time.e } : {}),
  })
  return { key, day, row, time }
}

/** Back on its own day, the task takes up its time there again. */
function releasePartnerItemLock(data: PlannerDraft, lock: PartnerItemLock, to: DayKey, id: string): void {
  if (lock.day !== to) return
  extPatch(data, PARTNER_ITEMS, lock.key, { ld: undefined, lr: undefined, ls: undefined, le: undefined })
  const ns = timeLogNamespaceOf(to)
  const key = timeLogKey(to, id)
  const written = extRecord(data, ns, key)
  if (lock.time && !readTimeLogEntry(written)) extSet(data, ns, key, { ...written, ...lock.time })
}

/** Writes a text from elsewhere as a task behind the last one of a day. False when it is blank or the day takes none. */
export function addTaskFromText(
  data: PlannerDraft,
  period: PeriodSource | null,
  day: DayKey,
  text: string,
  id: string,
): boolean {
  const line = taskLineOf(text)
  if (!line || !canSendToDay(data, period, day)) return false
  addTaskAfterLastIn(data, day, { id, text: line })
  return true
}
