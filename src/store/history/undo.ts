// Undo and redo of the open planner, with what a step did in other planners.
import type { PlannerData } from '../../core/records/types.ts'
import { usageCount } from '../../core/usage/usage.ts'
import type { Editing, Mutation } from '../edit.ts'
import type { Kernel } from '../kernel.ts'
import { undoLabel } from '../labels.ts'
import type { CrossEffect, HistoryStep, UndoHistory } from '../types.ts'
import { emptyHistory, limited, redoable, undoable, withCross } from './steps.ts'

export interface Undoing {
  /** Takes the last step back; false when there is none that fits. */
  undo(): boolean
  redo(): boolean
  /** Takes the last step back and forgets it; with a snapshot only when that step was made on top of it. */
  retract(expected?: PlannerData): boolean
  /** Whether the planner is still as it was then, changes from outside aside. */
  atSnapshot(data: PlannerData): boolean
  clearHistory(): void
  /** Runs a function whose edits become one step, whatever happens in it. */
  inHistoryGroup<Result>(label: string | null, run: () => Result): Result
  /** For a stroke that ends in another event. A second begin starts a new group. */
  beginHistoryGroup(label?: string): void
  endHistoryGroup(): void
  /** One step that also changes another planner. */
  stepWithCross<Result>(label: string, mutation: Mutation<Result>, effect?: CrossEffect): Result
  addCrossEffect(effect: CrossEffect): boolean
}

export interface UndoParts {
  readonly editing: Editing
  scheduleSave(): void
  notifyEdits(before: PlannerData, after: PlannerData): void
}

/** Snapshots follow one another at most so often before the search gives up. */
const LINKS = 100_000

export function createUndoing(kernel: Kernel, parts: UndoParts): Undoing {
  let groups = 0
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

  /** Shows a stored snapshot. */
  function restore(
    step: HistoryStep,
    target: PlannerData,
    history: UndoHistory,
    kind: 'undo' | 'redo' | 'retract',
  ): void {
    const before = kernel.get().data
    kernel.history = history
    if (target === before) kernel.setHistory(history)
    else {
      kernel.commit({ data: target })
      parts.scheduleSave()
      parts.notifyEdits(before, target)
    }
    runEffects(step, kind === 'redo' ? 'redo' : 'undo')
  }

  /** The step that undo takes. When the data was changed behind the history's back, nothing in it fits any more. */
  function topStep(): HistoryStep | undefined {
    const step = undoable(kernel.history, kernel.get().data)
    if (!step && kernel.history.undo.length) undoing.clearHistory()
    return step
  }

  const undoing: Undoing = {
    undo() {
      if (refused()) return false
      if (kernel.history.undo.at(-1)?.label === undoLabel('moveTask')) usageCount('task.undo_move')
      const step = topStep()
      if (!step) return false
      const { undo, redo } = kernel.history
      restore(step, step.before, { undo: undo.slice(0, -1), redo: [...redo, step] }, 'undo')
      return true
    },
    redo() {
      const step = refused() ? undefined : redoable(kernel.history, kernel.get().data)
      if (!step) return false
      const { undo, redo } = kernel.history
      restore(step, step.after, { undo: [...undo, step], redo: redo.slice(0, -1) }, 'redo')
      return true
    },
    retract(expected) {
      const step = refused() ? undefined : topStep()
      if (!step || (expected && latest(kernel, expected) !== step.before)) return false
      restore(step, step.before, { undo: kernel.history.undo.slice(0, -1), redo: [] }, 'retract')
      return true
    },
    atSnapshot: (data) => latest(kernel, data) === kernel.get().data,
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
    },
    endHistoryGroup() {
      kernel.group = null
    },
    stepWithCross(label, mutation, effect) {
      const before = kernel.get().data
      const result = parts.editing.stepEdit(label, mutation)
      if (!effect) return result
      const { data } = kernel.get()
      if (data !== before) undoing.addCrossEffect(effect)
      else {
        const { undo } = kernel.history
        const fits = !undo.length || undo.at(-1)!.after === data
        const step = { before: data, after: data, scope: null, label, at: kernel.env.now(), cross: [effect] }
        kernel.setHistory({ undo: limited([...(fits ? undo : []), step]), redo: [] })
      }
      return result
    },
    addCrossEffect(effect) {
      const { undo, redo } = kernel.history
      const top = undoable(kernel.history, kernel.get().data)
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

/** Where a snapshot is now. */
function latest(kernel: Kernel, data: PlannerData): PlannerData {
  let at = data
  for (let link = 0; link < LINKS; link++) {
    const next = kernel.moved.get(at)
    if (!next) break
    at = next
  }
  return at
}
