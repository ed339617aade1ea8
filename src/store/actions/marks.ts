// Marks, strikes and progress of tasks, with the copy that each of them may write on a later day or take back.
import { type CarryResult, NOTHING_CARRIED } from '../../core/edits/carry.ts'
import {
  carryOnTo,
  chooseMarkIn,
  clearProgressIn,
  cycleMarkIn,
  type MarkResult,
  setProgressIn,
  strikeTaskIn,
} from '../../core/edits/marks.ts'
import { taskOn } from '../../core/edits/day.ts'
import { setDetailIn } from '../../core/edits/tasks.ts'
import type { DayKey, Mark } from '../../core/records/types.ts'
import { MARK } from '../../core/tasks/marks.ts'
import { groupPensOn } from '../../core/tasks/rows.ts'
import { usageCount, usageSettingChanged } from '../../core/usage/usage.ts'
import { asSeen } from '../as-seen.ts'
import type { createCarrySteps } from './carry-steps.ts'
import { undoLabel } from '../history/labels.ts'
import { type ActionContext, openPeriod } from './context.ts'

const MARK_NAMES = ['clear', 'done', 'partial', 'missed', 'moved']
export const countMark = (mark: number | undefined): void =>
  usageCount(`task.mark/${mark === undefined ? 'other' : (MARK_NAMES[mark] ?? 'other')}`)

export interface MarkContext extends ActionContext {
  readonly carryStep: ReturnType<typeof createCarrySteps>['carryStep']
}

export function markActions({ carryStep, stepEdit, kernel }: MarkContext) {
  const markOf = (day: DayKey, task: string): Mark | undefined =>
    kernel
      .get()
      .day(day)
      .tasks.find((other) => other.id === task)?.mark

  return {
    setMark(day: DayKey, task: string, mark: Mark): CarryResult {
      countMark(mark)
      return carryStep(undoLabel('mark'), day, task, 'mark', (data, options) =>
        chooseMarkIn(data, day, task, mark, options),
      )
    },
    /** The next mark: none, done, partial, missed, moved. */
    cycleMark(day: DayKey, task: string): CarryResult {
      const seen = asSeen(kernel, (data) => taskOn(data, day, task)?.mark)
      const result = carryStep(undoLabel('mark'), day, task, 'mark', (data, options) =>
        cycleMarkIn(data, day, task, options, seen),
      )
      // A task of a partner's plan has moved on itself.
      countMark(markOf(day, task) ?? MARK.moved)
      return result
    },
    postpone(day: DayKey, task: string): CarryResult {
      countMark(4)
      return carryStep(undoLabel('postpone'), day, task, 'mark', (data, options) =>
        chooseMarkIn(data, day, task, MARK.moved, options),
      )
    },
    /** Marks the task moved and writes it on the chosen day; nothing is carried when that day does not take it. */
    carryTo(day: DayKey, task: string, target: DayKey): CarryResult {
      countMark(4)
      return carryStep(undoLabel('carry'), day, task, 'mark', (data, { period, spareId }) => ({
        ...NOTHING_CARRIED,
        carried: carryOnTo(data, period, day, task, target, spareId),
      }))
    },
    setStrike(day: DayKey, task: string, on: boolean): MarkResult {
      if (on) usageCount('task.mark/struck')
      return carryStep(undoLabel(on ? 'strike' : 'unstrike'), day, task, on ? 'strike' : 'mark', (data, options) =>
        strikeTaskIn(data, day, task, on, options),
      )
    },
    /** 0 to 100; the mark follows. */
    setProgress(day: DayKey, task: string, percent: number): MarkResult {
      usageCount('task.progress')
      return carryStep(undoLabel('progress'), day, task, 'mark', (data, options) =>
        setProgressIn(data, day, task, percent, options),
      )
    },
    clearProgress(day: DayKey, task: string): void {
      stepEdit(undoLabel('progress'), (data) => void clearProgressIn(data, day, task))
    },
    /** Also on the task's copy while nobody has worked on that. */
    setDetail(day: DayKey, task: string, text: string): boolean {
      return stepEdit(undoLabel('details'), (data) => setDetailIn(data, openPeriod(kernel), day, task, text))
    },
    /** Whether partial or missed tasks are carried on. */
    setCarry(which: 'partial' | 'missed', on: boolean): void {
      const name = which === 'partial' ? 'carryPartial' : 'carryMissed'
      if ((kernel.get().data.prefs[name] ?? false) === on) return
      usageSettingChanged('carry')
      stepEdit(undoLabel('settings'), (data) => void (data.prefs[name] = on))
    },
    setGroupPens(on: boolean): void {
      if (groupPensOn(kernel.get().data.prefs) === on) return
      stepEdit(undoLabel('settings'), (data) => void (data.prefs.groupPens = on))
    },
  }
}
