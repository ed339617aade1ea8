// Runs the commands that turn to another page.
import type { Handlers } from '../../bridge/commands/command.ts'
import type { navigationCommands } from '../../bridge/commands/navigation.ts'
import { closeUnlessHeld } from '../../book/shelf/planner-picker.ts'
import { toggleDeskSpreadMemo } from '../../paper/pads/desk/spread-state.ts'
import { setDeskSpread } from '../../store/device/options.ts'
import { flip } from '../../store/nav/flip.ts'
import { goToday, switchKind } from '../../store/nav/open.ts'
import { makeWay } from '../../ui/overlays/floating.tsx'
import { endEditForTurn } from '../../ui/state/editing.ts'
import { closeGalleryList } from '../../ui/state/gallery.ts'
import { onceShaped, onceThere } from '../keys/asked-pages.ts'

/** The gallery of all pages and the shelf would hide the page that is asked for, also when it is the one below them. */
export function uncoverPage(): void {
  closeGalleryList()
  closeUnlessHeld()
}

const inSight =
  <Args extends unknown[]>(turn: (...args: Args) => unknown) =>
  (...args: Args): void => {
    uncoverPage()
    turn(...args)
  }

export const navigationHandlers: Handlers<typeof navigationCommands> = {
  'nav.kind': inSight(({ kind }) => onceThere(() => switchKind(kind))),
  'nav.flip': inSight(({ delta }) => onceShaped(() => flip(delta < 0 ? -1 : 1))),
  'nav.today': inSight(() => onceThere(goToday)),
  'nav.spread': ({ on }) => {
    makeWay(endEditForTurn)
    setDeskSpread(on)
  },
  'nav.memoPage': inSight(() => {
    makeWay(endEditForTurn)
    toggleDeskSpreadMemo()
  }),
}
