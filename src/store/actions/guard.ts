// Edits that are named with their planner: they only run while it is the open one. A subject's actions are one group on this.
import type { EditOptions, Mutation } from '../edit.ts'
import type { StepLabel, StepLabels } from '../history/step-label.ts'
import { isEditable, type Kernel } from '../kernel.ts'
import type { ActionContext } from './context.ts'

export type GuardedStep<Id extends string> = <Result>(
  book: string,
  /** One of the group's own, or a label of another subject. */
  label: Id | StepLabel,
  refused: Result,
  mutation: Mutation<Result>,
  options?: Omit<EditOptions<Result>, 'label'>,
) => Result

export function isOpenAndEditable(kernel: Kernel, book: string): boolean {
  const state = kernel.get()
  return isEditable(state) && state.dataOf === book
}

/** One undo step; `refused` is the answer for a planner that takes no edits now. */
export function guardedStep<Id extends string>(
  { kernel, edit }: ActionContext,
  labels: StepLabels<Id>,
): GuardedStep<Id> {
  return (book, label, refused, mutation, options) =>
    isOpenAndEditable(kernel, book)
      ? edit(mutation, { label: typeof label === 'string' ? labels(label) : label, ...options })
      : refused
}
