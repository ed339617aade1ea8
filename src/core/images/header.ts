// What the first bytes of a picture's file say about it, before anything is decoded.

export interface ImageHeader {
  readonly type: 'jpeg' | 'png' | 'gif' | 'webp' | 'bmp'
  /** As stored, before the orientation is applied. */
  readonly width: number
  readonly height: number
  /** The camera's note on how it was held, 1 to 8. */
  readonly orientation: number
  /** Whether it may have see-through pixels. */
  readonly alpha: boolean
  /**
   * Set for PNG alone; the other types leave it undefined, which `isTooLarge` reads for a JPEG
   * without effect.
   */
  readonly interlaced?: boolean
}

export const HEAD_BYTES = 262_144

/**
 * Null stands for an unknown format, a zero side or too few bytes. The 24 bytes reach just to the
 * end of a PNG's height, at 20 to 23.
 */
export function sniffImageHeader(bytes: Uint8Array): ImageHeader | null {
  if (bytes.length < 24) return null
  const header = readHeader(bytes)
  return header && header.width > 0 && header.height > 0 ? header : null
}

/**
 * Orientations 5 to 8 include a quarter turn, so the sides swap: 4000 by 3000 with orientation 6
 * becomes 3000 by 4000.
 */
export function orientedSize({ width, height, orientation }: ImageHeader): { w: number; h: number } {
  return orientation >= 5 ? { w: height, h: width } : { w: width, h: height }
}

/** `start` and `end` enclose what an APP1 segment carries. */
export function exifOrientation(bytes: Uint8Array, start: number, end: number): number {
  if (end - start < 14 || readAscii(bytes, start, 4) !== 'Exif') return 1
  const tiff = start + 6
  const order = readAscii(bytes, tiff, 2)
  if (order !== 'II' && order !== 'MM') return 1
  const little = order === 'II'
  // Offsets inside the block count from its byte order mark, not from the start of the file.
  const directory = tiff + readU32(bytes, tiff + 4, little)
  if (directory + 2 > end) return 1
  // A directory is a two-byte count, then 12 bytes for each entry. The cap keeps an overlong count
  // from leading past the segment.
  const entriesEnd = Math.min(end, directory + 2 + 12 * readU16(bytes, directory, little))
  for (let entry = directory + 2; entry + 12 <= entriesEnd; entry += 12) {
    if (readU16(bytes, entry, little) !== ORIENTATION_TAG) continue
    const value = readU16(bytes, entry + 8, little)
    return value >= 1 && value <= 8 ? value : 1
  }
  return 1
}

export const readU16 = (bytes: Uint8Array, at: number, little = false): number => readNumber(bytes, at, 2, little)
export const readU32 = (bytes: Uint8Array, at: number, little = false): number => readNumber(bytes, at, 4, little)
export const readAscii = (bytes: Uint8Array, at: number, length: number): string =>
  String.fromCharCode(...bytes.subarray(at, at + length))

const ORIENTATION_TAG = 274
const MARKER = { start: 0xd8, scan: 0xda, app1: 0xe1 }

/**
 * Multiplying instead of shifting keeps four-byte values from turning negative. Bytes past the end
 * count as 0. The bytes 1, 2 give 258, or 513 when little.
 */
function readNumber(bytes: Uint8Array, at: number, length: number, little: boolean): number {
  let value = 0
  for (let byte = 0; byte < length; byte++) value = value * 256 + (bytes[at + (little ? length - 1 - byte : byte)] ?? 0)
  return value
}

