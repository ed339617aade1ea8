// The program's icon as plain pixels, from the file that `scripts/make-icon.mjs` writes.
import { readFile } from 'node:fs/promises'

export interface IconPixels {
  readonly size: number
  /** Rows from the top, in blue, green, red and cover. */
  readonly pixels: Buffer
}

const bitmapHead = 40

/** The small sizes, smallest first; the large ones are packed, and left out. */
export async function readIconPixels(path: string): Promise<IconPixels[]> {
  const file = await readFile(path)
  const starts = Array.from({ length: file.readUInt16LE(4) }, (_, index) => file.readUInt32LE(6 + 16 * index + 12))
  return starts
    .filter((start) => file.readUInt32LE(start) === bitmapHead)
    .map((start) => {
      const size = file.readInt32LE(start + 4)
      const rowAt = (y: number) => start + bitmapHead + 4 * size * y
      const rows = Array.from({ length: size }, (_, y) => file.subarray(rowAt(y), rowAt(y + 1)))
      return { size, pixels: Buffer.concat(rows.reverse()) }
    })
}
