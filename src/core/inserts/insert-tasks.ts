// The tasks written on inserted pages: to-do lists, plans and the monthly task list.

import { remembered } from '../base/produce.ts'
import { compareText, cutAfter, cutCharacters } from '../base/text.ts'
import { isDayKey } from '../calendar/day-key.ts'
import { toIsoSeconds } from '../calendar/local-dates.ts'
import { type ExtEntry, extPatch, extRecord, extRemove, extSet, type HasExt } from '../records/ext-bag.ts'
import type { DayKey, ExtRecord, Mark, PlannerDraft } from '../records/types.ts'
import { isProgress, MARK, markFromProgress } from '../tasks/marks.ts'
import { INSERT_LIMITS } from './kinds.ts'
import { ensurePlanPage, findInsertPage, type PageRequest, tasksOfInsert } from './pages.ts'

export interface InsertTask {
  readonly ns: string
  readonly id: string
  readonly text: string
  readonly mark: Mark
  readonly pr?: number
  readonly row: number
  readonly due?: DayKey
  /** When it was made or its date was last set. */
  readonly t: string
}

/** Rows of the monthly task list. */
const MONTH_TASK_ROWS = 15

/** A date before the year 100 is a year that was not typed to its end. */
export const parseDueDate = (value: unknown): DayKey | null => (isDayKey(value) && value >= '0100' ? value : null)

const readTask = remembered(({ ns, id, item }: ExtEntry): InsertTask => {
  const due = parseDueDate(item.due)
  return {
    ns,
    id,
    text: typeof item.text === 'string' ? item.text : '',
    mark: [0, 1, 2, 3, 4].includes(item.mark as number) ? (item.mark as Mark) : MARK.none,
    ...(isProgress(item.pr) ? { pr: item.pr } : {}),
    row: item.row as number,
    ...(due ? { due } : {}),
    t: typeof item.t === 'string' ? item.t : '',
  }
})

const byRow = (a: InsertTask, b: InsertTask) => a.row - b.row || compareText(a.id, b.id)

/** Two devices may have written on one row: the first by id stands there, the other on the next free one. */
const tasksOnRows = (rows: number) =>
  remembered((entries: readonly ExtEntry[]): readonly InsertTask[] => {
    const tasks = entries
      .filter(({ item }) => isTaskRow(item.row))
      .map((entry) => readTask(entry))
      .sort(byRow)
    const taken = new Set(tasks.map(({ row }) => row))
    if (taken.size === tasks.length) return tasks
    const free = Array.from({ length: rows }, (_, row) => row).filter((row) => !taken.has(row))
    return tasks
      .map((task, at) => {
        if (task.row !== tasks[at - 1]?.row || !free.length) return task
        const below = free.findIndex((row) => row > task.row)
        return { ...task, row: free.splice(below, 1)[0]! }
      })
      .sort(byRow)
  })

const tasksOfMonthList = tasksOnRows(MONTH_TASK_ROWS)
const tasksOfList = tasksOnRows(INSERT_LIMITS.taskRows)

const isMonthList = (data: HasExt, pageId: string) => findInsertPage(data, pageId)?.item.k === 'mtask'

/** The tasks of a page by row. A task stays the same object until it is changed. */
export const insertTasksOf = (data: HasExt, pageId: string): readonly InsertTask[] =>
  (isMonthList(data, pageId) ? tasksOfMonthList : tasksOfList)(tasksOfInsert(data, pageId))

const rowCountOf = (data: HasExt, pageId: string) =>
  isMonthList(data, pageId) ? MONTH_TASK_ROWS : INSERT_LIMITS.taskRows

/** The next one below, else the first; undefined on a full page. */
export function freeTaskRow(data: HasExt, pageId: string, from: number): number | undefined {
  const taken = new Set(insertTasksOf(data, pageId).map(({ row }) => row))
  const free = Array.from({ length: rowCountOf(data, pageId) }, (_, row) => row).filter((row) => !taken.has(row))
  return free.find((row) => row > from) ?? free[0]
}

/** On a full page two may still claim a row: the first is shown. */
export const insertTaskAt = (data: HasExt, pageId: string, row: number): InsertTask | undefined =>
  insertTasksOf(data, pageId).find((task) => task.row === row)

