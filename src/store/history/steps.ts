// The undo history as plain data: steps that hold the planner before and after an edit. The planner's records are shared between
// them, so a step costs only what its edit replaced.
import { produce } from '../../core/base/produce.ts'
import { sameJson } from '../../core/base/same.ts'
import { editedKeys, withMembers } from '../../core/base/tables.ts'
import { editDayRecord } from '../../core/edits/day.ts'
import { addTaskIn, isEmptyTask } from '../../core/edits/tasks.ts'
import type { Day, PlannerData, PlannerDraft } from '../../core/records/types.ts'
import { parseFieldKey } from '../edit-keys.ts'
import type { Kernel } from '../kernel.ts'
import type { CrossEffect, HistoryStep, UndoHistory } from '../types.ts'
import { rebaseStep } from './rebase.ts'
import type { Snapshots } from './snapshots.ts'
import type { StepLabel } from './step-label.ts'

const HISTORY_LIMIT = 100

export const emptyHistory: UndoHistory = Object.freeze({ undo: Object.freeze([]), redo: Object.freeze([]) })

export interface PushOptions {
  readonly label: StepLabel
  readonly now: number
  /** Words, or a line that was begun for them. */
  readonly typed?: true
  readonly place?: string | null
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
    if (stale) return { history: emptyHistory, data: after }
    // What can be done again still can: undo itself opens pages of another kind, and leaves blank lines to be tidied.
    snapshots.move(before, after)
    if (!newest) return { history, data: after }
    const { undo, redo } = history
    // A line that was only just begun stands on its own: what was tidied belongs to the step before it.
    if (onlyBeginsLine(newest) && lineOf(newest, after)) {
      const begins = upToDate(newest, before, snapshots)
      const tidied = rebaseStep(begins, 'after', after).before
      const below = pushHistoryStep({ undo: undo.slice(0, -1), redo }, begins.before, tidied, options, snapshots)
      const steps = [...below.history.undo, { ...begins, before: below.data, after }]
      return { history: { undo: steps, redo }, data: after }
    }
    let earlier = undo.slice(0, -1)
    let step = joined(upToDate(newest, before, snapshots), after, options)
    const begun = earlier.at(-1)
    // A line that was left blank is gone: it belongs to what the person did next.
    if (begun && snapshots.latest(begun.after) === step.before && onlyBeginsLine(begun) && !lineOf(begun, after)) {
      step = { ...step, before: upToDate(begun, step.before, snapshots).before }
      earlier = earlier.slice(0, -1)
    }
    if (!step.cross && sameContent(step.before, after)) {
      // Words that were taken back from a line come again with it.
      const again = redo.map((undone) => (undone.before === before ? { ...undone, before: step.before } : undone))
      return { history: { undo: earlier, redo: again }, data: step.before }
    }
    return { history: { undo: [...earlier, step], redo }, data: after }
  }
  // A line that was begun stays while its first words are taken back, for whoever writes on in it.
  if (newest && !stale && scope !== null && scope === newest.scope && !onlyBeginsLine(newest)) {
    const step = joined(upToDate(newest, before, snapshots), after, options)
    const last = finish ? { ...step, label, scope: null } : step
    return { history: { undo: [...history.undo.slice(0, -1), last], redo: [] }, data: after }
  }
  const { typed, place = null } = options
  const own = { label, at, place, ...(typed && { typed }), ...withCross(options.cross) }
  const step: HistoryStep = { before, after, scope: finish ? null : scope, ...own }
  return { history: { undo: limited([...(stale ? [] : history.undo), step]), redo: [] }, data: after }
}

/** For whoever has left the line: that it was begun and its first words are one step. */
export function withLineBegun(steps: readonly HistoryStep[], scope: string, snapshots: Snapshots) {
  const at = steps.findLastIndex((step) => step.scope === scope && onlyBeginsLine(step))
  const first = steps[at + 1]
  if (at < 0 || !first?.typed) return steps
  const { before } = upToDate(steps[at]!, first.before, snapshots)
  return steps.toSpliced(at, 2, { ...first, before })
}

/** For whoever has come back to the line: its first words, which are the newest step, are taken back without it. */
export function withLineApart(steps: readonly HistoryStep[], place: string): readonly HistoryStep[] {
  const step = steps.at(-1)!
  const begun = { ...step, scope: place }
  const field = parseFieldKey(place)
  const isFirst = step.typed && step.place === place && lineOf(begun, step.after) && !lineOf(begun, step.before)
  if (!isFirst || (field?.kind !== 'task' && field?.kind !== 'note')) return steps
  const { tasks, notes } = step.after.days[field.day]!
  const before = produce(step.before, (record) => {
    const data = record as PlannerDraft
    const task = tasks.find(({ id }) => id === field.id)
    if (task) addTaskIn(data, field.day, { ...task, text: '' }, task.row!)
    else {
      const note = notes.find(({ id }) => id === field.id)!
      editDayRecord(data, field.day, (day) => void day.notes.push({ ...note, text: '' }))
    }
  })
  const { label, at } = step
  return [
    ...steps.slice(0, -1),
    { before: step.before, after: before, scope: place, label, at, typed: true },
    { ...step, before },
  ]
}

