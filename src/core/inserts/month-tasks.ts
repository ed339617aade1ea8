// The monthly task list: what its due dates read as, the dots of its calendar, and what the monthly page shows of it.

import { groupBy } from '../base/lists.ts'
import { WEEKDAYS_UPPER } from '../calendar/date-texts.ts'
import { dayIndexOf, isoWeekdayOfKey } from '../calendar/day-key.ts'
import { monthKeysBetween } from '../calendar/months.ts'
import { ddayLabel } from '../ddays/ddays.ts'
import type { HasExt } from '../records/ext-bag.ts'
import { namespaceIndex } from '../records/per-namespace.ts'
import type { DayKey } from '../records/types.ts'
import { MARK } from '../tasks/marks.ts'
import { textTable } from '../texts/text-table.ts'
import { type InsertTask, monthTaskItems, parseDueDate } from './insert-tasks.ts'
import { findInsertPage, INSERT_NS_RE } from './pages.ts'

export const monthTaskText = textTable({
  duePick: ['기한 고르기', 'Pick a due date'],
  dueClear: ['기한 지우기', 'Clear due date'],
  toDue: ['기한 날 할 일로 보내기', 'Send to the due day'],
  due: ['기한 {date}', 'Due {date}'],
  noDue: ['기한 없음', 'No due date'],
})

/** Its rows are the writing region of its form. */
export const MTASK_LAYOUT = {
  done: { baseline: 176, size: 24 },
  calendar: { top: 252, bottom: 652 },
  number: { dx: 10, dy: 8, size: 24 },
  dots: { radius: 7, dx: 18, step: 20, above: 16, most: 4, moreSize: 18 },
  todayRing: { radius: 22, width: 2.4 },
  labelBaseline: 702,
  pill: { x: 862, width: 200, height: 43, dot: 3.5, spacing: 6.63, size: 24, reach: 6, empty: '--.--' },
  dday: { right: 1222.99, size: 28 },
} as const

type TaskState = Pick<InsertTask, 'text' | 'mark' | 'pr' | 'due'>

export const isMonthTaskDone = ({ mark, pr }: TaskState): boolean => mark === MARK.done || pr === 100

const isWritten = ({ text }: TaskState) => text.trim() !== ''
const SOON_DAYS = 3

export type DueTone = 'late' | 'today' | 'soon' | 'later'

/** Null for a task that waits for no day. */
export function monthTaskDday(task: TaskState, today: DayKey): { text: string; tone: DueTone } | null {
  if (!task.due || isMonthTaskDone(task)) return null
  const days = dayIndexOf(task.due)! - dayIndexOf(today)!
  const tone = days < 0 ? 'late' : days === 0 ? 'today' : days <= SOON_DAYS ? 'soon' : 'later'
  return { text: ddayLabel(task.due, today), tone }
}

/** "03.05 THU" in the year of the list's month, "27.01.15" in another. */
export function dueLabel(due: DayKey, month: string): string {
  const dotted = due.replaceAll('-', '.')
  return due.startsWith(month.slice(0, 4))
    ? `${dotted.slice(5)} ${WEEKDAYS_UPPER[isoWeekdayOfKey(due) - 1]}`
    : dotted.slice(2)
}

export type DueDot = 'done' | 'late' | 'open'

export function monthTaskDots(tasks: readonly TaskState[], month: string, today: DayKey): Map<DayKey, DueDot[]> {
  const due = tasks.filter((task) => isWritten(task) && task.due?.startsWith(month))
  const dotOf = (task: TaskState): DueDot => (isMonthTaskDone(task) ? 'done' : task.due! < today ? 'late' : 'open')
  return new Map([...groupBy(due, (task) => task.due!)].map(([day, own]) => [day, own.map(dotOf)]))
}

export function monthTaskCount(tasks: readonly TaskState[]): { done: number; total: number } {
  const written = tasks.filter(isWritten)
  return { done: written.filter(isMonthTaskDone).length, total: written.length }
}

/** The day at which the calendar for a due date opens. */
export const duePickerStart = (due: DayKey | undefined, month: string, today: DayKey): DayKey =>
  due ?? (today.startsWith(month) ? today : `${month}-01`)

export interface MonthTaskDue {
  readonly id: string
  readonly text: string
  readonly due: DayKey
  readonly done: boolean
  readonly t: string
}

/** A list may set dates in any month, and is stored with the month in which it was begun. */
const dueRecords = namespaceIndex(
  INSERT_NS_RE,
  ({ item }) => {
    const due = item.k === 'task' ? parseDueDate(item.due) : null
    return due && typeof item.in === 'string' ? { due, page: item.in } : null
  },
  ({ due }) => due.slice(0, 7),
)

/** The tasks that monthly task lists show with a due date in these days. */
export function monthTaskDues(data: HasExt, from: DayKey, to: DayKey): MonthTaskDue[] {
  const records = monthKeysBetween(from, to).flatMap((month) => dueRecords.at(data, month))
  return [...new Set(records.map(({ page }) => page))]
    .filter((page) => findInsertPage(data, page)?.item.k === 'mtask')
    .flatMap((page) => monthTaskItems(data, page))
    .flatMap((task) => {
      const { id, text, due, t } = task
      return due && due >= from && due <= to ? [{ id, text, due, done: isMonthTaskDone(task), t }] : []
    })
}
