/*
 * Checks the file form of planners from both sides: text written from records must equal canonical
 * JSON and read back equal, while damaged or odd text must either fail with the path of the bad
 * field or come out with usual values. Most planner tests start from `emptyPlannerData` and go
 * through `parseBookText` or `bookToText`. The rest cover the library file, the removal and size
 * limit of extension namespaces, and listing pads between direct edits of one unfinished planner.
 */
import { expect, test } from 'vitest'
import { canonicalJson } from '../base/json.ts'
import { produce } from '../base/produce.ts'
import { emptyDay } from './day.ts'
import { listPads } from '../pads/records.ts'
import { extPatch, extRemove, extSet, namespaceFits } from './ext-bag.ts'
import { libraryToText, parseLibraryText } from './library.ts'
import { bookToText, emptyPlannerData, encodePlannerData, isUntouchedPlanner, parseBookText } from './planner.ts'
import { DecodeError } from './reading.ts'
import type { PlannerData } from './types.ts'

/**
 * In upper case because `tidyId` turns UUIDs into upper case on reading; a lower-case one would
 * not read back equal.
 */
const ID = '0F8FAD5B-D9CB-469F-A165-70867728950E'

function fullPlanner(): PlannerData {
  const data = emptyPlannerData()
  const day = emptyDay()
  // The text ends in half a surrogate pair. JSON.stringify writes that as an escape, so it
  // survives the round trip.
  day.tasks.push({
    id: ID,
    text: '비 "오는" 날 ☔\ud83c',
    mark: 2,
    cat: 3,
    row: 0,
    pr: -1,
    cx: false,
    dt: '',
    fit: 'auto',
  })
  // Cell 5 begins 50 minutes after 06:00, at 06:50.
  day.slots[5] = 3
  day.notes.push({ id: ID, kind: 'meal', start: 4, end: 2, text: '', mk: 'walk' })
  day.ddays.push({ id: ID, title: '시험', date: '2026-03-09T15:00:00Z', rep: null, att: true })
  day.theme = 4
  data.days['2026-03-01'] = day
  // Added after a later date, so the writer has to sort the days; being in another month, it also
  // gets a month text of its own.
  data.days['2026-02-28'] = emptyDay()
  data.weeks['2026-02-23'] = { goal: '걷기', review: '', stars: 3 }
  data.prefs.lastKind = 'monthly'
  data.prefs.mottoText = '천천히'
  extSet(data, 'pad-2026-03', ID, { text: 'x', loc: { on: 'page', at: 'd:2026-03-01' }, z: 7 })
  extSet(data, 'pens-retired', '10', { name: 'a' })
  extSet(data, 'pens-retired', '9', { name: 'b' })
  return data
}

test('a planner is written as canonical JSON and reads back the same', () => {
  const data = fullPlanner()
  const text = bookToText(data)
  expect(text).toBe(canonicalJson(encodePlannerData(data)))
  // Keys are sorted as text, "10" before "9", although a JavaScript object lists such keys by
  // number.
  expect(text).toContain('"pens-retired":{"10":{"name":"a"},"9":{"name":"b"}}')
  // `parseFile` drops one leading byte order mark, which JSON.parse would refuse.
  const read = parseBookText('\ufeff' + text)
  expect(read).toEqual(data)
  expect(bookToText(read)).toBe(text)
  // Only March changes here, so the text kept for February is joined with a new one; the result
  // must not differ from writing everything afresh.
  const edited = produce(data, (draft) => (draft.days['2026-03-01']!.comment = 'new'))
  expect(bookToText(edited)).toBe(canonicalJson(encodePlannerData(edited)))
})

/**
 * 1e999 parses to Infinity, which is no whole number. The 300 nested records pass the limit of
 * 200, and the path stops at the record's id because `readFree` adds no steps.
 */
const damaged: [text: string, message: string][] = [
  ['{"days"', 'file: not JSON'],
  ['[]', 'file: not a record'],
  ['{"days":{"2026-03-01":{"tasks":[{"id":"a"},{"id":"b"},{}]}}}', 'days.2026-03-01.tasks[2].id: missing'],
  ['{"days":{"2026-03-01":{"slots":[-1,1e999]}}}', 'days.2026-03-01.slots[1]: not a whole number'],
  ['{"days":{"2026-03-01":{"comment":null}}}', 'days.2026-03-01.comment: not a text'],
  ['{"days":{},"prefs":{"ddays":[{"id":"a","date":5}]}}', 'prefs.ddays[0].date: not a date'],
  ['{"weeks":[]}', 'weeks: not a record'],
  [`{"ext":{"a":{"b":${'{"c":'.repeat(300)}1${'}'.repeat(300)}}}}`, 'ext.a.b: nested too deeply'],
]
for (const [text, message] of damaged)
  test(`a damaged file says "${message}"`, () => {
    // A text given to `toThrow` need only occur in the message, so the parser's own words after
    // "not JSON" don't matter.
    expect(() => parseBookText(text)).toThrow(DecodeError)
    expect(() => parseBookText(text)).toThrow(message)
  })

