// How the times of tasks paint the cells of a day. A cell that the log painted follows the log; what a person painted is nobody
// else's, whichever came first.

import { sameItems } from '../base/lists.ts'
import { remembered, settled } from '../base/produce.ts'
import { editedKeys } from '../base/tables.ts'
import { dayRecordOf } from '../page-plan/written-days.ts'
import { setSlotsIn } from '../edits/day.ts'
import { EMPTY_SLOT, emptyDay, SLOT_COUNT } from '../records/day.ts'
import {
  extBagOf,
  type ExtNamespace,
  extNamespace,
  extRecord,
  extRemove,
  extSet,
  type HasExt,
} from '../records/ext-bag.ts'
import { effectivePens } from '../pens/pens.ts'
import type { DayKey, PlannerData, PlannerDraft, Task } from '../records/types.ts'
import {
  cleanTimeLog,
  handPaintedSlots,
  setHandPaintedSlots,
  slotsOfTimeLog,
  type TimeLogEntry,
  TIME_LOG_NS_RE,
  timeLogEntryOf,
  timeLogKey,
  timeLogLength,
  timeLogNamespaceOf,
} from './time-log.ts'
import { parseTimeRange, type TimeError } from './typed-times.ts'

type PaintingTask = Pick<Task, 'id' | 'cat' | 'row' | 'cx'>

/** The task that paints a cell. */
export interface LogWinner {
  readonly cat: number
  readonly id: string
}

/** The most lanes that a cell is drawn with. */
const MAX_LANES = 4

/** Tasks that paint, in the order of their rows, each with the cells of its time. */
function paintingTasks(
  tasks: readonly PaintingTask[],
  data: HasExt,
  day: DayKey,
  pens: ReadonlySet<number>,
): { readonly id: string; readonly cat: number; readonly length: number; readonly slots: readonly number[] }[] {
  return tasks
    .toSorted((a, b) => (a.row ?? Infinity) - (b.row ?? Infinity) || 0)
    .flatMap(({ id, cat, cx }) => {
      const entry = timeLogEntryOf(data, day, id)
      return entry && cat !== undefined && pens.has(cat) && cx !== true
        ? [{ id, cat, length: timeLogLength(entry), slots: slotsOfTimeLog(entry) }]
        : []
    })
}

/** For each stored cell the task whose time covers it: the shortest time wins, of equal ones the lower task. */
export function timeLogStrip(
  tasks: readonly PaintingTask[],
  data: HasExt,
  day: DayKey,
  penIds: Iterable<number>,
): readonly (LogWinner | null)[] {
  const winners: ({ cat: number; id: string; length: number } | null)[] = Array.from({ length: SLOT_COUNT }, () => null)
  for (const { id, cat, length, slots } of paintingTasks(tasks, data, day, new Set(penIds)))
    for (const slot of slots) if (!winners[slot] || length <= winners[slot].length) winners[slot] = { cat, id, length }
  return winners.map((winner) => winner && { cat: winner.cat, id: winner.id })
}

/** The pens of each stored cell: the painted one first unless the log names it too, then those of the tasks. */
export function buildTimeStrip(
  slots: readonly number[],
  tasks: readonly PaintingTask[],
  data: HasExt,
  day: DayKey,
  penIds: Iterable<number>,
): readonly (readonly number[])[] {
  const pens = new Set(penIds)
  const logged: number[][] = Array.from({ length: SLOT_COUNT }, () => [])
  for (const task of paintingTasks(tasks, data, day, pens))
    for (const slot of task.slots) if (!logged[slot]!.includes(task.cat)) logged[slot]!.push(task.cat)
  return logged.map((cats, slot) => {
    const painted = slots[slot] ?? EMPTY_SLOT
    if (!pens.has(painted)) return []
    const all = cats.includes(painted) ? cats : [painted, ...cats]
    if (all.length <= MAX_LANES) return all
    const others = all.filter((cat) => cat !== painted).slice(0, MAX_LANES - 1)
    return all.filter((cat) => cat === painted || others.includes(cat))
  })
}

/** A band of the strip: display cells `a` to `b` in lane `k` of `n`, in the pen `v`. */
export interface TimeLogRun {
  readonly a: number
  readonly b: number
  readonly k: number
  readonly n: number
  readonly v: number
}

/** Joins neighbouring cells that show the same pen in the same lane. `storedSlots` gives the cell behind each shown one. */
export function timeLogRuns(
  strip: readonly (readonly number[])[],
  storedSlots: readonly number[],
): readonly TimeLogRun[] {
  const runs: { a: number; b: number; k: number; n: number; v: number }[] = []
  let open: typeof runs = []
  for (const [cell, slot] of storedSlots.entries()) {
    const cats = strip[slot] ?? []
    open = cats.map((v, k) => {
      const run = open[k]
      if (run && run.n === cats.length && run.v === v) {
        run.b = cell
        return run
      }
      const next = { a: cell, b: cell, k, n: cats.length, v }
      runs.push(next)
      return next
    })
  }
  return runs
}

// Following the log

function logPaint(tasks: readonly PaintingTask[], data: HasExt, day: DayKey, penIds: Iterable<number>): number[] {
  return timeLogStrip(tasks, data, day, penIds).map((winner) => winner?.cat ?? EMPTY_SLOT)
}

function penIdsOf(data: PlannerData): number[] {
  return effectivePens(data).map((pen) => pen.id)
}

/**
 * The cells of a time log page follow the times of its tasks, but for those that a person painted or erased. An edit that writes cells itself,
 * as a stroke does and a page that comes from another day, has them as they are meant.
 */
