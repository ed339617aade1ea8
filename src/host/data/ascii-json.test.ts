/*
 * Checks `asciiJson` on text: whole JSON keeps its meaning, and broken JSON stays broken.
 */
import { expect, test } from 'vitest'
import { asciiJson } from './ascii-json.ts'

const textOf = (json: string) => Buffer.from(asciiJson(Buffer.from(json))).toString()

test('a planner says the same in ASCII', () => {
  // The balloon lies beyond 0xffff and becomes two escapes, a surrogate pair.
  const records = { text: 'é 한글 🎈\u0000\ud7ff\ue000\uffff', path: 'C:\\한', quote: '"한"', 이름: ['\\', '\\\\가'] }
  const text = textOf(JSON.stringify(records))
  expect(text).toMatch(/^[\x20-\x7e]+$/)
  expect(JSON.parse(text)).toEqual(records)
})

test('a letter after a backslash is as wrong as before', () => {
  expect(() => JSON.parse(textOf('{"a":"\\한"}'))).toThrow()
  expect(textOf('\\')).toBe('\\')
})
