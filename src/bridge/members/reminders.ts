// Reminders that the system shows.
import { matching, oneOf } from '../checks.ts'
import type { ReminderPermission, ReminderRecord } from '../records.ts'
import { call, event, send, value, type Listen, type RulesOf } from '../rule.ts'

export interface RemindersService {
  readonly device: string
  permission(): Promise<ReminderPermission>
  request(): Promise<ReminderPermission>
  /**
   * The two choices match the two parts of `ReminderPermission`, as `authorized` can come with
   * `exactAlarms` false. Nothing is answered: to learn what changed there, ask `permission` again.
   */
  openSettings(which: 'notifications' | 'exactAlarm'): void
  /** Replaces the armed reminders of that planner. */
  schedule(book: string, records: readonly ReminderRecord[]): Promise<void>
  onOpen: Listen<[target: { book: string; day: string }]>
}

/**
 * The planner's id takes 1 to 40 hex digits or hyphens in either case: a UUID with its 36
 * characters passes, an empty id does not.
 */
export const remindersRules: RulesOf<RemindersService> = {
  device: value(),
  permission: { way: 'view', callers: ['main'], args: [], neutral: undefined },
  request: { way: 'view', callers: ['main'], args: [], neutral: undefined },
  openSettings: send(['main'], [oneOf('notifications', 'exactAlarm')]),
  schedule: call(['main'], [matching(/^[0-9a-f-]{1,40}$/i), Array.isArray], undefined),
  onOpen: event('main'),
}
