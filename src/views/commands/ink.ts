// Runs the commands about the tools that write by hand.
import type { Handlers } from '../../bridge/commands/command.ts'
import type { inkCommands } from '../../bridge/commands/ink.ts'
import { getBridge } from '../../bridge/current.ts'
import { isSingleWindow } from '../../bridge/single-window.ts'
import { pickPhotosForFront } from '../../paper/photos/entry.ts'
import { shownInsert } from '../../store/nav/shown-insert.ts'
import { leaveFloating } from '../../ui/overlays/floating.tsx'
import {
  chooseInkTool,
  choosePaint,
  isDiaryShown,
  isWrittenByHand,
  paperInk,
  penOnlyInEffect,
  pressInkTool,
  toggleInk,
} from '../../ui/state/paper-tools.ts'
import { uncoverPage } from './navigation.ts'

/** The hand that took the last pen held nothing to write with before. */
let wasEmpty = false

/** Whoever presses a pen twice wants to change it, and goes on with what the hand did before. */
export function putBackPen(): void {
  if (wasEmpty) toggleInk(false)
}

/** The touch forms take tools from panels, which close by themselves. */
const clearPaper = () => isSingleWindow() || leaveFloating()

export const inkHandlers: Handlers<typeof inkCommands> = {
  'ink.tool': ({ tool }) => {
    getBridge().shell.focusMain()
    clearPaper()
    pressInkTool(tool)
  },
  'ink.photo': () => {
    getBridge().shell.focusMain()
    uncoverPage()
    pickPhotosForFront()
  },
  'ink.off': () => {
    clearPaper()
    toggleInk(false)
  },
  'ink.erase': () => {
    clearPaper()
    // Where a stylus writes whatever is in hand, the eraser that is seen in hand has to erase.
    if (isSingleWindow() && isWrittenByHand()) chooseInkTool('eraser')
    else toggleInk(false)
  },
  'ink.paint': ({ pen }) => {
    clearPaper()
    wasEmpty = !paperInk.getState().on
    if (!isDiaryShown()) toggleInk(false)
    // Taken for the timetable beside a diary. A stylus writes there without being asked, and the bar of its tools would lie over the timetable.
    else if (isSingleWindow() && penOnlyInEffect() && !shownInsert())
      paperInk.setState({ tool: 'paint', paint: pen, on: false })
    else choosePaint(pen)
  },
}
