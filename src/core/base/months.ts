// Tables of dates by their months, so that an edit of one day costs no more than its month.
import { groupBy, sameItems } from './lists.ts'

interface Month<Day> {
  /** "2026-03-11" and the like. */
  readonly keys: readonly string[]
  readonly days: readonly Day[]
}

/** Computes something for each month of a table. Months in which nothing changed since the last time keep their result. */
export function forEachMonth<Day, Result>(
  compute: (month: Month<Day>) => Result,
): (table: Readonly<Record<string, Day>>, keys?: readonly string[]) => Result[] {
  let last = new Map<string, Month<Day> & { readonly result: Result }>()
  return (table, keys = Object.keys(table)) => {
    const months = new Map(
      [...groupBy(keys, (key) => key.slice(0, 7))].map(([name, monthKeys]) => {
        const days = monthKeys.map((key) => table[key]!)
        const known = last.get(name)
        if (known && sameItems(monthKeys, known.keys) && sameItems(days, known.days)) return [name, known]
        return [name, { keys: monthKeys, days, result: compute({ keys: monthKeys, days }) }]
      }),
    )
    last = months
    return Array.from(months.values(), ({ result }) => result)
  }
}
