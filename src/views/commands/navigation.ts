// Runs the commands that turn to another page.
import type { Handlers } from '../../bridge/commands/command.ts'
import type { navigationCommands } from '../../bridge/commands/navigation.ts'
import { toggleDeskSpreadMemo } from '../../paper/pads/desk/spread-state.ts'
import { flip } from '../../store/nav/flip.ts'
import { goToday, switchKind } from '../../store/nav/open.ts'

export const navigationHandlers: Handlers<typeof navigationCommands> = {
  'nav.kind': ({ kind }) => switchKind(kind),
  'nav.flip': ({ delta }) => flip(delta < 0 ? -1 : 1),
  'nav.today': () => goToday(),
  'nav.memoPage': () => toggleDeskSpreadMemo(),
}
