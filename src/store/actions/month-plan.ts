// Edits of the plan beside a month, and of what the days show of it.
import { isDayKey } from '../../core/calendar/day-key.ts'
import { toIsoSeconds } from '../../core/calendar/local-dates.ts'
import { bookHasDay } from '../../core/calendar/period.ts'
import { addTaskAfterLastIn, taskLineOf } from '../../core/edits/tasks.ts'
import { habitRowShown, habitText, setHabitRowShownIn } from '../../core/month-plan/habits.ts'
import {
  applyMonthPlanPatch,
  isTicked,
  monthNamespaceOf,
  type MonthPlanBox,
  type MonthPlanOp,
  monthPlanOf,
  monthPlanPatch,
  moveUpHabits,
} from '../../core/month-plan/plan.ts'
import type { DayKey } from '../../core/records/types.ts'
import { usageCount, usageFirstUse, usagePageEdit, usageSettingChanged } from '../../core/usage/usage.ts'
import { asSeen } from '../as-seen.ts'
import { type ActionContext, openPeriod } from './context.ts'
import { isEditable } from '../kernel.ts'
import { undoLabel } from '../history/labels.ts'

/** Each answers whether it did anything. */
export function monthPlanActions({ kernel, stepEdit, stepCleanup, newId }: ActionContext) {
  const editable = () => isEditable(kernel.get())
  const actions = {
    /** `month` is "YYYY-MM". */
    runMonthPlanOp(month: string, op: MonthPlanOp, typing = false): boolean {
      const namespace = monthNamespaceOf(month)
      if (!namespace || !editable()) return false
      const { memo } = monthPlanOf(kernel.get().data, month)
      const patch = monthPlanPatch(op, toIsoSeconds(new Date(kernel.env.now())), memo)
      if (!Object.keys(patch).length) return false
      const habits = op.k.startsWith('habit') || op.k === 'copyHabits'
      const label = undoLabel(habits ? 'habit' : 'monthPlan')
      if (!stepEdit(label, (data) => applyMonthPlanPatch(data, namespace, patch), typing)) return false
      usagePageEdit('mplan', month)
      if (op.k === 'habitDay') {
        usageCount('habit.toggle')
        usageFirstUse('habit')
      }
      return true
    },
    tickMonthPlan(month: string, box: MonthPlanBox): boolean {
      const on = !asSeen(kernel, (data) => isTicked(monthPlanOf(data, month), box))
      return actions.runMonthPlanOp(month, { ...box, on })
    },
    /** No step of its own: undoing that would take them out of their rows, only to have them moved up again. */
    moveUpHabits(month: string): void {
      if (editable()) stepCleanup((data) => moveUpHabits(data, month))
    },
    setHabitRowShown(shown: boolean): boolean {
      if (!editable() || habitRowShown(kernel.get().data) === shown) return false
      stepEdit({ text: habitText('shown') }, (data) => setHabitRowShownIn(data, shown))
      usageCount('habit.row_toggle')
      usageSettingChanged('habit_row')
      return true
    },
    /** Also on a hidden day, which has its page again from then on. */
    addTaskToDay(day: DayKey, text: string): boolean {
      const line = taskLineOf(text)
      if (!line || !editable() || !isDayKey(day) || !bookHasDay(openPeriod(kernel), day)) return false
      stepEdit(undoLabel('task'), (data) => addTaskAfterLastIn(data, day, { id: newId(), text: line }), true)
      return true
    },
  }
  return actions
}
