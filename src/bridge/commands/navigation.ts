// Commands that turn to another page.
import { finite, oneOf } from '../checks.ts'
import { command, free } from './command.ts'

export const navigationCommands = {
  'nav.kind': command({ kind: oneOf('daily', 'weekly', 'monthly') }, free),
  'nav.flip': command({ delta: finite }, free),
  'nav.today': command({}, free),
  'nav.memoPage': command({}, free),
}
