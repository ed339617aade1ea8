// Commands that concern the program itself.
import { command, free } from './command.ts'

export const programCommands = {
  'app.restart': command({}, free),
  'app.installUpdate': command({}, free),
}
