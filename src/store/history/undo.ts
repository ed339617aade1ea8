// Undo and redo of the open planner, with what a step did in other planners.
import type { PlannerData } from '../../core/records/types.ts'
import { usageCount } from '../../core/usage/usage.ts'
import type { Editing, Mutation } from '../edit.ts'
import type { Kernel } from '../kernel.ts'
import { undoLabel } from '../labels.ts'
import type { CrossEffect, HistoryStep, UndoHistory } from '../types.ts'
import { notePadsBefore } from '../undo-note.ts'
import { rebaseHistory } from './rebase.ts'
import { adjustRestored, orderRestored, type RestoreKind } from './restore.ts'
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
  /** Brings the newest step with such a label to the top: later steps stay done but can no longer be undone one by one. */
  keepNewerSteps(test: (label: string) => boolean): boolean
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

  /** Shows a stored snapshot, after what must not be lost with it was carried over. */
  function restore(step: HistoryStep, target: PlannerData, history: UndoHistory, kind: RestoreKind): void {
    const before = kernel.get().data
    notePadsBefore(before, kernel.env.now())
    const adjusted = adjustRestored(before, target, step.label, kind)
    let next = replaceSnapshot(history, target, adjusted)
    rememberMove(kernel, target, adjusted)
    const data = orderRestored(before, adjusted)
    if (data !== adjusted) next = rebased(kernel, next, adjusted, data)
    kernel.history = next
    if (data === before) kernel.setHistory(next)
    else {
      kernel.commit({ data })
      parts.scheduleSave()
      parts.notifyEdits(before, data)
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
    keepNewerSteps(test) {
      const { undo, redo } = kernel.history
      const { data } = kernel.get()
      if (kernel.group || !undoable(kernel.history, data)) return false
      const found = undo.findLastIndex((step) => test(step.label))
      if (found < 0) return false
      const newer = undo.slice(found)
      if (newer.length === 1) return true
      if (newer.some((step, i) => i > 0 && step.before !== newer[i - 1]!.after)) return false
      const kept = rebased(kernel, { undo: undo.slice(0, found + 1), redo: [] }, newer[0]!.after, data)
      kernel.setHistory({ undo: kept.undo, redo })
      return true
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

/** The history after the data changed outside of it. Whoever holds an old snapshot can still follow it. */
export function rebased(kernel: Kernel, history: UndoHistory, before: PlannerData, after: PlannerData): UndoHistory {
  if (before === after) return history
  const result = rebaseHistory(history, before, after)
  for (const [from, to] of result.moved) rememberMove(kernel, from, to)
  return result.history
}

function rememberMove(kernel: Kernel, from: PlannerData, to: PlannerData): void {
  if (from === to) return
  kernel.moved.set(from, to)
  // A planner that is back at an earlier snapshot: that one leads nowhere else any more.
  kernel.moved.delete(to)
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

function replaceSnapshot(history: UndoHistory, from: PlannerData, to: PlannerData): UndoHistory {
  if (from === to) return history
  const swap = (step: HistoryStep): HistoryStep =>
    step.before !== from && step.after !== from
      ? step
      : { ...step, before: step.before === from ? to : step.before, after: step.after === from ? to : step.after }
  return { undo: history.undo.map(swap), redo: history.redo.map(swap) }
}
