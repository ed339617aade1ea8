// For the button of a toast, which may be pressed after the person has gone on.
import type { PlannerStore } from '../planner-store.ts'
import type { StepLabel } from './step-label.ts'

/** Takes the newest step back if it has one of the labels, as long as nothing has been done since. */
export function undoIfLast(planner: PlannerStore, ...labels: readonly StepLabel[]): () => void {
  const { data } = planner.getState()
  return () => {
    const { undoLabel } = planner.getState()
    if (planner.atSnapshot(data) && labels.some(({ text }) => text === undoLabel)) planner.undo()
  }
}
