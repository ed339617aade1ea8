// Runs the commands about the tools that write by hand.
import type { Handlers } from '../../bridge/commands/command.ts'
import type { inkCommands } from '../../bridge/commands/ink.ts'
import { getBridge } from '../../bridge/current.ts'
import { pickPhotosForFront } from '../../paper/photos/entry.ts'
import { choosePaint, pressInkTool, takesPaint, toggleInk } from '../../ui/state/paper-tools.ts'

export const inkHandlers: Handlers<typeof inkCommands> = {
  'ink.tool': ({ tool }) => {
    getBridge().shell.focusMain()
    pressInkTool(tool)
  },
  'ink.photo': () => {
    getBridge().shell.focusMain()
    pickPhotosForFront()
  },
  'ink.off': () => toggleInk(false),
  'ink.paint': ({ pen }) => {
    if (takesPaint()) choosePaint(pen)
    else toggleInk(false)
  },
}
