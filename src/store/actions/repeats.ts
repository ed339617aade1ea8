// Tasks that write themselves again.
import { toIsoSeconds } from '../../core/calendar/local-dates.ts'
import { taskOn } from '../../core/edits/day.ts'
import type { MarkResult } from '../../core/edits/marks.ts'
import {
  deleteOccurrenceIn,
  detachOccurrence,
  editRepeatingTask,
  makeRepeatFromTask,
  placeRepeatsOnDay,
  stopRepeatingTask,
  strikeOccurrences,
} from '../../core/edits/repeats.ts'
import type { DayKey, PlannerDraft, RepeatRule } from '../../core/records/types.ts'
import { repeatingTaskById, repeatingTaskOfTask } from '../../core/repeats/repeating-tasks.ts'
import { usageCount, usageFirstUse } from '../../core/usage/usage.ts'
import { undoLabel } from '../history/labels.ts'
import { undoable } from '../history/steps.ts'
import { openPeriod } from './context.ts'
import type { MarkContext } from './marks.ts'

export interface RepeatChange {
  readonly text?: string
  /** Null takes the highlighter away. */
  readonly cat?: number | null
  readonly rule?: RepeatRule
}

/** `shown` are the days on screen: what repeats is written on them at once. */
export function repeatActions({ edit, stepEdit, carryStep, newId, kernel }: MarkContext) {
  function place(data: PlannerDraft, shown: readonly DayKey[], today: DayKey): void {
    for (const day of new Set(shown))
      placeRepeatsOnDay(data, openPeriod(kernel), day, today, { editing: kernel.get().editingDDay })
  }

  return {
    createRepeat(day: DayKey, task: string, rule: RepeatRule, shown: readonly DayKey[], today: DayKey): void {
      usageCount('repeat.add')
      usageFirstUse('repeat')
      const created = toIsoSeconds(new Date(kernel.env.now()))
      stepEdit(undoLabel('createRepeat'), (data) => {
        if (makeRepeatFromTask(data, day, task, rule, created, newId())) place(data, shown, today)
      })
    },
    updateRepeat(id: string, change: RepeatChange, today: DayKey, shown: readonly DayKey[]): void {
      const before = repeatingTaskById(kernel.get().data, id)
      if (!before) return
      const { text = before.text, cat = before.cat, rule = before.rule } = change
      stepEdit(undoLabel('editRepeat'), (data) => {
        editRepeatingTask(data, id, { text, cat: cat ?? undefined, rule }, today)
        place(data, shown, today)
      })
    },
    /** Removes the rule and what it wrote from a day on, but for the task to keep. */
    stopRepeat(id: string, from: DayKey, kept?: string): boolean {
      return stepEdit(undoLabel('stopRepeat'), (data) => stopRepeatingTask(data, id, from, kept))
    },
    /** Deletes a repeating task on this day, or with the whole rule from today on. */
    deleteOccurrence(day: DayKey, task: string, all: boolean, today: DayKey): void {
      stepEdit(undoLabel('deleteOccurrence'), (data) => deleteOccurrenceIn(data, day, task, all, today))
    },
    /** Strikes a repeating task on this day, or cancels all that are to come. */
    strikeOccurrence(day: DayKey, task: string, mode: 'day' | 'all', today: DayKey): MarkResult {
      return carryStep(undoLabel(mode === 'all' ? 'strikeAll' : 'strike'), day, task, 'strike', (data, options) =>
        strikeOccurrences(data, day, task, mode, today, options),
      )
    },
    /**
     * After the text of a repeating task was changed on one day: "all" changes the rule, "day" makes this one a task of its own.
     * Answers the task's id afterwards; null when there is nothing to decide.
     */
    answerOccurrenceEdit(
      day: DayKey,
      task: string,
      choice: 'all' | 'day',
      today: DayKey,
      shown: readonly DayKey[],
    ): string | null {
      const { data } = kernel.get()
      const rule = repeatingTaskOfTask(data, day, task)
      const text = taskOn(data, day, task)?.text ?? ''
      if (!rule || !text.trim()) return null
      const label = undoLabel('editRepeat')
      // It belongs to the typing that it answers. That step has ended by now, and others may follow it when the question waited.
      const last = undoable(kernel.history, data, kernel.snapshots)
      const typed = last && taskOn(last.before, day, task)?.text !== taskOn(last.after, day, task)?.text
      return edit(
        (draft) => {
          if (choice === 'day') return detachOccurrence(draft, day, task, newId())
          if (text !== rule.text) {
            editRepeatingTask(draft, rule.id, { ...rule, text }, today)
            place(draft, shown, today)
          }
          return task
        },
        typed ? { label, merge: 'previous', becomes: () => label } : { label },
      )
    },
  }
}
