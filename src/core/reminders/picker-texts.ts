// What is said where a reminder is picked.
import type { Task } from '../records/types.ts'
import { textTable } from '../texts/text-table.ts'
import type { ReminderTime } from './reminders.ts'
import { comingReminder, reminderWhen } from './texts.ts'

/**
 * Every entry holds the Korean text first and the English second. A name in braces, such as {when}
 * or {device}, is a slot and has to be spelled alike in both languages. The title carries no
 * ellipsis because reminderMenuTitle puts one behind the time, while the menu entry brings its
 * own.
 */
export const reminderPickerText = textTable({
  menu: ['미리 알림…', 'Remind me…'],
  title: ['미리 알림', 'Reminder'],
  hour: ['1시간 뒤', 'In 1 hour'],
  evening: ['오늘 저녁', 'This evening'],
  tomorrow: ['내일 아침', 'Tomorrow morning'],
  dayMorning: ['그 날 아침', 'That morning'],
  custom: ['날짜와 시간 고르기', 'Pick a date and time'],
  set: ['알림 달기', 'Set reminder'],
  passed: ['이미 지난 시각이에요', 'That time has already passed'],
  remove: ['미리 알림 지우기', 'Remove reminder'],
  current: ['{when}에 울려요', 'Rings {when}'],
  elsewhere: ['{device}에서 {when}에 울려요', 'Rings on {device} {when}'],
  elsewhereNote: [
    '다른 기기에서 달았어요. 여기서 다시 고르면 이 기기에서 울려요.',
    'Set on another device. Pick again here to ring on this device.',
  ],
  past: ['지난 미리 알림이에요', 'This reminder has passed'],
  explain: ['미리 알림은 알림 권한을 켜야 울려요', 'Reminders need notifications turned on'],
  explainDetail: [
    '고른 시각에 이 기기로 할 일을 알려 드려요. 다음 창에서 ‘허용’ 을 눌러 주세요.',
    'Quillmoor will remind you of the task on this device at the time you pick. Tap “Allow” on the next screen.',
  ],
  explainWindows: [
    'Windows 설정 › 시스템 › 알림에서 Quillmoor 알림이 켜져 있어야 울려요. 앱이 켜져 있을 때 울려요.',
    'Notifications for Quillmoor must be on in Windows Settings › System › Notifications. Reminders ring while the app is running.',
  ],
  explainComputer: [
    '컴퓨터의 알림이 켜져 있어야 울려요. 앱이 켜져 있을 때 울려요.',
    'Notifications must be on for this computer. Reminders ring while the app is running.',
  ],
  allow: ['알림 켜기', 'Turn on notifications'],
  allowed: ['알림이 켜졌어요', 'Notifications are on'],
  denied: ['알림이 꺼져 있어요', 'Notifications are off'],
  deniedDetail: [
    '미리 알림은 알림 권한을 켜야 울려요. 설정에서 Quillmoor 알림을 켜 주세요. 알림은 달아 둘게요.',
    'Reminders need notifications turned on. Turn on notifications for Quillmoor in Settings. Your reminder is saved.',
  ],
  openSettings: ['설정 열기', 'Open Settings'],
  exactAlarm: [
    '정확한 시각에 울리려면 설정에서 ‘알람 및 리마인더’ 를 허용해 주세요.',
    'To ring at the exact time, allow “Alarms & reminders” in Settings.',
  ],
  later: ['나중에', 'Not now'],
  onPc: ['PC 는 Quillmoor 가 켜져 있어야 알림이 와요', 'On a PC, reminders come only while Quillmoor is running'],
})

/** The row of the task menu. */
export function reminderMenuTitle(task: Task, now: ReminderTime): string {
  // Only the time counts here: neither the mark of the task nor the device in its reminder is
  // looked at, so a reminder set for another device shows its time as well. One for this very
  // minute no longer counts as coming.
  const value = comingReminder(task, now)
  // At 10:00 on 2026-03-02 a task with "2026-03-03T09:00" reads "Reminder · Tomorrow 9:00 AM…" in
  // English. Without a reminder, or with a past or unreadable one, the plain menu text stands.
  return value ? `${reminderPickerText('title')} · ${reminderWhen(value, now.day)}…` : reminderPickerText('menu')
}
