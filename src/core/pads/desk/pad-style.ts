// The measures of a pad that lies beside the book, in pixels at the desk's scale.
import { BASE_PACK } from '../../art/base-pack.ts'
import { lookupPackItem } from '../../art/lookup.ts'
import { padTextArea } from '../../art/pad-art.ts'
import { DESK_PAD_SIDE, type PadSize } from '../geometry.ts'
import { padMetrics } from '../paper-layout.ts'

export const PAD_TEXT_SCALE = 0.4

export function padStyleFor(sz: PadSize, look: string | null = null) {
  const { inset, glue, font, line, textTop } = padMetrics(sz, PAD_TEXT_SCALE)
  const s = DESK_PAD_SIDE[sz]
  const folded = Math.min(s, padTextArea(look, sz, PAD_TEXT_SCALE).folded)
  const rise = ((lookupPackItem(look, 'pad')?.rise ?? 0) * s) / BASE_PACK.pad.box
  return { s, margin: inset, glue, font, line, textTop, pin: 24, folded, rise }
}
