// When each planner was last open on this device.
import { pad2 } from '../../core/base/text.ts'
import { isRecord } from '../../core/base/json.ts'
import { formatDayKey } from '../../core/calendar/local-dates.ts'

const KEY = 'quillmoor:forwardLastOpened'
const HINT_KEY = 'quillmoor:forwardHintShown'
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
  return keep(Object.fromEntries(newest), storage)
}

/** A device that cannot remember it would show the hint at every start, so there it counts as shown. */
export function forwardHintShown(storage = deviceStorage()): boolean {
  try {
    return !storage || storage.getItem(HINT_KEY) === '1'
  } catch {
    return true
  }
}

export function markForwardHintShown(storage = deviceStorage()): void {
  write(storage, HINT_KEY, '1')
}

function keep(opened: LastOpened, storage: KeptTexts | null): LastOpened {
  write(storage, KEY, JSON.stringify(opened))
  return opened
}

function write(storage: KeptTexts | null, key: string, text: string): void {
  try {
    storage?.setItem(key, text)
  } catch {
    // A device that keeps nothing only loses a caption.
  }
}

/** "2026-03-01T09:30:00+09:00" */
function localStamp(date: Date): string {
  const east = -date.getTimezoneOffset()
  const clock = (...parts: number[]) => parts.map(pad2).join(':')
  const zone = clock(Math.trunc(Math.abs(east) / 60), Math.abs(east) % 60)
  const time = clock(date.getHours(), date.getMinutes(), date.getSeconds())
  return `${formatDayKey(date)}T${time}${east < 0 ? '-' : '+'}${zone}`
}
