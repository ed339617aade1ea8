// Devices and planners, named in a sentence.
import { formatYmd } from '../../calendar/date-texts.ts'
import { platformLabel } from '../device-names.ts'
import type { DeviceLabel } from '../view.ts'
import { paneText } from './texts.ts'

export function deviceNamesText(devices: readonly DeviceLabel[]): string {
  const names = devices.map(({ name, platform }) => name?.trim() || platformLabel(platform))
  if (names.length <= 3) return names.map((name) => `‘${name}’`).join(', ')
  return paneText('manyDevices', { 0: names[0]!, 1: names[1]!, 2: names.length - 2 })
}

export function plannerListText(names: readonly string[]): string {
  const shown = names.slice(0, 3).join(', ')
  return names.length === 0 ? '' : paneText('planners', { n: names.length, shown, 0: names.length > 3 ? ' …' : '' })
}

/** Two planners may have one name: each dropped one takes it away once. */
export function namesWithoutDropped(names: readonly string[], dropped: readonly string[]): string[] {
  const left = [...names]
  for (const name of dropped) if (left.includes(name)) left.splice(left.indexOf(name), 1)
  return left
}

/** Times come from the server, which may send anything. */
export const timeOr = (time: unknown, text: (time: number) => string): string =>
  typeof time === 'number' && !Number.isNaN(new Date(time).getTime()) ? text(time) : '—'

export function localDayOf(time: number): string {
  const date = new Date(time)
  return formatYmd(date.getFullYear(), date.getMonth() + 1, date.getDate())
}
