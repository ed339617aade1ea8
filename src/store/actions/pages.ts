// Moving, changing, skipping and restoring a day's page.
import { weekStartNumber } from '../../core/calendar/weeks.ts'
import { redateDay } from '../../core/edits/redate.ts'
import { restoreDayIn, skipDayIn } from '../../core/edits/skip.ts'
import { swapDayPage } from '../../core/edits/swap.ts'
import { setDayShownIn } from '../../core/page-plan/hidden-days.ts'
import type { DayKey } from '../../core/records/types.ts'
import { unnotedWeekStart } from '../device/week-start.ts'
import { undoLabel } from '../history/labels.ts'
import { type ActionContext, openPeriod } from './context.ts'

/** Each answers whether it changed anything. */
export function pageActions({ stepEdit, newId, kernel }: ActionContext) {
  return {
    /** Moves everything on a day to another one. */
    redate(from: DayKey, to: DayKey): boolean {
      const weekStart = weekStartNumber(unnotedWeekStart())
      return stepEdit(undoLabel('redate'), (data) => redateDay(data, openPeriod(kernel), from, to, newId, weekStart))
    },
    /** Gives a day another kind of page; what is written stays. */
    swapPage(day: DayKey, choice: string): boolean {
      const { dataOf } = kernel.get()
      const now = new Date(kernel.env.now())
      return dataOf !== null && stepEdit(undoLabel('swapPage'), (data) => swapDayPage(data, dataOf, day, choice, now))
    },
    restoreDay(day: DayKey): boolean {
      return stepEdit(undoLabel('restoreDay'), (data) => restoreDayIn(data, day, { book: openPeriod(kernel) }))
    },
    /** Turns a day that the weekday rule hides on, or off again. */
    setDayShown(day: DayKey, shown: boolean): boolean {
      return stepEdit(undoLabel(shown ? 'writeDay' : 'hideDay'), (data) => setDayShownIn(data, day, shown))
    },
    skipDay(day: DayKey): boolean {
      return stepEdit(undoLabel('skipDay'), (data) => skipDayIn(data, openPeriod(kernel), day))
    },
  }
}
