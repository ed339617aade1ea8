// Commands that turn to another page.
import { flip } from '../../store/nav/flip.ts'
import { goToday, switchKind } from '../../store/nav/open.ts'
import { type Command, command, free, number, oneOf } from './command.ts'

export const navigationCommands: Record<string, Command> = {
  'nav.kind': command({ kind: oneOf('daily', 'weekly', 'monthly') }, ({ kind }) => switchKind(kind), free),
  'nav.flip': command({ delta: number }, ({ delta }) => flip(delta < 0 ? -1 : 1), free),
  'nav.today': command({}, () => goToday(), free),
}
