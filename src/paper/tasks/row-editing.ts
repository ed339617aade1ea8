// Writing a day's tasks with the keyboard: from row to row, and new tasks on free lines.
import { isOnEdgeLine } from '../../core/lettering/caret.ts'
import { linesOnRows } from '../../core/lettering/ruled-text.ts'
import { currentHandFontId } from '../../core/lettering/current-font.ts'
import type { HandFontId } from '../../core/lettering/hand-fonts.ts'
import { dailyFaceKind, DailyPageGeometry as P } from '../../core/daily/layout.ts'
import { dayFaceOf } from '../../core/page-plan/faces.ts'
import { effectivePens } from '../../core/pens/pens.ts'
import type { DayKey, Task } from '../../core/records/types.ts'
import { packRows, rowMoveInfo, type RowMoveInfo } from '../../core/tasks/row-plan.ts'
import {
  partnerTaskIds,
  dayTaskLayout,
  rowAfterLast,
  withNormalisedRows,
  type TaskFace,
} from '../../core/tasks/rows.ts'
import { rowOwner, TextFit, type RowItem, type RowLayout } from '../../core/lettering/text-fit.ts'
import type { PlannerStore } from '../../store/planner-store.ts'
import { taskFitMode } from '../../store/device/task-fit.ts'
import { editedTaskId, taskEditKey } from '../../store/edit-keys.ts'
import { openDay } from '../../store/nav/open.ts'
import { leadWhenThere } from '../../ui/input/gate.ts'
import { wordBegins } from '../../ui/input/still-writing.ts'
import { beginEdit, editStore, endEdit, wasWritten } from '../../ui/state/editing.ts'
import type { TextField } from '../fields/key-machine.ts'
import { hasFilledNewLine } from '../../ui/controls/paper-field.tsx'
import { ownWritingPlace } from '../fields/reading-order.ts'
import { dailyPageTasks } from '../calendar-link/state.ts'

interface TaskRows {
  readonly tasks: readonly Task[]
  readonly layout: RowLayout
  readonly face: TaskFace
}

/** A day's tasks as they lie on their rows right now; what is drawn may be a step behind. */
function taskRowsOf(planner: PlannerStore, day: DayKey): TaskRows {
  const { data } = planner.getState()
  const tasks = dailyPageTasks(withNormalisedRows(planner.getState().day(day)).tasks).shown
  const face = dailyFaceKind(dayFaceOf(data, day))
  return {
    tasks,
    layout: dayTaskLayout(tasks, taskFitMode(), face, partnerTaskIds(data.ext), currentHandFontId()),
    face,
  }
}

/** Where a task can go by one step on its page. */
export function taskMoveInfo(planner: PlannerStore, day: DayKey, id: string): RowMoveInfo | undefined {
  const { tasks, layout } = taskRowsOf(planner, day)
  const pens = new Set(effectivePens(planner.getState().data).map((pen) => pen.id))
  return rowMoveInfo(packRows(tasks, layout, pens)).get(id)
}

interface PlacedTask extends TaskRows {
  readonly task: Task
  readonly item: RowItem
}

function placedTask(planner: PlannerStore, day: DayKey, id: string): PlacedTask | null {
  const rows = taskRowsOf(planner, day)
  const index = rows.tasks.findIndex((task) => task.id === id)
  const task = rows.tasks[index]
  const item = rows.layout.items[index]
  return task && item ? { ...rows, task, item } : null
}

/** Writes on a row: in the task that covers it, or in a new one. */
export function editTaskRow(planner: PlannerStore, day: DayKey, row: number, reason?: string, pen?: number): void {
  const { tasks, layout } = taskRowsOf(planner, day)
  const owner = tasks[rowOwner(layout, row) ?? -1]
  if (owner) beginEdit(taskEditKey(day, owner.id), reason)
  else writeNewTask(planner, day, row, reason, pen)
}

/**
 * On that row, or on the next free one below. A page without one gets one more: nobody looks for it above what it follows. True unless the
 * edit was refused, as while a pen is writing.
 */
export function writeNewTask(planner: PlannerStore, day: DayKey, row: number, reason?: string, pen?: number): boolean {
  const { layout } = taskRowsOf(planner, day)
  const free = layout.owners.indexOf(null, row)
  const key = taskEditKey(day, planner.addTask(day, free < 0 ? layout.rows : free, pen, taskFitMode()))
  beginEdit(key, reason)
  const isBegun = editStore.getState().key === key
  if (!isBegun) planner.cleanupTasks(day)
  return isBegun
}

/** For a press on a day that lies small on another page. */
export function openDayToWrite(planner: PlannerStore, day: DayKey): void {
  openDay(day)
  wordBeginsOnDay(planner, () => day)
}

/** Where the tasks of a day stand, on its own page or in its week. */
export const tasksInSight = (day: DayKey): string =>
  `:is([data-page-pos="daily:${day}"], [data-week-day="${day}"]):not([inert] *)`

