// Which pictures are too large to be opened. A small file can claim gigabytes.
import { type ImageHeader, sniffImageHeader } from './header.ts'

export const PIXEL_LIMITS = {
  /** Above this a picture is shrunk while it is decoded, and none is drawn as it came. */
  shrink: 16_000_000,
  /** Up to this it is decoded at full size when shrinking fails. */
  retry: 48_000_000,
  /** Above this only what can be decoded piece by piece is taken. */
  whole: 100_000_000,
  any: 400_000_000,
  side: 65_535,
} as const

export function isTooLarge({ type, width, height, interlaced }: ImageHeader): boolean {
  const streams = type === 'jpeg' || (type === 'png' && !interlaced)
  return Math.max(width, height) > PIXEL_LIMITS.side || width * height > PIXEL_LIMITS[streams ? 'any' : 'whole']
}

/** For a picture that is drawn as it came. One whose size cannot be told beforehand is refused: of a GIF it is each frame's own. */
export function mayBeDrawn(bytes: Uint8Array): boolean {
  const header = sniffImageHeader(bytes)
  return header !== null && header.type !== 'gif' && header.width * header.height <= PIXEL_LIMITS.shrink
}
