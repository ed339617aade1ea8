// What the print form asks about the open planner.
import { day, oneOf } from '../checks.ts'
import { answers, command, free } from './command.ts'

export const printCommands = {
  /** How many inserted pages stand between the days of a range. */
  'composition.pdfCount': command({ from: day, to: day, weekStart: oneOf(1, 7) }, { ...free, ...answers<number>() }),
}
