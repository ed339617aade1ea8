// Edits of a day's tasks: writing, copying, deleting, and what a task holds beside its text.
import type { HandFontId } from '../lettering/hand-fonts.ts'
import { segmentCharacters } from '../base/characters.ts'
import type { Draft } from '../base/produce.ts'
import { trimSpaces } from '../base/text.ts'
import type { PeriodSource } from '../calendar/period.ts'
import type { Day, DayKey, PlannerDraft, Task } from '../records/types.ts'
import { reminderAfterMove } from '../reminders/moved.ts'
import { markOccurrenceMade, repeatingTaskOfTask } from '../repeats/repeating-tasks.ts'
import { TASK_DETAIL_MAX } from '../tasks/marks.ts'
import {
  type PartnerTasks,
  partnerTaskIds,
  addTaskAtRow,
  applyTaskFit,
  groupPensOn,
  insertTaskAtRow,
  lastRowWhere,
  type LongTaskMode,
  placeNewTask,
  setTaskCategory,
  type TaskFace,
} from '../tasks/rows.ts'
import { editWithCopy } from './carry.ts'
import { editDayRecord, editTask, readDayRecord, removeTasks, taskOn } from './day.ts'

/** A task that is still to be written. */
export interface NewTask {
  readonly id: string
  readonly text?: string
  readonly cat?: number
}

function taskOf({ id, text = '', cat }: NewTask): Task {
  return { id, text, mark: 0, ...(cat === undefined ? {} : { cat }) }
}

/** Writes a task on a line, or on the next free one. `mode`, `face` and `font` tell how the page shows long texts. */
export function addTaskIn(
  data: PlannerDraft,
  day: DayKey,
  task: NewTask,
  row: number,
  mode?: LongTaskMode,
  face?: TaskFace,
  font?: HandFontId,
): void {
  editDayRecord(data, day, (record) =>
    addTaskAtRow(record, taskOf(task), row, mode, face, partnerTaskIds(data.ext), font),
  )
}

/** Behind the last task, or where there is room further up. */
export function addTaskAfterLastIn(data: PlannerDraft, day: DayKey, task: NewTask): void {
  editDayRecord(data, day, (record) => placeNewTask(record, taskOf(task), false, partnerTaskIds(data.ext)))
}

/** Writes the text and highlighter of a task once more, right below it. False when the task is not on that day. */
export function duplicateTaskIn(data: PlannerDraft, day: DayKey, id: string, newId: string): boolean {
  return (
    taskOn(data, day, id) !== undefined &&
    editDayRecord(data, day, (record) => duplicateTaskBelow(record, id, newId, partnerTaskIds(data.ext)))
  )
}

export function duplicateTaskBelow(record: Draft<Day>, id: string, newId: string, partner?: PartnerTasks): boolean {
  const source = record.tasks.find((task) => task.id === id)
  const last = lastRowWhere(record, (task) => task.id === id, partner)
  if (!source || last === null) return false
  insertTaskAtRow(record, taskOf({ id: newId, text: source.text, cat: source.cat }), last + 1, partner)
  return true
}

/** Words on the emptied line of a shared task are another task's: in the other planners the old one stays as it is. */
export function setTaskTextIn(data: PlannerDraft, day: DayKey, id: string, text: string): void {
  editTask(data, day, id, (task) => {
    if (task.st && isBlankLine(task.text)) task.st = ''
    task.text = text
  })
}

/** What the task does when it is longer than its line; null follows the device. */
export function setTaskFitIn(data: PlannerDraft, day: DayKey, id: string, mode: LongTaskMode | null): boolean {
  return editTask(data, day, id, (task) => applyTaskFit(task, mode))
}

/** The details of a task, and of its carried copy while nobody has worked on that. */
export function setDetailIn(
  data: PlannerDraft,
  period: PeriodSource | null,
  day: DayKey,
  id: string,
  text: string,
): boolean {
  const details = tidyDetails(text)
  return editWithCopy(data, period, day, id, (task) => writeOptional(task, 'dt', details))
}

export function tidyDetails(text: string): string {
  const details = text.trimEnd()
  if (details.length <= TASK_DETAIL_MAX) return details
  let kept = ''
  let left = TASK_DETAIL_MAX
  for (const { segment } of segmentCharacters(details)) {
    if (left-- === 0) break
    kept += segment
  }
  return kept
}

/** The same for its reminder; null takes it away. */
export function setReminderIn(
  data: PlannerDraft,
  period: PeriodSource | null,
  day: DayKey,
  id: string,
  reminder: string | null,
): boolean {
  return editWithCopy(data, period, day, id, (task, on) =>
    writeOptional(task, 'rm', reminderAfterMove(reminder ?? '', day, on)),
  )
}

/** A member that was there is emptied, not taken out: other devices would bring the old value back. */
function writeOptional(task: Draft<Task>, member: 'dt' | 'rm', text: string): void {
  if ((task[member] ?? '') !== text) task[member] = text
}

/** Gives a task a highlighter or takes it away, and moves it to the others of that highlighter where the planner groups them. */
export function setCategoryIn(data: PlannerDraft, day: DayKey, id: string, cat: number | null): void {
  const pen = cat ?? undefined
  const task = taskOn(data, day, id)
  if (!task || task.cat === pen) return
  editDayRecord(data, day, (record) =>
    setTaskCategory(record, id, pen, groupPensOn(data.prefs), partnerTaskIds(data.ext)),
  )
}

/** A repeating task is gone from that day for good: its rule does not write it again. */
export function deleteTasksIn(data: PlannerDraft, day: DayKey, ids: readonly string[]): void {
  const gone = new Set(ids)
  for (const { id } of readDayRecord(data, day).tasks) {
    const rule = gone.has(id) && repeatingTaskOfTask(data, day, id)
    if (rule) markOccurrenceMade(data, rule.id, day)
  }
  removeTasks(data, day, ({ id }) => gone.has(id))
}

/** Details are words too: a task that has some stays when its line is rubbed out. */
export const isEmptyTask = ({ text, dt }: Task): boolean => !dt && isBlankLine(text)

/** Removes empty tasks, but for the one that is being written. */
export function cleanupTasksIn(data: PlannerDraft, day: DayKey, editedId: string | null): void {
  removeTasks(data, day, (task) => task.id !== editedId && isEmptyTask(task))
}

/** Nothing but blanks within a line: line breaks count as written. */
export function isBlankLine(text: string): boolean {
  return /^[\t\u0020\u00a0\u1680\u2000-\u200a\u202f\u205f\u3000]*$/.test(text)
}

/** A text from elsewhere as the one line that a task is. */
export function taskLineOf(text: string): string {
  return trimSpaces(text.replace(/\s*[\r\n]+\s*/g, ' '))
}
