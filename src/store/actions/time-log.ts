// The time of a day's tasks.
import { dayFaceOf } from '../../core/pageplan/faces.ts'
import type { DayKey } from '../../core/records/types.ts'
import { repaintTaskCells, setTaskTimeIn } from '../../core/timelog/paint.ts'
import { setTimeLogMemo, type TimeLogEntry } from '../../core/timelog/timelog.ts'
import type { TimeError } from '../../core/timelog/timetexts.ts'
import { undoLabel } from '../labels.ts'
import type { ActionContext } from './context.ts'

export function timeLogActions({ stepEdit, kernel }: ActionContext) {
  return {
    /** A range, or a text to read as one; a blank text clears the time. Answers what is wrong with the text, else null. */
    setTaskTime(
      day: DayKey,
      task: string,
      time: string | TimeLogEntry,
      category: number | null = null,
    ): TimeError | null {
      const isTimeLogPage = dayFaceOf(kernel.get().data, day) === 'tlog'
      const answer = stepEdit(undoLabel(typeof time !== 'string' || time.trim() ? 'setTime' : 'clearTime'), (data) =>
        setTaskTimeIn(data, day, task, time, category, isTimeLogPage),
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