function followTimes(before: PlannerData, data: PlannerDraft, day: DayKey, isTimeLogPage: boolean): void {
  const earlier = dayRecordOf(before, day) ?? emptyDay()
  const { slots: written, tasks } = dayRecordOf(data, day)!
  const was = logPaint(earlier.tasks, before, day, penIdsOf(before))
  const now = logPaint(tasks, data, day, penIdsOf(data))
  const isFollowed = sameItems(earlier.slots, written)
  const noted = new Set(handPaintedSlots(data, day))
  const isByHand = written.map((slot, i) => noted.has(i) || (isFollowed && slot !== was[i]))
  const slots = isTimeLogPage && isFollowed ? written.map((slot, i) => (isByHand[i] ? slot : now[i]!)) : written
  if (!sameItems(slots, written)) data.days[day]!.slots = [...slots]
  const alike = slots.flatMap((slot, i) => (isByHand[i] && slot === now[i] && slot !== EMPTY_SLOT ? i : []))
  setHandPaintedSlots(data, day, alike)
}

/** Writes the cells of a day after a stroke over some of them: these are the person's now, also where the log has the same pen. */
export function paintByHand(
  data: PlannerDraft,
  day: DayKey,
  slots: readonly number[],
  covered: readonly number[],
): void {
  setSlotsIn(data, day, slots)
  const log = logPaint(dayRecordOf(data, day)?.tasks ?? [], data, day, penIdsOf(data))
  const alike = covered.filter((slot) => slots[slot] === log[slot] && slots[slot] !== EMPTY_SLOT)
  if (alike.length) setHandPaintedSlots(data, day, [...new Set([...handPaintedSlots(data, day), ...alike])])
}

/**
 * Runs in every edit of the planner: times of tasks that left their day go with them, and the cells of time log pages follow
 * their tasks. `data` is the edit's working copy; `faceOf` tells which page a day shows.
 */
export function pruneTimeLogs(
  before: PlannerData,
  data: PlannerDraft,
  faceOf: (data: PlannerData, day: DayKey) => string,
): void {
  const after = settled(data) as PlannerData
  for (const day of changedDays(before, after)) {
    const earlier = dayRecordOf(before, day)
    const later = dayRecordOf(after, day)
    if (!later) continue
    const left = new Set(later.tasks.map((task) => task.id))
    if (earlier?.tasks.some((task) => !left.has(task.id))) cleanTimeLog(data, day)
    followTimes(before, data, day, faceOf(before, day) === 'tlog')
  }
}

/** The days whose tasks or times changed, of those that have times: on the others there is nothing to follow. */
function changedDays(before: PlannerData, after: PlannerData): ReadonlySet<DayKey> {
  const changed = new Set<DayKey>()
  for (const ns of editedKeys(extBagOf(before), extBagOf(after)))
    if (TIME_LOG_NS_RE.test(ns))
      for (const id of editedKeys(extNamespace(before, ns), extNamespace(after, ns))) changed.add(id.slice(0, 10))
  for (const day of editedKeys(before.days, after.days))
    if (hasTimes(before, day) || hasTimes(after, day)) changed.add(day)
  return changed
}

const hasTimes = (data: PlannerData, day: DayKey) => loggedDays(extNamespace(data, timeLogNamespaceOf(day))).has(day)

const loggedDays = remembered((records: ExtNamespace) => new Set(Object.keys(records).map((id) => id.slice(0, 10))))

// Setting a time

/**
 * Writes a range, or what a typed one reads as, as the task's time; a blank text clears it. A task without a pen takes the given one.
 * Answers what is wrong with the text, "noTask" for a task that is gone, else null.
 */
export function setTaskTimeIn(
  data: PlannerDraft,
  day: DayKey,
  id: string,
  time: string | TimeLogEntry,
  category: number | null,
): TimeError | 'noTask' | null {
  const range = typeof time === 'string' ? parseTimeRange(time) : time
  if ('error' in range) return range.error
  if (!dayRecordOf(data, day)?.tasks.some((task) => task.id === id)) return 'noTask'
  const known = timeLogEntryOf(data, day, id)
  const ns = timeLogNamespaceOf(day)
  const key = timeLogKey(day, id)
  if ('clear' in range) extRemove(data, ns, key)
  else {
    if (known?.s !== range.s || known.e !== range.e) extSet(data, ns, key, { s: range.s, e: range.e })
    const task = data.days[day]!.tasks.find((one) => one.id === id)!
    if (task.cat === undefined && category !== null && category >= 0) task.cat = category
  }
  return null
}

/** The cells of a task's time that it wins but that do not show its pen. */
function cellsToRepaint(data: PlannerData, day: DayKey, id: string): { slots: number[]; cat: number } | null {
  const record = dayRecordOf(data, day)
  const task = record?.tasks.find((one) => one.id === id)
  if (!record || task?.cat === undefined || !extRecord(data, timeLogNamespaceOf(day), timeLogKey(day, id))) return null
  const strip = timeLogStrip(record.tasks, data, day, penIdsOf(data))
  const slots = strip.flatMap((winner, slot) => (winner?.id === id && record.slots[slot] !== winner.cat ? slot : []))
  return slots.length ? { slots, cat: task.cat } : null
}

export function repaintWouldChange(data: PlannerData, day: DayKey, id: string): boolean {
  return cellsToRepaint(data, day, id) !== null
}

/** Paints the cells of a task's time over whatever a person painted there. */
export function repaintTaskCells(data: PlannerDraft, day: DayKey, id: string): void {
  const cells = cellsToRepaint(data, day, id)
  if (cells) for (const slot of cells.slots) data.days[day]!.slots[slot] = cells.cat
}
