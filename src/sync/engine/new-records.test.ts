// What a worker makes of a record must be what the window would have made, whatever another device wrote, and must be stored as such.
import { expect, test } from 'vitest'
import { unreadText } from '../../core/base/unread.ts'
import { materialize } from '../../core/sync/build.ts'
import { parseKey, type PartKey } from '../../core/sync/keys.ts'
import { flattenPart, type Part } from '../../core/sync/planner-parts.ts'
import { latestStamp, merge } from '../../core/sync/state.ts'
import { entryText, newEntry, readEntry } from './entry.ts'
import { bodyOfTexts, textsOfRecord } from './new-records.ts'
import { bodyOfText } from './records.ts'

const BOOK = 'AAAAAAAA-0000-4000-8000-000000000001'
const DAY = `d/${BOOK}/2026-03-02`
/**
 * Stamps are compared as text, so equal width keeps them in order: `first` < `second` < `third`,
 * which differ in their last digit alone.
 */
const [first, second, third] = ['1', '2', '3'].map((digit) => digit.padStart(32, '0'))
const task = (fields: string) => `{"tasks":{"${BOOK}":{"a":"${second}","f":{${fields}}}}}`

/**
 * States are written as JSON text because an object literal could not hold them: `__proto__` there
 * would set the prototype instead of a key, and 1e999, which parses to Infinity, would be
 * stringified as null.
 */
const records: [name: string, key: string, state: string][] = [
  ['a day in two scripts', DAY, `{"f":{"comment":["비 \\"rain\\" 🌧 \\u0000","${first}"]},"c":{}}`],
  [
    'a later version’s members',
    DAY,
    `{"f":{},"c":${task(`"text":["가","${second}"],"x:new":[{"가":[1]},"${third}"]`)}}`,
  ],
  [
    'names that a record inherits, or sets',
    `e/${BOOK}/pads`,
    `{"f":{},"c":{"i":{"constructor":{"a":"${first}","f":{"__proto__":["a","${first}"],"toString":["b","${first}"]}}}}}`,
  ],
  [
    'an item that came back, with a field of before',
    DAY,
    `{"c":{"tasks":{"${BOOK}":{"a":"${third}","d":"${second}","f":{"text":["b","${third}"],"mark":[1,"${first}"]}}}}}`,
  ],
  ['a week', `w/${BOOK}/2026-03-02`, `{"f":{"goal":["목표","${first}"],"stars":[1e999,"${first}"]},"c":{"none":{}}}`],
]

test.each(records)('%s is read and stored as the window would', (_, key, state) => {
  const text = `{"v":1,"k":"${key}","s":${state}}`
  const pk = parseKey(key) as PartKey
  // The window's own way: parse the whole body, merge it, build the part from that. Everything
  // below is measured against it.
  const expected = merge(bodyOfText(text).s)
  const part = materialize(pk, expected)
  // The clone stands for the message between worker and window, so what `textsOfRecord` gives has
  // to survive being copied.
  const { s, made } = bodyOfTexts(structuredClone(textsOfRecord(text)!))
  const flat = flattenPart(pk, made!.part)

  const entry = Object.assign(newEntry(key, pk), { state: s, pend: [null, flat] })
  // Stored before any comparison, since `toEqual` would read the state and the flat value and the
  // check for unread texts would then prove nothing.
  const stored = entryText(entry)
  // Nobody has looked into them, and the browser keeps them in half the memory.
  expect([unreadText(s), unreadText(flat)]).not.toContain(undefined)
  expect(stored).toMatch(/^[\0-\x7f]*$/)
  const again = newEntry(key, pk)
  readEntry(again, stored)

  const wanted = { state: expected, flat: flattenPart(pk, part as Part), latest: latestStamp(expected) }
  // Both ways are compared: what comes back from storage, and what was handed over directly.
  expect({ state: again.state, flat: again.pend![1], latest: made!.latest }).toEqual(wanted)
  expect({ state: s, flat, latest: made!.latest }).toEqual(wanted)
  expect(made!.part).toEqual(part)
})

// Each must give null and not throw. `{` ends in the catch, version 2 differs from `bodyVersion`,
// `x` leaves no part to show, and a `b/` key is neither day, week nor ext.
test.each([
  ['no JSON', '{'],
  ['no state', `{"v":1,"k":"${DAY}","s":[]}`],
  ['a later form', `{"v":2,"k":"${DAY}","s":{"f":{}}}`],
  ['a deleted record', `{"v":1,"k":"${DAY}","s":{"x":"${first}"}}`],
  ['a planner’s own record', `{"v":1,"k":"b/${BOOK}","s":{"f":{"name":["a","${first}"]}}}`],
  ['a page without words', `{"v":1,"k":"${DAY}","s":{"f":{"comment":["","${first}"]}}}`],
])('%s is left to the window', (_, text) => expect(textsOfRecord(text)).toBeNull())
