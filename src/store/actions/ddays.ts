// D-days: the copies on the days and the planner's list.
import { formatDayKey } from '../../core/calendar/local-dates.ts'
import {
  addDDayIn,
  addSavedDDayIn,
  applyDDayIn,
  copyPreviousDDaysIn,
  type DDayChange,
  editDDayIn,
  editSavedDDayIn,
  type NewDDay,
  removeDDayIn,
  removeSavedDDayIn,
  setDDayWorkdaysIn,
  setSavedDDayRepeatIn,
} from '../../core/edits/ddays.ts'
import { MAX_DDAYS } from '../../core/ddays/ddays.ts'
import type { DayKey, RepeatRule } from '../../core/records/types.ts'
import { usageCount, usageFirstUse } from '../../core/usage/usage.ts'
import { undoLabel } from '../history/labels.ts'
import type { ActionContext } from './context.ts'

export interface SavedDDayChange extends DDayChange {
  /** Stands on every day until its date. */
  readonly att?: boolean
  /** Null ends the repeating. */
  readonly rep?: RepeatRule | null
}

export function ddayActions({ edit, stepEdit, newId, kernel }: ActionContext) {
  const today = () => formatDayKey(new Date(kernel.env.now()))
  return {
    /** A new D-day on a day, by default also in the list. Answers the id of the day's copy; null when the day is full. */
    addDDay(day: DayKey, dday: NewDDay): string | null {
      usageCount('dday.add')
      usageFirstUse('dday')
      const ids = { saved: newId(), copy: newId() }
      return stepEdit(undoLabel('dday'), (data) => addDDayIn(data, day, dday, today(), ids))
    },
    /** Puts a D-day of the list on a day. */
    applyDDay(savedId: string, day: DayKey): boolean {
      return stepEdit(undoLabel('dday'), (data) => applyDDayIn(data, savedId, day, newId()))
    },
    removeDDay(id: string, day: DayKey): void {
      stepEdit(undoLabel('removeDDay'), (data) => removeDDayIn(data, id, day))
    },
    editDDay(id: string, day: DayKey, change: DDayChange): void {
      stepEdit(undoLabel('dday'), (data) => editDDayIn(data, id, day, change), true)
    },
    copyPreviousDDays(day: DayKey): void {
      const ids = Array.from({ length: MAX_DDAYS }, newId)
      stepEdit(undoLabel('dday'), (data) => copyPreviousDDaysIn(data, day, ids))
    },
    /** Whether it counts working days only. */
    setDDayWorkdays(id: string, day: DayKey, on: boolean): void {
      stepEdit(undoLabel('dday'), (data) => setDDayWorkdaysIn(data, id, day, on))
    },

    /** Adds a D-day to the list; answers its id. */
    addLibraryDDay(title: string, date: DayKey, rep: RepeatRule | null = null, att = true, wd = false): string {
      usageCount('dday.add')
      const id = newId()
      stepEdit(undoLabel('dday'), (data) => addSavedDDayIn(data, { id, title, date, rep, att, wd }, today()))
      return id
    },
    editLibraryDDay(id: string, { rep, ...change }: SavedDDayChange): void {
      const label = rep === undefined ? 'dday' : rep === null ? 'repeatOff' : 'repeat'
      edit(
        (data) => {
          editSavedDDayIn(data, id, change, today())
          if (rep !== undefined) setSavedDDayRepeatIn(data, id, rep, today())
        },
        // Written in another window: what is being typed on a page meanwhile stays a step of its own.
        { label: undoLabel(label), scope: () => (rep === undefined ? `dday|${id}` : null) },
      )
    },
    removeLibraryDDay(id: string): void {
      stepEdit(undoLabel('removeSavedDDay'), (data) => removeSavedDDayIn(data, id, today()))
    },
  }
}
