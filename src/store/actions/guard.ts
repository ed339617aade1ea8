// Edits of pages that are named with their planner: they only run while it is the open one.
import type { Kernel } from '../kernel.ts'
import { isEditable } from '../kernel.ts'
import type { ActionContext } from './context.ts'
import type { EditOptions, Mutation } from '../edit.ts'
import { type UndoLabel, undoLabel } from '../history/labels.ts'

export type GuardedStep = <Result>(
  book: string,
  label: UndoLabel,
  refused: Result,
  mutation: Mutation<Result>,
  options?: Pick<EditOptions<Result>, 'typing' | 'accepts'>,
) => Result

export function isOpenAndEditable(kernel: Kernel, book: string): boolean {
  const state = kernel.get()
  return isEditable(state) && state.dataOf === book
}

/** One undo step; `refused` is the answer for a planner that takes no edits now. */
export function guardedStep({ kernel, edit }: ActionContext): GuardedStep {
  return (book, label, refused, mutation, options) =>
    isOpenAndEditable(kernel, book) ? edit(mutation, { label: undoLabel(label), ...options }) : refused
}
