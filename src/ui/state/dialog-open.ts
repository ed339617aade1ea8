// Whether anything lies over the planner that wants an answer first.
import { overlayStore } from './overlay-requests.ts'
import { phoneUiStore } from './phone-ui.ts'

const DIALOGS = '[aria-modal="true"], [role="dialog"], [role="alertdialog"], [role="menu"], [role="listbox"]'

/** What a tour draws is marked with this attribute, and never stands in the way of a tour. */
export const TOUR_LAYER = '[data-tour-layer]'

export function anyDialogOpen(): boolean {
  const { settings, dday, pen, onboarding } = overlayStore.getState()
  if (settings || dday || pen || onboarding || phoneUiStore.getState().sheet) return true
  if (typeof document === 'undefined') return false
  return [...document.querySelectorAll(DIALOGS)].some((element) => {
    if (element.closest(TOUR_LAYER)) return false
    const { width, height } = element.getBoundingClientRect()
    return width > 0 && height > 0
  })
}
