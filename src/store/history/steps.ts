// The undo history as plain data: steps that hold the planner before and after an edit. The planner's records are shared between
// them, so a step costs only what its edit replaced.
import { sameJson } from '../../core/base/same.ts'
import { editedKeys } from '../../core/base/tables.ts'
import { isDayKey } from '../../core/calendar/day-key.ts'
import { isEmptyTask } from '../../core/edits/tasks.ts'
import { emptyDay } from '../../core/records/day.ts'
import type { PlannerData, Task } from '../../core/records/types.ts'
import { editedTaskId, isTaskEditKey, placeOfEditKey } from '../edit-keys.ts'
import type { CrossEffect, HistoryStep, UndoHistory } from '../types.ts'
import { rebaseStep } from './rebase.ts'
import type { Snapshots } from './snapshots.ts'
import type { StepLabel } from './step-label.ts'

export const HISTORY_LIMIT = 100

export const emptyHistory: UndoHistory = Object.freeze({ undo: Object.freeze([]), redo: Object.freeze([]) })

export interface PushOptions {
  readonly label: StepLabel
  readonly now: number
  /** Steps with the same scope become one. */
  readonly scope?: string | null
  /** "previous" joins whatever stands before, such as tidying up after typing. */
  readonly merge?: 'previous'
  /** What the joined step is called from now on, by the planner before it; null leaves its name. */
  readonly becomes?: (before: PlannerData) => StepLabel | null
  /** Ends the run: the next step starts anew. */
  readonly finish?: boolean
  readonly cross?: readonly CrossEffect[]
}

/**
 * The history with the edit, and the data to go on with: a step that tidied itself away gives back the very record from before it,
 * so that the steps below still fit.
 */
export function pushHistoryStep(
  history: UndoHistory,
  before: PlannerData,
  after: PlannerData,
  options: PushOptions,
  snapshots: Snapshots,
): { history: UndoHistory; data: PlannerData } {
  if (before === after) return { history, data: after }
  const newest = history.undo.at(-1)
  const stale = newest !== undefined && snapshots.latest(newest.after) !== before
  const { label, now: at, scope = null, finish = false } = options

  if (options.merge === 'previous') {
    if (!newest) return { history, data: after }
    if (stale) return { history: emptyHistory, data: after }
    const { undo, redo } = history
    let earlier = undo.slice(0, -1)
    let step = joined(upToDate(newest, before, snapshots), after, options)
    const begun = earlier.at(-1)
    // A line that was left blank is gone: it belongs to what the person did next.
    if (begun && snapshots.latest(begun.after) === step.before && onlyBeginsLine(begun) && !begunTask(begun, after)) {
      step = { ...step, before: upToDate(begun, step.before, snapshots).before }
      earlier = earlier.slice(0, -1)
    }
    const rubbedOut = earlier.at(-1)
    // Enter has led from a rubbed-out task to a line that was left blank: only the words have gone, and one undo brings them back.
    if (rubbedOut && snapshots.latest(rubbedOut.after) === step.before && onlyRemovesBlankTasks(step)) {
      step = joined(upToDate(rubbedOut, step.before, snapshots), after, options)
      earlier = earlier.slice(0, -1)
    }
    if (!step.cross && sameContent(step.before, after)) return { history: { undo: earlier, redo }, data: step.before }
    return { history: { undo: [...earlier, step], redo }, data: after }
  }
  if (newest && !stale && scope !== null && scope === newest.scope) {
    const step = joined(upToDate(newest, before, snapshots), after, options)
    const last = finish ? { ...step, label, scope: null } : step
    return { history: { undo: [...history.undo.slice(0, -1), last], redo: [] }, data: after }
  }
  const own = { label, at, ...withCross(options.cross) }
  const step: HistoryStep = { before, after, scope: finish ? null : scope, ...own }
  return { history: { undo: limited([...(stale ? [] : history.undo), step]), redo: [] }, data: after }
}

export function limited(steps: readonly HistoryStep[]): readonly HistoryStep[] {
  return steps.length > HISTORY_LIMIT ? steps.slice(-HISTORY_LIMIT) : steps
}

/** Whether the step did nothing but begin a line on which nothing stood yet. */
export function onlyBeginsLine(step: HistoryStep): boolean {
  const task = begunTask(step, step.after)
  return task !== undefined && isEmptyTask(task) && !begunTask(step, step.before)
}

function onlyRemovesBlankTasks({ before, after, cross }: HistoryStep): boolean {
  if (cross || before.days === after.days || !sameContent({ ...before, days: after.days }, after)) return false
  return editedKeys(before.days, after.days).every((day) => {
    const { tasks, ...rest } = before.days[day] ?? emptyDay()
    const { tasks: left, ...restLeft } = after.days[day] ?? emptyDay()
    return sameJson([tasks.filter((task) => !isEmptyTask(task)), rest], [left, restLeft])
  })
}

/** The task whose line the step belongs to. */
function begunTask({ scope }: HistoryStep, { days }: PlannerData): Task | undefined {
  const day = placeOfEditKey(scope)
  if (!isTaskEditKey(scope) || !isDayKey(day)) return undefined
  const id = editedTaskId(day, scope)
  return days[day]?.tasks.find((task) => task.id === id)
}

function joined(top: HistoryStep, after: PlannerData, options: PushOptions): HistoryStep {
  const label = options.becomes?.(top.before) ?? top.label
  return { ...top, label, after, at: options.now, ...withCross([...(top.cross ?? []), ...(options.cross ?? [])]) }
}

export function withCross(cross: readonly CrossEffect[] = []): Pick<HistoryStep, 'cross'> {
  return cross.length ? { cross } : {}
}

/** The step with the changes from outside in it that came after it. */
function upToDate(step: HistoryStep, after: PlannerData, snapshots: Snapshots): HistoryStep {
  const now = rebaseStep(step, 'after', after)
  snapshots.move(step.before, now.before)
  return now
}

/** The step that undo takes next, when it fits the data. It may still have to be brought up to date. */
export function undoable({ undo }: UndoHistory, data: PlannerData, snapshots: Snapshots): HistoryStep | undefined {
  const top = undo.at(-1)
  return top && snapshots.latest(top.after) === data ? top : undefined
}

export function redoable({ redo }: UndoHistory, data: PlannerData, snapshots: Snapshots): HistoryStep | undefined {
  const top = redo.at(-1)
  return top && snapshots.latest(top.before) === data ? top : undefined
}

/** Whether two planners hold the same. Only records that differ by identity are compared. */
export function sameContent(one: PlannerData, other: PlannerData): boolean {
  return (
    one === other ||
    (sameJson(one.prefs, other.prefs) &&
      (['weeks', 'ext', 'days'] as const).every((name) => sameMembers(one[name], other[name])))
  )
}

function sameMembers(one: Readonly<Record<string, unknown>>, other: Readonly<Record<string, unknown>>): boolean {
  return editedKeys(one, other).every(
    (key) => Object.hasOwn(one, key) && Object.hasOwn(other, key) && sameJson(one[key], other[key]),
  )
}
