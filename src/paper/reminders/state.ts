// What pages show of reminders. What rings them comes behind the first page.
import { createStore } from 'zustand/vanilla'
import { getBridge } from '../../bridge/current.ts'
import type { ReminderPermission } from '../../bridge/records.ts'
import type { DayKey } from '../../core/records/types.ts'
import {
  REMINDER_DEVICE_KEY,
  reminderAtOf,
  reminderDeviceId,
  type ReminderTime,
} from '../../core/reminders/reminders.ts'
import { storeHook } from '../../ui/state/store-hook.ts'

export interface ReminderAsk {
  readonly day: DayKey
  readonly id: string
}

export interface RemindersState {
  /** This window rings reminders. */
  readonly available: boolean
  readonly device: string
  readonly permission: ReminderPermission
  /** Moves on with the minute, and draws anew what tells of it. The time itself is `reminderNow`. */
  readonly minute: string
  /** The task whose picker is open. */
  readonly ask: ReminderAsk | null
}

export const reminderStore = createStore<RemindersState>(() => ({
  available: false,
  device: '',
  permission: { permission: 'notDetermined', exactAlarms: true },
  minute: '',
  ask: null,
}))
export const useReminders = storeHook(reminderStore)
export const closeReminderPicker = (): void => reminderStore.setState({ ask: null })

/** Asked whenever it counts: after a sleep the last look at the clock may be hours old. */
export const reminderNow = (): ReminderTime => reminderAtOf(new Date())

export function useReminderNow(): ReminderTime {
  useReminders((reminders) => reminders.minute)
  return reminderNow()
}

function deviceId(platform: string): string {
  const digits = Array.from(crypto.getRandomValues(new Uint8Array(4)), (byte) => byte.toString(16).padStart(2, '0'))
  try {
    const id = reminderDeviceId(platform, localStorage.getItem(REMINDER_DEVICE_KEY), digits.join(''))
    localStorage.setItem(REMINDER_DEVICE_KEY, id)
    return id
  } catch {
    // Without storage the id lasts as long as the window.
    return reminderDeviceId(platform, null, digits.join(''))
  }
}

/** In the planner window, where the system shows notifications. */
export function showReminders(): () => void {
  const { reminders } = getBridge()
  if (!reminders) return () => {}
  reminderStore.setState({ available: true, device: deviceId(reminders.device) })
  return () => reminderStore.setState({ available: false })
}