/** A word that follows begins a task of the day that `opens`, once that or its week is there. */
export function wordBeginsOnDay(planner: PlannerStore, opens: () => DayKey): void {
  const lines = ':is([data-free-row], [data-task-line], [data-free-lines])'
  const begin = (day: DayKey) =>
    document.querySelector(`${tasksInSight(day)} ${lines}`) && writeTaskAfterLast(planner, day)
  wordBegins(() => leadWhenThere(() => begin(opens())))
}

/** For whoever writes a task for that day, and not on one of its lines. */
export const writeTaskAfterLast = (planner: PlannerStore, day: DayKey, reason?: string, pen?: number): boolean =>
  writeNewTask(planner, day, rowAfterLast(taskRowsOf(planner, day).layout), reason, pen)

/** The highlighter of a task of that day, for one that is written after it. */
export function penOfTask(planner: PlannerStore, day: DayKey, key: string | null): number | undefined {
  const id = editedTaskId(day, key)
  return planner
    .getState()
    .day(day)
    .tasks.find((task) => task.id === id)?.cat
}

/**
 * Enter: from a written row to the one below, from a new one to the next free row, with a new task of the same highlighter. Who shares
 * the planner may just have filled the one below. A blank line is left blank, unless no other is free: whoever types on does so in it.
 */
export function enterNextTaskRow(planner: PlannerStore, day: DayKey, id: string): void {
  if (!placedTask(planner, day, id)) endEdit()
  else if (wasWritten()) writeNextRow(planner, day, id)
  else writeNextFreeRow(planner, day, id)
}

/** A page without a free row below the task gets one more. False where the task is still empty then. */
function writeNextFreeRow(planner: PlannerStore, day: DayKey, id: string): boolean {
  const placed = placedTask(planner, day, id)
  if (!placed) return false
  const { task, item, layout } = placed
  const row = layout.owners.indexOf(null, item.row + item.span)
  if (row < 0 && task.text === '') return false
  editTaskRow(planner, day, row < 0 ? layout.rows : row, undefined, task.cat)
  return true
}

/** False below the last row. */
function writeNextRow(planner: PlannerStore, day: DayKey, id: string): boolean {
  const placed = placedTask(planner, day, id)
  if (!placed) return false
  const { task, item, layout } = placed
  const row = item.row + item.span
  if (row > layout.rows || (row === layout.rows && task.text === '')) return false
  editTaskRow(planner, day, row, undefined, task.cat)
  return true
}

/** The rows of a day as one place of its page: Tab goes through them, also the free ones. */
export const taskRowsPlace = (planner: PlannerStore, day: DayKey) =>
  ownWritingPlace({
    open(down, isNew) {
      const { tasks, layout } = taskRowsOf(planner, day)
      const row = isNew ? layout.owners.indexOf(null) : down ? 0 : (tasks.at(-1)?.row ?? 0)
      editTaskRow(planner, day, Math.max(0, row))
    },
    step(down, left) {
      const id = editedTaskId(day, left ?? editStore.getState().key)
      if (id === null) return false
      if (down) return (left || hasFilledNewLine() ? writeNextFreeRow : writeNextRow)(planner, day, id)
      const row = taskRowBeside(planner, day, id, false)
      if (row !== null) editTaskRow(planner, day, row)
      return row !== null
    },
  })

/** The row that an arrow key leads to from a task; null at the edge of the page. */
function rowBeside({ item, layout }: PlacedTask, down: boolean): number | null {
  const row = down ? item.row + item.span : item.row - 1
  return row >= 0 && row < layout.rows ? row : null
}

export function taskRowBeside(planner: PlannerStore, day: DayKey, id: string, down: boolean): number | null {
  const placed = placedTask(planner, day, id)
  return placed && rowBeside(placed, down)
}

export function moveEditToRow(planner: PlannerStore, day: DayKey, id: string, down: boolean): void {
  const row = taskRowBeside(planner, day, id, down)
  if (row !== null) editTaskRow(planner, day, row)
}

/** Smaller letters can be looked at, but not written. */
const leastWritten = 0.6

/** While it is written, a text that is too long for its rows has closer lines there, and larger letters. */
export function writtenTaskSize(
  text: string,
  { fit, span, oneLine }: RowItem,
  { rows, scale }: Pick<RowLayout, 'rows' | 'scale'>,
  face: TaskFace,
  font: HandFontId,
): number {
  const size = P.taskFont * scale
  if (oneLine) return size * Math.max(fit, leastWritten)
  const width = P.taskWrapWidthFor(face)
  return size * TextFit.fitScale(text, size, width, span * P.taskPitch(rows), Infinity, leastWritten, font)
}

/** Whether an arrow key leaves the task: its caret stands on the first line for up, on the last for down. */
export function caretAtRowEdge(
  planner: PlannerStore,
  day: DayKey,
  id: string,
  down: boolean,
  field: TextField,
): boolean {
  const placed = placedTask(planner, day, id)
  if (!placed || rowBeside(placed, down) === null) return false
  const { item, layout, face } = placed
  if (item.oneLine) return true
  const font = currentHandFontId()
  const rows = { fs: writtenTaskSize(field.value, item, layout, face, font), width: P.taskWrapWidthFor(face) }
  return isOnEdgeLine(linesOnRows(field.value, rows, font), field.selectionStart ?? 0, down)
}
