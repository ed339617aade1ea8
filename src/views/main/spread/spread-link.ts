// What the host and the palette must know for two pages, whether or not they are shown.
import { getBridge } from '../../../bridge/current.ts'
import { closeDeskSpreadMemo, deskSpreadMemoOpen, deskSpreadMemoStore } from '../../../paper/pads/desk/spread-state.ts'
import { readDeskSpread } from '../../../store/device/options.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { setSharedStore, sharedStore } from '../../../store/shared/view-state.ts'
import { isTouchForm } from '../../../ui/state/device.ts'
import { endEdit } from '../../../ui/state/editing.ts'

/** The host knows the wish before it shows the window, which then opens with two pages. */
export function followSpreadWish(): (() => void) | undefined {
  if (isTouchForm()) return undefined
  const { window, palette } = getBridge()
  // A window that is the desk stands in for the screen.
  const report = () =>
    palette.window === 'none' && innerWidth * innerHeight > 0 && window.reportViewport?.(innerWidth, innerHeight)
  setSharedStore({ spreadOn: readDeskSpread() })
  report()
  addEventListener('resize', report)
  const stop = sharedStore.subscribe((now, before) => {
    if (Boolean(now.spread) === Boolean(before.spread)) return
    // The page is laid out anew, and a syllable that is half made would go with its field.
    plannerStore.writeDrafts()
    endEdit()
  })
  return () => {
    removeEventListener('resize', report)
    stop()
  }
}

export function startSpreadMemoLink(): () => void {
  const tell = () => {
    const spreadMemo = deskSpreadMemoOpen()
    if ((sharedStore.getState().spreadMemo ?? false) !== spreadMemo) setSharedStore({ spreadMemo })
  }
  tell()
  const stops = [
    deskSpreadMemoStore.subscribe(tell),
    sharedStore.subscribe((now, before) => now.spread !== before.spread && closeDeskSpreadMemo()),
    plannerStore.subscribe((now, before) => now.dataOf !== before.dataOf && closeDeskSpreadMemo()),
  ]
  return () => stops.forEach((stop) => stop())
}
