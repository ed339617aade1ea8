/*
 * Holds the base helpers to results that come from elsewhere or are written out by hand. Digests
 * and byte lengths are compared with Node's own, and random draws with the same arithmetic in
 * BigInt. The tests on carets and selections write positions as marks inside the text, take the
 * marks out before the call and put them back into the result, so that a failure reads as text.
 * The tests share no state and can run in any order.
 */
import { createHash } from 'node:crypto'
import { expect, test } from 'vitest'
import { sha1, sha256, sha256Hex, utf8Bytes } from './digest.ts'
import { carryTaskId, isUuid, randomUuid, uuidV5 } from './ids.ts'
import { canonicalByteLength, canonicalJson } from './json.ts'
import {
  besideOthers,
  caretAfterStep,
  cutCharacters,
  cutCodeUnits,
  roundHalfAway,
  selectedBesideOthers,
} from './text.ts'
import { listOf } from './pasted-cells.ts'
import { congruentialDraws } from './random.ts'

test('canonical JSON gives one text for one value', () => {
  // Keys are sorted as text, so "10" comes before "9", although JavaScript itself lists such keys
  // by number. An undefined member is left out, but in an array it becomes null so that the others
  // keep their places.
  expect(canonicalJson({ b: 1, a: [undefined, -0, NaN], c: undefined, 10: '/', 9: 'é\u2028' })).toBe(
    '{"10":"/","9":"é\u2028","a":[null,0,null],"b":1}',
  )
})

test('digests and byte lengths are those of every other program', () => {
  // The lengths sit at the edges of the 64-byte blocks: 55 is the most that leaves room for the
  // padding in one block, 64 fills a block, and 119 is the most for two. The half surrogate
  // becomes a replacement character in UTF-8 but an escape in JSON.
  for (const text of [
    '',
    'abc',
    '가나다 🎈'.repeat(30),
    'half \ud83d',
    'x'.repeat(55),
    'x'.repeat(64),
    'x'.repeat(119),
  ]) {
    const bytes = Buffer.from(text, 'utf8')
    expect(Buffer.from(utf8Bytes(text))).toEqual(bytes)
    expect(Buffer.from(sha1(bytes))).toEqual(createHash('sha1').update(bytes).digest())
    expect(Buffer.from(sha256(bytes))).toEqual(createHash('sha256').update(bytes).digest())
    expect(canonicalByteLength(text)).toBe(Buffer.byteLength(JSON.stringify(text)))
  }
  expect(sha256Hex('abc')).toMatch(/^ba7816bf.{48}f20015ad$/)
})

test('name-based ids follow the standard and refuse what is no UUID', () => {
  expect(uuidV5('6ba7b810-9dad-11d1-80b4-00c04fd430c8', 'www.example.com')).toBe('2ED6657D-E927-568B-95E1-2665A8AEA6A2')
  expect(() => carryTaskId('t1')).toThrow('not a UUID: t1')
  // Character 14 is the version digit. If the first id were refused, the value compared would be
  // false and the test would fail.
  expect(isUuid(randomUuid()) && randomUuid()[14]).toBe('4')
})

test('cuts never end inside a character; halves round away from zero', () => {
  // The balloon is one character but two code units, so a cut after 2 units would split it and has
  // to stop at 'a'.
  expect([cutCharacters('a🎈b', 2), cutCodeUnits('a🎈b', 2), cutCodeUnits('a🎈b', 3)]).toEqual(['a🎈', 'a', 'a🎈'])
  // `Math.round` would give -2 for -2.5 and -0 for -0.2; `toEqual` tells -0 from 0.
  expect([2.5, -2.5, -0.2, 0.49].map(roundHalfAway)).toEqual([3, -3, 0, 0])
})

test('signs with which other programs end lines part those of a list, and no row of a table', () => {
  // Without a tab these signs end an entry. In the next text, which has tabs, the same sign lies
  // inside a cell and becomes a space.
  expect(listOf('milk\u2028rice\u2029\vtea\n')).toEqual(['milk', 'rice', 'tea'])
  expect(listOf('milk\u2028warm\t3\nrice\t1')).toEqual(['milk warm 3', 'rice 1'])
})

