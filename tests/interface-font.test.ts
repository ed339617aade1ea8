// The parts of the interface font and the usual handwriting that every window begins with.
import { expect, test } from 'vitest'
import { unpackFont } from '../scripts/build.mjs'
import { keepUsualLetters, letterRanges } from '../scripts/usual-letters.mjs'
import { unicodeRangeTest } from '../src/paper/picture/fonts/families.ts'
import { readTrueType } from '../src/paper/picture/fonts/true-type.ts'

// Cuts each of the two fonts down to its usual letters and holds the cut against the whole font,
// both read by the same reader. A letter is a fault unless exactly one of the two ranges claims
// it, and a usual letter must also have the same outline in both. Faults are gathered in a list,
// so a failure shows them together.
test.each(['ui', 'hand-classic'])(
  '%s: usual letters keep their outlines, every other belongs to the whole font',
  async (name) => {
    const whole = readTrueType(await unpackFont(name))!
    const usual = readTrueType(keepUsualLetters(whole.bytes, 'Cut'))!
    const ranges = letterRanges()
    const [isUsual, isRare] = [unicodeRangeTest(ranges.usual), unicodeRangeTest(ranges.rare)]
    const outline = (font: typeof whole, glyph: number) => {
      const [start, end] = font.glyphRange(glyph)
      // Latin-1 makes one character of each byte, so equal strings mean equal bytes. Zeros at the
      // end are dropped, since padding may differ.
      return Buffer.from(font.bytes.subarray(start, end)).toString('latin1').replace(/\0+$/, '')
    }
    const faults: string[] = []
    for (let letter = 32; letter < 0xf900; letter++) {
      const glyph = whole.glyphOf(letter)
      const isThere = outline(usual, glyph) === outline(whole, glyph)
      if (isUsual(letter) === isRare(letter) || (isUsual(letter) && !isThere)) faults.push(String.fromCodePoint(letter))
    }
    // The loop also passes the surrogates, which are no letters by themselves.
    expect(faults.filter((letter) => !/\p{Cs}/u.test(letter))).toEqual([])
    expect(Array.from('가힘A1→ㅋ뷁똠ᄀ', (letter) => isUsual(letter.codePointAt(0)!))).toEqual([
      ...Array(6).fill(true),
      ...Array(3).fill(false),
    ])
    expect(usual.bytes.length).toBeLessThan(whole.bytes.length / 2)
  },
)
