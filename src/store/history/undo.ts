// Undo and redo of the open planner, with what a step did in other planners.
import { formatDayKey } from '../../core/calendar/local-dates.ts'
import { mergeBookData } from '../../core/merge/planner.ts'
import type { PlannerData } from '../../core/records/types.ts'
import { translate } from '../../core/texts/translate.ts'
import { usageCount } from '../../core/usage/usage.ts'
import type { Editing, Mutation } from '../edit.ts'
import { type Kernel, writeDrafts } from '../kernel.ts'
import { undoLabel } from './labels.ts'
import type { CrossEffect, HistoryStep, UndoHistory } from '../types.ts'
import type { StepLabel } from './step-label.ts'
import { notePadsBefore } from './undo-note.ts'
import { movesOf, rebaseStep } from './rebase.ts'
import { adjustRestored, reconcileRestored, type RestoreKind } from './restore.ts'
import {
  emptyHistory,
  limited,
  nextToUndo,
  onlyBeginsLine,
  redoable,
  sameContent,
  sameInAnyOrder,
  undoable,
  upToDate,
  withLineApart,
  withCross,
} from './steps.ts'

/** What a step that was taken back or done again has changed. */
export interface Restored {
  readonly way: 'undo' | 'redo'
  readonly label: StepLabel
  readonly before: PlannerData
  readonly after: PlannerData
}

