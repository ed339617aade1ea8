// Commands that write a planner into a file of its own, and take one in again.
import { optional, text } from '../checks.ts'
import { command } from './command.ts'

export const dataCommands = {
  'data.export': command({}),
  'data.import': command({}),
  /** A planner out of the backups that the program makes by itself. */
  'data.importBackup': command({ day: text, id: text, name: optional(text) }),
}
