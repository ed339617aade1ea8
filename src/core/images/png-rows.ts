// The unpacked rows of a PNG, turned into the pixels of a smaller picture as they come.
import { readU16 } from './header.ts'

/** For each colour type, the samples of a pixel. */
export const SAMPLES = { 0: 1, 2: 3, 3: 1, 4: 2, 6: 4 } as const

export interface PngFormat {
  readonly width: number
  readonly height: number
  readonly depth: number
  readonly type: keyof typeof SAMPLES
  /**
   * Set while the chunks before the rows are read, after the reader was made; `addRow` looks it up
   * anew for each row.
   */
  palette?: Uint8Array
  transparency?: Uint8Array
}

export interface DecodedPixels {
  readonly width: number
  readonly height: number
  /** Red, green, blue and opacity, row after row. */
  readonly data: Uint8ClampedArray<ArrayBuffer>
}

/** `take` answers true once the last row has come. */
export function pngRowReader(format: PngFormat, width: number, height: number) {
  const bits = SAMPLES[format.type] * format.depth
  let row = new Uint8Array(Math.ceil((format.width * bits) / 8))
  // All zero for the first row, which has none above it. The two buffers then swap after each row,
  // so old bytes stay in `row` until new ones cover them.
  let above = new Uint8Array(row.length)
  // Ten columns shrunk to four go to 0 0 0 1 1 2 2 2 3 3, so `sourceColumns` becomes 3, 2, 3, 2.
  // No column stays empty as long as `width` is at most `format.width`.
  const columnOf = Uint32Array.from({ length: format.width }, (_, x) => Math.floor((x * width) / format.width))
  const sourceColumns = new Uint32Array(width)
  for (const column of columnOf) sourceColumns[column]!++
  const sums = new Float64Array(width * 4)
  const pixels: DecodedPixels = { width, height, data: new Uint8ClampedArray(width * height * 4) }
  const rowOf = (y: number) => Math.floor((y * height) / format.height)
  // Null means that the next byte names a filter. It outlives a call, as a piece may end anywhere
  // in a row.
  let filter: number | null = null
  let [filled, y, summedRows] = [0, 0, 0]

  function writeRow(outRow: number): void {
    for (let at = 0, to = outRow * width * 4; at < sums.length; at += 4, to += 4) {
      const opacity = sums[at + 3]!
      // Nothing visible fell here: the pixel stays zero, and no division by zero happens.
      if (!opacity) continue
      for (let channel = 0; channel < 3; channel++) pixels.data[to + channel] = sums[at + channel]! / opacity
      // The mean over all source pixels, hidden ones too: 255 and 0 give 127.5, stored as 128.
      pixels.data[to + 3] = opacity / (sourceColumns[at / 4]! * summedRows)
    }
    sums.fill(0)
    summedRows = 0
  }

  function take(bytes: Uint8Array): boolean {
    for (let at = 0; at < bytes.length && y < format.height;) {
      filter ??= bytes[at++]!
      const piece = bytes.subarray(at, at + row.length - filled)
      row.set(piece, filled)
      at += piece.length
      filled += piece.length
      if (filled < row.length) break
      // The filters work on whole bytes, so pixels smaller than a byte look back one byte.
      unfilter(filter, row, above, Math.max(1, bits >> 3))
      addRow(format, row, columnOf, sums)
      summedRows++
      // After the last row `rowOf` gives `height`, so the last sums are written as well.
      if (rowOf(y + 1) !== rowOf(y)) writeRow(rowOf(y))
      ;[row, above, filter, filled, y] = [above, row, null, 0, y + 1]
    }
    return y === format.height
  }
  return { take, pixels }
}

/**
 * Picks the neighbour nearest to left + up - upLeft; ties go to left, then up. For 10, 20 and 12
 * the distances are 8, 2 and 6, so up wins.
 */
export function paeth(left: number, up: number, upLeft: number): number {
  const toLeft = Math.abs(up - upLeft)
  const toUp = Math.abs(left - upLeft)
  const toUpLeft = Math.abs(left + up - 2 * upLeft)
  if (toLeft <= toUp && toLeft <= toUpLeft) return left
  return toUp <= toUpLeft ? up : upLeft
}

/**
 * Works in place from left to right, since `left` must already be restored. Sums wrap at 256 in
 * the byte array.
 */
function unfilter(filter: number, row: Uint8Array, above: Uint8Array, step: number): void {
  if (filter > 4) throw new Error('bad PNG filter')
  if (filter === 0) return
  for (let at = 0; at < row.length; at++) {
    const left = at < step ? 0 : row[at - step]!
    const up = above[at]!
    if (filter === 1) row[at]! += left
    else if (filter === 2) row[at]! += up
    else if (filter === 3) row[at]! += (left + up) >> 1
    else row[at]! += paeth(left, up, at < step ? 0 : above[at - step]!)
  }
}

/** Colours are weighed by their opacity: a hidden colour must not tint its neighbours. */
function addRow(format: PngFormat, row: Uint8Array, columnOf: Uint32Array, sums: Float64Array): void {
  const { type, depth, palette, transparency } = format
  const samples = SAMPLES[type]
  const most = 2 ** depth - 1
  const sample = (index: number): number => {
    if (depth === 8) return row[index]!
    if (depth === 16) return (row[index * 2]! << 8) | row[index * 2 + 1]!
    // The first sample sits in the highest bits: at depth 2, sample 5 is in byte 1, shifted down
    // by 4.
    return (row[(index * depth) >> 3]! >> (8 - depth - ((index * depth) & 7))) & most
  }
  const byte = (value: number) => (depth === 8 ? value : depth === 16 ? value >> 8 : Math.round((value * 255) / most))
  // The key is compared with raw samples, before `byte` scales them.
  const keyed = (type === 0 || type === 2) && transparency && transparency.length >= 2 * samples
  const key = keyed ? [0, 1, 2].map((channel) => readU16(transparency, type === 0 ? 0 : channel * 2)) : null

  for (let x = 0, at = 0; x < columnOf.length; x++, at += samples) {
    let red = sample(at)
    let green = samples < 3 ? red : sample(at + 1)
    let blue = samples < 3 ? red : sample(at + 2)
    let opacity = type >= 4 ? byte(sample(at + samples - 1)) : 255
    if (key && red === key[0] && green === key[1] && blue === key[2]) continue
    if (type === 3) {
      const entry = red
      // Entries past the end of the list are opaque.
      opacity = transparency?.[entry] ?? 255
      red = palette?.[entry * 3] ?? 0
      green = palette?.[entry * 3 + 1] ?? 0
      blue = palette?.[entry * 3 + 2] ?? 0
    } else {
      red = byte(red)
      green = byte(green)
      blue = byte(blue)
    }
    const to = columnOf[x]! * 4
    sums[to]! += red * opacity
    sums[to + 1]! += green * opacity
    sums[to + 2]! += blue * opacity
    sums[to + 3]! += opacity
  }
}
