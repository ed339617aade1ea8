// Files of pictures for tests: painted ones, and ones that are built byte by byte to be odd.

type Bytes = Uint8Array<ArrayBuffer>

/** Red at the left and blue at the right. */
export async function paintedFile(
  width: number,
  height: number,
  type = 'image/jpeg',
  seeThrough = false,
): Promise<File> {
  const canvas = new OffscreenCanvas(width, height)
  const context = canvas.getContext('2d')!
  context.fillStyle = '#f00'
  context.fillRect(0, 0, width / 2, height)
  // Filling with `transparent` paints nothing, so the right half stays as clear as a new canvas
  // is.
  context.fillStyle = seeThrough ? 'transparent' : '#00f'
  context.fillRect(width / 2, 0, width / 2, height)
  return new File([await canvas.convertToBlob({ type })], 'painted', { type })
}

export const bytesOf = (...parts: (string | ArrayLike<number>)[]): Bytes =>
  Uint8Array.from(parts.flatMap((part) => Array.from(typeof part === 'string' ? new TextEncoder().encode(part) : part)))

/**
 * The highest byte comes first: 258 gives 0, 0, 1, 2. Division instead of shifting keeps values
 * from 2 ** 31 on positive.
 */
export const bigEndian = (value: number, length = 4) =>
  Array.from({ length }, (_, at) => Math.floor(value / 256 ** (length - 1 - at)) % 256)

/**
 * The length counts the data alone, while the checksum, a CRC-32 worked out bit by bit, covers the
 * name as well.
 */
export function pngChunk(name: string, data: ArrayLike<number>): Bytes {
  const body = bytesOf(name, data)
  let check = -1
  for (const byte of body) {
    check ^= byte
    for (let bit = 0; bit < 8; bit++) check = (check >>> 1) ^ (check & 1 ? 0xedb88320 : 0)
  }
  // `~` leaves a signed number; `>>> 0` makes it unsigned before it is split into bytes.
  return bytesOf(bigEndian(data.length), body, bigEndian(~check >>> 0))
}

export interface PngRecipe {
  readonly size: readonly [width: number, height: number]
  readonly depth?: number
  readonly type?: number
  readonly interlaced?: boolean
  /**
   * Whole chunks, as `pngChunk` makes them, put between the header and the pixels.
   */
  readonly chunks?: readonly Bytes[]
  /** Each with the byte of its filter. */
  readonly rows: readonly Bytes[]
}

/**
 * Nothing compares the rows with size, depth or type, so a picture that contradicts itself can be
 * built too.
 */
export async function builtPng({ size, depth = 8, type = 0, interlaced, chunks = [], rows }: PngRecipe): Promise<Blob> {
  // `deflate` is the zlib format, which the pixels of a PNG need; `deflate-raw` would lack its
  // header and checksum.
  const packed = new Blob([...rows]).stream().pipeThrough(new CompressionStream('deflate'))
  return new Blob([
    bytesOf([137], 'PNG', [13, 10, 26, 10]),
    pngChunk('IHDR', bytesOf(bigEndian(size[0]), bigEndian(size[1]), [depth, type, 0, 0, interlaced ? 1 : 0])),
    ...chunks,
    pngChunk('IDAT', new Uint8Array(await new Response(packed).arrayBuffer())),
    pngChunk('IEND', []),
  ])
}
