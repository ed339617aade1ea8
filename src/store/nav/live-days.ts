// The days on screen. What repeats writes itself on them, and on today.
import { useLayoutEffect } from 'react'
import type { DayKey } from '../../core/records/types.ts'
import { plannerStore, usePlanner } from '../planner-store.ts'

const shown = new Set<readonly DayKey[]>()
const listeners = new Set<() => void>()

/** For as long as a page shows these days; the answer ends it. */
export function addLiveDays(days: readonly DayKey[]): () => void {
  // A list of its own, so that two pages with the same one do not end each other.
  const entry = [...days]
  shown.add(entry)
  for (const listener of listeners) listener()
  return () => void shown.delete(entry)
}

export const isLiveDay = (day: DayKey): boolean => [...shown].some((days) => days.includes(day))

/** Today and every day on screen, each once. */
export function liveDays(today: DayKey): DayKey[] {
  return [...new Set([today, ...[...shown].flat()])]
}

export function onLiveDays(listener: () => void): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** For a page that its user sees and writes on; a page of another store than the window's writes nothing by itself. */
export function useLiveDays(days: readonly DayKey[], live: boolean): void {
  const isOwn = usePlanner() === plannerStore
  const list = days.join()
  // Before the page is painted, so that nothing appears on it after a turn.
  useLayoutEffect(() => (live && isOwn ? addLiveDays(list.split(',')) : undefined), [list, live, isOwn])
}
