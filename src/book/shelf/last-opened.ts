// When each planner was last open on this device.
import { pad2 } from '../../core/base/text.ts'
import { isRecord } from '../../core/base/json.ts'
import { formatDayKey } from '../../core/calendar/local-dates.ts'

const KEY = 'quillmoor:forwardLastOpened'
const MOST = 64

export type LastOpened = Readonly<Record<string, string>>
type KeptTexts = Pick<Storage, 'getItem' | 'setItem'>

function deviceStorage(): KeptTexts | null {
  try {
    return globalThis.localStorage ?? null
  } catch {
    return null
  }
}

/** Local time stamps by the id of the planner in upper case. */
export function readForwardOpened(storage: KeptTexts | null = deviceStorage()): LastOpened {
  try {
    const kept: unknown = JSON.parse(storage?.getItem(KEY) ?? '{}')
    if (!isRecord(kept)) return {}
    const stamps = Object.entries(kept).filter(([, stamp]) => /^\d{4}-\d{2}-\d{2}/.test(String(stamp)))
    return Object.fromEntries(stamps.map(([id, stamp]) => [id.toUpperCase(), String(stamp)]))
  } catch {
    return {}
  }
}

export function noteForwardOpened(id: string, now = new Date(), storage = deviceStorage()): LastOpened {
  const all = { ...readForwardOpened(storage), [id.toUpperCase()]: localStamp(now) }
  const newest = Object.entries(all)
    .sort(([, a], [, b]) => (a < b ? 1 : a > b ? -1 : 0))
    .slice(0, MOST)
  const kept = Object.fromEntries(newest)
  try {
    storage?.setItem(KEY, JSON.stringify(kept))
  } catch {
    // A device that keeps nothing only loses the caption on the card.
  }
  return kept
}

/** "2026-03-01T09:30:00+09:00" */
function localStamp(date: Date): string {
  const east = -date.getTimezoneOffset()
  const clock = (...parts: number[]) => parts.map(pad2).join(':')
  const zone = clock(Math.trunc(Math.abs(east) / 60), Math.abs(east) % 60)
  const time = clock(date.getHours(), date.getMinutes(), date.getSeconds())
  return `${formatDayKey(date)}T${time}${east < 0 ? '-' : '+'}${zone}`
}
