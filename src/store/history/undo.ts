// Undo and redo of the open planner, with what a step did in other planners.
import { losesWords } from '../../core/merge/lost-words.ts'
import { formatDayKey } from '../../core/calendar/local-dates.ts'
import type { PlannerData } from '../../core/records/types.ts'
import { usageCount } from '../../core/usage/usage.ts'
import type { Editing, Mutation } from '../edit.ts'
import { type Kernel, writeDrafts } from '../kernel.ts'
import { undoLabel } from './labels.ts'
import type { CrossEffect, HistoryStep, UndoHistory } from '../types.ts'
import { type StepLabel, whileNewest } from './step-label.ts'
import { notePadsBefore } from './undo-note.ts'
import { rebaseStep } from './rebase.ts'
import { adjustRestored, reconcileRestored, type RestoreKind } from './restore.ts'
import { emptyHistory, limited, onlyBeginsLine, redoable, sameContent, undoable, withCross } from './steps.ts'

export interface Undoing {
  /** Takes the last step back; false when there is none that fits. */
  undo(): boolean
  redo(): boolean
  /** Takes the last step back and forgets it; with a snapshot only when that step was made on top of it. */
  retract(expected?: PlannerData): boolean
  /** Whether the planner is still as it was then, changes from outside aside. */
  atSnapshot(data: PlannerData): boolean
  /** Whether the newest step is something that was picked since then, such as a tick, and no writing. */
  pickedSince(data: PlannerData): boolean
  clearHistory(): void
  /** Runs a function whose edits become one step, whatever happens in it. */
  inHistoryGroup<Result>(label: StepLabel | null, run: () => Result): Result
  /** For a stroke that ends in another event. A second begin starts a new group. */
  beginHistoryGroup(label?: StepLabel): void
  endHistoryGroup(): void
  /** Brings the newest step with such a label to the top: later steps stay done but can no longer be undone one by one. */
  keepNewerSteps(test: (label: StepLabel, newest: boolean) => boolean): boolean
  /** One step that also changes another planner. */
  stepWithCross<Result>(label: StepLabel, mutation: Mutation<Result>, effect?: CrossEffect): Result
  addCrossEffect(effect: CrossEffect): boolean
}

export interface UndoParts {
  readonly editing: Editing
  scheduleSave(): void
  notifyEdits(before: PlannerData, after: PlannerData): void
}

