// How many days of a planner were written on: one count for its card on the shelf and for the settings, which may lie in another
// window. Going through all days is too much for every key, so it is asked for where it is shown.
import { useEffect, useState } from 'react'
import { periodOf } from '../../core/calendar/period.ts'
import type { BookEntry, DayKey } from '../../core/records/types.ts'
import { writtenDaysSummary } from '../../core/shelf/card-facts.ts'
import { useMirror } from '../../store/shared/mirror.ts'
import { requestCommand } from '../../ui/commands.ts'

/** None for a planner that cannot be read. */
export async function askWrittenDays(id: string): Promise<readonly DayKey[]> {
  return (await requestCommand('book.writtenDays', { id })).data ?? []
}

/** Null until they are known. */
export function useWrittenDays(id: string | undefined): readonly DayKey[] | null {
  const [known, setKnown] = useState<{ readonly id: string; readonly days: readonly DayKey[] } | null>(null)
  const recorded = useMirror(({ stats }) => stats.recordKeys.length)
  useEffect(() => {
    if (id === undefined) return
    let current = true
    void askWrittenDays(id).then((days) => current && setKnown({ id, days }))
    return () => void (current = false)
  }, [id, recorded])
  return known && known.id === id ? known.days : null
}

export function useWrittenDayCount(book: BookEntry | undefined): number | null {
  const days = useWrittenDays(book?.id)
  return book && days ? writtenDaysSummary(days, periodOf(book)).count : null
}
