// The pads that lie beside a page, as the planner window hands them to the host.
import { bookHasDay, type PeriodSource } from '../../calendar/period.ts'
import { padInkOf } from '../../ink/on-pad.ts'
import { isDayHidden, isSkippedButWritten } from '../../page-plan/hidden-days.ts'
import { extRecord } from '../../records/ext-bag.ts'
import type { DayKey, PageKey, PlannerData } from '../../records/types.ts'
import { daysOfView, itemsAt, type PageView, seenDayOfView } from '../on-page.ts'
import type { DeskPadEntry } from './records.ts'

/**
 * Lists the pinned pads first, then those of each day in view. One helper gathers both, keeping
 * only pads whose view puts them on the desk.
 */
export function deskPadsBeside(
  data: PlannerData,
  period: PeriodSource | null,
  page: PageView,
  today: DayKey,
): DeskPadEntry[] {
  const entriesAt = (at: PageKey, day: DayKey) => {
    const pads = itemsAt(data, at).pads.filter(({ view }) => view.where === 'desk')
    // The day is looked up only when there are pads to mark; for pins it is the page's seen day.
    // The key is left out, not set to false, when tasks are possible.
    const noTasks =
      pads.length > 0 && (!bookHasDay(period, day) || isDayHidden(data, day, period) || isSkippedButWritten(data, day))
    return pads.map(({ ns, id }): DeskPadEntry => {
      return { id, ns, item: extRecord(data, ns, id)!, ...padInkOf(data, id), ...(noTasks && { noTasks }) }
    })
  }
  // A day listed twice would otherwise hand over its pads twice.
  const days = [...new Set(daysOfView(page, today))]
  return [...entriesAt('pin', seenDayOfView(page, today)), ...days.flatMap((day) => entriesAt(`d:${day}`, day))]
}
