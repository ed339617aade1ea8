// The calendars of the device. Only a phone or a tablet has them.
import type { DeviceEvent, DeviceOp } from '../../core/calendar-link/events.ts'
import type { DayKey } from '../../core/records/types.ts'
import { day, text } from '../checks.ts'
import { call, event, type Listen, type RulesOf, send, write } from '../rule.ts'

export type CalendarAccess = 'granted' | 'denied' | 'notDetermined' | 'unsupported'

export interface DeviceCalendar {
  readonly id: string
  readonly account: string
  readonly title: string
  readonly writable: boolean
}

export interface CalendarService {
  status(): Promise<CalendarAccess>
  request(): Promise<CalendarAccess>
  openSettings(): void
  calendars(): Promise<readonly DeviceCalendar[]>
  /**
   * Must fail when the calendar cannot be read: an empty answer means that its events were deleted. Every event should have its
   * `uid`, or an edit of it is taken for a deletion and a new event.
   */
  events(calendar: string, from: DayKey, to: DayKey): Promise<readonly DeviceEvent[]>
  /** Names the links whose operation failed. */
  apply(calendar: string, ops: readonly DeviceOp[]): Promise<{ readonly failed: readonly string[] }>
  onChanged: Listen<[]>
}

export const calendarRules: RulesOf<CalendarService> = {
  status: call(['main'], [], 'unsupported'),
  request: call(['main'], [], 'unsupported'),
  openSettings: send(['main']),
  calendars: call(['main'], [], undefined, { fails: true }),
  events: call(['main'], [text, day, day], undefined, { fails: true }),
  apply: write(['main'], text, Array.isArray),
  onChanged: event('main'),
}
