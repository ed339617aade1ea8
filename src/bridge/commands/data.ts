// Commands that give a planner out as the text of a file, and take one in again. Whoever asks deals with the file itself.
import { optional, text } from '../checks.ts'
import { answers, command, free } from './command.ts'

export interface Imported {
  /** Else it begins on its first written day. */
  readonly keptPeriod: boolean
}

export const dataCommands = {
  /** A further copy of all planners, with what was written up to now. */
  'data.backUp': command({}, free),
  'data.export': command({}, { ...free, ...answers<{ readonly name: string; readonly text: string }>() }),
  /** `name` is that of the file. */
  'data.import': command({ name: text, text }, { ...free, ...answers<Imported>() }),
  /** A planner out of the backups that the program makes by itself. */
  'data.importBackup': command({ day: text, id: text, name: optional(text) }, { ...free, ...answers<Imported>() }),
}
