// Commands that open something over the page.
import { day, finite, flag, optional, text } from '../checks.ts'
import { command, free } from './command.ts'

export const overlayCommands = {
  'ui.deskHome': command({}, free),
  'ui.gallery': command({}, free),
  'ui.ddayEditor': command({ day: optional(day), screenY: optional(finite) }, free),
  /** One that was asked for elsewhere is about to take the keyboard. */
  'ui.awaitWindow': command({}, free),
  /** `again` is for what was told already, and only stays. */
  'ui.inform': command({ text, again: optional(flag) }, free),
  'ui.penEditor': command({ id: finite, screenY: optional(finite) }, free),
}
