// Commands about the usage statistics. The planner window holds what was counted, and must hear of a no at once.
import { flag, oneOf } from '../checks.ts'
import { command, free } from './command.ts'

export const usageCommands = {
  'usage.consent': command({ answer: oneOf('yes', 'no') }, free),
  'usage.pingSwitched': command({ on: flag }, free),
  'usage.preview': command({}, free),
  'usage.newNumber': command({}, free),
  'usage.delete': command({}, free),
}
