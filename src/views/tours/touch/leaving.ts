// Putting back what the touch tour has changed: at its end, or at the launch after one that had none.
import type { TourReturn } from '../../../core/tours/way-back.ts'
import { setSharedStore } from '../../../store/shared/view-state.ts'
import { deviceFlagsStore, setDeviceFlags } from '../../../store/tours/device-flags.ts'
import { goBackTo, isBackAt } from '../way-back.ts'

export const NOT_TOURING = { step: null, resumeAsks: 0 } as const

export function restoreRailFold(): void {
  if (!deviceFlagsStore.getState().railFolded) return
  setSharedStore({ paletteCollapsed: true })
  void setDeviceFlags({ railFolded: false })
}

/** The way back is forgotten only when it has been gone. */
export async function returnFromGuideTour(back: TourReturn): Promise<void> {
  await goBackTo(back).catch((error: unknown) => console.error('[tour] the way back failed', error))
  if (isBackAt(back.book)) await setDeviceFlags({ ret: null })
}
