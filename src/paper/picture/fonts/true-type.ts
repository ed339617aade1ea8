// Reads as much of a TrueType file as is needed to cut it down to some of its letters.

export interface FontTable {
  readonly tag: string
  readonly offset: number
  readonly length: number
}

export interface TrueTypeFont {
  readonly bytes: Uint8Array
  readonly tables: ReadonlyMap<string, FontTable>
  readonly numGlyphs: number
  /** 0 for a character that the font does not have. */
  glyphOf(codePoint: number): number
  /** Where the outline of a glyph lies in the file. */
  glyphRange(glyph: number): readonly [start: number, end: number]
}

/**
 * The offset matters for an array that begins in the middle of its buffer.
 */
export const viewOf = (bytes: Uint8Array): DataView => new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)

/** Null for anything but a readable TrueType file with outlines. */
export function readTrueType(bytes: Uint8Array): TrueTypeFont | null {
  try {
    // A `DataView` throws when it is read out of bounds, which is how a short or damaged file ends
    // up as null.
    return read(bytes)
  } catch {
    return null
  }
}

function read(bytes: Uint8Array): TrueTypeFont | null {
  const view = viewOf(bytes)
  const tables = new Map<string, FontTable>()
  for (let index = 0; index < view.getUint16(4); index++) {
    // A header of 12 bytes comes first, then 16 for each table: tag, checksum, offset and length.
    // The checksum is not looked at.
    const at = 12 + 16 * index
    const tag = String.fromCharCode(...bytes.subarray(at, at + 4))
    tables.set(tag, { tag, offset: view.getUint32(at + 8), length: view.getUint32(at + 12) })
  }
  const [head, maxp, loca, glyf, cmap] = ['head', 'maxp', 'loca', 'glyf', 'cmap'].map((tag) => tables.get(tag))
  if (!head || !maxp || !loca || !glyf || !cmap) return null
  // Decides how `loca` is read: either 32-bit offsets, or 16-bit ones that hold half the value, so
  // that a stored 300 means byte 600.
  const long = view.getInt16(head.offset + 50) === 1
  const glyphOf = readCharacterMap(view, cmap.offset)
  const outlineAt = (glyph: number) =>
    glyf.offset + (long ? view.getUint32(loca.offset + 4 * glyph) : 2 * view.getUint16(loca.offset + 2 * glyph))
  return (
    glyphOf && {
      bytes,
      tables,
      numGlyphs: view.getUint16(maxp.offset + 4),
      glyphOf,
      // The end is the start of the next glyph, so the last glyph relies on the extra entry that
      // closes `loca`. Equal values mean a glyph without an outline, such as a space.
      glyphRange: (glyph) => [outlineAt(glyph), outlineAt(glyph + 1)],
    }
  )
}

type GlyphLookup = (codePoint: number) => number

/** The table of all characters counts before the one of the first 65,536. */
function readCharacterMap(view: DataView, cmap: number): GlyphLookup | null {
  let best: { readonly format: number; readonly at: number } | null = null
  for (let index = 0; index < view.getUint16(cmap + 2); index++) {
    const record = cmap + 4 + 8 * index
    const [platform, encoding] = [view.getUint16(record), view.getUint16(record + 2)]
    // Only Unicode tables will do, because the lookups are asked with code points.
    if (platform !== 0 && !(platform === 3 && (encoding === 1 || encoding === 10))) continue
    const at = cmap + view.getUint32(record + 4)
    const format = view.getUint16(at)
    // Once a table of format 12 is found, one of format 4 no longer replaces it, whatever their
    // order in the file.
    if (format === 12 || (format === 4 && best?.format !== 12)) best = { format, at }
  }
  if (!best) return null
  return best.format === 12 ? readGroups(view, best.at) : readSegments(view, best.at)
}

/** The first index from 0 for which the answer is true; `count` when there is none. */
function firstIndex(count: number, test: (index: number) => boolean): number {
  // Halves the range at each step, so the answers must run from false to true without turning
  // back.
  let [low, high] = [0, count]
  while (low < high) {
    const middle = (low + high) >> 1
    if (test(middle)) high = middle
    else low = middle + 1
  }
  return low
}

function readGroups(view: DataView, at: number): GlyphLookup {
  const count = view.getUint32(at + 12)
  return (codePoint) => {
    // Groups are sorted, so the first that ends at or after the character is the only one that can
    // hold it. It may still begin later, which means a gap.
    const group = firstIndex(count, (index) => view.getUint32(at + 16 + 12 * index + 4) >= codePoint)
    if (group === count) return 0
    const start = view.getUint32(at + 16 + 12 * group)
    // Glyph numbers run on within a group: if U+0041 has glyph 36, U+0043 has 38.
    return codePoint < start ? 0 : view.getUint32(at + 16 + 12 * group + 8) + codePoint - start
  }
}

function readSegments(view: DataView, at: number): GlyphLookup {
  // The field holds twice the number of segments, which is the length of each array in bytes. Two
  // unused bytes after the ends explain the step from 14 to 16.
  const size = view.getUint16(at + 6)
  const [ends, starts, deltas, offsets] = [at + 14, at + 16 + size, at + 16 + 2 * size, at + 16 + 3 * size]
  return (codePoint) => {
    if (codePoint > 0xffff) return 0
    const segment = 2 * firstIndex(size / 2, (index) => view.getUint16(ends + 2 * index) >= codePoint)
    if (segment === size || codePoint < view.getUint16(starts + segment)) return 0
    const delta = view.getUint16(deltas + segment)
    const offset = view.getUint16(offsets + segment)
    // The sum wraps at 16 bits, which allows for negative deltas: 0x41 with delta 0xffe3 gives
    // glyph 36.
    if (offset === 0) return (codePoint + delta) & 0xffff
    // The offset counts from the place where it is stored itself, not from the start of the table.
    const glyph = view.getUint16(offsets + segment + offset + 2 * (codePoint - view.getUint16(starts + segment)))
    // A 0 in the list means a missing character and must not be shifted by the delta.
    return glyph === 0 ? 0 : (glyph + delta) & 0xffff
  }
}

/**
 * Bounds the list when a damaged glyph keeps announcing more parts.
 */
const MOST_PARTS = 64
const [WORDS, SCALE, MORE, TWO_SCALES, MATRIX] = [1, 8, 32, 64, 128]

/** The glyphs that a glyph is put together from. */
export function collectCompositeGlyphs(font: TrueTypeFont, glyph: number): number[] {
  const [start, end] = font.glyphRange(glyph)
  const view = viewOf(font.bytes)
  // A glyph starts with 10 bytes of contour count and bounding box. Only a negative count marks
  // one that is made of parts.
  if (end - start < 10 || view.getInt16(start) >= 0) return []
  const parts: number[] = []
  let at = start + 10
  while (parts.length < MOST_PARTS && end - at >= 4) {
    const flags = view.getUint16(at)
    parts.push(view.getUint16(at + 2))
    // Flags and glyph number take 4 bytes, followed by two position values of a word or a byte
    // each. Then come 2, 4 or 8 bytes of scaling, which must be skipped exactly to reach the next
    // part.
    at += 4 + (flags & WORDS ? 4 : 2)
    if (flags & SCALE) at += 2
    else if (flags & TWO_SCALES) at += 4
    else if (flags & MATRIX) at += 8
    if (!(flags & MORE)) break
  }
  return parts
}
