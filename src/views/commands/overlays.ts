// Commands that open something over the page.
import { togglePicker } from '../../book/shelf/planner-picker.ts'
import { getBridge } from '../../bridge/current.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { type Command, command, day, free, number, optional } from './command.ts'

const focusPlanner = () => getBridge().shell.focusMain()

export const overlayCommands: Record<string, Command> = {
  'ui.deskHome': command(
    {},
    () => {
      focusPlanner()
      togglePicker()
    },
    free,
  ),
  'ui.ddayEditor': command(
    { day: optional(day), screenY: optional(number) },
    ({ day: key, screenY }) => {
      focusPlanner()
      overlayStore.getState().openDDay(key ?? null, screenY)
    },
    free,
  ),
  'ui.penEditor': command(
    { id: number, screenY: optional(number) },
    ({ id, screenY }) => {
      focusPlanner()
      overlayStore.getState().openPen(id, screenY)
    },
    free,
  ),
}
