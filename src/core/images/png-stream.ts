// Shrinks a PNG that is too large to hold: it is read piece by piece, and only two of its rows exist at a time.
import { clamp } from '../base/numbers.ts'
import { readAscii, readU32 } from './header.ts'
import { type DecodedPixels, type PngFormat, pngRowReader, SAMPLES } from './png-rows.ts'

export type ReadBytes = (from: number, to: number) => Promise<Uint8Array>

/** Unpacks a zlib stream. It takes no more pieces than it is asked for, and passes their failure on. */
export type Inflate = (packed: AsyncIterable<Uint8Array>) => AsyncIterable<Uint8Array>

const SIGNATURE = [137, 80, 78, 71, 13, 10, 26, 10]
const READ_BYTES = 4_194_304
/** Unpacking can make a piece a thousand times longer, and a piece is unpacked whole. */
const FEED_BYTES = 32_768

const DEPTHS: Readonly<Record<number, readonly number[]>> = {
  0: [1, 2, 4, 8, 16],
  2: [8, 16],
  3: [1, 2, 4, 8],
  4: [8, 16],
  6: [8, 16],
}

export async function decodePngStream(
  readBytes: ReadBytes,
  length: number,
  wanted: { readonly w: number; readonly h: number },
  inflate: Inflate,
): Promise<DecodedPixels> {
  const read = readingAhead(readBytes, length)
  const format = formatOf(await read(0, Math.min(33, length)))
  const rows = pngRowReader(
    format,
    clamp(Math.round(wanted.w), 1, format.width),
    clamp(Math.round(wanted.h), 1, format.height),
  )
  // Whatever follows the last row is never unpacked: it may have no end.
  for await (const piece of inflate(packedRows(read, length, format))) if (rows.take(piece)) return rows.pixels
  throw new Error('PNG data ends early')
}

function formatOf(head: Uint8Array): PngFormat {
  if (head.length < 33 || SIGNATURE.some((byte, at) => head[at] !== byte) || readAscii(head, 12, 4) !== 'IHDR')
    throw new Error('not a PNG')
  if (head[26] || head[27]) throw new Error('unknown PNG method')
  if (head[28]) throw new Error('interlaced PNG')
  const [width, height, depth, type] = [readU32(head, 16), readU32(head, 20), head[24]!, head[25]!]
  if (!width || !height || !DEPTHS[type]?.includes(depth)) throw new Error('unknown PNG format')
  return { width, height, depth, type: type as keyof typeof SAMPLES }
}

/** The palette and the transparency stand before the rows; they are noted in `format` on the way. */
async function* packedRows(read: ReadBytes, length: number, format: PngFormat): AsyncGenerator<Uint8Array> {
  for (let at = 8; ;) {
    if (at + 8 > length) throw new Error('PNG ends early')
    const head = await read(at, at + 8)
    const [name, start] = [readAscii(head, 4, 4), at + 8]
    const end = start + readU32(head, 0)
    if (end + 4 > length) throw new Error('PNG ends early')
    if (name === 'IEND') return
    if (name === 'PLTE') format.palette = await read(start, Math.min(end, start + 768))
    if (name === 'tRNS') format.transparency = await read(start, Math.min(end, start + 256))
    if (name === 'IDAT')
      for (let from = start; from < end; from += FEED_BYTES) yield await read(from, Math.min(end, from + FEED_BYTES))
    at = end + 4
  }
}

/** A file may have thousands of small chunks, and each reading of a file takes its time. */
function readingAhead(read: ReadBytes, length: number): ReadBytes {
  let [start, held]: [number, Uint8Array] = [0, new Uint8Array()]
  return async (from, to) => {
    if (from < start || to > start + held.length)
      [start, held] = [from, await read(from, Math.min(length, from + READ_BYTES))]
    return held.subarray(from - start, to - start)
  }
}
