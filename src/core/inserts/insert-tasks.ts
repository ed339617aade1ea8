// The tasks written on inserted pages: to-do lists, plans and the monthly task list.

import { cutCharacters } from '../base/text.ts'
import { isDayKey } from '../calendar/day-key.ts'
import { toIsoSeconds } from '../calendar/local-dates.ts'
import { extPatch, extRecord, extRemove, extSet, type HasExt } from '../records/ext-bag.ts'
import type { DayKey, ExtRecord, Mark, PlannerDraft } from '../records/types.ts'
import { isProgress, MARK, markFromProgress } from '../tasks/marks.ts'
import { INSERT_LIMITS } from './kinds.ts'
import { ensurePlanPage, findInsertPage, listInsertTasks, type PageRequest } from './pages.ts'

export interface InsertTask {
  readonly ns: string
  readonly id: string
  readonly text: string
  readonly mark: Mark
  readonly pr?: number
  readonly row: number
  readonly due?: DayKey
}

/** Rows of the monthly task list. */
const MONTH_TASK_ROWS = 15

/** The tasks of a page by row; two on one row by id. */
export function insertTasksOf(data: HasExt, pageId: string): readonly InsertTask[] {
  return listInsertTasks(data)
    .filter(({ item }) => item.in === pageId && isTaskRow(item.row))
    .map(({ ns, id, item }) => ({
      ns,
      id,
      text: typeof item.text === 'string' ? item.text : '',
      mark: [0, 1, 2, 3, 4].includes(item.mark as number) ? (item.mark as Mark) : MARK.none,
      ...(isProgress(item.pr) ? { pr: item.pr } : {}),
      row: item.row as number,
      ...(isDayKey(item.due) ? { due: item.due } : {}),
    }))
    .sort((a, b) => a.row - b.row || (a.id < b.id ? -1 : 1))
}

export function monthTaskItems(data: HasExt, pageId: string): readonly InsertTask[] {
  return insertTasksOf(data, pageId).filter((task) => task.row < MONTH_TASK_ROWS)
}

function isTaskRow(row: unknown): boolean {
  return Number.isInteger(row) && (row as number) >= 0 && (row as number) < INSERT_LIMITS.taskRows
}

/** One line: breaks with the blanks around them become one blank. */
export function oneLine(text: string): string {
  return text.replace(/[^\S\n\r]*[\n\r]+\s*/g, ' ').trim()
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
): { readonly ok: boolean; readonly page?: string } {
  if (!isTaskRow(row)) return { ok: false }
  const page = request.page && findInsertPage(data, request.page) ? request.page : undefined
  const written = cutCharacters(oneLine(text), INSERT_LIMITS.taskText)
  const task = page ? insertTasksOf(data, page).find((item) => item.row === row) : undefined
  if (task) {
    if (written) extPatch(data, task.ns, task.id, { text: written })
    else extRemove(data, task.ns, task.id)
    return { ok: true, page }
  }
  if (!written) return { ok: true, ...(page ? { page } : {}) }
  const made = ensurePlanPage(data, request, now, ids.page, timeZone)
  if (!made.ok) return { ok: false }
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

export function setInsertItemDue(data: PlannerDraft, ns: string, id: string, due: DayKey | null): boolean {
  return patchTask(data, ns, id, { due: due ?? undefined })
}
