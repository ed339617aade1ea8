// What runs for as long as a touch form shows.
import { getBridge } from '../../bridge/current.ts'
import { setSettingsSheet } from '../../bridge/single-window.ts'
import { applyAppearance } from '../../devices/touch/apply-appearance.ts'
import { watchBackTarget } from '../../devices/touch/back-watch.ts'
import { installInputHaptics } from '../../devices/touch/input-haptics.ts'
import { answerKeyboardPastes } from '../../devices/touch/keyboard-paste.ts'
import { servePadSheets } from '../../devices/touch/pads/sheet-state.ts'
import { rememberPage } from '../../store/nav/left-page.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { backStep } from '../../ui/input/back-step.ts'
import { formFactor, watchKeyboard } from '../../ui/state/device.ts'
import { lendForms, takeFormsBack } from '../../ui/state/hand-over.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'

/** Answers the function that stops it all. */
export function startTouchChrome(): () => void {
  const { app, keyboard, system } = getBridge()
  document.documentElement.dataset.device = formFactor()
  // Each entry is the undoing of what it starts. Where the bridge has no `app`, or cannot switch
  // its back button, the entry is empty and is passed over at the end.
  const stops = [
    setSettingsSheet(overlayStore.getState()),
    watchKeyboard(keyboard),
    applyAppearance(system),
    installInputHaptics(),
    answerKeyboardPastes(),
    app?.onBack(backStep),
    app?.setBackEnabled && watchBackTarget((wanted) => app.setBackEnabled?.(wanted)),
    servePadSheets(),
    saveWhenHidden(),
    app?.onPause(putAway),
    app?.onResume(takeFormsBack),
  ]
  return () => stops.forEach((stop) => stop?.())
}

/** A phone may end a page that is out of sight without a word. */
function putAway(): void {
  rememberPage()
  plannerStore.writeDrafts()
  // The open forms write what they hold, and each write answers how to take it back when the page
  // is seen again.
  lendForms((write) => {
    // Kept from before the write. Another object afterwards means that the write has changed
    // something; if it is the same, there is nothing to retract.
    const { data } = plannerStore.getState()
    const takeBack = plannerStore.inHistoryGroup(null, write)
    const isWritten = plannerStore.getState().data !== data
    return () => {
      if (isWritten) plannerStore.retract(data)
      takeBack?.()
    }
  })
  // Comes last, so that the drafts and whatever the forms have just written are part of what is
  // saved.
  plannerStore.saveWithoutWaiting()
}

/**
 * Works beside the pause and resume of the bridge, so one leaving may call `putAway` twice.
 */
function saveWhenHidden(): () => void {
  const check = () => (document.hidden ? putAway() : takeFormsBack())
  document.addEventListener('visibilitychange', check)
  return () => document.removeEventListener('visibilitychange', check)
}
