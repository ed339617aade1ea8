// Writing ends with its planner. The next one may show the same day, and the same field would go on there, in mid-syllable.
import { plannerStore } from '../../store/planner-store.ts'
import { editStore, endEdit } from '../../ui/state/editing.ts'
import { clearPadSelection } from '../pads/selection.ts'

export function endEditWithPlanner(): () => void {
  return plannerStore.beforeLeaving(() => {
    if (editStore.getState().key !== null) endEdit()
    // The next letter would begin to write on it anew.
    clearPadSelection()
  })
}
