// Tables of dates by their months, so that an edit of one day costs no more than its month.
import { groupBy, sameItems } from './lists.ts'
import { keysOf, type Version, versionOf, writtenBetween } from './tables.ts'

interface Month<Day> {
  /** "2026-03-11" and the like. */
  readonly keys: readonly string[]
  readonly days: readonly Day[]
}

type OfMonths<Day, Answer> = (table: Readonly<Record<string, Day>>, keys?: readonly string[]) => Answer

/** Computes something for each month of a table. Months in which nothing changed since the last time keep their result. */
export function forEachMonth<Day, Result>(compute: (month: Month<Day>) => Result): OfMonths<Day, Result[]> {
  const inSteps = forEachMonthInSteps(compute)
  return (table, keys) => endOf(inSteps(table, keys))
}

/** The same month by month, for whoever must not keep others waiting. */
export function forEachMonthInSteps<Day, Result>(
  compute: (month: Month<Day>) => Result,
): OfMonths<Day, Generator<void, Result[]>> {
  let last = new Map<string, Month<Day> & { readonly result: Result }>()
  return function* (table, keys = keysOf(table)) {
    const months: typeof last = new Map()
    for (const [name, monthKeys] of groupBy(keys, (key) => key.slice(0, 7))) {
      const days = monthKeys.map((key) => table[key]!)
      const known = last.get(name)
      if (known && sameItems(monthKeys, known.keys) && sameItems(days, known.days)) {
        months.set(name, known)
        continue
      }
      months.set(name, { keys: monthKeys, days, result: compute({ keys: monthKeys, days }) })
      yield
    }
    last = months
    return Array.from(months.values(), ({ result }) => result)
  }
}

/** What comes of all steps, taken at once. */
export function endOf<Result>(steps: Generator<void, Result>): Result {
  for (;;) {
    const step = steps.next()
    if (step.done) return step.value
  }
}

/** The same for a table that only edits change: the months that they did not write are not even looked at. */
export function forEditedMonths<Day, Result>(
  compute: (month: Month<Day>) => Result,
): (table: Readonly<Record<string, Day>>) => readonly Result[] {
  const ofAll = forEachMonth((month: Month<Day>) => ({ keys: month.keys, result: compute(month) }))
  let last: { readonly version: Version; readonly months: ReturnType<typeof ofAll> } | undefined

  /** Null when a day has come or gone, or the way to the table is not known. */
  function followed(table: Readonly<Record<string, Day>>): ReturnType<typeof ofAll> | null {
    const written = last && writtenBetween(last.version, versionOf(table))
    if (!written) return null
    const months = [...last!.months]
    for (const [name, edited] of groupBy([...written], (key) => key.slice(0, 7))) {
      const at = months.findIndex(({ keys }) => keys[0]!.slice(0, 7) === name)
      const keys = months[at]?.keys
      if (!keys || !edited.every((key) => keys.includes(key) && Object.hasOwn(table, key))) return null
      months[at] = { keys, result: compute({ keys, days: keys.map((key) => table[key]!) }) }
    }
    return months
  }

  return (table) => {
    last = { months: followed(table) ?? ofAll(table), version: versionOf(table) }
    return last.months.map(({ result }) => result)
  }
}
