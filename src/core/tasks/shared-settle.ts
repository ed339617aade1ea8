// Copies of a shared task in step: what they agree on after one was edited, and how a copy comes into a planner and leaves it.
import { trimSpaces } from '../base/text.ts'
import type { PeriodSource } from '../calendar/period.ts'
import { carriedCopyIn, carryOnMarkChange, type CarryOptions } from '../edits/carry.ts'
import { deleteTaskIn, editDayRecord, editTask, taskOn } from '../edits/day.ts'
import { setMarkIn } from '../edits/marks.ts'
import { canSendToDay } from '../edits/move.ts'
import type { DayKey, Mark, PlannerData, PlannerDraft, Task } from '../records/types.ts'
import { carriesOver, isStruck } from './carry.ts'
import { MARK } from './marks.ts'
import { partnerTaskIds, addTaskAtRow, dayTaskLayout, placeNewTask } from './rows.ts'
import { isCopyAsItWas, isSharedTask, type SharedCopy } from './shared.ts'

/** The copy that one planner holds. */
export interface HeldCopy {
  readonly book: string
  readonly copy: SharedCopy
}

export interface Settlement {
  readonly text: string
  readonly mark: Mark
  readonly sv: number
  /** Only once a strike was shared. */
  readonly strike?: boolean
  /** The planners whose copies have to be written. */
  readonly written: readonly string[]
}

/**
 * What the copies agree on now, given in planner order; null when all are in step. Of several edited copies the one in
 * `prefer` counts, else the first.
 */
export function reconcileSharedTask(held: readonly HeldCopy[], prefer?: string): Settlement | null {
  // A copy whose text was emptied is leaving its planner: it says nothing to the others.
  const copies = held.filter(({ copy }) => trimSpaces(copy.text))
  if (copies.length < 2) return null
  const versionOf = ({ copy }: HeldCopy) => copy.sv ?? 0
  const version = Math.max(...copies.map(versionOf))
  const settle = <Value>(own: (copy: SharedCopy) => Value, agreed: (copy: SharedCopy) => Value, known = copies) => {
    const edited = copies.filter(({ copy }) => own(copy) !== agreed(copy))
    const winner = edited.find(({ book }) => book === prefer) ?? edited[0]
    if (winner) return { value: own(winner.copy), changed: true }
    const values = new Set(copies.map(({ copy }) => own(copy)))
    const latest = Math.max(...known.map(versionOf))
    const word = values.size === 1 ? copies[0]! : (known.find((held) => versionOf(held) === latest) ?? copies[0]!)
    return { value: own(word.copy), changed: false }
  }
  const text = settle(
    (copy) => copy.text,
    (copy) => copy.st,
  )
  const mark = settle(
    (copy) => copy.mark,
    (copy) => copy.sm ?? copy.mark,
  )
  const strikes = copies.some(({ copy }) => copy.cx !== undefined || copy.sx !== undefined)
  const strike = strikes
    ? settle(
        isStruck,
        (copy) => copy.sx === true,
        copies.filter(({ copy }) => copy.sx !== undefined),
      )
    : null

  const sv = version + (text.changed || mark.changed || strike?.changed ? 1 : 0)
  const inStep = ({ copy }: HeldCopy) =>
    copy.text === text.value &&
    copy.st === text.value &&
    copy.mark === mark.value &&
    copy.sm === mark.value &&
    copy.sv === sv &&
    (!strike || (copy.cx === strike.value && copy.sx === strike.value))
  const written = copies.filter((held) => !inStep(held)).map(({ book }) => book)
  if (!written.length) return null
  return { text: text.value, mark: mark.value, sv, ...(strike ? { strike: strike.value } : {}), written }
}

/** Writes the settled state into a copy; with carry options its planner carries the task by its own rules. */
export function writeSettledTask(
  data: PlannerDraft,
  day: DayKey,
  id: string,
  { text, mark, sv, strike }: Omit<Settlement, 'written'>,
  carry?: CarryOptions,
): void {
  editTask(data, day, id, (task) => Object.assign(task, { text, st: text }))
  const before = taskOn(data, day, id)
  if (!before) return
  const agreed = { mark, sm: mark, sv, ...(strike === undefined ? {} : { cx: strike, sx: strike }) }
  editTask(data, day, id, (task) => Object.assign(task, agreed))
  if (carry) carryOnMarkChange(data, day, before, taskOn(data, day, id)!, carry)
}

/** Makes a task of this planner the first copy of a shared one. */
export function shareTaskIn(data: PlannerDraft, day: DayKey, id: string, version: number): void {
  editTask(data, day, id, (task) => {
    if (!isSharedTask(task)) Object.assign(task, { st: task.text, sm: task.mark, sv: Math.max(1, version) })
    if (task.cx !== undefined) task.sx = task.cx
  })
}

