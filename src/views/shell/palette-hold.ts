// A collapsed palette stays open for as long as an editor that was opened from it does.
import { setSharedStore, sharedStore } from '../../store/shared/view-state.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'

/** The answer ends it. */
export function syncPaletteHold(): () => void {
  return overlayStore.subscribe(({ dday, pen }) => {
    const { ext } = sharedStore.getState()
    const paletteHold = dday !== null || pen !== null
    if (paletteHold !== (ext.paletteHold === true)) setSharedStore({ ext: { paletteHold } })
  })
}
