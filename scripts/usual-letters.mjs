// A copy of a TrueType font that holds the outlines of the usual Korean syllables only, and of all that is none. The numbers of its
// glyphs stay, and with them every other table.

const roundUp = (length) => (length + 3) & ~3

const [firstSyllable, lastSyllable] = [0xac00, 0xd7a3]

/** The 2350 syllables of the Korean standard, in which nearly everything is written. */
const usualSyllables = new Set(
  Array.from({ length: 25 * 94 }, (_, index) => Uint8Array.of(0xb0 + Math.floor(index / 94), 0xa1 + (index % 94))).map(
    (bytes) => new TextDecoder('euc-kr').decode(bytes).codePointAt(0),
  ),
)

/** As a style sheet names them. The single parts of syllables are put together to any of them. */
export function letterRanges() {
  const isRare = (letter) =>
    (letter >= 0x1100 && letter <= 0x11ff) ||
    (letter >= 0xa960 && letter <= 0xa97f) ||
    (letter >= firstSyllable && letter <= 0xd7ff && !usualSyllables.has(letter))
  const ranges = { usual: [], rare: [] }
  for (let first = 0, letter = 1; letter <= 0xd800; letter++) {
    if (letter < 0xd800 && isRare(letter) === isRare(first)) continue
    ranges[isRare(first) ? 'rare' : 'usual'].push([first, letter - 1])
    first = letter
  }
  ranges.usual.push([0xe000, 0x10ffff])
  const written = ([first, last]) => `U+${first.toString(16)}${first === last ? '' : `-${last.toString(16)}`}`
  return { usual: ranges.usual.map(written).join(', '), rare: ranges.rare.map(written).join(', ') }
}

/** `name` is that of the copy: a changed font may not bear the name of its original. */
export function keepUsualLetters(bytes, name) {
  const font = Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  const tables = new Map(
    Array.from({ length: font.readUInt16BE(4) }, (_, index) => {
      const at = 12 + 16 * index
      const from = font.readUInt32BE(at + 8)
      return [font.toString('latin1', at, at + 4), font.subarray(from, from + font.readUInt32BE(at + 12))]
    }),
  )
  const table = (name) => tables.get(name) ?? fail(`it has no table "${name}"`)
  const count = table('maxp').readUInt16BE(4)
  const glyphs = readPieces(table('glyf'), table('loca'), 0, count, table('head').readUInt16BE(50) === 1)
  const kept = keptGlyphs(glyphs, readLetters(table('cmap')))
  const only = (pieces) => pieces.map((piece, glyph) => (kept.has(glyph) ? piece : Buffer.alloc(0)))
  const outlines = joinPieces(only(glyphs))
  const head = Buffer.from(table('head'))
  head.writeUInt16BE(1, 50)
  tables.set('head', head).set('glyf', outlines.data).set('loca', outlines.offsets)
  if (tables.has('gvar')) tables.set('gvar', keepChanges(table('gvar'), count, only))
  tables.set('post', withoutGlyphNames(table('post')))
  tables.set('name', renamed(table('name'), name))
  return writeFont(font.subarray(0, 12), tables)
}

/** How the outlines change with the weight. */
function keepChanges(changes, count, only) {
  const firstChange = changes.readUInt32BE(16)
  const variations = readPieces(changes.subarray(firstChange), changes, 20, count, (changes.readUInt16BE(14) & 1) === 1)
  const changed = joinPieces(only(variations))
  // The shared changes lie anywhere behind the list of offsets: here right behind it.
  const shared = changes.readUInt32BE(8)
  const sharedChanges = changes.subarray(shared, shared + 2 * changes.readUInt16BE(4) * changes.readUInt16BE(6))
  const start = Buffer.from(changes.subarray(0, 20))
  start.writeUInt16BE(1, 14)
  start.writeUInt32BE(20 + changed.offsets.length, 8)
  start.writeUInt32BE(20 + changed.offsets.length + sharedChanges.length, 16)
  return Buffer.concat([start, changed.offsets, sharedChanges, changed.data])
}

/** Only printers read the names, and every window would check them. */
function withoutGlyphNames(post) {
  const start = Buffer.from(post.subarray(0, 32))
  start.writeUInt32BE(0x00030000)
  return start
}

function fail(reason) {
  throw new Error(`The font cannot be cut: ${reason}.`)
}

/** Each glyph's piece of the data, by a list of offsets that are halved where they are short. */
function readPieces(data, list, start, count, isLong) {
  const offset = (index) => (isLong ? list.readUInt32BE(start + 4 * index) : 2 * list.readUInt16BE(start + 2 * index))
  return Array.from({ length: count }, (_, index) => data.subarray(offset(index), offset(index + 1)))
}

