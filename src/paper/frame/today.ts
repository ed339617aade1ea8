import { useSyncExternalStore } from 'react'
import type { DayKey } from '../../core/records/types.ts'
import { todayKey } from '../../store/nav/moves.ts'

/** Today, also when the page stays open past midnight. */
export const useToday = (): DayKey => useSyncExternalStore(watchToday, todayKey)

function watchToday(changed: () => void): () => void {
  let timer: ReturnType<typeof setTimeout>
  const wait = () => {
    const now = new Date()
    const next = new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1, 0, 0, 2)
    timer = setTimeout(look, next.getTime() - now.getTime())
  }
  const look = () => {
    changed()
    clearTimeout(timer)
    wait()
  }
  wait()
  // A computer that slept past midnight is late with its timers.
  addEventListener('focus', look)
  return () => {
    clearTimeout(timer)
    removeEventListener('focus', look)
  }
}
