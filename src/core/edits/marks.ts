// A task's mark, strike and progress, with the copy that they write on a later day or take back.
import { addDaysToKey } from '../calendar/day-key.ts'
import { nextCarryTarget } from '../page-plan/faces.ts'
import type { DayKey, Mark, PlannerDraft } from '../records/types.ts'
import { isStruck } from '../tasks/carry.ts'
import { isProgress, MARK, markFromProgress, nextMark } from '../tasks/marks.ts'
import {
  carryOnMarkChange,
  type CarryOptions,
  type CarryResult,
  carryToDayIn,
  editWithCopy,
  findCarriedCopy,
  NOTHING_CARRIED,
  settleCopy,
  taskCellRefused,
} from './carry.ts'
import { editTask, taskOn } from './day.ts'
import { moveOnPlanned } from './move.ts'

/** A carry result that also tells whether the task itself changed. */
export interface MarkResult extends CarryResult {
  readonly changed: boolean
}

const UNCHANGED: MarkResult = { ...NOTHING_CARRIED, changed: false }

export function setMarkIn(data: PlannerDraft, day: DayKey, id: string, mark: Mark, options: CarryOptions): CarryResult {
  editTask(data, day, id, (task) => void (task.mark = mark))
  const task = taskOn(data, day, id)
  return task ? settleCopy(data, day, task, options) : NOTHING_CARRIED
}

/**
 * A mark that a person gives. Marked moved with no later day to take it, a task would appear nowhere: it stays open. One of a partner's
 * plan is not marked but moved.
 */
export function chooseMarkIn(
  data: PlannerDraft,
  day: DayKey,
  id: string,
  mark: Mark,
  options: CarryOptions,
): CarryResult {
  if (mark !== MARK.moved || !taskOn(data, day, id)) return setMarkIn(data, day, id, mark, options)
  const next = nextCarryTarget(data, options.period, day, 1)
  if (next === null) return { ...NOTHING_CARRIED, noLaterDay: true }
  const isMoved = moveOnPlanned(data, options.period, day, id, next)
  const result = isMoved ? NOTHING_CARRIED : setMarkIn(data, day, id, mark, options)
  // Another mark may have carried it before.
  const to = isMoved ? next : findCarriedCopy(data, options.period, day, id)?.day
  return to && to !== addDaysToKey(day, 1) ? { ...result, laterDay: to } : result
}

/** The same for a chosen day. False when that day does not take it. */
export function carryOnTo(
  data: PlannerDraft,
  period: CarryOptions['period'],
  day: DayKey,
  id: string,
  target: DayKey,
  spareId: string,
): boolean {
  if (taskCellRefused(data, period, day, id, target)) return false
  return moveOnPlanned(data, period, day, id, target) || carryToDayIn(data, period, day, id, target, spareId) !== null
}

/** `from` is the mark that its person saw there. */
export function cycleMarkIn(
  data: PlannerDraft,
  day: DayKey,
  id: string,
  options: CarryOptions,
  from = taskOn(data, day, id)?.mark,
): CarryResult {
  if (from === undefined) return NOTHING_CARRIED
  const result = chooseMarkIn(data, day, id, nextMark(from), options)
  return result.noLaterDay ? { ...result, ...setMarkIn(data, day, id, MARK.none, options) } : result
}

export function strikeTaskIn(
  data: PlannerDraft,
  day: DayKey,
  id: string,
  struck: boolean,
  options: CarryOptions,
): MarkResult {
  const before = taskOn(data, day, id)
  if (!before || isStruck(before) === struck) return UNCHANGED
  editTask(data, day, id, (task) => void (task.cx = struck))
  return { changed: true, ...carryOnMarkChange(data, day, before, taskOn(data, day, id)!, options) }
}

/** Sets the progress, on an untouched copy too, and the mark that follows from it. */
export function setProgressIn(
  data: PlannerDraft,
  day: DayKey,
  id: string,
  percent: number,
  options: CarryOptions,
): MarkResult {
  const before = taskOn(data, day, id)
  if (!before || !isProgress(percent)) return UNCHANGED
  const mark = markFromProgress(before.mark, percent)
  if (before.pr === percent && before.mark === mark) return UNCHANGED
  editWithCopy(data, options.period, day, id, (task) => void (task.pr = percent))
  const carry = mark === before.mark ? NOTHING_CARRIED : setMarkIn(data, day, id, mark, options)
  return { changed: true, ...carry }
}

/** Switches the progress off. The task remembers that, or another device would bring the old value back. */
export function clearProgressIn(data: PlannerDraft, day: DayKey, id: string): boolean {
  return editTask(data, day, id, (task) => void (task.pr = -1))
}