test('the caret stays in its line when others write above or below it, also in an empty one', () => {
  // The caret is a "|".
  const places = [
    ['mine|', 'mine\ntheirs', 'mine|\ntheirs'],
    ['mine|', 'theirs\nmine', 'theirs\nmine|'],
    ['one\nm|ine', 'one\ntheirs\nmine', 'one\ntheirs\nm|ine'],
    ['|\nmine', '\nmine\ntheirs', '|\nmine\ntheirs'],
    ['mine| and theirs', 'So mine and theirs', 'So mine| and theirs'],
    ['a lett|', 'a letter for', 'a letter| for'],
    ['a lett| to', 'a letter to', 'a letter| to'],
    ['a letter|', 'a letter for', 'a letter| for'],
    ['a let|ter', 'a let-ter', 'a let|-ter'],
    ['|', 'theirs', 'theirs|'],
    ['one\n|', 'theirs\none\n', 'theirs\none\n|'],
    ['one\n|', 'one, and more', 'one, and more\n|'],
    ['one\n|', 'theirs\none', 'theirs\none\n|'],
    ['one\n|', 'one\ntheirs', 'one\n|\ntheirs'],
    ['\n|', 'theirs\n', 'theirs\n|'],
    ['one\n|\ntwo', 'theirs\none\n\ntwo', 'theirs\none\n|\ntwo'],
    ['one\n|\ntwo', 'one\ntwo', 'one\n|\ntwo'],
  ] as const
  for (const [before, after, shown] of places) {
    // The text is checked along with the caret, since it can differ from `after`: for 'one\n|' and
    // 'one\ntheirs' an empty line is kept for the caret.
    const { text, caret } = besideOthers(before.replace('|', ''), before.indexOf('|'), after)
    expect(`${text.slice(0, caret)}|${text.slice(caret)}`, before).toBe(shown)
  }
})

test('what is selected stays so when others write in it, and their words around it stay out', () => {
  const places = [
    ['[Bring it back at 5]', 'Bring it back at 6, please', '[Bring it back at 6, please]'],
    ['[one\ntwo]', 'one\nand two\ntheirs', '[one\nand two]\ntheirs'],
    ['one [two] three', 'so one and two three', 'so one and [two] three'],
    ['one [two] three', 'one three', 'one []three'],
    ['🎈 [one] two', '🎈🎈 one two', '🎈🎈 [one] two'],
  ] as const
  for (const [before, after, shown] of places) {
    // The opening bracket goes too, so the end moves back by one. In 'one [two] three' the
    // brackets are at 4 and 8, and the selection runs from 4 to 7.
    const [start, end] = [before.indexOf('['), before.indexOf(']') - 1]
    const [from, to] = selectedBesideOthers(before.replace(/[[\]]/g, ''), start, end, after)
    expect(`${after.slice(0, from)}[${after.slice(from, to)}]${after.slice(to)}`, before).toBe(shown)
  }
})

test('one goes on where a step was taken back or done again, also between lines that end alike', () => {
  const places = [
    ['it snowed\nand rained|', 'it snowed', 'it snowed|'],
    ['it snowed|', 'it snowed\nand rained', 'it snowed\nand rained|'],
    ['it snowed\nand rained|\nor hailed', 'it snowed\nor hailed', 'it snowed|\nor hailed'],
    ['one| two', 'one and two', 'one and| two'],
    ['six two 🎈|', 'one two 🎈', 'one| two 🎈'],
    ['six| 🎉', 'six 🎈', 'six 🎈|'],
  ] as const
  for (const [before, after, shown] of places) {
    // Only a position comes back, and it belongs in `after`. It follows the change, not the old
    // caret: from the end of 'six two 🎈' it goes to just behind 'one'. The two emoji in the last
    // case share their first code unit, and the caret must not land between the halves.
    const caret = caretAfterStep(before.replace('|', ''), before.indexOf('|'), after)
    expect(`${after.slice(0, caret)}|${after.slice(caret)}`, before).toBe(shown)
  }
})

test('draws in halves of 32 bits are those of whole numbers of 64 bits', () => {
  // The smallest and the largest 64-bit seeds are among these, where a carry between the two
  // halves would go wrong first.
  for (const seed of [0n, 1n, 0xc0ffeen, 11400714819323198485n, 2n ** 64n - 1n]) {
    const draw = congruentialDraws(seed)
    let state = seed
    for (let count = 0; count < 2000; count++) {
      // `asUintN` drops what overflows 64 bits, as the halves must. The reference takes one step
      // for each draw, so a generator that skipped or repeated a step would differ from there on.
      state = BigInt.asUintN(64, state * 6364136223846793005n + 1442695040888963407n)
      // A draw below 2 ** 31 is the top 31 bits of the state, hence the shift by 33. That fits a
      // Number exactly.
      expect(draw(2 ** 31)).toBe(Number(state >> 33n))
    }
  }
})
