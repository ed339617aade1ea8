// The links between tasks and events of the device's calendars, as the planner stores them. A link has the id of its task, and
// stays after it has ended, so that its event never comes in again.
import { extRecord, type HasExt } from '../records/ext-bag.ts'
import type { DayKey, Task } from '../records/types.ts'

export const DEVICE_CALENDAR_NS = { links: 'callink', settings: 'calview' } as const

/**
 * `new`: sent, but without an event yet. `off`: the planner's link was switched off. `unlinked`: the event was deleted and the
 * task kept. `ask`: the task was deleted, and the person is asked about the event.
 */
export type LinkState = 'new' | 'on' | 'off' | 'dropped' | 'unlinked' | 'ask'

export interface CalendarLink {
  readonly id: string
  readonly key: string
  /** The planner made the event. */
  readonly own: boolean
  /** The calendar that holds the event; empty while there is none. */
  readonly src: string
  readonly via: string | null
  /** Title and day as task and event last agreed on them. */
  readonly t: string
  readonly d: DayKey
  /** Time and last day, which only the event has. */
  readonly tm: string | null
  readonly ed: DayKey | null
  readonly st: LinkState
  /** The event repeats. */
  readonly rep?: boolean
  /** It has an alarm. */
  readonly al?: boolean
}

/** In place of its time, the label of a task whose event was deleted. */
export const EVENT_GONE = '!'

export const isLiveLink = (link: { readonly st?: unknown } | null): boolean => link?.st === 'on' || link?.st === 'new'

export const hasLiveLink = (data: HasExt, taskId: string): boolean =>
  isLiveLink(extRecord(data, DEVICE_CALENDAR_NS.links, taskId))

export const isCalendarOn = (data: HasExt): boolean => extRecord(data, DEVICE_CALENDAR_NS.settings, 'cfg')?.on === true

/** A day full of events must not squeeze the page: those beyond its lines are listed apart. */
export function hiddenCalendarRows(tasks: readonly Task[], rows: number) {
  const isHidden = ({ cl, row = 0 }: Task) => typeof cl === 'string' && cl !== EVENT_GONE && row >= rows
  const hidden = tasks.filter(isHidden)
  return { hidden, shown: hidden.length ? tasks.filter((task) => !isHidden(task)) : tasks }
}
