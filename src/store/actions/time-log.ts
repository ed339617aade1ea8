// The time of a day's tasks.
import { dayFaceOf } from '../../core/pageplan/faces.ts'
import type { DayKey } from '../../core/records/types.ts'
import { repaintTaskCells, setTaskTimeIn } from '../../core/timelog/paint.ts'
import { setTimeLogMemo } from '../../core/timelog/timelog.ts'
import type { TimeError } from '../../core/timelog/timetexts.ts'
import { undoLabel } from '../labels.ts'
import type { ActionContext } from './context.ts'

export function timeLogActions({ stepEdit, kernel }: ActionContext) {
  return {
    /** Reads a typed time; a blank text clears it. Answers what is wrong with the text, else null. */
    setTaskTime(day: DayKey, task: string, text: string, category: number | null = null): TimeError | null {
      const isTimeLogPage = dayFaceOf(kernel.get().data, day) === 'tlog'
      const answer = stepEdit(undoLabel(text.trim() ? 'setTime' : 'clearTime'), (data) =>
        setTaskTimeIn(data, day, task, text, category, isTimeLogPage),
      )
      return answer === 'noTask' ? null : answer
    },
    setTlogMemo(day: DayKey, text: string): void {
      stepEdit(undoLabel('timeLogMemo'), (data) => setTimeLogMemo(data, day, text), true)
    },
    /** Paints the cells of the task's time with its pen. */
    repaintTask(day: DayKey, task: string): void {
      stepEdit(undoLabel('repaint'), (data) => repaintTaskCells(data, day, task))
    },
  }
}
