// Runs the commands that open something over the page.
import type { Handlers } from '../../bridge/commands/command.ts'
import type { overlayCommands } from '../../bridge/commands/overlays.ts'
import { togglePicker } from '../../book/shelf/planner-picker.ts'
import { getBridge } from '../../bridge/current.ts'
import { usageFromUse } from '../../core/usage/usage.ts'
import { awaitWindow } from '../../ui/input/coming-window.ts'
import { closeFloating, makeWay } from '../../ui/overlays/floating.tsx'
import { endEditForForm } from '../../ui/state/editing.ts'
import { openGalleryList } from '../../ui/state/gallery.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'

const focusPlanner = () => getBridge().shell.focusMain()

export const overlayHandlers: Handlers<typeof overlayCommands> = {
  'ui.deskHome': () => {
    focusPlanner()
    togglePicker()
  },
  'ui.gallery': () => {
    focusPlanner()
    usageFromUse('gallery', 'palette')
    openGalleryList()
    // Also a payment that is half written.
    closeFloating()
  },
  'ui.ddayEditor': ({ day: key, screenY }) => {
    focusPlanner()
    makeWay(endEditForForm)
    overlayStore.getState().openDDay(key ?? null, screenY)
  },
  'ui.awaitWindow': () => void awaitWindow(),
  'ui.penEditor': ({ id, screenY }) => {
    focusPlanner()
    overlayStore.getState().openPen(id, screenY)
  },
}
