// Cuts a TrueType font down to the letters that are used. Glyphs keep their numbers, so every other table stays as it is.

import { collectCompositeGlyphs, viewOf, type TrueTypeFont } from './true-type.ts'

/**
 * Rounds up to a multiple of 4: 5 becomes 8, and 8 stays 8.
 */
export const align4 = (length: number): number => (length + 3) & ~3

/** The sum of the table's 32-bit words; bytes beyond the end count as 0. */
export function tableChecksum(bytes: Uint8Array, offset: number, length: number): number {
  let sum = 0
  // The final shift by 0 turns each sum back into an unsigned 32-bit number, so it wraps round
  // instead of going negative.
  for (let at = offset; at < offset + align4(length); at += 4)
    sum =
      (sum +
        (((bytes[at] ?? 0) << 24) |
          ((bytes[at + 1] ?? 0) << 16) |
          ((bytes[at + 2] ?? 0) << 8) |
          (bytes[at + 3] ?? 0))) >>>
      0
  return sum
}

function glyphsFor(font: TrueTypeFont, codePoints: Iterable<number>): number[] {
  // Glyph 0 stands for every missing character, so it stays even when no text asks for it.
  const kept = new Set([0])
  for (const codePoint of codePoints) kept.add(font.glyphOf(codePoint))
  // A set also visits what is added on the way: the parts of parts.
  for (const glyph of kept) {
    // A damaged glyph can name a part beyond the last glyph, for which there is no place in
    // `loca`.
    if (glyph >= font.numGlyphs) kept.delete(glyph)
    else for (const part of collectCompositeGlyphs(font, glyph)) kept.add(part)
  }
  return [...kept].toSorted((a, b) => a - b)
}

function cutOutlines(font: TrueTypeFont, glyphs: readonly number[]): { glyf: Uint8Array; loca: Uint8Array } {
  const ranges = glyphs.map((glyph) => font.glyphRange(glyph))
  const glyf = new Uint8Array(ranges.reduce((sum, [start, end]) => sum + align4(end - start), 0))
  const loca = new Uint8Array(4 * (font.numGlyphs + 1))
  const places = viewOf(loca)
  let [at, next] = [0, 0]
  // There is one entry more than glyphs, since a glyph ends where the next begins. A dropped glyph
  // gets the same place as its successor and so is empty. With glyphs 0 and 5 kept, 10 and 7 bytes
  // long, entry 0 is 0, entries 1 to 5 are 12 and all later ones are 20.
  for (let glyph = 0; glyph <= font.numGlyphs; glyph++) {
    places.setUint32(4 * glyph, at)
    if (glyphs[next] !== glyph) continue
    const [start, end] = ranges[next++]!
    glyf.set(font.bytes.subarray(start, end), at)
    at += align4(end - start)
  }
  return { glyf, loca }
}

const WHOLE_FILE_SUM = 0xb1b0afba

export function subsetTrueType(font: TrueTypeFont, codePoints: Iterable<number>): Uint8Array<ArrayBuffer> {
  const { glyf, loca } = cutOutlines(font, glyphsFor(font, codePoints))
  // A signature would not fit the changed bytes, so it is left out. The table directory has to be
  // in the order of the tags.
  const tables = [...font.tables.values()]
    .filter(({ tag }) => tag !== 'DSIG')
    .toSorted((a, b) => (a.tag < b.tag ? -1 : 1))
    .map(({ tag, offset, length }) => {
      if (tag === 'glyf') return { tag, data: glyf }
      if (tag === 'loca') return { tag, data: loca }
      const data = font.bytes.slice(offset, offset + length)
      if (tag === 'head') {
        // The old adjustment must be 0 while the sums are taken. The 1 at byte 50 announces 32-bit
        // places in `loca`, as `cutOutlines` writes them whatever the source had. Both go into a
        // copy, so the loaded font can be cut again.
        viewOf(data).setUint32(8, 0)
        viewOf(data).setInt16(50, 1)
      }
      return { tag, data }
    })

  const count = tables.length
  const headerLength = 12 + 16 * count
  const file = new Uint8Array(tables.reduce((sum, { data }) => sum + align4(data.length), headerLength))
  const view = viewOf(file)
  // These header fields help a binary search over the directory: 10 tables give selector 3, range
  // 128 and a remainder of 32.
  const selector = Math.floor(Math.log2(count))
  const searchRange = 16 * 2 ** selector
  view.setUint32(0, 0x00010000)
  for (const [index, value] of [count, searchRange, selector, 16 * count - searchRange].entries())
    view.setUint16(4 + 2 * index, value)
  let at = headerLength
  let headAt = 0
  for (const [index, { tag, data }] of tables.entries()) {
    file.set(data, at)
    const record = 12 + 16 * index
    for (let letter = 0; letter < 4; letter++) file[record + letter] = tag.charCodeAt(letter)
    view.setUint32(record + 4, tableChecksum(data, 0, data.length))
    view.setUint32(record + 8, at)
    view.setUint32(record + 12, data.length)
    if (tag === 'head') headAt = at
    at += align4(data.length)
  }
  // Has to come after all other writes, as it brings the sum of the finished file to the fixed
  // value.
  view.setUint32(headAt + 8, (WHOLE_FILE_SUM - tableChecksum(file, 0, file.length)) >>> 0)
  return file
}
