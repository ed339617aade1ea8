// Carrying: a task that was left open is written again on a later day, and taken back from there while nobody has worked on it.
import { type Draft, settled } from '../base/produce.ts'
import { carryTaskId, isUuid } from '../base/ids.ts'
import { trimSpaces } from '../base/text.ts'
import { entriesOf } from '../base/tables.ts'
import { addDaysToKey, dayIndexOf } from '../calendar/day-key.ts'
import { bookHasDay, type PeriodSource } from '../calendar/period.ts'
import { isCarryTarget, nextCarryTarget } from '../page-plan/faces.ts'
import type { DayKey, PlannerData, PlannerDraft, Task } from '../records/types.ts'
import { reminderAfterMove } from '../reminders/moved.ts'
import { carriesOver, carriesUnder, isStruck, isUntouchedCopy, type TaskPlace } from '../tasks/carry.ts'
import { MARK, progressOf } from '../tasks/marks.ts'
import { partnerTaskIds, groupPensOn, placeNewTask } from '../tasks/rows.ts'
import { timeLogEntryOf } from '../time-log/time-log.ts'
import { deleteTaskIn, editDayRecord, editTask, taskOn } from './day.ts'

/** What a mark needs to know to carry its task. */
export interface CarryOptions {
  /** The planner's days; null when it is not known. */
  readonly period: PeriodSource | null
  /** "later" leaves a copy that is to go in its place and names it: newer data may still arrive and keep it. */
  readonly withdraw: 'now' | 'later'
  /** The id of a copy that cannot have its derived one. */
  readonly spareId: string
}

export interface CarryResult {
  /** A copy was written. */
  readonly carried: boolean
  /** Copies that wait to be withdrawn. */
  readonly pending: readonly string[]
  /** The task was to be moved on, but the planner has no later day for it. */
  readonly noLaterDay?: boolean
  /** It was to be moved to the next day, but only this one takes it. */
  readonly laterDay?: DayKey
}

export const NOTHING_CARRIED: CarryResult = { carried: false, pending: [] }

/** Copies are looked for on the next two weeks, or up to the next shown day when that is further. */
const SEARCH_DAYS = 14

/** The copy of a task where carrying writes it. */
export function findCarriedCopy(
  data: PlannerData,
  period: PeriodSource | null,
  day: DayKey,
  id: string,
): TaskPlace | null {
  const near = copyWithin(data, period, day, id, 1, SEARCH_DAYS)
  const next = near ? null : nextCarryTarget(data, period, day, 1)
  return next === null ? near : copyWithin(data, period, day, id, SEARCH_DAYS + 1, dayIndexOf(next)! - dayIndexOf(day)!)
}

/** Looks from one number of days after the day to another. */
function copyWithin(
  data: PlannerData,
  period: PeriodSource | null,
  day: DayKey,
  id: string,
  from: number,
  to: number,
): TaskPlace | null {
  for (let days = from; days <= to; days++) {
    const later = addDaysToKey(day, days)
    if (!Object.hasOwn(data.days, later) || !bookHasDay(period, later)) continue
    const task = settled(data.days[later]!).tasks.find((other) => other.carriedFrom === id)
    if (task) return { day: later, task }
  }
  return null
}

/** The copy of a task on any later day of the planner. */
export function carriedCopyIn(data: PlannerData, period: PeriodSource, day: DayKey, id: string): TaskPlace | null {
  let first: TaskPlace | null = null
  for (const [later, record] of entriesOf(settled(data).days)) {
    if (later <= day || (first && later >= first.day) || !bookHasDay(period, later)) continue
    const task = record.tasks.find((other) => other.carriedFrom === id)
    if (task) first = { day: later, task }
  }
  return first
}

/** The copies on a later day that came from the open tasks of a day and that nobody has worked on. */
export function carriedCopiesOn(data: PlannerData, day: DayKey, later: DayKey | null): readonly Task[] {
  if (later === null || !Object.hasOwn(data.days, day) || !Object.hasOwn(data.days, later)) return []
  const sources = new Map(data.days[day]!.tasks.filter(carriesOver).map((task) => [task.id, task]))
  return data.days[later]!.tasks.filter((copy) => {
    const source = copy.carriedFrom === undefined ? undefined : sources.get(copy.carriedFrom)
    return source !== undefined && isUntouchedCopy({ day: later, task: copy }, { day, task: source })
  })
}

/** After a change of a task's mark or strike: writes its copy, or takes it back. Also for marks set on a widget. */
export function carryOnMarkChange(
  data: PlannerDraft,
  day: DayKey,
  before: Task,
  after: Task,
  options: CarryOptions,
): CarryResult {
  const sameMark = before.mark === after.mark
  if (sameMark && isStruck(before) === isStruck(after)) return NOTHING_CARRIED
  // A cleared strike writes the copy again, but never takes one away.
  if (sameMark && !isStruck(after) && !carriesUnder(after, data.prefs)) return NOTHING_CARRIED
  return settleCopy(data, day, after, options)
}

/** Writes or withdraws the copy as the task's present mark asks for it. */
export function settleCopy(data: PlannerDraft, day: DayKey, task: Task, options: CarryOptions): CarryResult {
  return carriesUnder(task, data.prefs)
    ? { carried: addCarriedCopy(data, day, task, options), pending: [] }
    : { carried: false, pending: withdrawCopy(data, day, task, options) }
}

