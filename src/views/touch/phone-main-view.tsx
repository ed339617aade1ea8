// The planner window on a phone.
import { TouchPage } from '../../devices/touch/touch-page.tsx'
import { useShared } from '../../store/shared/view-state.ts'
import { TouchMainView } from './touch-main-view.tsx'

export function PhoneMainView() {
  const kind = useShared((shared) => shared.kind)
  return (
    <TouchMainView>
      <TouchPage kind={kind} />
    </TouchMainView>
  )
}
