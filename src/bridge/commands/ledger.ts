// Commands about the tools of the household ledger.
import { maybe, text } from '../checks.ts'
import { command, free } from './command.ts'

export const ledgerCommands = {
  /** Without the key of a pen it takes the pen in hand, or puts it away. */
  'ledger.pen': command({ pen: maybe(text) }, free),
  /** The category that is in hand already is put away. */
  'ledger.cat': command({ name: text }, free),
  'ledger.off': command({}, free),
  'ledger.manage': command({}, free),
}
