// Reminders of tasks: their written form, the times that are offered, and which of them are still to ring.
import { HOUR_MS, MINUTE_MS } from '../base/waits.ts'
import { compareText, pad2, trimSpaces } from '../base/text.ts'
import { entriesOf } from '../base/tables.ts'
import { addDaysToKey, isDayKey } from '../calendar/day-key.ts'
import { formatDayKey, parseDayKey } from '../calendar/local-dates.ts'
import type { Day, DayKey, Task } from '../records/types.ts'
import { isStruck } from '../tasks/carry.ts'
import { MARK } from '../tasks/marks.ts'

/** A local date and time. */
export interface ReminderTime {
  readonly day: DayKey
  readonly hour: number
  readonly minute: number
  /** The device that rings; null for all. */
  readonly dev: string | null
}

const REMINDER = /^(\d{4}-\d{2}-\d{2})T(\d{2}):(\d{2})(?:@([A-Za-z0-9._-]{1,40}))?$/

/** Reads what a task holds: "2026-03-05T09:00", with "@" and a device where only that one rings. */
export function parseReminder(text: unknown): ReminderTime | null {
  const parts = typeof text === 'string' ? REMINDER.exec(text) : null
  if (!parts) return null
  const time = { day: parts[1]!, hour: Number(parts[2]), minute: Number(parts[3]), dev: parts[4] ?? null }
  return isDayKey(time.day) && time.hour < 24 && time.minute < 60 ? time : null
}

/** Such texts sort like the times they name. */
export function reminderTimeText({ day, hour, minute }: ReminderTime): string {
  return `${day}T${pad2(hour)}:${pad2(minute)}`
}

/** What a task holds for this reminder. */
export function reminderKey(time: ReminderTime): string {
  return reminderTimeText(time) + (time.dev ? `@${time.dev}` : '')
}

export function reminderAtOf(date: Date): ReminderTime {
  return { day: formatDayKey(date), hour: date.getHours(), minute: date.getMinutes(), dev: null }
}

/** In the night on which clocks go forward, a time that they leave out is the moment at which they pass it. */
export function reminderDate(time: ReminderTime): Date {
  const date = parseDayKey(time.day)!
  date.setHours(time.hour, time.minute)
  const before = new Date(date)
  while (!isLater(time, reminderAtOf(before))) {
    date.setTime(before.getTime())
    before.setTime(before.getTime() - MINUTE_MS)
  }
  return date
}

function isLater(time: ReminderTime, now: ReminderTime): boolean {
  return reminderTimeText(time) > reminderTimeText(now)
}

export type ReminderChoiceKind = 'hour' | 'evening' | 'tomorrow' | 'dayMorning'
export interface ReminderChoice {
  readonly kind: ReminderChoiceKind
  readonly value: ReminderTime
}

/** The times offered at once for a task of a day: in an hour, this evening, tomorrow, and on its own day. */
export function quickReminderChoices(now: ReminderTime, day: DayKey): ReminderChoice[] {
  const tomorrow = addDaysToKey(now.day, 1)
  const minutes = now.hour * 60 + now.minute
  const morning = (of: DayKey): ReminderTime => ({ day: of, hour: 9, minute: 0, dev: null })
  return [
    { kind: 'hour', value: inAnHour(now) },
    ...(minutes < 20 * 60 + 30
      ? [{ kind: 'evening' as const, value: { day: now.day, hour: 21, minute: 0, dev: null } }]
      : []),
    { kind: 'tomorrow', value: morning(tomorrow) },
    ...(isDayKey(day) && day > tomorrow ? [{ kind: 'dayMorning' as const, value: morning(day) }] : []),
  ]
}

/** On the next five minutes. The night on which clocks go back has an hour twice: a reminder is its first, which may be now. */
function inAnHour(now: ReminderTime): ReminderTime {
  const at = reminderDate(now)
  do at.setTime(at.getTime() + HOUR_MS)
  while (!isLater(reminderAtOf(at), now))
  at.setMinutes(Math.ceil(at.getMinutes() / 5) * 5)
  return reminderAtOf(at)
}

/** What the picker starts with: the present reminder, the morning of a later day, or in an hour. */
export function defaultReminderTime(now: ReminderTime, day: DayKey, current: ReminderTime | null): ReminderTime {
  if (current) return { ...current, dev: null }
  return isDayKey(day) && day > now.day ? { day, hour: 9, minute: 0, dev: null } : inAnHour(now)
}

/** Nobody wants to be reminded of what is done, moved on or struck. */
export function canTakeReminder(task: Task): boolean {
  return trimSpaces(task.text) !== '' && task.mark !== MARK.done && task.mark !== MARK.moved && !isStruck(task)
}

