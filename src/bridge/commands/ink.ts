// Commands about the tools that write by hand.
import { INK_TOOLS } from '../../core/ink/limits.ts'
import { finite, oneOf } from '../checks.ts'
import { command, free } from './command.ts'

export const inkCommands = {
  'ink.tool': command({ tool: oneOf(...INK_TOOLS) }, free),
  'ink.photo': command({}),
  'ink.off': command({}, free),
  /** A person has chosen the timetable's eraser. */
  'ink.erase': command({}, free),
  /** A person has chosen a highlighter. */
  'ink.paint': command({ pen: finite }, free),
}