/** What a full page has no row for. It shows once one is free. */
export function hiddenTasks(data: HasExt, pageId: string): readonly string[] {
  const rows = rowCountOf(data, pageId)
  return insertTasksOf(data, pageId).flatMap(({ row, text }, at, tasks) =>
    text.trim() && (row >= rows || row === tasks[at - 1]?.row) ? [text.trim()] : [],
  )
}

const shownInMonthList = remembered((tasks: readonly InsertTask[]): readonly InsertTask[] =>
  tasks.filter(({ row }, at) => row < MONTH_TASK_ROWS && row !== tasks[at - 1]?.row),
)

/** The tasks that a monthly task list shows. */
export const monthTaskItems = (data: HasExt, pageId: string): readonly InsertTask[] =>
  shownInMonthList(insertTasksOf(data, pageId))

function isTaskRow(row: unknown): boolean {
  return Number.isInteger(row) && (row as number) >= 0 && (row as number) < INSERT_LIMITS.taskRows
}

/** Breaks with the blanks around them become one blank. Blanks at its ends stay: the next word is still being typed. */
const taskRowText = (text: string): string => (text.trim() ? text.replace(/\s*[\n\r]\s*/g, ' ') : '')

export interface TaskResult {
  readonly ok: boolean
  readonly page?: string
  readonly refused?: 'monthFull'
}

/** Writes, replaces or, for a blank text, removes the task of a row. The page is made with its first task. */
export function writeInsertTask(
  data: PlannerDraft,
  request: PageRequest,
  row: number,
  text: string,
  now: Date,
  ids: { readonly page: string; readonly task: string },
  timeZone?: string,
): TaskResult {
  if (!isTaskRow(row)) return { ok: false }
  const page = request.page && findInsertPage(data, request.page) ? request.page : undefined
  // Who had to make way stays there from now on, also when the row above becomes free.
  for (const { ns, id, row } of page ? insertTasksOf(data, page) : [])
    if (extRecord(data, ns, id)?.row !== row) extPatch(data, ns, id, { row })
  const task = page ? insertTaskAt(data, page, row) : undefined
  const written = cutAfter(task?.text, taskRowText(text), (line) => cutCharacters(line, INSERT_LIMITS.taskText))
  if (task) {
    if (written) extPatch(data, task.ns, task.id, { text: written })
    else extRemove(data, task.ns, task.id)
    return { ok: true, page }
  }
  if (!written) return { ok: true, ...(page ? { page } : {}) }
  const made = ensurePlanPage(data, request, now, ids.page, timeZone)
  if (!made.ok) return made
  extSet(data, made.ns, ids.task, {
    k: 'task',
    in: made.id,
    text: written,
    mark: MARK.none,
    row,
    t: toIsoSeconds(now),
  })
  return { ok: true, page: made.id }
}

function patchTask(data: PlannerDraft, ns: string, id: string, fields: ExtRecord): boolean {
  if (extRecord(data, ns, id)?.k !== 'task') return false
  extPatch(data, ns, id, fields)
  return true
}

/** A click goes from missed back to none: such tasks are not moved to another day. */
export function nextInsertTaskMark(mark: Mark): Mark {
  return mark >= MARK.missed ? MARK.none : ((mark + 1) as Mark)
}

export function setInsertItemMark(data: PlannerDraft, ns: string, id: string, mark: Mark): boolean {
  return patchTask(data, ns, id, { mark })
}

/** Null switches the progress off; a number settles the mark too. */
export function setInsertItemProgress(data: PlannerDraft, ns: string, id: string, percent: number | null): boolean {
  if (percent === null) return patchTask(data, ns, id, { pr: -1 })
  const pr = Math.min(Math.max(Math.round(percent), 0), 100)
  const mark = (extRecord(data, ns, id)?.mark ?? MARK.none) as Mark
  return patchTask(data, ns, id, { pr, mark: markFromProgress(mark, pr) })
}

/** Null takes the date off. False for a date that is none, and for the one that the task has. */
export function setInsertItemDue(data: PlannerDraft, ns: string, id: string, due: DayKey | null, now: Date): boolean {
  if ((due !== null && !parseDueDate(due)) || (extRecord(data, ns, id)?.due ?? null) === due) return false
  return patchTask(data, ns, id, { due: due ?? undefined, t: toIsoSeconds(now) })
}
