// Writing ends with its planner. The next one may show the same day, and the same field would go on there, in mid-syllable.
import { plannerStore } from '../../store/planner-store.ts'
import { editStore, endEdit } from '../../ui/state/editing.ts'

export function endEditWithPlanner(): () => void {
  return plannerStore.beforeLeaving(() => editStore.getState().key !== null && endEdit())
}
