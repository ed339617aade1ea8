/*
 * Runs the font code on real handwriting files and the shipped piece list, with a few small
 * made-up inputs beside them. The classic hand is unpacked once before the tests and shared, which
 * works because cutting it leaves its bytes unchanged. The tests go from cutting and reading back
 * a font, through its stock of letters and the refusal of other files, to the choice of a font for
 * each character and of the pieces that a text needs.
 */
import { readFileSync } from 'node:fs'
import { beforeAll, expect, test } from 'vitest'
import { unpackFont } from '../../../../scripts/build.mjs'
import { HAND_FONT_IDS } from '../../../core/lettering/hand-fonts.ts'
import { familyForCodePoint, parseFamilyList, unicodeRangeTest } from './families.ts'
import { subsetTrueType, tableChecksum } from './subset.ts'
import { collectCompositeGlyphs, readTrueType, type TrueTypeFont } from './true-type.ts'
import { BUNDLED_PIECES, parsePieces, piecesFor, pieceUrl } from './ui-pieces.ts'

const codes = (text: string) => Array.from(text, (letter) => letter.codePointAt(0)!)
let font: TrueTypeFont
beforeAll(async () => {
  font = readTrueType(await unpackFont('hand-classic'))!
})

test('a cut font holds the letters that were asked for, and is a sound file', () => {
  const cut = subsetTrueType(font, codes('가 A'))
  const read = readTrueType(cut)!
  // The first number is the sum over the entire file, which comes out right only if the adjustment
  // in `head` was written last.
  expect([tableChecksum(cut, 0, cut.length), read.numGlyphs, read.tables.has('DSIG')]).toEqual([
    0xb1b0afba,
    font.numGlyphs,
    false,
  ])
  const outline = (from: TrueTypeFont, letter: string) => {
    const glyph = from.glyphOf(letter.codePointAt(0)!)
    const [start, end] = from.glyphRange(glyph)
    return [glyph, end - start > 0] as const
  }
  for (const letter of '가A') expect(outline(read, letter)).toEqual(outline(font, letter))
  // The character still has its glyph number, but the range of that glyph is empty.
  expect(outline(read, '나')[1]).toBe(false)
  // U+AC00 is 가. If it is put together from other glyphs, their outlines must be there too, or it
  // would be drawn with gaps.
  for (const part of collectCompositeGlyphs(font, font.glyphOf(0xac00))) {
    const [start, end] = read.glyphRange(part)
    expect(end).toBeGreaterThan(start)
  }
  expect(cut.length).toBeLessThan(font.bytes.length / 8)
})

test.each(HAND_FONT_IDS)('%s has the letters of the European languages', async (id) => {
  const hand = readTrueType(await unpackFont(`hand-${id}`))!
  const isDrawn = (letter: string) => {
    const glyph = hand.glyphOf(letter.codePointAt(0)!)
    const [start, end] = hand.glyphRange(glyph)
    // Glyph 0 may have an outline of its own, so a filled range alone does not prove that the
    // letter exists.
    return glyph > 0 && end > start
  }
  const letters = {
    German: 'äöüßÄÖÜ',
    French: 'àâæçèéêëîïôœùûüÿÀÂÆÇÈÉÊËÎÏÔŒÙÛÜŸ',
    'Spanish and Portuguese': 'áãéíñóõúüÁÃÉÍÑÓÕÚÜ',
    Nordic: 'åäæöøÅÄÆÖØ',
    'Polish and Baltic': 'ąćęłńóśźżāēģīķļņšūžėįųĄĆĘŁŃÓŚŹŻĀĒĢĪĶĻŅŠŪŽĖĮŲ',
    'Czech and Slovak': 'áčďéěíĺľňóôŕřšťúůýžÁČĎÉĚÍĹĽŇÓÔŔŘŠŤÚŮÝŽ',
    'Hungarian and Romanian': 'őűăâîșțşţŐŰĂÂÎȘȚŞŢ',
    'Croatian, Maltese and Turkish': 'čćđšžċġħżğıİşČĆĐŠŽĊĠĦŻĞŞ',
  }
  const missing = Object.entries(letters).map(([language, all]) => [language, [...all].filter((one) => !isDrawn(one))])
  expect(missing.filter(([, faults]) => faults!.length > 0)).toEqual([])
})

test('what is no font is not read as one', () => {
  // Both end in a read beyond the last byte: the first at the table count, the second in its table
  // list, where the letters "ct" pass for a count of 25,460.
  expect([
    readTrueType(new Uint8Array(3)),
    readTrueType(new TextEncoder().encode('<!doctype html><html></html>')),
  ]).toEqual([null, null])
  // Five bytes make two words, 0x00000001 and 0x01000000, the second filled up with zeros.
  expect(tableChecksum(new Uint8Array([0, 0, 0, 1, 1]), 0, 5)).toBe(0x0100_0001)
})

test('each letter is drawn in the first font of its list that has it', () => {
  const list = parseFamilyList(`'Nunito Sans', "Pretendard Variable", sans-serif`)
  const latin = { 'Nunito Sans': unicodeRangeTest('U+0-FF, U+20??') }
  expect([65, 0x2014, 0xac00].map((code) => familyForCodePoint(code, list, latin))).toEqual([
    'Nunito Sans',
    'Nunito Sans',
    'Pretendard Variable',
  ])
  expect(familyForCodePoint(65, ['Arial', 'Nunito'], {})).toBeNull()
})

test('text takes along the shipped pieces that it needs, or none when one is missing', () => {
  const all = parsePieces(readFileSync('assets/fonts/ui-pieces/pieces.css', 'utf8'))
  const pieces = (text: string) => piecesFor(codes(text), all)
  expect([pieces('ABC')!.map(({ index }) => index), pieces('')]).toEqual([[91], []])
  expect(pieces('할 일을 모두 메모하는 날')).not.toBeNull()
  // A letter in an unshipped piece spoils the whole answer, while a character that is in no piece
  // is passed over.
  expect([pieces('가뷁'), pieces('😀')]).toEqual([null, []])
  expect([BUNDLED_PIECES.length, pieceUrl(1)]).toEqual([28, null])
  // Without a weight the rule gets the default, and the second face drops out because its file
  // name does not match.
  const rule = '@font-face{src:url(x/PretendardVariable.subset.7.woff2);unicode-range: U+41, u+50-5A ;}'
  expect(parsePieces(`${rule}@font-face{src:url(other.woff2)}`)).toEqual([
    {
      index: 7,
      range: 'U+41, u+50-5A',
      weight: '45 920',
      spans: [
        [0x41, 0x41],
        [0x50, 0x5a],
      ],
    },
  ])
})
