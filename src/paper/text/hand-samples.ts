// A few words in a handwriting, outside of a page.
import type { CSSProperties } from 'react'
import { type HandFontId, handFontOf } from '../../core/lettering/fonts.ts'
import { TextFit } from '../../core/lettering/text-fit.ts'

export function handFontStyle(id: HandFontId, size: number): CSSProperties {
  const { stack, scale } = handFontOf(id)
  return { fontFamily: stack, fontSize: size * scale, fontWeight: 400 }
}

/** A size at which the text stays on one line of its container, which must be one for inline sizes. */
export function fitFontSize(id: HandFontId, text: string, size: number): string {
  const drawn = size * handFontOf(id).scale
  const ems = Math.max(0.01, TextFit.width(text, size, id) / drawn)
  return `clamp(${0.6 * drawn}px, ${98 / ems}cqi, ${drawn}px)`
}
