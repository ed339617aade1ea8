// Moving tasks up and down on their day.
import { editDayRecord, readDayRecord } from '../../core/edits/day.ts'
import { currentHandFontId } from '../../core/lettering/current-font.ts'
import { dayFaceOf } from '../../core/page-plan/faces.ts'
import { effectivePens } from '../../core/pens/pens.ts'
import type { DayKey } from '../../core/records/types.ts'
import { planTaskReorder, type ReorderSubject, type TaskReorderPlan } from '../../core/tasks/reorder.ts'
import { applyRowPlan, emptyRowRemoval, sameRowPlan } from '../../core/tasks/row-plan.ts'
import { partnerTaskIds, type LongTaskMode, type TaskFace } from '../../core/tasks/rows.ts'
import { undoLabel } from '../history/labels.ts'
import type { ActionContext } from './context.ts'

export function rowActions({ stepEdit, kernel }: ActionContext) {
  const faceOf = (day: DayKey): TaskFace => (dayFaceOf(kernel.get().data, day) === 'tasks' ? 'tasks' : 'daily')

  /** Where a task or the group of its highlighter can go; `mode` tells how the page shows long texts. */
  function taskReorderPlan(day: DayKey, subject: ReorderSubject, mode: LongTaskMode): TaskReorderPlan | null {
    const { data } = kernel.get()
    const pens = new Set(effectivePens(data).map((pen) => pen.id))
    return planTaskReorder(
      readDayRecord(data, day),
      subject,
      mode,
      pens,
      faceOf(day),
      partnerTaskIds(kernel.get().data.ext),
      currentHandFontId(),
    )
  }

  /** Moves the tasks to a slot of the plan; false when that changes nothing or the day has changed since the plan was made. */
  function moveTasks(day: DayKey, plan: TaskReorderPlan, slot: number, mode: LongTaskMode): boolean {
    const target = plan.slots[slot]
    const now = taskReorderPlan(day, plan.subject, mode)
    if (!target || slot === plan.original || !now || !sameRowPlan(plan.cells, now.cells)) return false
    return stepEdit(
      undoLabel('moveTask'),
      (data) => editDayRecord(data, day, (record) => applyRowPlan(record, target.rows)).length > 0,
    )
  }

  return {
    taskReorderPlan,
    moveTasks,
    /** One place down or up, alone or with its group. */
    stepTask(day: DayKey, task: string, down: boolean, mode: LongTaskMode, group = false): boolean {
      const plan = taskReorderPlan(day, { kind: group ? 'group' : 'task', id: task }, mode)
      return plan !== null && moveTasks(day, plan, plan.original + (down ? 1 : -1), mode)
    },
    /** Closes a free line: everything below it moves up. */
    removeEmptyTaskRow(day: DayKey, row: number, mode: LongTaskMode): boolean {
      const rows = emptyRowRemoval(
        readDayRecord(kernel.get().data, day),
        row,
        mode,
        faceOf(day),
        partnerTaskIds(kernel.get().data.ext),
        currentHandFontId(),
      )
      if (!rows) return false
      return stepEdit(
        undoLabel('removeRow'),
        (data) => editDayRecord(data, day, (record) => applyRowPlan(record, rows)).length > 0,
      )
    },
  }
}
