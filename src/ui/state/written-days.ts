// How many days of a planner were written on: one count for its card on the shelf, the settings and the print form, which may lie in
// another window. Going through all days is too much for every key, so it is asked for where it is shown.
import { useEffect, useState } from 'react'
import { periodOf } from '../../core/calendar/period.ts'
import type { BookEntry } from '../../core/records/types.ts'
import { writtenDaysSummary } from '../../core/shelf/card-facts.ts'
import { NOTHING_WRITTEN, type WrittenPages } from '../../core/shelf/planner-form.ts'
import { useMirror } from '../../store/shared/mirror.ts'
import { requestCommand } from '../commands.ts'

/** None for a planner that cannot be read. */
export async function askWrittenPages(id: string): Promise<WrittenPages> {
  return (await requestCommand('book.writtenPages', { id })).data ?? NOTHING_WRITTEN
}

/** Null until they are known. */
export function useWrittenPages(id: string | undefined): WrittenPages | null {
  const [known, setKnown] = useState<{ readonly id: string; readonly written: WrittenPages } | null>(null)
  const recorded = useMirror(({ stats }) => stats.recordKeys.length)
  useEffect(() => {
    if (id === undefined) return
    let current = true
    void askWrittenPages(id).then((written) => current && setKnown({ id, written }))
    return () => void (current = false)
  }, [id, recorded])
  return known && known.id === id ? known.written : null
}

export function useWrittenDayCount(book: BookEntry | undefined): number | null {
  const written = useWrittenPages(book?.id)
  return book && written ? writtenDaysSummary(written.days, periodOf(book)).count : null
}
