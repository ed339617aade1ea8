// Commands that open something over the page.
import { day, finite, optional } from '../checks.ts'
import { command, free } from './command.ts'

export const overlayCommands = {
  'ui.deskHome': command({}, free),
  'ui.gallery': command({}, free),
  'ui.ddayEditor': command({ day: optional(day), screenY: optional(finite) }, free),
  /** One that was asked for elsewhere is about to take the keyboard. */
  'ui.awaitWindow': command({}, free),
  'ui.penEditor': command({ id: finite, screenY: optional(finite) }, free),
}
