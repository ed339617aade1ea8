// The time of a day's tasks.
import type { DayKey } from '../../core/records/types.ts'
import { repaintTaskCells, setTaskTimeIn } from '../../core/time-log/paint.ts'
import { setTimeLogMemo, type TimeLogEntry } from '../../core/time-log/time-log.ts'
import type { TimeError } from '../../core/time-log/typed-times.ts'
import { undoLabel } from '../history/labels.ts'
import type { ActionContext } from './context.ts'

export function timeLogActions({ stepEdit }: ActionContext) {
  return {
    /** A range, or a text to read as one; a blank text clears the time. Answers what is wrong with the text, else null. */
    setTaskTime(
      day: DayKey,
      task: string,
      time: string | TimeLogEntry,
      category: number | null = null,
    ): TimeError | null {
      const answer = stepEdit(undoLabel(typeof time !== 'string' || time.trim() ? 'setTime' : 'clearTime'), (data) =>
        setTaskTimeIn(data, day, task, time, category),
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
