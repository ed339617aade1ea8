// A label in a pen's colour that can still be read.
import { bytesOf, contrast, normaliseHex, READABLE_CONTRAST } from '../page/colours.ts'

const [DARK, WHITE] = ['#211F29', '#FFFFFF']

/**
 * Keeps the pen's colour if either ink reaches the threshold on it, with a tie going to the dark
 * one. Otherwise the background is lightened and the ink is dark.
 */
export function readableTint(colour: string): { readonly background: string; readonly color: string } {
  const own = bytesOf(colour)
  const [onDark, onWhite] = [contrast(own, bytesOf(DARK)), contrast(own, bytesOf(WHITE))]
  if (Math.max(onDark, onWhite) >= READABLE_CONTRAST)
    return { background: normaliseHex(colour), color: onDark >= onWhite ? DARK : WHITE }
  const lighter = Array.from({ length: 10 }, (_, step) =>
    own.map((byte) => Math.round(byte + ((255 - byte) * (step + 1)) / 10)),
  )
  // The tenth step is pure white, where dark ink has its greatest contrast, so the search ends
  // there at the latest.
  const readable = lighter.find((bytes) => contrast(bytes, bytesOf(DARK)) >= READABLE_CONTRAST)!
  return { background: normaliseHex(readable.map((byte) => byte.toString(16).padStart(2, '0')).join('')), color: DARK }
}