function joinPieces(pieces) {
  const offsets = Buffer.alloc(4 * (pieces.length + 1))
  let end = 0
  const padded = pieces.map((piece, index) => {
    end += roundUp(piece.length)
    offsets.writeUInt32BE(end, 4 * (index + 1))
    return Buffer.concat([piece], roundUp(piece.length))
  })
  return { offsets, data: Buffer.concat(padded) }
}

/** The glyph of each letter. Fonts with letters beyond the first 65536 list them in runs, the others in segments. */
function readLetters(cmap) {
  const starts = Array.from({ length: cmap.readUInt16BE(2) }, (_, index) => cmap.readUInt32BE(8 + 8 * index))
  const inFormat = (format) => starts.find((start) => cmap.readUInt16BE(start) === format)
  const [runs, segments] = [inFormat(12), inFormat(4)]
  if (runs !== undefined) return readRuns(cmap.subarray(runs))
  return readSegments(segments === undefined ? fail('its letters are listed in another way') : cmap.subarray(segments))
}

function readRuns(list) {
  const found = new Map()
  for (let run = 0; run < list.readUInt32BE(12); run++) {
    const [first, last, glyph] = [0, 4, 8].map((field) => list.readUInt32BE(16 + 12 * run + field))
    for (let letter = first; letter <= last; letter++) found.set(letter, glyph + letter - first)
  }
  return found
}

function readSegments(list) {
  const found = new Map()
  const size = list.readUInt16BE(6)
  for (let at = 14; at < 14 + size; at += 2) {
    const [last, first, shift, away] = [0, size + 2, 2 * size + 2, 3 * size + 2].map((column) =>
      list.readUInt16BE(at + column),
    )
    const glyphAt = (letter) => list.readUInt16BE(at + 3 * size + 2 + away + 2 * (letter - first))
    for (let letter = first; letter <= last && letter < 0xffff; letter++) {
      const glyph = away === 0 ? letter : glyphAt(letter)
      if (glyph !== 0) found.set(letter, (glyph + shift) & 0xffff)
    }
  }
  return found
}

/** Only syllables are left out: any other glyph may stand for a letter in some places, as a figure does in columns. */
function keptGlyphs(glyphs, glyphOf) {
  const kept = new Set(glyphs.keys())
  for (let letter = firstSyllable; letter <= lastSyllable; letter++)
    if (!usualSyllables.has(letter)) kept.delete(glyphOf.get(letter))
  for (const glyph of kept) for (const part of partsOf(glyphs[glyph])) kept.add(part)
  return kept
}

function partsOf(glyph) {
  const parts = []
  if (glyph.length === 0 || glyph.readInt16BE(0) >= 0) return parts
  for (let at = 10, flags = 0x20; flags & 0x20;) {
    flags = glyph.readUInt16BE(at)
    parts.push(glyph.readUInt16BE(at + 2))
    at += 4 + (flags & 1 ? 4 : 2) + (flags & 8 ? 2 : flags & 0x40 ? 4 : flags & 0x80 ? 8 : 0)
  }
  return parts
}

/** Family, unique name, full name, name for printers, the last also for its variations; copyright and licence stay. */
const ownNames = [1, 3, 4, 6, 16, 25]

function renamed(names, name) {
  const count = names.readUInt16BE(2)
  const start = Buffer.from(names.subarray(0, 6 + 12 * count))
  start.writeUInt16BE(start.length, 4)
  start.writeUInt16BE(0)
  let end = 0
  const texts = Array.from({ length: count }, (_, index) => {
    const at = 6 + 12 * index
    const from = names.readUInt16BE(4) + names.readUInt16BE(at + 10)
    const own = ownNames.includes(names.readUInt16BE(at + 6))
    const isNarrow = names.readUInt16BE(at) === 1
    const text = own
      ? isNarrow
        ? Buffer.from(name, 'latin1')
        : Buffer.from(name, 'utf16le').swap16()
      : names.subarray(from, from + names.readUInt16BE(at + 8))
    start.writeUInt16BE(text.length, at + 8)
    start.writeUInt16BE(end, at + 10)
    end += text.length
    return text
  })
  return Buffer.concat([start, ...texts])
}

function writeFont(start, tables) {
  const list = Buffer.alloc(16 * tables.size)
  let end = start.length + list.length
  const data = [...tables].map(([name, content], index) => {
    const padded = Buffer.concat([content], roundUp(content.length))
    let sum = 0
    for (let at = 0; at < padded.length; at += 4) sum = (sum + padded.readUInt32BE(at)) >>> 0
    list.write(name, 16 * index, 'latin1')
    for (const [field, value] of [sum, end, content.length].entries())
      list.writeUInt32BE(value, 16 * index + 4 + 4 * field)
    end += padded.length
    return padded
  })
  return Buffer.concat([start, list, ...data])
}
