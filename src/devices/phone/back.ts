// The system's back button on a phone.
import { getBridge } from '../../bridge/current.ts'
import { switchKind } from '../../store/nav/open.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { backStep } from '../../ui/input/back-step.ts'
import { notifyBackTargets, registerBackTarget } from '../../ui/input/back-targets.ts'
import { isOverlayOpen } from '../../ui/input/focus.ts'
import { openSheet, phoneUiStore } from '../../ui/state/phone-ui.ts'
import { activePaperCamera } from './camera/paper-camera.ts'

/** The one thing that going back undoes next: a sheet, then the zoom, then the week or month. */
function wayBack(): (() => void) | null {
  const { sheet, view } = phoneUiStore.getState()
  if (sheet) return () => openSheet(null)
  if (isOverlayOpen()) return null
  if (view !== 'page') return () => activePaperCamera()?.go('page')
  return sharedStore.getState().kind === 'daily' ? null : () => switchKind('daily')
}

/** The answer ends it. */
export function installPhoneBack(): () => void {
  const goBack = () => {
    if (backStep()) return true
    const way = wayBack()
    way?.()
    return way !== null
  }
  const stops = [
    getBridge().app?.onBack(goBack),
    registerBackTarget(() => wayBack() !== null),
    phoneUiStore.subscribe(notifyBackTargets),
    sharedStore.subscribe(notifyBackTargets),
  ]
  return () => stops.forEach((stop) => stop?.())
}
