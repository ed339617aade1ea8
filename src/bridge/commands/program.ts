// Commands that concern the program itself.
import { command, free } from './command.ts'

export const programCommands = {
  'app.installUpdate': command({}, free),
}