function addCarriedCopy(data: PlannerDraft, day: DayKey, source: Task, options: CarryOptions): boolean {
  if (!trimSpaces(source.text) || findCarriedCopy(data, options.period, day, source.id)) return false
  const next = nextCarryTarget(data, options.period, day, 1)
  if (next === null) return false
  placeCopy(data, next, { day, task: source }, options.spareId, groupPensOn(data.prefs))
  return true
}

function placeCopy(
  data: PlannerDraft,
  day: DayKey,
  { day: from, task: source }: TaskPlace,
  spareId: string,
  grouped: boolean,
): string {
  const derived = isUuid(source.id) ? carryTaskId(source.id) : null
  const id = derived && !taskOn(data, day, derived) ? derived : spareId
  const progress = progressOf(source)
  const copy: Task = {
    id,
    text: source.text,
    mark: MARK.none,
    ...(source.cat === undefined ? {} : { cat: source.cat }),
    carriedFrom: source.id,
    ...(source.fit ? { fit: source.fit } : {}),
    ...(progress === null ? {} : { pr: progress }),
    ...(source.dt ? { dt: source.dt } : {}),
    // What has moved on rings no more.
    ...(source.rm ? { rm: reminderAfterMove(source.rm, from, day) } : {}),
  }
  editDayRecord(data, day, (record) => placeNewTask(record, copy, grouped, partnerTaskIds(data.ext)))
  return id
}

/** Changes a task on its day, and its carried copy while nobody has worked on that. False when nothing changed. */
export function editWithCopy(
  data: PlannerDraft,
  period: PeriodSource | null,
  day: DayKey,
  id: string,
  write: (task: Draft<Task>, day: DayKey) => void,
): boolean {
  const task = taskOn(data, day, id)
  const copy = task && findCarriedCopy(data, period, day, id)
  const follows = copy && isUntouchedCopy(copy, { day, task })
  const changed = editTask(data, day, id, (own) => write(own, day))
  if (follows) editTask(data, copy.day, copy.task.id, (its) => write(its, copy.day))
  return changed
}

/** A copy that can be taken back: nobody has worked on it, nor written a time for it. */
export const isUntouched = (data: PlannerData, copy: TaskPlace, source: TaskPlace) =>
  isUntouchedCopy(copy, source) && !timeLogEntryOf(data, copy.day, copy.task.id)

/** Takes the copy back while it is untouched; the ids of copies that wait for it. */
function withdrawCopy(data: PlannerDraft, day: DayKey, source: Task, options: CarryOptions): readonly string[] {
  const copy = findCarriedCopy(data, options.period, day, source.id)
  if (!copy || !isUntouched(data, copy, { day, task: source })) return []
  if (options.withdraw === 'later') return [copy.task.id]
  deleteTaskIn(data, copy.day, copy.task.id)
  return []
}

/** Takes back a copy that had to wait, unless its task carries again or somebody has worked on the copy meanwhile. */
export function withdrawPendingCopy(
  data: PlannerDraft,
  period: PeriodSource | null,
  day: DayKey,
  id: string,
  copyId: string,
  reason: 'mark' | 'strike',
): boolean {
  const source = taskOn(data, day, id)
  if (!source || (reason === 'strike' ? !isStruck(source) : carriesUnder(source, data.prefs))) return false
  const copy = findCarriedCopy(data, period, day, id)
  if (copy?.task.id !== copyId || !isUntouched(data, copy, { day, task: source })) return false
  deleteTaskIn(data, copy.day, copyId)
  return true
}

export type CarryRefusal = 'missing' | 'struck' | 'hidden' | 'touched' | 'same'

/** Why a task cannot be carried to a chosen day; null when it can. */
export function taskCellRefused(
  data: PlannerData,
  period: PeriodSource | null,
  day: DayKey,
  id: string,
  target: DayKey,
): CarryRefusal | null {
  const task = taskOn(data, day, id)
  if (!task || !trimSpaces(task.text)) return 'missing'
  if (isStruck(task)) return 'struck'
  if (target <= day || !isCarryTarget(data, period, target)) return 'hidden'
  if (target > addDaysToKey(day, SEARCH_DAYS) && target !== nextCarryTarget(data, period, day, 1)) return 'hidden'
  const copy = findCarriedCopy(data, period, day, id)
  if (copy && !isUntouched(data, copy, { day, task })) return 'touched'
  return copy?.day === target ? 'same' : null
}

/** Marks a task moved and writes its copy on the chosen day, in place of an earlier copy. Null when refused. */
export function carryToDayIn(
  data: PlannerDraft,
  period: PeriodSource | null,
  day: DayKey,
  id: string,
  target: DayKey,
  spareId: string,
): TaskPlace | null {
  if (taskCellRefused(data, period, day, id, target)) return null
  const copy = findCarriedCopy(data, period, day, id)
  if (copy) deleteTaskIn(data, copy.day, copy.task.id)
  editTask(data, day, id, (task) => void (task.mark = MARK.moved))
  const copyId = placeCopy(data, target, { day, task: taskOn(data, day, id)! }, spareId, true)
  return { day: target, task: taskOn(data, target, copyId)! }
}
