// Runs the commands that turn to another page.
import type { Handlers } from '../../bridge/commands/command.ts'
import type { navigationCommands } from '../../bridge/commands/navigation.ts'
import { closeUnlessHeld } from '../../book/shelf/planner-picker.ts'
import { toggleDeskSpreadMemo } from '../../paper/pads/desk/spread-state.ts'
import { setDeskSpread } from '../../store/device/options.ts'
import { coverEditor, leaveCoverEditor } from '../../store/cover-editor/state.ts'
import { flip } from '../../store/nav/flip.ts'
import { goToday, switchKind } from '../../store/nav/open.ts'
import { makeWay } from '../../ui/overlays/floating.tsx'
import { endEditForTurn } from '../../ui/state/editing.ts'
import { closeGalleryList, galleryListOpen } from '../../ui/state/gallery.ts'
import { onceShaped, onceThere } from '../keys/asked-pages.ts'

/** What lies over the whole window would hide what is asked for below it. Answers whether something did. */
export function uncoverShelf(): boolean {
  const covered = galleryListOpen() || coverEditor().open !== null
  closeGalleryList()
  void leaveCoverEditor()
  return covered
}

/** Also when it is the page that lies there already. */
export function uncoverPage(): void {
  uncoverShelf()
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
