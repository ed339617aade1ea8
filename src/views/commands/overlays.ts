// Runs the commands that open something over the page.
import type { Handlers } from '../../bridge/commands/command.ts'
import type { overlayCommands } from '../../bridge/commands/overlays.ts'
import { togglePicker } from '../../book/shelf/planner-picker.ts'
import { getBridge } from '../../bridge/current.ts'
import { usageFromUse } from '../../core/usage/usage.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { closeFloating } from '../../ui/overlays/floating.tsx'
import { openGalleryList } from '../../ui/state/gallery.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'

const focusPlanner = () => getBridge().shell.focusMain()

export const overlayHandlers: Handlers<typeof overlayCommands> = {
  'ui.deskHome': () => {
    focusPlanner()
    togglePicker()
  },
  'ui.compose': () => {
    const { shell, window } = getBridge()
    // The settings would cover the card, and a folded planner has no room for it.
    shell.closeSettings?.()
    if (sharedStore.getState().folded) window.toggleFold?.()
    focusPlanner()
    overlayStore.getState().setOnboarding(true)
  },
  'ui.gallery': () => {
    focusPlanner()
    closeFloating()
    overlayStore.getState().close()
    usageFromUse('gallery', 'palette')
    openGalleryList()
  },
  'ui.ddayEditor': ({ day: key, screenY }) => {
    focusPlanner()
    overlayStore.getState().openDDay(key ?? null, screenY)
  },
  'ui.penEditor': ({ id, screenY }) => {
    focusPlanner()
    overlayStore.getState().openPen(id, screenY)
  },
}
