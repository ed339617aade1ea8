// The one way in which the open planner changes: an edit runs on a working copy, and what it changed becomes one undo step that is
// saved soon after. An edit that changed nothing leaves no trace, and one that throws neither.
import { produce, produceWith } from '../core/base/produce.ts'
import type { PlannerData, PlannerDraft } from '../core/records/types.ts'
import type { StepLabel } from './history/step-label.ts'
import { onlyBeginsLine, pushHistoryStep, withLineBegun } from './history/steps.ts'
import { withoutPress } from './as-seen.ts'
import type { Kernel } from './kernel.ts'
import { undoLabel } from './history/labels.ts'
import type { CrossEffect } from './types.ts'

export type Mutation<Result> = (data: PlannerDraft) => Result

export interface EditOptions<Result> {
  readonly label: StepLabel
  /** Text typed into one field becomes one step. */
  readonly typing?: boolean
  /** Steps with the same scope become one. */
  readonly scope?: (result: Result) => string | null
  /** "previous" joins the step before, whatever it was. */
  readonly merge?: 'previous'
  /** What the step before is called when this edit has joined it; null leaves its name. */
  readonly becomes?: (before: PlannerData) => StepLabel | null
  /** The next edit starts a new step in any case. */
  readonly finish?: boolean
  readonly cross?: readonly CrossEffect[]
  /** Whether the answer lets the changes stand; a refusal takes back what was prepared for it. */
  readonly accepts?: (result: Result) => boolean
}

export type EditListener = (before: PlannerData, after: PlannerData) => void

/** Finishes every edit before it is recorded: what follows from it in the same data. */
export type FollowUp = (before: PlannerData, data: PlannerDraft) => void

export interface Editing {
  edit<Result>(mutation: Mutation<Result>, options: EditOptions<Result>): Result
  /** One step with that label. */
  stepEdit<Result>(label: StepLabel, mutation: Mutation<Result>, typing?: boolean): Result
  /** Consecutive steps with the same scope become one. */
  stepScoped<Result>(label: StepLabel, scope: string, mutation: Mutation<Result>): Result
  /** Tidying up belongs to the step before it. */
  stepCleanup<Result>(mutation: Mutation<Result>): Result
  /** Text edits join one step as long as the same field is written. */
  setTypingScope(field: string | null): void
  /**
   * For a field that hands its words over now and then, as by `holdDraft`: what it writes in one run is one step, however often it was
   * saved on the way.
   */
  inRun(run: string, write: () => void): void
  /** What is typed next in the same field is a step of its own, unless it belongs to a group. */
  endRun(): void
  /** The planner before and after every change that its user made in this window. */
  subscribeLocalEdits(listener: EditListener): () => void
}

export interface EditingParts {
  readonly followUps: readonly FollowUp[]
  scheduleSave(): void
  /** Called with every edit before it is recorded. */
  onEdit(before: PlannerData, after: PlannerData): void
}

export function createEditing(kernel: Kernel, parts: EditingParts) {
  const listeners = new Set<EditListener>()

  function edit<Result>(mutation: Mutation<Result>, options: EditOptions<Result>): Result {
    const found = kernel.get().data
    let before = found
    const { data: changed, result } = applied(before, mutation)
    if (options.accepts && !options.accepts(result)) return result
    let after = changed
    if (after !== before)
      after = produce(after, (draft) => {
        for (const followUp of parts.followUps) followUp(before, draft as PlannerDraft)
      })
    if (!options.typing && !options.merge) {
      before = withoutPress(kernel, after, (data) => applied(data, mutation).data)
      kernel.snapshots.move(found, before)
      if (after === found && before !== found) after = { ...found }
    }
    if (after === before) return result

    parts.onEdit(before, after)
    const { group } = kernel
    const scope = group?.scope ?? kernel.run ?? options.scope?.(result) ?? (options.typing ? kernel.typingScope : null)
    const { merge, becomes, finish, cross } = options
    const step = {
      label: group?.label ?? options.label,
      scope,
      ...(options.typing && { typed: true as const }),
      now: kernel.env.now(),
      place: kernel.typingScope,
      ...(merge && { merge }),
      ...(becomes && { becomes }),
      ...(finish && { finish }),
      ...(cross && { cross }),
    }
    const pushed = pushHistoryStep(kernel.history, before, after, step, kernel.snapshots)
    kernel.history = pushed.history
    kernel.commit({ data: pushed.data })
    parts.scheduleSave()
    notifyEdits(found, pushed.data)
    return result
  }

  function notifyEdits(before: PlannerData, after: PlannerData): void {
    kernel.notify(listeners, before, after)
  }

  /** Whoever comes back to a field begins a new step: undo must not take back what was written there before. */
  function endTyping(): void {
    const { typingScope } = kernel
    if (typingScope === null) return
    const undo = withLineBegun(kernel.history.undo, typingScope, kernel.snapshots)
    // The next line may have been begun before this one is left.
    const last = undo.findLastIndex(({ scope }) => scope === typingScope)
    const ended = last < 0 ? undo : undo.with(last, { ...undo[last]!, scope: null })
    kernel.history = { undo: ended, redo: kernel.history.redo }
  }

  const editing: Editing = {
    edit,
    stepEdit: (label, mutation, typing = false) => edit(mutation, { label, typing }),
    stepScoped: (label, scope, mutation) => edit(mutation, { label, scope: () => scope }),
    stepCleanup: (mutation) => edit(mutation, { label: undoLabel('tidy'), merge: 'previous' }),
    setTypingScope(field) {
      if (field === kernel.typingScope) return
      endTyping()
      kernel.typingScope = field
      kernel.setHistory(kernel.history)
    },
    inRun(run, write) {
      kernel.run = run
      try {
        write()
      } finally {
        kernel.run = null
      }
    },
    endRun() {
      const { undo, redo } = kernel.history
      const top = undo.at(-1)
      if (!kernel.group && top?.typed && top.scope !== null && !onlyBeginsLine(top))
        kernel.history = { undo: undo.with(-1, { ...top, scope: null }), redo }
    },
    subscribeLocalEdits(listener) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
  }
  return { editing, notifyEdits }
}

/** The data after a mutation with the mutation's answer, which holds no working copy. */
export function applied<Result>(data: PlannerData, mutation: Mutation<Result>): { data: PlannerData; result: Result } {
  const { record, result } = produceWith(data, (draft) => mutation(draft as PlannerDraft))
  return { data: record, result }
}
