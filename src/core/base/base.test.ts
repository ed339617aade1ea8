import { createHash } from 'node:crypto'
import { expect, test } from 'vitest'
import { sha1, sha256, sha256Hex, utf8Bytes } from './digest.ts'
import { carryTaskId, isUuid, randomUuid, uuidV5 } from './ids.ts'
import { canonicalByteLength, canonicalJson } from './json.ts'
import { caretAfterOthers, cutCharacters, cutCodeUnits, roundHalfAway } from './text.ts'
import { congruentialDraws } from './random.ts'

test('canonical JSON gives one text for one value', () => {
  expect(canonicalJson({ b: 1, a: [undefined, -0, NaN], c: undefined, 10: '/', 9: 'é\u2028' })).toBe(
    '{"10":"/","9":"é\u2028","a":[null,0,null],"b":1}',
  )
})

test('digests and byte lengths are those of every other program', () => {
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
  expect(isUuid(randomUuid()) && randomUuid()[14]).toBe('4')
})

test('cuts never end inside a character; halves round away from zero', () => {
  expect([cutCharacters('a🎈b', 2), cutCodeUnits('a🎈b', 2), cutCodeUnits('a🎈b', 3)]).toEqual(['a🎈', 'a', 'a🎈'])
  expect([2.5, -2.5, -0.2, 0.49].map(roundHalfAway)).toEqual([3, -3, 0, 0])
})

test('the caret stays in its line when others write above or below it', () => {
  const places: [before: string, caret: number, after: string, place: number | null][] = [
    ['mine', 4, 'mine\ntheirs', 4],
    ['mine', 4, 'theirs\nmine', 11],
    ['one\nmine', 5, 'one\ntheirs\nmine', 12],
    ['\nmine', 0, '\nmine\ntheirs', 0],
    ['mine and theirs', 4, 'So mine and theirs', 7],
    ['one\n', 4, 'another', null],
    ['a lett', 6, 'a letter for', 8],
    ['a lett to', 6, 'a letter to', 8],
    ['a letter', 8, 'a letter for', 8],
    ['a letter', 5, 'a let-ter', 5],
  ]
  for (const [before, caret, after, place] of places) expect(caretAfterOthers(before, caret, after)).toBe(place)
})

test('draws in halves of 32 bits are those of whole numbers of 64 bits', () => {
  for (const seed of [0n, 1n, 0xc0ffeen, 11400714819323198485n, 2n ** 64n - 1n]) {
    const draw = congruentialDraws(seed)
    let state = seed
    for (let count = 0; count < 2000; count++) {
      state = BigInt.asUintN(64, state * 6364136223846793005n + 1442695040888963407n)
      expect(draw(2 ** 31)).toBe(Number(state >> 33n))
    }
  }
})
