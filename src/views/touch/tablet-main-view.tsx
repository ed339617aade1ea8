// The planner window on a tablet.
import { TabletForm } from '../../devices/tablet/tablet-form.tsx'
import { ShareDialogHost } from '../../print/share/open.ts'
import { TouchMainView } from './touch-main-view.tsx'

/**
 * Made once outside the component, because TouchMainView merges the overlays anew whenever it gets
 * another object.
 */
const overlays = { ShareDialogHost }

export function TabletMainView() {
  return (
    <TouchMainView overlays={overlays}>
      <TabletForm />
    </TouchMainView>
  )
}
