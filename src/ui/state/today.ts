// Today's date, also in a window that stays open past midnight.
import { createContext, useContext, useSyncExternalStore } from 'react'
import { formatDayKey } from '../../core/calendar/local-dates.ts'
import type { DayKey } from '../../core/records/types.ts'

/** Short enough that nobody sees yesterday's date for long. A timer set for midnight is late when the computer has slept. */
const LOOK_MS = 20_000

function watch(changed: () => void): () => void {
  const timer = setInterval(changed, LOOK_MS)
  addEventListener('focus', changed)
  return () => {
    clearInterval(timer)
    removeEventListener('focus', changed)
  }
}

/** For scenes and tests, whose pages must look the same on every day. */
export const FixedToday = createContext<DayKey | null>(null)

export function useToday(): DayKey {
  const today = useSyncExternalStore(watch, () => formatDayKey(new Date()))
  return useContext(FixedToday) ?? today
}
