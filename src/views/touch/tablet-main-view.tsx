// The planner window on a tablet.
import { TouchPage } from '../../devices/touch/touch-page.tsx'
import { useShared } from '../../store/shared/view-state.ts'
import { TouchMainView } from './touch-main-view.tsx'

export function TabletMainView() {
  const kind = useShared((shared) => shared.kind)
  return (
    <TouchMainView>
      <TouchPage kind={kind} />
    </TouchMainView>
  )
}
