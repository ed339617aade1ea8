// Ticks that were made on a widget while the app did not look.
import { isRecord } from '../base/json.ts'
import { isDayKey } from '../calendar/day-key.ts'
import { nextInsertTaskMark } from '../inserts/insert-tasks.ts'
import { listInsertTasks } from '../inserts/pages.ts'
import { monthPlanOf, type MonthPlanOp } from '../month-plan/plan.ts'
import type { DayKey, Mark, PlannerData } from '../records/types.ts'

export interface WidgetInboxItem {
  readonly book: string
  /** A task of a day, one of a monthly task list, or a to-do of the month's plan. */
  readonly source: 'day' | 'due' | 'month'
  readonly day: DayKey
  readonly id: string
  /** The mark that the widget showed, and the one that it shows now. */
  readonly from: Mark
  readonly to: Mark
}

export type WidgetEdit =
  | { readonly source: 'day'; readonly day: DayKey; readonly id: string; readonly mark: Mark }
  | { readonly source: 'due'; readonly ns: string; readonly id: string; readonly mark: Mark }
  | { readonly source: 'month'; readonly month: string; readonly op: MonthPlanOp }

const isMark = (value: unknown) => [0, 1, 2, 3, 4].includes(value as number)

/** What has the wrong form, changes nothing or is another planner's is left out. */
export function readWidgetInbox(list: unknown, of: string): WidgetInboxItem[] {
  return (Array.isArray(list) ? list : []).filter((item: unknown): item is WidgetInboxItem => {
    if (!isRecord(item)) return false
    const { book, source, day, id, from, to } = item
    const placed = source === 'due' || ((source === 'day' || source === 'month') && isDayKey(day))
    const own = typeof book === 'string' && book.toUpperCase() === of.toUpperCase()
    return own && placed && typeof id === 'string' && isMark(from) && isMark(to) && from !== to
  })
}

/** Null when the planner no longer has what the widget showed. */
export function resolveWidgetItem(data: PlannerData, item: WidgetInboxItem): WidgetEdit | null {
  const { source, day, id, from, to } = item
  if (source === 'day') {
    const task = data.days[day]?.tasks.find((other) => other.id === id)
    return task?.mark === from ? { source, day, id, mark: to } : null
  }
  if (source === 'due') {
    const task = listInsertTasks(data).find((other) => other.id === id)
    const mark = Number.isInteger(task?.item.mark) ? task!.item.mark : 0
    return task && mark === from && isReachedByTaps(from, to) ? { source, ns: task.ns, id, mark: to } : null
  }
  const month = day.slice(0, 7)
  const i = Number(/^t(\d)$/.exec(id)?.[1])
  const line = monthPlanOf(data, month).todo[i - 1]
  return line?.text && Number(line.done) === from ? { source, month, op: { k: 'todoDone', i, on: to === 1 } } : null
}

function isReachedByTaps(from: Mark, to: Mark): boolean {
  let mark = from
  return [1, 2, 3].some(() => (mark = nextInsertTaskMark(mark)) === to)
}
