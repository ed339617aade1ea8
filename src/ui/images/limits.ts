// Which pictures are too large to be opened. A small file can claim gigabytes.
import type { ImageHeader } from '../../core/images/header.ts'

export const PIXEL_LIMITS = {
  /** Above this a picture is shrunk while it is decoded. */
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

/** Stand-ins for chosen files that were too long to be read. */
export const unreadFiles = new WeakSet<Blob>()