export interface Undoing {
  /**
   * Takes the newest step back, or the newest with one of these labels; false when there is none that fits. What was done after it
   * stays, and can be taken back after it.
   */
  undo(labels?: readonly StepLabel[]): boolean
  /** For a notice of the newest step: what it knows the step by from now on. */
  newestStep(): symbol
  /** False once it was taken back, or another planner is open. */
  hasStep(told: symbol): boolean
  /** Takes that step back alone. False where that would change nothing, touch what was done since, or not bring back all. */
  undoStep(told: symbol): boolean
  redo(): boolean
  /** Where the step was begun that is taken back next, or ended that is done again: a field, or null where nothing was written then. */
  nextPlace(way: 'undo' | 'redo'): string | null
  /** Takes the last step back and forgets it; with a snapshot only when that step was made on top of it. */
  retract(expected?: PlannerData): boolean
  /** Whether the planner is still as it was then, changes from outside aside. */
  atSnapshot(data: PlannerData): boolean
  /** Of all planners. */
  clearHistory(): void
  /** Runs a function whose edits become one step, whatever happens in it. */
  inHistoryGroup<Result>(label: StepLabel | null, run: () => Result): Result
  /** For a stroke that ends in another event. A second begin starts a new group. */
  beginHistoryGroup(label?: StepLabel): void
  endHistoryGroup(): void
  /**
   * For a notice of the newest step: it leaves with the step, and when something else is done. `said` is what it still says once words
   * came after the step, which the undo key takes first; without it the notice leaves then, too.
   */
  tellOfNewest(notice: string, said?: string): void
  /** Called whenever a step was taken back or done again, after what it did in other places. Returns a function that ends it. */
  onRestored(listener: (restored: Restored) => void): () => void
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
  const listeners = new Set<(restored: Restored) => void>()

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
      kernel.commit({ data, isRestored: true })
      parts.scheduleSave()
      parts.notifyEdits(before, data)
    }
    runEffects(step, kind === 'redo' ? 'redo' : 'undo')
    if (kind !== 'retract')
      effects = effects.then(() => kernel.notify(listeners, { way: kind, label: step.label, before, after: data }))
  }

  /** The step that undo takes. When the data was changed behind the history's back, nothing in it fits any more. */
  function topStep(): HistoryStep | undefined {
    const { data } = kernel.get()
    const step = undoable(kernel.history, data, snapshots)
    if (!step && kernel.history.undo.length) kernel.setHistory(emptyHistory)
    return step && current(step, 'after')
  }

  /** The step with all changes from outside in it. */
  function current(step: HistoryStep, near: 'before' | 'after'): HistoryStep {
    const far = near === 'after' ? 'before' : 'after'
    const now = rebaseStep(step, near, kernel.get().data)
    snapshots.move(step[far], now[far])
    return now
  }

  /**
   * Where what was typed found no room, or somebody else has taken it back, taking the next step back would change nothing: it goes without a
   * press. Answers one that others have written over: nothing older may go in its place, unseen.
   */
  function dropVainSteps(): HistoryStep | undefined {
    while (topStep()) {
      const { data } = kernel.get()
      const at = nextToUndo(kernel, data)
      const made = kernel.history.undo[at]
      if (!made || made.cross) return undefined
      const { step, newer } = takenOut(at)
      if (!sameContent(step.before, data)) return undefined
      snapshots.move(data, step.before)
      drop(step.before, [...kernel.history.undo.slice(0, at), ...newer], kernel.history.redo)
      if (!sameContent(mergeBookData(data, made.after, made.before), data)) return made
    }
    return undefined
  }

  /** A step has changed nothing. The planner is the very record from before it again, so that the steps below still fit. */
  function drop(before: PlannerData, undo: readonly HistoryStep[], redo: readonly HistoryStep[]): void {
    const { data } = kernel.get()
    kernel.history = { undo, redo }
    kernel.commit({ data: before })
    parts.scheduleSave()
    parts.notifyEdits(data, before)
  }

  /**
   * The step as if it had been done last, and the newer ones as if it had not been done before them. Between two steps others have written:
   * their words outlast it, while those of the same person go with it.
   */
  function takenOut(at: number, alone?: HistoryStep): { step: HistoryStep; newer: readonly HistoryStep[] } {
    const { undo } = kernel.history
    let step = undo[at]!
    const newer = undo.slice(at + 1).map((next) => {
      const { before } = (step = upToDate(step, next.before, snapshots))
      step = rebaseStep(step, 'after', next.after, true)
      return { ...next, before, after: step.before }
    })
    step = upToDate(step, kernel.get().data, snapshots)
    if (alone) snapshots.move(step.before, alone.before)
    return { step: alone ?? step, newer }
  }

  function takeBack(at: number, alone?: HistoryStep): void {
    const { undo, redo } = kernel.history
    const { step, newer } = takenOut(at, alone)
    if (step.label === undoLabel('moveTask')) usageCount('task.undo_move')
    restore(step, step.before, { undo: [...undo.slice(0, at), ...newer], redo: [...redo, step] }, 'undo')
  }

  /**
   * The step as it goes alone: what was written since keeps its lines. Null where nothing would change, or where the step, done again, would not
   * lead back to the present planner: something would be lost.
   */
  function withoutOthers(step: HistoryStep): HistoryStep | null {
    const { data } = kernel.get()
    const alone = rebaseStep(step, 'after', data, true, false)
    const { base, theirs } = movesOf(step, 'after', data)
    // Which kind of page is open is no part of it.
    const { lastKind } = data.prefs
    const here = (other: PlannerData) => ({ ...other, prefs: { ...other.prefs, lastKind } })
    const isVain = !step.cross && sameContent(here(alone.before), data)
    return !isVain && sameInAnyOrder(here(mergeBookData(alone.before, step.before, base)), theirs) ? alone : null
  }

  /** A drag that ended where it began is no step, and what could be redone before it still can. */
  function dropIfEmpty(scope: string): void {
    const { data } = kernel.get()
    const top = undoable(kernel.history, data, snapshots)
    if (top?.scope !== scope || top.cross) return
    const { before } = current(top, 'after')
    if (sameContent(before, data)) drop(before, kernel.history.undo.slice(0, -1), redoBeforeGroup)
  }

  const undoing: Undoing = {
    undo(labels) {
      writeDrafts(kernel)
      if (refused()) return false
      const overwritten = dropVainSteps()
      if (overwritten) {
        const step = overwritten.label.text
        kernel.pushNotice({
          level: 'info',
          message: translate('‘{step}’: 그 뒤에 다른 곳에서 고쳐져서 되돌릴 수 없어요.', { step }),
        })
        return true
      }
      const { undo } = kernel.history
      const top = topStep()
      const at = !top
        ? -1
        : labels
          ? undo.findLastIndex(({ label }) => labels.includes(label))
          : nextToUndo(kernel, kernel.get().data)
      if (!top || at < 0) return false
      const { typingScope } = kernel
      if (typingScope === null || at < undo.length - 1) takeBack(at)
      else {
        kernel.history = { undo: withLineApart(undo, typingScope), redo: kernel.history.redo }
        takeBack(kernel.history.undo.length - 1)
      }
      return true
    },
    newestStep() {
      const { undo, redo } = kernel.history
      const newest = undo.at(-1)
      const told = newest?.told ?? Symbol('told')
      if (newest && !newest.told) kernel.setHistory({ undo: undo.with(-1, { ...newest, told }), redo })
      return told
    },
    hasStep: (told) => kernel.history.undo.some((step) => step.told === told),
    undoStep(told) {
      writeDrafts(kernel)
      const top = refused() ? undefined : topStep()
      const at = kernel.history.undo.findIndex((step) => step.told === told)
      const alone = top && at >= 0 && withoutOthers(kernel.history.undo[at]!)
      if (!top || !alone) return false
      takeBack(at, alone)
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
    nextPlace(way) {
      writeDrafts(kernel)
      const { undo, redo } = kernel.history
      if (way === 'undo') return undo[nextToUndo(kernel, kernel.get().data)]?.place ?? null
      const again = redo.at(-1)
      return again?.end ?? again?.place ?? null
    },
    retract(expected) {
      const step = refused() ? undefined : topStep()
      if (!step || (expected && snapshots.latest(expected) !== step.before)) return false
      restore(step, step.before, { undo: kernel.history.undo.slice(0, -1), redo: [] }, 'retract')
      return true
    },
    atSnapshot: (data) => snapshots.latest(data) === kernel.get().data,
    clearHistory() {
      kernel.left.forget()
      kernel.setHistory(emptyHistory)
    },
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
    tellOfNewest(notice, said = '') {
      const step = undoing.newestStep()
      if (!undoing.hasStep(step)) return
      let seen = kernel.get().data
      const stop = kernel.api.subscribe(({ notices, data }) => {
        const steps = kernel.history.undo
        const at = steps.findLastIndex(({ told }) => told === step)
        const since = steps.slice(at + 1)
        const shown = notices.find(({ id }) => id === notice)
        const isNewest = since.every(onlyBeginsLine)
        // Somebody else may have written on in what was deleted: then it is there again.
        const isVain =
          at >= 0 && isNewest && data !== seen && sameContent(rebaseStep(steps[at]!, 'after', data).before, data)
        seen = data
        if (shown && at >= 0 && isNewest && !isVain) return
        if (!shown || at < 0 || isVain || !said || !since.every(({ typed }) => typed)) {
          stop()
          kernel.dismissNotice(notice)
        } else if (shown.message !== said) {
          const reworded = notices.map((each) => (each === shown ? { ...each, message: said } : each))
          kernel.api.setState({ notices: reworded })
        }
      })
    },
    onRestored(listener) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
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
