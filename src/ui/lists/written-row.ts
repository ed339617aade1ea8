// A list whose entries others may delete, add and move while somebody writes in one of its rows.
import { type FocusEvent, useState } from 'react'
import { sameJson } from '../../core/base/same.ts'
import { isEditableTarget } from '../input/focus.ts'

type Id = string | number

/**
 * The rows to show, each with its entry's id as its `key`. The one in which somebody writes stays until they leave it, also when its entry
 * has been deleted elsewhere. `follow` goes to the element of each row.
 */
export function useWrittenRow<Entry>(entries: readonly Entry[], idOf: (entry: Entry) => Id) {
  const [written, setWritten] = useState<{ readonly entry: Entry; readonly at: number } | null>(null)
  const at = written ? entries.findIndex((each) => idOf(each) === idOf(written.entry)) : -1
  // The caller may make its entries anew each time.
  if (written && at >= 0 && !sameJson(written, { entry: entries[at], at })) setWritten({ entry: entries[at]!, at })
  const isGone = written !== null && at < 0
  return {
    rows: isGone ? entries.toSpliced(written.at, 0, written.entry) : entries,
    follow: (entry: Entry, place: number) => ({
      onFocus: ({ target }: FocusEvent) => isEditableTarget(target) && setWritten({ entry, at: place }),
      onBlur: () => setWritten(null),
    }),
  }
}
