// A pen that the open planner no longer has is not held any more.
import { plannerStore } from '../../store/planner-store.ts'
import { syncAutoPen } from '../../ui/state/tool.ts'

export function followPens(): () => void {
  const follow = () => syncAutoPen(plannerStore.getState().data.prefs.categories)
  follow()
  return plannerStore.subscribe((now, before) => {
    if (now.data.prefs.categories !== before.data.prefs.categories) follow()
  })
}