export function createUndoing(kernel: Kernel, parts: UndoParts): Undoing {
  const { snapshots } = kernel
  let groups = 0
  let redoBeforeGroup: readonly HistoryStep[] = []
  let effects: Promise<void> = Promise.resolve()

  /** Effects of quick successive undos run one after the other, in the order of the undos. */
  function runEffects(step: HistoryStep, how: 'undo' | 'redo'): void {
    const list = how === 'undo' ? [...(step.cross ?? [])].reverse() : (step.cross ?? [])
    for (const effect of list)
      effects = effects
        .then(() => effect[how]())
        .catch((error: unknown) => console.error(`${how} of another planner failed`, error))
  }

  function refused(): boolean {
    return kernel.adapter !== null && kernel.get().blocked !== null
  }

  /** Shows a stored snapshot, after what must not be lost with it was carried over. */
  function restore(step: HistoryStep, target: PlannerData, history: UndoHistory, kind: RestoreKind): void {
    const before = kernel.get().data
    notePadsBefore(before, kernel.env.now())
    const adjusted = adjustRestored(before, target, step.label, kind)
    snapshots.move(target, adjusted)
    const data = reconcileRestored(before, adjusted, formatDayKey(new Date(kernel.env.now())), kind)
    snapshots.move(adjusted, data)
    // What was carried over is not put into the other end of the step as well.
    kernel.history = replaceSnapshot(history, target, adjusted)
    if (data === before) kernel.setHistory(kernel.history)
    else {
      kernel.commit({ data })
      parts.scheduleSave()
      parts.notifyEdits(before, data)
    }
    runEffects(step, kind === 'redo' ? 'redo' : 'undo')
  }

  /** The step that undo takes. When the data was changed behind the history's back, nothing in it fits any more. */
  function topStep(): HistoryStep | undefined {
    const { data } = kernel.get()
    const step = undoable(kernel.history, data, snapshots)
    if (!step && kernel.history.undo.length) undoing.clearHistory()
    return step && current(step, 'after')
  }

  /** The step with all changes from outside in it. */
  function current(step: HistoryStep, near: 'before' | 'after'): HistoryStep {
    const far = near === 'after' ? 'before' : 'after'
    const now = rebaseStep(step, near, kernel.get().data)
    snapshots.move(step[far], now[far])
    return now
  }

  /** Where somebody else has done the same since, taking the newest step back would change nothing: it goes without a press. */
  function dropVainSteps(): void {
    for (let step; (step = topStep()) && !step.cross;) {
      const { data } = kernel.get()
      if (!sameContent(step.before, data)) return
      snapshots.move(step.before, data)
      kernel.setHistory({ undo: kernel.history.undo.slice(0, -1), redo: kernel.history.redo })
    }
  }

  /** Whoever has written over something sees it come back. Answers the place of the newest step: a line that was only begun is none. */
  function nameOverwriting(): number {
    const top = topStep()
    const { undo, redo } = kernel.history
    const newest = undo.length - (top && onlyBeginsLine(top) ? 2 : 1)
    const step = newest === undo.length - 1 ? top : undo[newest]
    if (step && !step.label.undoneByKey && losesWords(step.before, step.after))
      kernel.setHistory({ undo: undo.with(newest, { ...step, label: whileNewest(step.label) }), redo })
    return newest
  }

  /** A drag that ended where it began is no step, and what could be redone before it still can. */
  function dropIfEmpty(scope: string): void {
    const { data } = kernel.get()
    const top = undoable(kernel.history, data, snapshots)
    if (top?.scope !== scope || top.cross) return
    const { before } = current(top, 'after')
    if (!sameContent(before, data)) return
    kernel.history = { undo: kernel.history.undo.slice(0, -1), redo: redoBeforeGroup }
    // The very record from before, so that the steps below still fit.
    kernel.commit({ data: before })
    parts.scheduleSave()
    parts.notifyEdits(data, before)
  }

  const undoing: Undoing = {
    undo() {
      writeDrafts(kernel)
      if (refused()) return false
      dropVainSteps()
      if (kernel.history.undo.at(-1)?.label === undoLabel('moveTask')) usageCount('task.undo_move')
      const step = topStep()
      if (!step) return false
      const { undo, redo } = kernel.history
      restore(step, step.before, { undo: undo.slice(0, -1), redo: [...redo, step] }, 'undo')
      return true
    },
    redo() {
      writeDrafts(kernel)
      const top = refused() ? undefined : redoable(kernel.history, kernel.get().data, snapshots)
      if (!top) return false
      const step = current(top, 'before')
      const { undo, redo } = kernel.history
      restore(step, step.after, { undo: [...undo, step], redo: redo.slice(0, -1) }, 'redo')
      return true
    },
    retract(expected) {
      const step = refused() ? undefined : topStep()
      if (!step || (expected && snapshots.latest(expected) !== step.before)) return false
      restore(step, step.before, { undo: kernel.history.undo.slice(0, -1), redo: [] }, 'retract')
      return true
    },
    atSnapshot: (data) => snapshots.latest(data) === kernel.get().data,
    // What is typed always has a scope, so that its letters join.
    pickedSince: (data) =>
      kernel.get().undoByKey && kernel.history.undo.at(-1)?.scope === null && !undoing.atSnapshot(data),
    clearHistory: () => kernel.setHistory(emptyHistory),
    inHistoryGroup(label, run) {
      undoing.beginHistoryGroup(label ?? undefined)
      const { group } = kernel
      try {
        return run()
      } finally {
        if (kernel.group === group) undoing.endHistoryGroup()
      }
    },
    beginHistoryGroup(label) {
      kernel.group = { scope: `group#${++groups}`, label: label ?? null }
      redoBeforeGroup = kernel.history.redo
    },
    endHistoryGroup() {
      const { group } = kernel
      kernel.group = null
      if (group) dropIfEmpty(group.scope)
    },
    keepNewerSteps(test) {
      writeDrafts(kernel)
      if (kernel.group) return false
      dropVainSteps()
      const newest = nameOverwriting()
      const { undo, redo } = kernel.history
      const { data } = kernel.get()
      if (!undoable(kernel.history, data, snapshots)) return false
      const found = undo.findLastIndex((step, i) => test(step.label, i === newest))
      if (found < 0) return false
      const newer = undo.slice(found)
      const follows = (step: HistoryStep, i: number) =>
        i === 0 || snapshots.latest(newer[i - 1]!.after) === snapshots.latest(step.before)
      if (!newer.every(follows)) return false
      // From here on the newer steps count as changes from outside.
      if (newer.length > 1) snapshots.move(newer[0]!.after, data)
      kernel.setHistory({ undo: undo.slice(0, found + 1), redo })
      const { length } = kernel.history.undo
      dropVainSteps()
      return kernel.history.undo.length === length || undoing.keepNewerSteps(test)
    },
    stepWithCross(label, mutation, effect) {
      const before = kernel.get().data
      const result = parts.editing.stepEdit(label, mutation)
      if (!effect) return result
      const { data } = kernel.get()
      if (data !== before) undoing.addCrossEffect(effect)
      else {
        const { undo } = kernel.history
        const fits = !undo.length || undoable(kernel.history, data, snapshots)
        const step = { before: data, after: data, scope: null, label, at: kernel.env.now(), cross: [effect] }
        kernel.setHistory({ undo: limited([...(fits ? undo : []), step]), redo: [] })
      }
      return result
    },
    addCrossEffect(effect) {
      const { undo, redo } = kernel.history
      const top = undoable(kernel.history, kernel.get().data, snapshots)
      if (!top) return false
      kernel.setHistory({
        undo: [...undo.slice(0, -1), { ...top, ...withCross([...(top.cross ?? []), effect]) }],
        redo,
      })
      return true
    },
  }
  return undoing
}

function replaceSnapshot(history: UndoHistory, from: PlannerData, to: PlannerData): UndoHistory {
  if (from === to) return history
  const swap = (step: HistoryStep): HistoryStep =>
    step.before !== from && step.after !== from
      ? step
      : { ...step, before: step.before === from ? to : step.before, after: step.after === from ? to : step.after }
  return { undo: history.undo.map(swap), redo: history.redo.map(swap) }
}
