// A notice that says how a step is undone goes with the step: afterwards it would only invite to undo something else.
import type { PlannerStore } from '../planner-store.ts'

/** Called right after the step that the notice tells of. */
export function dismissWhenUndone(planner: PlannerStore, notice: string): void {
  const { undoLabel } = planner.getState()
  const stop = planner.subscribe(({ notices, redoLabel }) => {
    const isThere = notices.some(({ id }) => id === notice)
    if (isThere && redoLabel !== undoLabel) return
    stop()
    if (isThere) planner.dismissNotice(notice)
  })
}
