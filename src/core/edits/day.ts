// Edits of a day's and a week's record. Everything that changes a day goes through `editDayRecord`.
import { isPaletteColour } from '../page/colours.ts'
import { type Draft, settled } from '../base/produce.ts'
import { entriesOf } from '../base/tables.ts'
import { dayIsEmpty, emptyDay, SLOT_COUNT } from '../records/day.ts'
import { extMove } from '../records/ext-bag.ts'
import { emptyWeek } from '../records/planner.ts'
import type { Day, DayKey, PlannerData, PlannerDraft, Task, Week } from '../records/types.ts'
import { reminderAfterMove } from '../reminders/moved.ts'
import { groupPensOn, normaliseTaskRows, partnerTaskIds, placeNewTask, withNormalisedRows } from '../tasks/rows.ts'
import { timeLogKey, timeLogNamespaceOf } from '../time-log/time-log.ts'

/** Memos and their tags are lists that grow as far as they are written; a stray index must not fill the memory. */
const MAX_MEMOS = 16

/**
 * Runs an edit on a day's record, made when there is none. Its tasks stand in order before and after, and a day whose last
 * content went away leaves the planner.
 */
export function editDayRecord<Result>(data: PlannerDraft, day: DayKey, edit: (record: Draft<Day>) => Result): Result {
  const stored = Object.hasOwn(data.days, day) ? data.days[day] : undefined
  const record = stored ?? emptyDay()
  normaliseTaskRows(record)
  const result = edit(record)
  normaliseTaskRows(record)
  if (dayIsEmpty(record)) delete data.days[day]
  else if (!stored) data.days[day] = record
  return result
}

/** A day as it reads, its tasks in order; an empty one where nothing is written. */
export function readDayRecord(data: PlannerData, day: DayKey): Day {
  return Object.hasOwn(data.days, day) ? withNormalisedRows(settled(data.days[day]!)) : emptyDay()
}

export function taskOn(data: PlannerData, day: DayKey, id: string): Task | undefined {
  return Object.hasOwn(data.days, day) ? settled(data.days[day]!).tasks.find((task) => task.id === id) : undefined
}

/** Runs an edit on one task and tells whether it changed anything; nothing happens when the task is not on that day. */
export function editTask(data: PlannerDraft, day: DayKey, id: string, edit: (task: Draft<Task>) => void): boolean {
  const before = taskOn(data, day, id)
  if (!before) return false
  editDayRecord(data, day, (record) => edit(record.tasks.find((task) => task.id === id)!))
  return taskOn(data, day, id) !== before
}

export function deleteTaskIn(data: PlannerDraft, day: DayKey, id: string): void {
  removeTasks(data, day, (task) => task.id === id)
}

/**
 * Takes a task to another day, with what hangs on it: its reminder and its time. `write` puts it on a line there, and may leave out what
 * belongs to the old day. Every task that changes its day goes this way.
 */
export function takeTaskTo(
  data: PlannerDraft,
  from: DayKey,
  id: string,
  to: DayKey,
  write: (record: Draft<Day>, task: Task) => void = (record, task) =>
    placeNewTask(record, task, groupPensOn(data.prefs), partnerTaskIds(data.ext)),
): void {
  const { row: _row, ...task } = taskOn(data, from, id)!
  deleteTaskIn(data, from, id)
  const reminder = task.rm ? { rm: reminderAfterMove(task.rm, from, to) } : {}
  editDayRecord(data, to, (record) => write(record, { ...task, ...reminder }))
  extMove(data, timeLogNamespaceOf(from), timeLogKey(from, id), timeLogNamespaceOf(to), timeLogKey(to, id))
}

export function removeTasks(data: PlannerDraft, day: DayKey, test: (task: Task) => boolean): void {
  editDayRecord(data, day, (record) => {
    const tasks = settled(record.tasks)
    if (tasks.some(test)) record.tasks = tasks.filter((task) => !test(task))
  })
}

/** Takes items out of a list of a working copy; tells whether there were any. */
export function removeWhere<Item>(list: Item[], test: (item: Item) => boolean): boolean {
  let removed = false
  for (let at = list.length - 1; at >= 0; at--) {
    if (!test(list[at]!)) continue
    list.splice(at, 1)
    removed = true
  }
  return removed
}

/** Puts the tasks of every day in order, as planners of earlier versions need it. */
export function normaliseAllDays(data: PlannerDraft): boolean {
  let changed = false
  for (const [day, record] of entriesOf(settled<PlannerData>(data).days)) {
    const ordered = withNormalisedRows(record)
    if (ordered === record) continue
    data.days[day] = ordered as Draft<Day>
    changed = true
  }
  return changed
}

/** `week` is the key under which the week is kept. */
export function editWeekRecord(data: PlannerDraft, week: DayKey, edit: (record: Draft<Week>) => void): void {
  if (!Object.hasOwn(data.weeks, week)) data.weeks[week] = emptyWeek()
  edit(data.weeks[week]!)
}

export function setCommentIn(data: PlannerDraft, day: DayKey, text: string): void {
  editDayRecord(data, day, (record) => void (record.comment = text))
}

export function setMemoIn(data: PlannerDraft, day: DayKey, index: number, text: string): void {
  editDayRecord(data, day, (record) => writeLine(record.memos, index, text))
}

export function setMemoTagIn(data: PlannerDraft, day: DayKey, index: number, text: string): void {
  editDayRecord(data, day, (record) => writeLine(record.memoTags, index, text))
}

/** The list grows with empty lines up to the one that is written. */
function writeLine(lines: string[], index: number, text: string): void {
  if (!Number.isInteger(index) || index < 0 || index >= MAX_MEMOS || (lines[index] ?? '') === text) return
  while (lines.length <= index) lines.push('')
  lines[index] = text
}

export function setDayOffIn(data: PlannerDraft, day: DayKey, off: boolean): void {
  editDayRecord(data, day, (record) => void (record.dayOff = off))
}

/** The day's own colour; null follows the planner's. */
export function setThemeIn(data: PlannerDraft, day: DayKey, theme: number | null): void {
  if (theme !== null && !isPaletteColour(theme)) return
  editDayRecord(data, day, (record) => {
    if (theme === null) delete record.theme
    else record.theme = theme
  })
}

export function setSlotsIn(data: PlannerDraft, day: DayKey, slots: readonly number[]): void {
  if (slots.length !== SLOT_COUNT || !slots.every(Number.isInteger)) return
  editDayRecord(data, day, (record) => void (record.slots = [...slots]))
}