/** Whether the task's menu offers a reminder: one that is there can always be looked at. */
export function hasReminder(task: Task): boolean {
  return canTakeReminder(task) || parseReminder(task.rm) !== null
}

export function reminderId(planner: string, task: string): string {
  return `rm.${planner}.${task.toUpperCase()}`
}

/** "owner": reminders of another device ring only there. "all": this device rings them too. */
export type ReminderMode = 'owner' | 'all'

export type ReminderState = { readonly kind: 'none' | 'here' } | { readonly kind: 'elsewhere'; readonly dev: string }

/** Whether the task is still to ring, and where. */
export function reminderState(
  task: Task,
  now: ReminderTime,
  device: string,
  mode: ReminderMode = 'owner',
): ReminderState {
  const value = parseReminder(task.rm)
  if (!value || !canTakeReminder(task) || !isLater(value, now)) return { kind: 'none' }
  return mode === 'owner' && value.dev !== null && value.dev !== device
    ? { kind: 'elsewhere', dev: value.dev }
    : { kind: 'here' }
}

export interface DueReminder {
  readonly id: string
  /** The planner. */
  readonly book: string
  /** The day that the task stands on. */
  readonly day: DayKey
  readonly value: ReminderTime
  readonly task: string
  readonly text: string
}

/** The days of a planner, or just those with reminders. */
export type ReminderDays = Readonly<Record<DayKey, Pick<Day, 'tasks'>>>

/** What this device will ring for one planner, soonest first. */
export function dueReminders(
  book: string,
  days: ReminderDays,
  now: ReminderTime,
  device: string,
  mode: ReminderMode = 'owner',
  limit = 48,
): DueReminder[] {
  return remindersDue([{ id: book, days }], now, device, mode, limit)
}

/**
 * What this device will ring for all planners, soonest first. A task that stands in several, as after a backup was brought in beside
 * its planner, rings once for the same time: from the planner that comes first.
 */
export function remindersDue(
  planners: readonly { readonly id: string; readonly days: ReminderDays }[],
  now: ReminderTime,
  device: string,
  mode: ReminderMode = 'owner',
  limit = 100,
): DueReminder[] {
  // What was left open and carried on rings from where it stands now.
  const carried = new Set<string>()
  const due = planners.flatMap(({ id: book, days }) =>
    entriesOf(days).flatMap(([day, { tasks }]) =>
      tasks
        .filter((task) => reminderState(task, now, device, mode).kind === 'here')
        .map((task): DueReminder => {
          const value = parseReminder(task.rm)!
          if (task.carriedFrom) carried.add(`${task.carriedFrom.toUpperCase()} ${reminderTimeText(value)}`)
          const text = trimSpaces(task.text)
          return { id: reminderId(book, task.id), book, day, value, task: task.id.toUpperCase(), text }
        }),
    ),
  )
  const rung = new Set<string>()
  const once = due.filter(({ task, value }) => {
    const key = `${task} ${reminderTimeText(value)}`
    return !carried.has(key) && !rung.has(key) && rung.add(key)
  })
  const order = ({ value, book, day, task }: DueReminder) =>
    [reminderTimeText(value), book.toUpperCase(), day, task].join(' ')
  return once.toSorted((a, b) => compareText(order(a), order(b))).slice(0, limit)
}

/** Enough to know what was missed, also after a long time away. */
const MOST_MISSED = 5

/** What should have rung here between two times, while nothing ran that could ring it. */
export function missedReminders(
  planners: Parameters<typeof remindersDue>[0],
  from: ReminderTime,
  now: ReminderTime,
  device: string,
): DueReminder[] {
  const since = remindersDue(planners, from, device, 'owner', Infinity)
  return since.filter(({ value }) => !isLater(value, now)).slice(-MOST_MISSED)
}

export type PermissionStep = 'none' | 'exactAlarm' | 'explainThenAsk' | 'openSettings' | 'unsupported'

/** What has to happen before reminders can ring. */
export function reminderPermissionStep(status: string, exact = true): PermissionStep {
  if (status === 'authorized') return exact ? 'none' : 'exactAlarm'
  if (status === 'notDetermined') return 'explainThenAsk'
  return status === 'denied' ? 'openSettings' : 'unsupported'
}

/** Where a view keeps the id of its device for reminders. */
export const REMINDER_DEVICE_KEY = 'quillmoor.reminder.device'

/** The stored id of this device, or a new one from eight hexadecimal digits. */
export function reminderDeviceId(platform: string, stored: string | null, digits: string): string {
  return stored?.startsWith(`${platform}.`) ? stored : `${platform}.${digits.toLowerCase()}`
}
