// What is written on a day and in a week beside the tasks.
import { type Draft, produce } from '../../core/base/produce.ts'
import { weekKeyOf } from '../../core/calendar/weeks.ts'
import {
  editDayRecord,
  editWeekRecord,
  setCommentIn,
  setDayOffIn,
  setMemoIn,
  setMemoTagIn,
  setSlotsIn,
  setThemeIn,
} from '../../core/edits/day.ts'
import { trimLineEnd } from '../../core/lettering/ruled-text.ts'
import type { Day, DayKey, Prefs, Week } from '../../core/records/types.ts'
import { usageCount } from '../../core/usage/usage.ts'
import { asSeen } from '../as-seen.ts'
import { undoLabel } from '../history/labels.ts'
import { weekStart } from '../device/week-start.ts'
import type { ActionContext } from './context.ts'

export function dayActions({ edit, stepEdit, stepCleanup, scheduleSave, kernel }: ActionContext) {
  return {
    /** Any edit of a day, as typing. Named actions are better where there is one. */
    editDay(day: DayKey, change: (record: Draft<Day>) => void): void {
      stepEdit(undoLabel('edit'), (data) => void editDayRecord(data, day, change), true)
      scheduleSave()
    },
    /** The week that holds the day; its record is made when there is none. */
    editWeek(day: DayKey, change: (record: Draft<Week>) => void): void {
      stepEdit(undoLabel('edit'), (data) => editWeekRecord(data, weekKeyOf(day, weekStart()), change), true)
      scheduleSave()
    },
    /** The same star once more takes the rating away. */
    rateWeek(day: DayKey, star: number): void {
      const key = weekKeyOf(day, weekStart())
      const stars = star === asSeen(kernel, ({ weeks }) => weeks[key]?.stars) ? 0 : star
      stepEdit(undoLabel('edit'), (data) => editWeekRecord(data, key, (week) => void (week.stars = stars)))
    },
    /** A new page kind alone belongs to the step before it. */
    editPrefs(change: (prefs: Draft<Prefs>) => void): void {
      const before = kernel.get().data.prefs
      const after = produce(before, change)
      const names = new Set([...Object.keys(before), ...Object.keys(after)]) as Set<keyof Prefs>
      const viewOnly = [...names].every((name) => name === 'lastKind' || after[name] === before[name])
      edit(
        (data) => change(data.prefs),
        viewOnly ? { label: undoLabel('view'), merge: 'previous' } : { label: undoLabel('settings'), typing: true },
      )
    },

    setComment(day: DayKey, text: string): void {
      stepEdit(undoLabel('comment'), (data) => setCommentIn(data, day, text), true)
    },
    /** Takes empty lines off its end when it is left. */
    trimComment(day: DayKey): void {
      const comment = kernel.get().data.days[day]?.comment ?? ''
      const trimmed = trimLineEnd(comment)
      if (trimmed !== comment) stepCleanup((data) => setCommentIn(data, day, trimmed))
    },
    setMemo(day: DayKey, index: number, text: string): void {
      stepEdit(undoLabel('memo'), (data) => setMemoIn(data, day, index, text), true)
    },
    setMemoTag(day: DayKey, index: number, text: string): void {
      stepEdit(undoLabel('memo'), (data) => setMemoTagIn(data, day, index, text), true)
    },
    setDayOff(day: DayKey, off: boolean): void {
      stepEdit(undoLabel('dayOff'), (data) => setDayOffIn(data, day, off))
    },
    /** Null takes the day's own colour away. */
    setTheme(day: DayKey, colour: number | null): void {
      stepEdit(undoLabel('theme'), (data) => setThemeIn(data, day, colour))
    },
    /** All 144 cells of the timetable. */
    setSlots(day: DayKey, slots: readonly number[]): void {
      usageCount('timetable.paint')
      stepEdit(undoLabel('paint'), (data) => setSlotsIn(data, day, slots))
    },
  }
}
