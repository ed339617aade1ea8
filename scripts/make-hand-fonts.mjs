// Makes the font files in assets/fonts out of the packages they come in. They are checked in, so this runs only when a face is to
// be changed. The packages are large and stay outside the project:
//
//   cd SOME_FOLDER && npm install @fontsource/poor-story@5.3.0 @fontsource/hi-melody@5.3.0 @fontsource/nanum-pen-script@5.3.0 \
//     @fontsource/gamja-flower@5.3.0 @fontsource/single-day@5.3.1 @fontsource/nunito@5.3.1 @fontsource/nunito-sans@5.3.0 \
//     pretendard@1.3.9 wawoff2@2.0.1 fonteditor-core@2.6.3
//   node scripts/make-hand-fonts.mjs SOME_FOLDER

import { copyFileSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { join, resolve } from 'node:path'
import { addAccentedLetters } from './accented-letters.mjs'
import { addSmallFigures } from './small-figures.mjs'

const packages = resolve(process.argv[2] ?? '.', 'node_modules')
const require = createRequire(join(packages, 'any.js'))
const wawoff2 = require('wawoff2')
const { Font } = require('fonteditor-core')

const target = resolve(import.meta.dirname, '../assets/fonts')
for (const folder of ['licences', 'ui-pieces']) mkdirSync(join(target, folder), { recursive: true })

/**
 * The licence reserves the fonts' names for unchanged files, so each changed one gets a name of our own. `pen` is what its letters are
 * drawn with: how broad, and whether strokes end square.
 */
const hands = [
  { from: 'poor-story', to: 'hand-classic', name: 'Quillmoor Classic', pen: { width: 62, square: true } },
  // Its letters stand low in their box; raised, they sit where the other hands do.
  {
    from: 'hi-melody',
    to: 'hand-cute',
    name: 'Quillmoor Hand',
    raise: 211,
    ascent: 890,
    descent: -134,
    pen: { width: 64 },
  },
  { from: 'nanum-pen-script', to: 'hand-pen', name: 'Quillmoor Pen', pen: { width: 74 } },
  { from: 'gamja-flower', to: 'hand-round', name: 'Quillmoor Round', pen: { width: 82 } },
  { from: 'single-day', to: 'hand-bold', name: 'Quillmoor Bold', pen: { width: 88 } },
]

/** Signs of mathematics, hatched squares, telephones and hands, kana, enclosed letters and squared units: another font draws them. */
const rareRanges = [
  [0x2200, 0x2312],
  [0x25a3, 0x25a9],
  [0x260e, 0x261f],
  [0x3040, 0x30ff],
  [0x3200, 0x33dd],
]

function isRare(code) {
  return rareRanges.some(([first, last]) => code >= first && code <= last)
}

/** Signs that stand among words and numbers, such as ° × · ₩ Ⅱ and ↑. Others, such as brackets and "…", belong into a syllable's cell. */
const signsInText = [
  [0xa1, 0xff],
  [0x2030, 0x21ff],
]

/** The most room that such a sign keeps on either side. */
const mostBlank = 75

/** In a cell as wide as a syllable "32 °C" and "2 × 3" look torn apart. */
function tightenSigns({ cmap, glyf }) {
  const cell = glyf[cmap['가'.codePointAt(0)]].advanceWidth
  for (const [first, last] of signsInText)
    for (let code = first; code <= last; code++) {
      const glyph = glyf[cmap[code]]
      if (!glyph?.contours?.length || glyph.advanceWidth < cell) continue
      const left = Math.min(glyph.xMin, mostBlank)
      const right = Math.min(glyph.advanceWidth - glyph.xMax, mostBlank)
      const shift = left - glyph.xMin
      for (const point of glyph.contours.flat()) point.x += shift
      const xMax = glyph.xMax + shift
      Object.assign(glyph, { xMin: left, xMax, leftSideBearing: left, advanceWidth: xMax + right })
    }
}

/** Pieces of the interface font that page pictures carry: Latin, symbols and the most frequent syllables. */
const uiPieces = [0, ...Array.from({ length: 27 }, (_, index) => 65 + index)]

const copies = [
  ['pretendard/dist/web/static/woff2/Pretendard-Regular.woff2', 'hand-clean.woff2'],
  ['pretendard/dist/web/variable/woff2/PretendardVariable.woff2', 'ui.woff2'],
  ...[400, 500, 600, 700, 800].map((weight) => [
    `@fontsource/nunito-sans/files/nunito-sans-latin-${weight}-normal.woff2`,
    `print-${weight}.woff2`,
  ]),
  ...[500, 600, 700, 900].map((weight) => [
    `@fontsource/nunito/files/nunito-latin-${weight}-normal.woff2`,
    `stamp-${weight}.woff2`,
  ]),
  ...uiPieces
    .map((piece) => `PretendardVariable.subset.${piece}.woff2`)
    .map((file) => [`pretendard/dist/web/variable/woff2-dynamic-subset/${file}`, `ui-pieces/${file}`]),
  ['pretendard/dist/web/variable/pretendardvariable-dynamic-subset.css', 'ui-pieces/pieces.css'],
  ['pretendard/dist/LICENSE.txt', 'licences/pretendard.txt'],
  ...[...hands.map((hand) => hand.from), 'nunito-sans', 'nunito'].map((name) => [
    `@fontsource/${name}/LICENSE`,
    `licences/${name}.txt`,
  ]),
]

for (const [from, to] of copies) copyFileSync(join(packages, from), join(target, to))
for (const hand of hands) await makeHand(hand)

async function open(file, options) {
  const unpacked = await wawoff2.decompress(readFileSync(file))
  return Font.create(Buffer.from(unpacked), { type: 'ttf', hinting: false, kerning: false, ...options })
}

async function makeHand({ from, to, name, pen, raise = 0, ascent, descent }) {
  const folder = join(packages, '@fontsource', from, 'files')
  const font = await open(join(folder, `${from}-korean-400-normal.woff2`))
  const face = font.get()

  for (const [code, index] of Object.entries(face.cmap)) {
    if (!isRare(Number(code))) continue
    delete face.cmap[code]
    const { advanceWidth, leftSideBearing } = face.glyf[index]
    face.glyf[index] = { advanceWidth, leftSideBearing, xMin: 0, yMin: 0, xMax: 0, yMax: 0, contours: [], unicode: [] }
  }

  // The whole file lacks the symbols that only the numbered pieces have.
  const known = new Set(Object.keys(face.cmap).map(Number))
  let added = 0
  for (const file of readdirSync(folder).filter((piece) => /-(\d+|latin)-400-normal\.woff2$/.test(piece))) {
    const piece = (await open(join(folder, file), { compound2simple: true })).get()
    for (const [code, index] of Object.entries(piece.cmap)) {
      if (known.has(Number(code)) || isRare(Number(code))) continue
      known.add(Number(code))
      face.cmap[code] = face.glyf.push({ ...piece.glyf[index], unicode: [Number(code)] }) - 1
      added++
    }
  }

  if (raise) {
    // Glyphs that are put together from others rise with their parts.
    for (const glyph of face.glyf) {
      for (const contour of glyph.contours ?? []) for (const point of contour) point.y += raise
      if (glyph.contours?.length) Object.assign(glyph, { yMin: glyph.yMin + raise, yMax: glyph.yMax + raise })
    }
    Object.assign(face.hhea, { ascent, descent })
    Object.assign(face['OS/2'], {
      sTypoAscender: ascent,
      sTypoDescender: descent,
      usWinAscent: ascent,
      usWinDescent: -descent,
    })
  }

  tightenSigns(face)
  const accented = addAccentedLetters(face, pen)
  addSmallFigures(face)

  face.name = {
    copyright: face.name.copyright,
    fontFamily: name,
    fontSubFamily: 'Regular',
    uniqueSubFamily: name,
    fullName: name,
    postScriptName: name.replaceAll(' ', ''),
  }
  font.set(face)
  const truetype = font.write({ type: 'ttf', hinting: false, kerning: false, toBuffer: true })
  const packed = await wawoff2.compress(truetype)
  writeFileSync(join(target, `${to}.woff2`), packed)
  console.log(
    `${to}: ${face.glyf.length} glyphs, ${added} of them added and ${accented} accented, ${packed.length} bytes (${truetype.length} unpacked)`,
  )
}
