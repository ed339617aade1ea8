// For the button of a toast, which may be pressed after the person has gone on.
import type { PlannerStore } from '../planner-store.ts'
import type { StepLabel } from './step-label.ts'

/** Takes the step back that was just made, unless something has been done since. With labels it must have one of them. */
export function undoIfLast(planner: PlannerStore, ...labels: readonly StepLabel[]): () => void {
  const { data } = planner.getState()
  return () => {
    const { undoLabel } = planner.getState()
    const fits = labels.length === 0 || labels.some(({ text }) => text === undoLabel)
    if (fits && planner.atSnapshot(data)) planner.undo()
  }
}
