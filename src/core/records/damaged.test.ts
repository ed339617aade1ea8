/*
 * Damages the text of a planner and of a library at random and puts each result through parse,
 * write, parse and write. `plannerText` and `libraryText` supply sound files, `damage` swaps or
 * removes tokens in them, and `check` runs the rounds. All draws come from one generator, so the
 * library's rounds depend on how many the planner's took.
 */
import { expect, test } from 'vitest'
import { canonicalJson } from '../base/json.ts'
import { emptyDay } from './day.ts'
import { libraryToText, parseLibraryText } from './library.ts'
import { bookToText, emptyPlannerData, encodePlannerData, parseBookText } from './planner.ts'
import { DecodeError } from './reading.ts'

const ID = '0F8FAD5B-D9CB-469F-A165-70867728950E'
const time = '2026-03-09T15:00:00Z'

function plannerText(): string {
  const data = emptyPlannerData()
  for (const day of ['2026-03-01', '2026-03-02']) {
    data.days[day] = {
      ...emptyDay(),
      tasks: [{ id: ID, text: '비 ☔', mark: 2, cat: 3, row: 0, carriedFrom: ID, pr: -1, cx: true, dt: 'x', rm: '' }],
      notes: [{ id: ID, kind: 'meal', start: 4, end: 2, text: '', mk: 'walk' }],
      ddays: [
        { id: ID, title: '시험', date: time, source: ID, rep: { freq: 'weekly', on: [1], start: day }, wd: true },
      ],
      theme: 4,
    }
  }
  data.weeks['2026-02-23'] = { goal: '걷기', review: '', stars: 3 }
  data.prefs.ddays = [{ id: ID, title: '', date: time, rep: null, att: true }]
  data.ext = { 'pad-2026-03': { [ID]: { text: 'x', loc: { at: 'pin' } } }, 'pens-retired': { 10: { name: 'a' } } }
  return bookToText(data)
}

const libraryText = libraryToText({
  books: [{ id: ID, name: '삶', start: time, end: time, created: time, cover: 3, isSample: true, sampleKind: 'diary' }],
  activeID: ID,
  sampleSeeded: false,
})

/** Pieces of JSON that stand where something else belongs. */
const odd = [
  'null',
  '1e999',
  '-0',
  '1e308',
  '0.5',
  '"\\ud83d"',
  '"__proto__"',
  '{"__proto__":{"a":1}}',
  '[[]]',
  '{}',
  '-1',
  'true',
  '""',
]
const oddNames = ['"__proto__"', '"constructor"', '"10"', '"9"', '""', '"toString"', '"days"']

test('a damaged file either fails or gives data that can be written and read again', () => {
  const seed = Date.now() % 1e9
  let state = seed + 1
  // Gives a whole number from 0 to `count - 1`. `Math.imul` keeps the low 32 bits exact where a
  // plain product could outgrow a double, and `>>> 0` makes the state non-negative again.
  const random = (count: number) => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0
    return Math.floor((state / 2 ** 32) * count)
  }
  const damage = (text: string): string => {
    // Splits the JSON into whole strings with their escapes, single punctuation marks, and runs
    // such as numbers or `true`. `{"a":1}` gives five tokens.
    const tokens = text.match(/"(?:[^"\\]|\\.)*"|[[\]{},:]|[^"[\]{},:]+/g)!
    for (let hits = 1 + random(3); hits > 0; hits--) {
      const at = random(tokens.length)
      const isName = tokens[at + 1] === ':'
      // One hit in eight cuts out one to four tokens, which mostly breaks the syntax. Otherwise a
      // name gets an odd name and a value an odd value; a hit on punctuation changes nothing.
      if (random(8) === 0) tokens.splice(at, 1 + random(4))
      else if (isName) tokens[at] = oddNames[random(oddNames.length)]!
      else if (!/^[[\]{},:]$/.test(tokens[at]!)) tokens[at] = odd[random(odd.length)]!
    }
    return tokens.join('')
  }
  let read = 0
  const check = <T>(file: string, parse: (text: string) => T, write: (data: T) => string) => {
    for (let round = 0; round < 1500; round++) {
      const text = damage(file)
      const where = `seed ${seed}, round ${round}: ${text}`
      let data: T
      try {
        data = parse(text)
      } catch (error) {
        // Broken syntax has to surface as a `DecodeError` too; a bare `SyntaxError` or `TypeError`
        // fails the test.
        expect(error, where).toBeInstanceOf(DecodeError)
        continue
      }
      read++
      const written = write(data)
      // The text may differ from the damaged one, but once written it must read back and come out
      // the same.
      expect(write(parse(written)), where).toBe(written)
    }
  }
  check(plannerText(), parseBookText, (data) => {
    const text = bookToText(data)
    expect(text).toBe(canonicalJson(encodePlannerData(data)))
    return text
  })
  check(libraryText, parseLibraryText, libraryToText)
  // Of 3000 rounds more than 500 must parse, or the check above would have had too little to work
  // on.
  expect(read).toBeGreaterThan(500)
  expect(Object.hasOwn(Object.prototype, 'a')).toBe(false)
})
