// What reminders of tasks say on their page and as notifications.
import type { DayKey, Task } from '../records/types.ts'
import { parseReminder, reminderTimeText, type ReminderTime } from './reminders.ts'
import { addDaysToKey } from '../calendar/day-key.ts'
import { cutToLength } from '../lettering/cut.ts'
import { taskDayLabel } from '../texts/dates.ts'
import { textTable } from '../texts/text-table.ts'

export const reminderText = textTable({
  body: ['{date} 할 일', 'Task for {date}'],
  missed: ['지나간 알림 · {when}', 'Missed · {when}'],
  today: ['오늘 {time}', 'Today {time}'],
  nextDay: ['내일 {time}', 'Tomorrow {time}'],
  otherDay: ['{day} {time}', '{day}, {time}'],
  am: ['오전 {time}', '{time} AM'],
  pm: ['오후 {time}', '{time} PM'],
  bell: ['미리 알림 {when}', 'Reminder {when}'],
  otherDevice: ['다른 기기', 'another device'],
})

/** "오후 1:30" or "1:30 PM". */
export function clockText(hour: number, minute: number): string {
  // Hours 0 and 12 both leave 0 and so read 12: 0:05 becomes "12:05 AM", 13:30 becomes "1:30 PM".
  const time = `${hour % 12 || 12}:${String(minute).padStart(2, '0')}`
  return reminderText(hour < 12 ? 'am' : 'pm', { time })
}

export function reminderWhen({ day, hour, minute }: ReminderTime, today: DayKey): string {
  const time = clockText(hour, minute)
  if (day === today) return reminderText('today', { time })
  // Counted on the calendar and not by adding 1 to the number, so on 31 March the next day is 1
  // April.
  if (day === addDaysToKey(today, 1)) return reminderText('nextDay', { time })
  return reminderText('otherDay', { day: taskDayLabel(day), time })
}

const devices: Readonly<Record<string, string>> = {
  iphone: 'iPhone',
  ipad: 'iPad',
  mac: 'Mac',
  android: 'Android',
  windows: 'Windows',
}

export function reminderDeviceName(id: string): string {
  // The part before the first dot is the platform, as reminderDeviceId writes it:
  // "windows.0a1b2c3d" gives "Windows".
  const kind = id.split('.')[0]!
  // Own keys only: a kind such as "constructor" would otherwise find what each object inherits
  // instead of a name.
  return Object.hasOwn(devices, kind) ? devices[kind]! : reminderText('otherDevice')
}

/** The reminder of a task that is still to come. */
export function comingReminder(task: Task, now: ReminderTime): ReminderTime | null {
  const value = parseReminder(task.rm)
  // Comparing the texts compares the times, because every part is padded to a fixed width. The
  // device is left out of both sides.
  return value && reminderTimeText(value) > reminderTimeText(now) ? value : null
}

/** A task as the title of a notification: one line of 80 characters at most. */
export function notificationTitle(text: string): string {
  // Line breaks turn into a space before the ends are trimmed, so that one at either end goes too:
  // "\nA\r\nB" becomes "A B". In the other order a space would stay in front.
  return cutToLength(text.replace(/[\r\n]+/g, ' ').replace(/^[ \t]+|[ \t]+$/g, ''), 80)
}
