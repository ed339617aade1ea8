// The tasks that an edit has just carried from one day to another.
import type { DayKey, PlannerData, Task } from '../records/types.ts'

/**
 * Compares the days before and after an edit and pairs each task new on the target day with the
 * task it was carried from.
 */
export interface CarriedTask {
  readonly task: Task
  readonly source: Task
}

type Days = Pick<PlannerData, 'days'>

export function carriedTasks(before: Days, after: Days, from: DayKey, to: DayKey): CarriedTask[] {
  // Compared by identity: an edit must replace a day's object for its change to be seen.
  if (before.days[to] === after.days[to]) return []
  const known = new Set(before.days[to]?.tasks.map(({ id }) => id))
  return (after.days[to]?.tasks ?? []).flatMap((task) => {
    if (known.has(task.id) || !task.carriedFrom) return []
    const source = after.days[from]?.tasks.find(({ id }) => id === task.carriedFrom)
    return source ? [{ task, source }] : []
  })
}
