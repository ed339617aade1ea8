// Writing ends with its planner. The next one may show the same day, and the same field would go on there, in mid-syllable.
import { plannerStore } from '../../store/planner-store.ts'
import { leavePlanner } from '../../ui/state/editing.ts'

export const endEditWithPlanner = (): (() => void) => plannerStore.beforeLeaving(leavePlanner)
