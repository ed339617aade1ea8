// Commands that give a planner out as the text of a file, and take one in again. Whoever asks deals with the file itself.
import { optional, text } from '../checks.ts'
import { answers, command, free } from './command.ts'

export const dataCommands = {
  'data.export': command({}, { ...free, ...answers<{ readonly name: string; readonly text: string }>() }),
  /** `name` is that of the file. */
  'data.import': command({ name: text, text }, free),
  /** A planner out of the backups that the program makes by itself. */
  'data.importBackup': command({ day: text, id: text, name: optional(text) }, free),
}
