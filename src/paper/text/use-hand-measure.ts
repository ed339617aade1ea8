// Measuring one line of handwriting on a page, in the page's own hand.

import { useFontsVersion } from './canvas-measurers.ts'
import { ellipsizeToWidth, measureText } from './role-text.ts'
import { useHand } from './use-hand-font.ts'

/** Its component is drawn again when a face has loaded: what was measured before is wrong. */
export function useHandMeasure() {
  useFontsVersion()
  const hand = useHand()
  return {
    widthOf: (text: string, size: number) => measureText(text, 'hand', size, 400, 0, hand),
    cutToWidth: (text: string, size: number, width: number) => ellipsizeToWidth(text, 'hand', size, width, 400, hand),
  }
}
