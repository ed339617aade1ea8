// What this device keeps for the calendar link and does not share: its choice of calendars for each planner, and its name.
import { getBridge } from '../../bridge/current.ts'
import { isRecord } from '../../core/base/json.ts'
import { type DeviceChoice, deviceChoice } from '../../store/device/device-choice.ts'

export interface CalendarSettings {
  /** Ids of calendars. */
  readonly read: readonly string[]
  readonly write: string | null
  /** The sources whose preview was accepted. */
  readonly confirmed: readonly string[]
}

const choices = new Map<string, DeviceChoice<CalendarSettings>>()

export function calendarChoice(book: string): DeviceChoice<CalendarSettings> {
  if (!choices.has(book))
    choices.set(book, deviceChoice(`quillmoor:calendar:${book}`, { read: readSettings, write: JSON.stringify }))
  return choices.get(book)!
}

function readSettings(stored: string | null): CalendarSettings {
  let value: unknown
  try {
    value = JSON.parse(stored ?? '')
  } catch {
    // Reads as nothing chosen.
  }
  const { read, write, confirmed } = isRecord(value) ? value : {}
  const texts = (list: unknown) => (Array.isArray(list) ? list.filter((item) => typeof item === 'string') : [])
  return { read: texts(read), write: typeof write === 'string' ? write : null, confirmed: texts(confirmed) }
}

const DEVICE_KEY = 'quillmoor:calendar:device'

/** Signs the leases. */
export const calendarLeaseDevice = (): string => `${getBridge().reminders?.device ?? 'device'}.${localId()}`

function localId(): string {
  try {
    const id = localStorage.getItem(DEVICE_KEY) ?? Math.random().toString(36).slice(2, 10).padEnd(8, '0')
    localStorage.setItem(DEVICE_KEY, id)
    return id
  } catch {
    // A name that changed with every start would lock the device out of its own leases.
    return 'x'
  }
}
