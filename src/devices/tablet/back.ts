// The system's back button on a tablet: once nothing is open, first back to the whole page, then to the days.
import { getBridge } from '../../bridge/current.ts'
import { isFitView } from '../../core/touch/zoom-view.ts'
import { switchKind } from '../../store/nav/open.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { hasBackTarget } from '../../ui/input/back-step.ts'
import { notifyBackTargets, registerBackTarget } from '../../ui/input/back-targets.ts'
import { isOverlayOpen } from '../../ui/input/focus.ts'
import { zoomController } from './zoom.ts'

const onDays = () => sharedStore.getState().kind === 'daily'

/** Answers whether it took the press. */
function tabletBack(): boolean {
  if (hasBackTarget() || isOverlayOpen()) return false
  if (!isFitView(zoomController.view) && !zoomController.isReturning) zoomController.fit()
  else if (!onDays()) switchKind('daily')
  else return false
  return true
}

/** The answer ends it. */
export function installTabletBack(): () => void {
  const stops = [
    getBridge().app?.onBack(tabletBack),
    registerBackTarget(() => !onDays() || !isFitView(zoomController.ui.getState().rest)),
    sharedStore.subscribe(({ kind }, before) => kind !== before.kind && notifyBackTargets()),
    zoomController.ui.subscribe(({ rest }, before) => rest !== before.rest && notifyBackTargets()),
  ]
  return () => stops.forEach((stop) => stop?.())
}
