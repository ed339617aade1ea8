// Everything that a window may ask of the planner window. A subject declares its commands in a file here, and handles them in
// the file of the same name in `views/commands`.
import { composeCommands } from './compose.ts'
import { coverCommands } from './cover.ts'
import { dataCommands } from './data.ts'
import { ddayCommands } from './ddays.ts'
import { inkCommands } from './ink.ts'
import { ledgerCommands } from './ledger.ts'
import { navigationCommands } from './navigation.ts'
import { overlayCommands } from './overlays.ts'
import { padCommands } from './pads.ts'
import { penCommands } from './pens.ts'
import { plannerCommands } from './planners.ts'
import { printCommands } from './print.ts'
import { programCommands } from './program.ts'
import { repeatCommands } from './repeats.ts'
import { syncCommands } from './sync.ts'
import { timetableCommands } from './timetable.ts'
import { usageCommands } from './usage.ts'

export const commands = {
  ...composeCommands,
  ...coverCommands,
  ...dataCommands,
  ...ddayCommands,
  ...inkCommands,
  ...ledgerCommands,
  ...navigationCommands,
  ...overlayCommands,
  ...padCommands,
  ...penCommands,
  ...plannerCommands,
  ...printCommands,
  ...programCommands,
  ...repeatCommands,
  ...syncCommands,
  ...timetableCommands,
  ...usageCommands,
}

export type Commands = typeof commands
export type CommandName = keyof Commands
