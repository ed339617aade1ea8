// Runs the commands that open something over the page.
import type { Handlers } from '../../bridge/commands/command.ts'
import type { overlayCommands } from '../../bridge/commands/overlays.ts'
import { openPlannerPicker, togglePicker } from '../../book/shelf/planner-picker.ts'
import { getBridge } from '../../bridge/current.ts'
import { usageFromUse } from '../../core/usage/usage.ts'
import { awaitWindow } from '../../ui/input/coming-window.ts'
import { closeFloating } from '../../ui/overlays/floating.tsx'
import { inform, keepInformed } from '../../ui/overlays/inform.ts'
import { endEditForForm } from '../../ui/state/editing.ts'
import { openGalleryList } from '../../ui/state/gallery.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { onceThere } from '../keys/asked-pages.ts'
import { putBackPen } from './ink.ts'
import { uncoverShelf } from './navigation.ts'

/**
 * Each handler that uses this calls it before it opens anything, so the planner window has the
 * focus when the overlay appears.
 */
const focusPlanner = () => getBridge().shell.focusMain()

export const overlayHandlers: Handlers<typeof overlayCommands> = {
  'ui.deskHome': () => {
    focusPlanner()
    // uncoverShelf runs at once, while the argument is worked out, and its answer picks the
    // callback. If something lay over the shelf, the picker is opened and not toggled, because a
    // toggle could close a picker that was already open underneath.
    onceThere(uncoverShelf() ? openPlannerPicker : togglePicker)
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
    // The store is read inside the callback, so the request goes to the state of that moment. A
    // day that was not given is handed on as null.
    onceThere(() => overlayStore.getState().openDDay(key ?? null, screenY), endEditForForm)
  },
  'ui.awaitWindow': () => void awaitWindow(),
  'ui.inform': ({ text, again }) => (again ? keepInformed : inform)(text),
  'ui.penEditor': ({ id, screenY }) => {
    focusPlanner()
    // The ink pen is put back before the form for this pen is asked for.
    putBackPen()
    onceThere(() => overlayStore.getState().openPen(id, screenY), endEditForForm)
  },
}
