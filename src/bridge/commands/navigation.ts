// Commands that turn to another page.
import { finite, flag, oneOf } from '../checks.ts'
import { command, free } from './command.ts'

/**
 * `kind` passes only as one of these three words, so a further page kind has to be added here too.
 */
export const navigationCommands = {
  'nav.kind': command({ kind: oneOf('daily', 'weekly', 'monthly') }, free),
  'nav.flip': command({ delta: finite }, free),
  'nav.today': command({}, free),
  'nav.spread': command({ on: flag }, free),
  'nav.memoPage': command({}, free),
}