/** The planner that a task is added to. */
export type SharingPlanner = PeriodSource & { readonly isSample?: true }

/**
 * Writes a copy of another planner's task below all others of the day. "there" when a task with that id is on the day
 * already. A task that was left open is carried in this planner too.
 */
export function addSharedCopyIn(
  data: PlannerDraft,
  planner: SharingPlanner,
  day: DayKey,
  { id, text, mark, cx }: Task,
  version: number,
  carry: CarryOptions,
): 'added' | 'there' | 'refused' {
  if (planner.isSample || !canSendToDay(data, planner, day)) return 'refused'
  if (taskOn(data, day, id)) return 'there'
  const strike = cx === undefined ? {} : { cx, sx: cx }
  const copy: Task = { id, text, mark, st: text, sm: mark, sv: Math.max(1, version), ...strike }
  editDayRecord(data, day, (record) => placeNewTask(record, copy, false, partnerTaskIds(data.ext)))
  if (carriesOver(copy)) setMarkIn(data, day, id, mark, carry)
  return 'added'
}

/** Takes a copy out again when adding it is undone, with what was carried from it, and answers it; not once somebody has edited it. */
export function takeOutCopyIn(data: PlannerDraft, day: DayKey, added: Task, carry: CarryOptions): Task | null {
  const copy = taskOn(data, day, added.id)
  if (!copy || !isSharedTask(copy) || !isCopyAsItWas(copy, added)) return null
  if (carriesOver(copy)) setMarkIn(data, day, copy.id, MARK.none, carry)
  deleteTaskIn(data, day, copy.id)
  return copy
}

/** Removes a copy and answers it, so that it can be put back; given an earlier copy, only while it is as it was. */
export function removeCopyIn(data: PlannerDraft, day: DayKey, id: string, earlier?: Task): Task | null {
  const copy = taskOn(data, day, id)
  if (!copy || (earlier && !isCopyAsItWas(copy, earlier))) return null
  deleteTaskIn(data, day, id)
  return copy
}

/** Puts a removed copy back on its line, or below all others when that is taken; with carry options it is carried again. */
export function putBackCopyIn(data: PlannerDraft, day: DayKey, copy: Task, carry?: CarryOptions): boolean {
  if (taskOn(data, day, copy.id)) return false
  editDayRecord(data, day, (record) => {
    const { row } = copy
    const free =
      row !== undefined &&
      (dayTaskLayout(record.tasks, 'wrap', 'daily', partnerTaskIds(data.ext)).owners[row] ?? null) === null
    if (free) addTaskAtRow(record, copy, row, 'wrap', 'daily', partnerTaskIds(data.ext))
    else placeNewTask(record, copy, false, partnerTaskIds(data.ext))
  })
  if (carry && carriesOver(copy)) setMarkIn(data, day, copy.id, copy.mark, carry)
  return true
}

/** A copy that carrying wrote in each planner. */
export interface CarriedSharedCopy {
  readonly book: string
  readonly day: DayKey
  readonly id: string
  readonly text: string
}

/** The carried copies of a shared task, when all its planners carried the same to the same day and nobody has touched it. */
export function sharedCarriedCopies(
  planners: readonly { readonly id: string; readonly period: PeriodSource; readonly data: PlannerData }[],
  day: DayKey,
  id: string,
): readonly CarriedSharedCopy[] {
  const holders = planners.filter(({ data }) => isSharedTask(taskOn(data, day, id)))
  const copies = holders.flatMap(({ id: book, period, data }): CarriedSharedCopy[] => {
    const copy = carriedCopyIn(data, period, day, id)
    if (!copy || copy.task.mark !== MARK.none || isStruck(copy.task) || isSharedTask(copy.task)) return []
    return [{ book, day: copy.day, id: copy.task.id, text: copy.task.text }]
  })
  const first = copies[0]
  const agree = copies.every((copy) => copy.day === first!.day && copy.id === first!.id && copy.text === first!.text)
  return copies.length >= 2 && copies.length === holders.length && agree ? copies : []
}

/** Makes a plain, untouched task the copy of a shared one. */
export function startSharing(data: PlannerDraft, day: DayKey, id: string, text: string): boolean {
  const task = taskOn(data, day, id)
  if (!task || task.mark !== MARK.none || isStruck(task) || task.text !== text || isSharedTask(task)) return false
  return editTask(data, day, id, (own) => Object.assign(own, { st: text, sm: MARK.none, sv: 1 }))
}