function readHeader(bytes: Uint8Array): ImageHeader | null {
  if (bytes[0] === 0xff && bytes[1] === MARKER.start) return jpegHeader(bytes)
  if (bytes[0] === 137 && readAscii(bytes, 1, 3) === 'PNG' && readAscii(bytes, 12, 4) === 'IHDR') {
    // Colour types 4 and 6 have an alpha channel; the others can be see-through only by a tRNS
    // chunk.
    const alpha = bytes[25] === 4 || bytes[25] === 6 || hasTransparencyChunk(bytes)
    return { ...upright('png', readU32(bytes, 16), readU32(bytes, 20), alpha), interlaced: Boolean(bytes[28]) }
  }
  if (readAscii(bytes, 0, 4) === 'GIF8') return upright('gif', readU16(bytes, 6, true), readU16(bytes, 8, true), true)
  if (readAscii(bytes, 0, 4) === 'RIFF' && readAscii(bytes, 8, 4) === 'WEBP') return webpHeader(bytes)
  if (readAscii(bytes, 0, 2) !== 'BM') return null
  // The height is negative when rows are stored from the top, so `| 0` restores the sign before it
  // is dropped: 0xffffff9c is -100 and gives 100.
  const side = (at: number) => Math.abs(readU32(bytes, at, true) | 0)
  return upright('bmp', side(18), side(22), readU16(bytes, 28, true) === 32)
}

function upright(type: ImageHeader['type'], width: number, height: number, alpha: boolean): ImageHeader {
  return { type, width, height, orientation: 1, alpha }
}

function jpegHeader(bytes: Uint8Array): ImageHeader | null {
  let orientation: number | undefined
  for (let at = 2; at + 9 < bytes.length;) {
    const marker = bytes[at + 1]!
    // Steps one byte at a time to the next marker; a run of 0xff is padding, whose last byte
    // starts it.
    if (bytes[at] !== 0xff || marker === 0xff) at += 1
    else if (marker === 0x01 || (marker >= 0xd0 && marker <= MARKER.start)) at += 2
    else {
      // The length includes its own two bytes but not the marker's, so a length of 16 moves `at`
      // by 18.
      const length = readU16(bytes, at + 2)
      if (length < 2 || marker === MARKER.scan) return null
      // These three codes lie among the frame headers but hold no size. In a frame the height
      // comes before the width.
      if (marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker))
        return {
          ...upright('jpeg', readU16(bytes, at + 7), readU16(bytes, at + 5), false),
          orientation: orientation ?? 1,
        }
      // Cameras write further segments of this kind, which say nothing of the orientation.
      if (marker === MARKER.app1 && readAscii(bytes, at + 4, 4) === 'Exif')
        orientation ??= exifOrientation(bytes, at + 4, Math.min(at + 2 + length, bytes.length))
      at += 2 + length
    }
  }
  return null
}

/**
 * A chunk is its length, name, data and checksum, 12 bytes besides the data. tRNS must precede
 * IDAT, so the search can end there.
 */
function hasTransparencyChunk(bytes: Uint8Array): boolean {
  for (let at = 8; at + 8 <= bytes.length; at += 12 + readU32(bytes, at)) {
    const name = readAscii(bytes, at + 4, 4)
    if (name === 'tRNS' || name === 'IDAT') return name === 'tRNS'
  }
  return false
}

function webpHeader(bytes: Uint8Array): ImageHeader | null {
  const chunk = readAscii(bytes, 12, 4)
  // The last bytes read below are 24 for VP8L and 29 for the others.
  if (bytes.length < (chunk === 'VP8L' ? 25 : 30)) return null
  if (chunk === 'VP8X')
    return upright(
      'webp',
      1 + readNumber(bytes, 24, 3, true),
      1 + readNumber(bytes, 27, 3, true),
      (bytes[20]! & 16) > 0,
    )
  if (chunk === 'VP8 ')
    return upright('webp', readU16(bytes, 26, true) & 0x3fff, readU16(bytes, 28, true) & 0x3fff, false)
  if (chunk !== 'VP8L') return null
  // Packed from the lowest bit: 14 bits of width less one, 14 of height less one, then the alpha
  // flag. A stored 99 means 100 pixels.
  const word = readU32(bytes, 21, true)
  return upright('webp', 1 + (word & 0x3fff), 1 + ((word >>> 14) & 0x3fff), ((word >>> 28) & 1) === 1)
}