test('what is missing or odd in a file gets its usual value', () => {
  const data = parseBookText(
    `{"__proto__":{"a":1},"days":{"2026-03-01":{"tasks":[{"id":"${ID.toLowerCase()}","mark":9,"cat":"x","new":1}],"memos":["a","b","c","d"]}},` +
      `"prefs":{"lastKind":"home","categories":[{"id":-1},{"id":40,"hex":"#a0b0c0"},{"id":41,"hex":"red"}]},` +
      `"ext":{"__proto__":{"x":{}},"empty":{},"ok":{"r":{"n":1e999,"__proto__":{"evil":1}},"s":5}}}`,
  )
  const day = data.days['2026-03-01']!
  expect(day).toEqual({ ...emptyDay(), tasks: [{ id: ID, text: '', mark: 0 }], memos: ['a', 'b', 'c', 'd'] })
  expect(data.prefs).toMatchObject({ lastKind: 'monthly', ddaysPerDay: false, defaultTheme: 0 })
  expect(data.prefs.categories.map((pen) => pen.hex)).toEqual(['A0B0C0', 'CFCFD4'])
  expect(data.ext).toEqual({ ok: { r: { n: null } } })
  expect(Object.hasOwn(data.ext.ok!.r!, '__proto__')).toBe(false)
  // A missing flag reads as false, whereas a new planner starts with `ddaysPerDay` true; the
  // missing pens become the default ones.
  expect(parseBookText('{}')).toEqual({
    ...emptyPlannerData(),
    prefs: { ...emptyPlannerData().prefs, ddaysPerDay: false },
  })
})

test('the library reads back the same, and fails where an entry has no start', () => {
  const text = `{"books":[{"cover":2,"created":"2026-01-01T00:00:00Z","id":"${ID}","isSample":true,"name":"삶","start":"2026-01-01T15:00:00Z"}],"sampleSeeded":true}`
  expect(libraryToText(parseLibraryText(text))).toBe(text)
  expect(() => parseLibraryText('{"books":[{"id":"a"}]}')).toThrow('books[0].start: missing')
})

test('a namespace goes with its last record, but stays when many went at once', () => {
  const pads = (count: number) =>
    produce(emptyPlannerData() as PlannerData, (draft) => {
      for (let i = 0; i < count; i++) extSet(draft, 'pad-2026-03', `p${i}`, { text: 'x' })
    })
  const cleared = (data: PlannerData) =>
    produce(data, (draft) => {
      for (const id of Object.keys(data.ext['pad-2026-03']!)) extRemove(draft, 'pad-2026-03', id)
    }).ext
  expect(cleared(pads(19))).toEqual({})
  expect(cleared(pads(20))).toEqual({ 'pad-2026-03': { keep: { k: 'keep' } } })
})

test('a month is full once its canonical text is longer than allowed', () => {
  const data = emptyPlannerData()
  const empty = canonicalJson({ a: { text: '' } }).length
  // "가" takes three bytes in UTF-8. The frame takes 17, leaving 716,783: 238,927 such letters
  // (`repeat` drops the fraction) and two "x" make exactly 716,800.
  extSet(data, 'pad-2026-03', 'a', { text: '가'.repeat((716_800 - empty) / 3) + 'x'.repeat((716_800 - empty) % 3) })
  expect(namespaceFits(data, 'pad-2026-03')).toBe(true)
  // New objects all the way down, as texts are kept with the records they were written from.
  data.ext = { 'pad-2026-03': { a: { text: `${data.ext['pad-2026-03']!.a!.text as string}y` } } }
  expect(namespaceFits(data, 'pad-2026-03')).toBe(false)
})

test('a planner is untouched until something is written or chosen', () => {
  expect(isUntouchedPlanner(emptyPlannerData())).toBe(true)
  expect(isUntouchedPlanner(fullPlanner())).toBe(false)
})

test('a planner that is still being built reads as it was last written', () => {
  const data = emptyPlannerData()
  // Edits `data` directly, outside `produce`, so each listing must show the latest edit and not an
  // answer kept from the one before.
  const add = (id: string) => extSet(data, 'pad-2026-03', id, { text: 'x' })
  add('a')
  expect(listPads(data).map(({ id }) => id)).toEqual(['a'])
  add('b')
  extPatch(data, 'pad-2026-03', 'a', { text: 'y' })
  expect(listPads(data).map(({ item }) => item.text)).toEqual(['y', 'x'])
  extRemove(data, 'pad-2026-03', 'a')
  expect(listPads(data).map(({ id }) => id)).toEqual(['b'])
})
