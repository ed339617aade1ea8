// Events of the device's calendars, and what makes two of them the same.
import { utf8Bytes } from '../base/digest.ts'
import { uuidV5 } from '../base/ids.ts'
import { civilOfKey, isDayKey } from '../calendar/day-key.ts'
import type { DayKey } from '../records/types.ts'

/** One occurrence, as the device gives it. */
export interface DeviceEvent {
  /** Names it on this device. */
  readonly eid: string
  /** Names it on every device. Without it a change of the title, day or time makes it another event. */
  readonly uid?: string
  /** Which instance of a repeating event it is. */
  readonly occ?: string
  readonly title: string
  readonly day: DayKey
  readonly time?: string
  readonly endDay: DayKey
  readonly endTime?: string
  readonly recurring: boolean
  readonly hasAlarm: boolean
  readonly modifiedMs?: number
  readonly mark?: string
  readonly notes?: string
}

/** Where something was read: the calendar, and the service that answered. */
export interface EventSource {
  readonly src: string
  readonly via: string | null
}

export type CalendarEvent = DeviceEvent & EventSource

export type DeviceOp = { readonly link: string } & (
  | {
      readonly op: 'create'
      readonly title: string
      readonly day: DayKey
      readonly notes: string
      readonly mark: string
    }
  | { readonly op: 'update'; readonly eid: string; readonly title: string; readonly day: DayKey }
  | { readonly op: 'remove'; readonly eid: string; readonly why: 'duplicate' | 'taskDeleted' }
  | { readonly op: 'stripAlarm'; readonly eid: string }
)

const LINK_ID_SPACE = '5C9A7D8E-3B1F-5F2A-9C44-6E0B7A1D2F30'
const MARK = 'quillmoorcal:'

export const isUsableEvent = ({ eid, day, title }: DeviceEvent): boolean =>
  typeof eid === 'string' && eid !== '' && isDayKey(day) && typeof title === 'string'

export const eventFingerprint = ({ title, day, time, endDay, endTime }: DeviceEvent): string =>
  JSON.stringify([title, day, time ?? null, endDay, endTime ?? null])

export function eventKey(event: CalendarEvent): string {
  if (!event.uid) return `f:${event.src}|${eventFingerprint(event)}`
  return event.occ ? `u:${event.uid}|${event.occ}` : `u:${event.uid}`
}

/** Every device comes to the same id, so two that bring in one event write one task. */
export const calendarLinkId = (key: string): string => uuidV5(LINK_ID_SPACE, key)

/** An event of the planner's own carries both, since not every calendar keeps the mark. */
export const linkEventMark = (id: string): string => MARK + id
export const linkNoteLine = (id: string): string => `quillmoor:${id}`

export function calendarMarkOf({ mark, notes }: DeviceEvent): string | null {
  if (typeof mark === 'string' && mark.startsWith(MARK)) return mark.slice(MARK.length).toUpperCase()
  const lastLine = typeof notes === 'string' ? notes.trimEnd().split('\n').at(-1)!.trim() : ''
  return /^quillmoor:([0-9a-fA-F-]{36})$/.exec(lastLine)?.[1]!.toUpperCase() ?? null
}

export const eventEndDay = ({ day, endDay }: DeviceEvent): DayKey | null =>
  endDay !== day && isDayKey(endDay) ? endDay : null

/** What stands beside its task. */
export function eventTimeText(event: DeviceEvent): string {
  const end = eventEndDay(event)
  return end ? [event.day, end].map((day) => civilOfKey(day)!.slice(1).join('/')).join('–') : (event.time ?? '')
}

export const otherSource = (a: EventSource, b: EventSource): boolean => a.src !== b.src || a.via !== b.via

/** The ids of calendars differ from device to device; account and title do not. FNV-1a over 64 bits. */
export function calendarSourceId(account: string, title: string): string {
  let hash = 14695981039346656037n
  for (const byte of utf8Bytes(`${account}|${title}`.toLowerCase()))
    hash = BigInt.asUintN(64, (hash ^ BigInt(byte)) * 1099511628211n)
  return `s${hash.toString(16).padStart(16, '0')}`
}

/** How many tasks these events would become. */
export function countNewEvents(
  events: readonly CalendarEvent[],
  links: ReadonlyMap<string, unknown>,
  from: DayKey,
  to: DayKey,
): number {
  const counted = new Set<string>()
  return events.filter((event) => {
    const [key, fingerprint] = [eventKey(event), eventFingerprint(event)]
    if (event.day < from || event.day > to || calendarMarkOf(event) || links.has(calendarLinkId(key))) return false
    if (counted.has(key) || counted.has(fingerprint)) return false
    counted.add(key).add(fingerprint)
    return true
  }).length
}
