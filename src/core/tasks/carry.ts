// Which tasks are written again on a later day, and when such a copy may be taken back.
import type { DayKey, Mark, Prefs, Task } from '../records/types.ts'
import { reminderAfterMove } from '../reminders/moved.ts'
import { MARK, progressOf } from './marks.ts'

export interface TaskPlace {
  readonly day: DayKey
  readonly task: Task
}

type CarryPrefs = Pick<Prefs, 'carryPartial' | 'carryMissed'>

export function isStruck(task: Pick<Task, 'cx'>): boolean {
  return task.cx === true
}

/** Moved always; partly done and missed where the planner says so. */
export function markCarries(mark: Mark, prefs: CarryPrefs): boolean {
  return (
    mark === MARK.moved ||
    (mark === MARK.partial && prefs.carryPartial === true) ||
    (mark === MARK.missed && prefs.carryMissed === true)
  )
}

export function carriesUnder(task: Pick<Task, 'cx' | 'mark'>, prefs: CarryPrefs): boolean {
  return !isStruck(task) && markCarries(task.mark, prefs)
}

export function isOpenMark(mark: Mark): boolean {
  return mark === MARK.partial || mark === MARK.missed || mark === MARK.moved
}

/** Left open, whatever the planner's carry options. */
export function carriesOver(task: Pick<Task, 'cx' | 'mark'>): boolean {
  return !isStruck(task) && isOpenMark(task.mark)
}

/** A carried copy that nobody has worked on: only such a copy is ever taken back. */
export function isUntouchedCopy({ day, task: copy }: TaskPlace, { day: from, task: source }: TaskPlace): boolean {
  return (
    copy.mark === MARK.none &&
    copy.text === source.text &&
    copy.cat === source.cat &&
    !isStruck(copy) &&
    (copy.rm === undefined || copy.rm === reminderAfterMove(source.rm ?? '', from, day)) &&
    sameProgress(copy, source) &&
    sameDetail(copy, source)
  )
}

/** A progress that was switched off says no more than one that never was. */
export function sameProgress(copy: Task, source: Task): boolean {
  return copy.pr === undefined || progressOf(copy) === progressOf(source)
}

export function sameDetail(copy: Task, source: Task): boolean {
  return copy.dt === undefined || copy.dt === (source.dt ?? '')
}
