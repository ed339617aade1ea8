// The days on screen: repeats write themselves on them at once.
import type { DayKey } from '../core/records/types.ts'

const shown = new Set<readonly DayKey[]>()

/** For as long as a page shows these days; the answer ends it. */
export function addLiveDays(days: readonly DayKey[]): () => void {
  // An own list, so that two pages with the same one do not end each other.
  const entry = [...days]
  shown.add(entry)
  return () => void shown.delete(entry)
}

/** Today and every day on screen, each once. */
export function liveDays(today: DayKey): DayKey[] {
  return [...new Set([today, ...[...shown].flat()])]
}

export function isLiveDay(day: DayKey): boolean {
  return [...shown].some((days) => days.includes(day))
}
