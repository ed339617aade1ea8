// Commands for memo pads and stickers: their drawer, and new ones on the page in front.
import { PAD_SIZES } from '../../core/pads/geometry.ts'
import { finite, oneOf, text } from '../checks.ts'
import { command, free, ifFits } from './command.ts'

export const padCommands = {
  'ui.decorate': command({}, free),
  'ui.padDrawer': command({ tab: oneOf('pad', 'deco') }, free),
  'deskside.collapse': command({}, free),
  'pads.stickPad': command({ look: ifFits(text), sz: ifFits(oneOf(...PAD_SIZES)) }),
  'pads.stickSticker': command({ k: text, s: ifFits(finite) }),
}
