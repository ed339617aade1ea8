// Today's date, also in a window that stays open past midnight.
import { CLOCK_LOOK_MS } from '../../core/base/waits.ts'
import { createContext, useContext, useSyncExternalStore } from 'react'
import { formatDayKey } from '../../core/calendar/local-dates.ts'
import type { DayKey } from '../../core/records/types.ts'

function watch(changed: () => void): () => void {
  const timer = setInterval(changed, CLOCK_LOOK_MS)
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
