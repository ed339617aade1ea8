// Runs the commands for memo pads and stickers.
import type { Handlers } from '../../bridge/commands/command.ts'
import type { padCommands } from '../../bridge/commands/pads.ts'
import { getBridge } from '../../bridge/current.ts'
import { togglePadDrawer, togglePadDrawerTab } from '../../paper/pads/drawer/drawer-store.ts'
import { padPaperNow } from '../../paper/pads/page-in-front.ts'
import { makeWay } from '../../ui/overlays/floating.tsx'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { uncoverPage } from './navigation.ts'

/**
 * Clears the way in order: focus, then what covers the page, then what floats, then open overlay
 * requests. The drawer commands call it before they toggle, so the drawer changes on a page that
 * can be seen.
 */
function uncoverPaper(): void {
  getBridge().shell.focusMain()
  uncoverPage()
  makeWay()
  overlayStore.getState().close()
}

export const padHandlers: Handlers<typeof padCommands> = {
  'ui.decorate': () => {
    uncoverPaper()
    togglePadDrawer()
  },
  'ui.padDrawer': ({ tab }) => {
    uncoverPaper()
    togglePadDrawerTab(tab)
  },
  'deskside.collapse': () => getBridge().deskpads?.collapse(),
  'pads.stickPad': async ({ look, sz }) => {
    const { stickPad } = await import('../../paper/pads/sticking.ts')
    // Asked for after the import has been awaited, so it is the page in front at the moment of
    // sticking. Null means there is none, and the answer is then not ok.
    const page = padPaperNow()
    return { ok: page !== null && stickPad(page, { look, sz }) !== null }
  },
  'pads.stickSticker': async ({ k, s }) => {
    const { stickDeco } = await import('../../paper/pads/sticking.ts')
    const page = padPaperNow()
    // An empty k stops here, before stickDeco is called.
    return { ok: page !== null && k !== '' && stickDeco(page, k, null, undefined, { s }) !== null }
  },
}