export function limited(steps: readonly HistoryStep[]): readonly HistoryStep[] {
  return steps.length > HISTORY_LIMIT ? steps.slice(-HISTORY_LIMIT) : steps
}

/** Whether the step did nothing but begin a line on which nothing stood yet. */
export function onlyBeginsLine(step: HistoryStep): boolean {
  return lineOf(step, step.after) === 'blank' && !lineOf(step, step.before)
}

/** The task or the note on a timetable that the step belongs to. */
function lineOf({ scope }: HistoryStep, { days }: PlannerData): 'blank' | 'written' | undefined {
  const field = scope === null ? null : parseFieldKey(scope)
  if (field?.kind !== 'task' && field?.kind !== 'note') return undefined
  const { tasks = [], notes = [] } = days[field.day] ?? {}
  const task = field.kind === 'task' && tasks.find(({ id }) => id === field.id)
  const note = field.kind === 'note' && notes.find(({ id }) => id === field.id)
  if (!task && !note) return undefined
  return (task && isEmptyTask(task)) || (note && note.text === '') ? 'blank' : 'written'
}

function joined(top: HistoryStep, after: PlannerData, options: PushOptions): HistoryStep {
  const label = options.becomes?.(top.before) ?? top.label
  const end = (options.typed ? options.place : top.end) ?? null
  return { ...top, label, after, end, at: options.now, ...withCross([...(top.cross ?? []), ...(options.cross ?? [])]) }
}

export function withCross(cross: readonly CrossEffect[] = []): Pick<HistoryStep, 'cross'> {
  return cross.length ? { cross } : {}
}

/** The step with the changes from outside in it that came after it. */
export function upToDate(step: HistoryStep, after: PlannerData, snapshots: Snapshots): HistoryStep {
  const now = rebaseStep(step, 'after', after)
  snapshots.move(step.before, now.before)
  return now
}

/** The step that undo takes next, when it fits the data. It may still have to be brought up to date. */
export function undoable({ undo }: UndoHistory, data: PlannerData, snapshots: Snapshots): HistoryStep | undefined {
  const top = undo.at(-1)
  return top && snapshots.latest(top.after) === data ? top : undefined
}

/**
 * The place of the step that goes next: the newest, but for a line that was only just begun, which stays for whoever writes there.
 * -1 when there is none.
 */
export function nextToUndo(
  { history, snapshots, typingScope }: Pick<Kernel, 'history' | 'snapshots' | 'typingScope'>,
  data: PlannerData,
): number {
  const { undo } = history
  const top = undoable(history, data, snapshots)
  if (!top) return -1
  return undo.length - (top.scope === typingScope && onlyBeginsLine(top) ? 2 : 1)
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
      (['weeks', 'days'] as const).every((name) => sameMembers<unknown>(one[name], other[name])) &&
      sameMembers(one.ext, other.ext, (records, others) => sameMembers(records, others, sameWords)))
  )
}

/** The same, whatever the order and on whichever lines of a day its tasks stand. */
export function sameInAnyOrder(one: PlannerData, other: PlannerData): boolean {
  const byId = <Item extends { readonly id: string }>(items: readonly Item[]) =>
    items.toSorted((a, b) => (a.id < b.id ? -1 : 1))
  const inOrder = ({ tasks, notes, ddays, ...day }: Day): Day => ({
    ...day,
    tasks: byId(tasks).map((task) => ({ ...task, row: 0 })),
    notes: byId(notes),
    ddays: byId(ddays),
  })
  const days = editedKeys(one.days, other.days)
  const [first, second] = [one, other].map((data) => {
    const changed = days.map((day) => [day, data.days[day] && inOrder(data.days[day])] as const)
    return { ...data, days: withMembers(data.days, new Map(changed)) }
  })
  return sameContent(first!, second!)
}

/** What was typed and rubbed out, or refused, leaves only the time at which the record was written. */
const sameWords = (record: object, other: object) => sameJson({ ...record, t: null }, { ...other, t: null })

function sameMembers<Member>(
  one: Readonly<Record<string, Member>>,
  other: Readonly<Record<string, Member>>,
  areSame: (one: Member, other: Member) => boolean = sameJson,
): boolean {
  return editedKeys(one, other).every(
    (key) => Object.hasOwn(one, key) && Object.hasOwn(other, key) && areSame(one[key]!, other[key]!),
  )
}
