// What the print form asks about the open planner.
import { day, flag, oneOf } from '../checks.ts'
import { answers, command, free } from './command.ts'

export const printCommands = {
  /** How many pages a range has beside one for each day; without `inserts`, those on which the words of the days go on. */
  'composition.pdfCount': command(
    { from: day, to: day, weekStart: oneOf(1, 7), inserts: flag },
    { ...free, ...answers<number>() },
  ),
}
