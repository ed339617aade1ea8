// What pages and menus know of the calendar link. All the rest loads only where its flag is on.
import { createStore } from 'zustand/vanilla'
import type { CalendarAccess } from '../../bridge/members/calendar.ts'
import { remembered } from '../../core/base/produce.ts'
import { hasLiveLink, hiddenCalendarRows, isCalendarOn } from '../../core/calendar-link/links.ts'
import type { DeleteQuestion } from '../../core/calendar-link/merge.ts'
import { DailyPageGeometry } from '../../core/daily/layout.ts'
import type { DayKey, PlannerData, Task } from '../../core/records/types.ts'
import { taskText } from '../../core/tasks/menu-texts.ts'
import { tasksOnPage } from '../../core/tasks/on-page.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { featureOn } from '../../store/shared/features.ts'
import type { MenuAction } from '../../ui/overlays/menus.tsx'
import { storeHook } from '../../ui/state/store-hook.ts'
import type { TaskRef } from '../tasks/task-ref.ts'

/** Preview and questions name their planner, and show only while that is open. */
interface DeviceCalendarState {
  readonly access: CalendarAccess
  /** What chosen calendars would bring in once they are confirmed. */
  readonly preview: { readonly book: string; readonly count: number; readonly calendars: readonly string[] } | null
  readonly askDelete: readonly (DeleteQuestion & { readonly book: string; readonly calendar: string })[]
  /** The task that is to be sent although it has a reminder. */
  readonly askSend: { readonly book: string | null; readonly day: DayKey; readonly id: string } | null
}

export const deviceCalendarStore = createStore<DeviceCalendarState>(() => ({
  access: 'unsupported',
  preview: null,
  askDelete: [],
  askSend: null,
}))
export const useDeviceCalendar = storeHook(deviceCalendarStore)

export const hasCalendarLink = (data: PlannerData, taskId: string): boolean =>
  featureOn('deviceCalendar') && hasLiveLink(data, taskId)

export function calendarMenuItem({ planner, day, task }: TaskRef): MenuAction | null {
  const { data, dataOf: book } = planner.getState()
  if (!featureOn('deviceCalendar') || planner !== plannerStore || !isCalendarOn(data) || !task.text.trim()) return null
  const { id } = task
  const actions = () => import('./actions.ts')
  if (hasLiveLink(data, id))
    return {
      label: taskText('calendarUnlink'),
      onSelect: () => void actions().then((link) => link.dropCalendarLink(id)),
    }
  return {
    label: taskText('calendarSend'),
    onSelect: () => {
      if (task.rm) deviceCalendarStore.setState({ askSend: { book, day, id } })
      else void actions().then((link) => link.linkTaskToCalendar(day, id))
    },
  }
}

const NONE: readonly Task[] = []
const split = remembered((tasks: readonly Task[]) => hiddenCalendarRows(tasks, DailyPageGeometry.taskCount))

/**
 * `beyond` are those that no page has room for. A picture or a print has no list to open, so there all others stand on the page, also the
 * events that are hidden on a live one.
 */
export function dailyPageTasks(tasks: readonly Task[], still = false) {
  const { shown, beyond } = tasksOnPage(tasks)
  return { ...(featureOn('deviceCalendar') && !still ? split(shown) : { shown, hidden: NONE }), beyond }
}
