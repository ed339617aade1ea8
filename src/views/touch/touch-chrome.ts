// What runs for as long as a touch form shows.
import { getBridge } from '../../bridge/current.ts'
import { setSettingsSheet } from '../../bridge/single-window.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { formFactor, watchKeyboard } from '../../ui/state/device.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'

/** Answers the function that stops it all. */
export function startTouchChrome(): () => void {
  const { app, keyboard } = getBridge()
  document.documentElement.dataset.device = formFactor()
  const stops = [
    setSettingsSheet(overlayStore.getState()),
    watchKeyboard(keyboard),
    saveWhenHidden(),
    app?.onPause(save),
  ]
  return () => stops.forEach((stop) => stop?.())
}

const save = () => void plannerStore.saveWithoutWaiting()

/** A phone may end a page that is out of sight without a word. */
function saveWhenHidden(): () => void {
  const check = () => document.hidden && save()
  document.addEventListener('visibilitychange', check)
  return () => document.removeEventListener('visibilitychange', check)
}
