/*
 * Writes texts as logs, brings them together and compares what is read with plain strings. Most
 * cases go one way: edited turns a new text into a writer's log, the logs of two sides go into one
 * record, joined adds the repairs, and textOf reads the outcome. With that record joined needs the
 * version and text that the sides had before they met, since these tell it what was new to whom.
 * The table at the top and the two fields further down go through merge-texts instead, with bare
 * texts.
 */
import { expect, test } from 'vitest'
import { mulberry32 } from '../base/random.ts'
import { edited } from './edit.ts'
import { joined } from './join.ts'
import { emptied, type Logs, readLog, readVersion, textOf, versionOf } from './logs.ts'
import { apartFrom, handedOver, mergeTexts } from './merge-texts.ts'

const merges: [name: string, ours: string, base: string, theirs: string, merged: string][] = [
  ['two lines that were begun at one place', 'rain', '', 'sun', 'rain\nsun'],
  ['them also while one is between two words', 'rain ', '', 'sun', 'rain \nsun'],
  ['what two begin in one row further down', 'a\n\n\nrain', 'a', 'a\n\n\nsun', 'a\n\n\nrain\nsun'],
  ['rows that two begin further down', '\n\nrain', '', '\n\n\n\nsun', '\n\nrain\n\nsun'],
  ['words at two ends of a line', 'a big tree', 'a tree', 'a tree falls', 'a big tree falls'],
  ['a line that one took out and one that the other wrote', 'two', 'one\ntwo', 'one\ntwo\nthree', 'two\nthree'],
  ['a line that both took out', 'two', 'one\ntwo', 'two', 'two'],
  ['a word that one corrected while the other took out its line', 'two', 'wrlod\ntwo', 'world\ntwo', 'world\ntwo'],
  ['one of three like lines', 'an\nas', 'an\nan\nas', 'an\nan\nas!', 'an\nas!'],
  ['two other words in the place of one', 'mine', 'before', 'theirs', 'mine\ntheirs'],
  ['syllables', '비가 온다', '비가', '비가\n바람도', '비가 온다\n바람도'],
  ['letters beyond the first plane, and what would pass for a sign', '🎈a', 'a', 'a\b\uffff', '🎈a\ufffd\ufffd'],
]
for (const [name, ours, base, theirs, merged] of merges)
  test(`joins ${name}`, () => expect(mergeTexts(ours, base, theirs)).toBe(merged))

/** Of two forms of one log the emptied one is the higher. */
const unionOf = (one: Logs, other: Logs): Logs => {
  const all = { ...one }
  for (const writer in other)
    if (!all[writer] || JSON.stringify(other[writer]) > JSON.stringify(all[writer])) all[writer] = other[writer]!
  return all
}

/**
 * Version and text come from the same logs, so the text has as many letters as the version shows,
 * which readAs needs to lay one over the other.
 */
const shownBy = (logs: Logs) => ({ version: versionOf(logs), text: textOf(logs) })

test('whoever knows the same logs reads the same, in whatever order they came; what was taken out is in none of them', () => {
  // Another seed on every run. It is in the failure messages, so a failing run can be repeated by
  // setting it here.
  const seed = Date.now() % 1e9
  const random = mulberry32(seed)
  const below = (count: number) => Math.floor(random() * count)
  for (let round = 0; round < 60; round++) {
    const first: Logs = { 0: [['one two\nthree', '', 0, 1]] }
    const people = ['a', 'b', 'c'].map((writer) => {
      let logs = first
      for (let edits = 1 + below(12); edits > 0; edits--) {
        const text = textOf(logs)
        // The place may be the very end of the text. An empty string makes a pure removal, or no
        // change at all if nothing is cut either.
        const [from, words] = [below(text.length + 1), ['', 'q', ' ', '\n', '가', 'x y'][below(6)]!]
        const next = text.slice(0, from) + words + text.slice(from + below(5))
        logs = emptied(edited(logs, versionOf(logs), text, next, writer))
        expect(textOf(logs), `seed ${seed}`).toBe(next)
        // No starting text and no writer's name has a 'q', so one found here would be a letter
        // that was taken out and yet kept.
        if (!next.includes('q')) expect(JSON.stringify(logs)).not.toContain('q')
      }
      return { logs, version: versionOf(logs), text: textOf(logs) }
    })
    // The first person is the starting value, so three people make two meetings, and the second
    // one already carries the repairs of the first.
    const join = (order: readonly number[]) =>
      order
        .map((at) => people[at]!)
        .reduce((one, other) => {
          const logs = emptied(joined(unionOf(one.logs, other.logs), one, other))
          return { logs, version: versionOf(logs), text: textOf(logs) }
        })
    // Each order may find other words to keep apart. Once those have met, too, all is the same.
    const [one, other] = [join([0, 1, 2]), join([2, 0, 1])]
    const both = unionOf(one.logs, other.logs)
    expect(textOf(joined(both, one, other)), `seed ${seed}, round ${round}`).toBe(textOf(joined(both, other, one)))
  }
})

test('words that were set apart are so again when one takes out a line in which the other goes on', () => {
  const write = (logs: Logs, text: string, writer: string) => edited(logs, versionOf(logs), textOf(logs), text, writer)
  const meet = (one: Logs, other: Logs) => joined({ ...one, ...other }, shownBy(one), shownBy(other))
  // Neither word had anything before it in its own text. That counts as the start of a line, so
  // they are parted by a line break and not by a blank.
  let logs = meet(write({}, 'rain', 'a'), write({}, 'sun', 'b'))
  expect(textOf(logs)).toBe('rain\nsun')
  const hail = write(logs, 'rain\nhail\nsun', '1')
  expect(textOf(write(hail, 'rain\nhail\n', '2'))).toBe('rain\nhail\n')
  for (const writer of ['c', 'd', 'e']) {
    const [line] = textOf(logs).split('\n')
    // The second writer takes the separator out along with the line, so its name is used up.
    // separatorAt then puts one more '^' in front of it, and the words are parted anew in every
    // round.
    logs = meet(write(logs, `${line} ${writer}\nsun`, writer), write(logs, 'sun', `${writer}${writer}`))
    expect(textOf(logs)).toBe(` ${writer}\nsun`)
  }
  // Whoever wants them as one word has it so.
  expect(textOf(meet(write(logs, ' esun', 'f'), write(logs, ' e\nsun!', 'ff')))).toBe(' esun!')
})

test('a line that comes between two that were set apart brings its own break, and they stay apart without it', () => {
  const write = (logs: Logs, text: string, writer: string) => edited(logs, versionOf(logs), textOf(logs), text, writer)
  const meet = (one: Logs, other: Logs) => joined({ ...one, ...other }, shownBy(one), shownBy(other))
  const sun = write({}, 'sun', 'b')
  const between = write(sun, 'hail\nsun', 'c')
  const apart = meet(write({}, 'fog', 'a'), sun)
  expect(textOf(apart)).toBe('fog\nsun')
  // Neither side covers the other: one lacks c, the other lacks a. Hail's own break comes to lie
  // beside the old separator, which is then needless, while hail gets a new one towards fog.
  for (const logs of [meet(apart, between), meet(between, apart)]) {
    expect(textOf(logs)).toBe('fog\nhail\nsun')
    // One takes the line out, while another goes on below.
    const [gone, more] = [write(logs, 'fog\nsun', 'd'), write(logs, 'fog\nhail\nsun!', 'e')]
    expect(textOf(meet(gone, more))).toBe('fog\nsun!')
  }
})

const corrections: [first: string, one: string, other: string, merged: string][] = [
  ['give 0.5 ml', 'give 0.75 ml', 'give 0.25 ml', 'give 0.75 0.25 ml'],
  ['UK 00482, ok', 'UK 00492, ok', 'UK 00483, ok', 'UK 00492, 00483, ok'],
  ['명태전을 2시까지 굽는다', '명태전을 3시까지 굽는다', '명태전을 2시까지 굽는다.', '명태전을 3시까지 굽는다.'],
]
// Both 0.75 and 0.25 come from 0.5 by one more digit, so the bare letters of both could read
// 0.725. In the last row one side changes the number and the other adds a full stop, so a single
// number stays.
for (const [first, one, other, merged] of corrections)
  test(`of "${first}" that two correct unseen no number is left that nobody wrote: ${merged}`, () => {
    const logs: Logs = { 0: [[first, '', 0, 1]] }
    // As it is typed: letters go out at the end of what differs, and come in there.
    const type = (text: string, writer: string) => {
      let same = 0
      // Relies on the two texts being different: past both ends undefined equals undefined, and
      // the loop would not stop.
      while (text[same] === first[same]) same++
      let end = 0
      // The limit keeps the like end from reaching into the like beginning. From "give 0.5 ml" to
      // "give 0.75 ml", same is 7 and end is 4, so the steps are the first text unchanged and then
      // the one with the 7.
      while (end < Math.min(text.length, first.length) - same && text.at(-1 - end) === first.at(-1 - end)) end++
      const rest = first.slice(first.length - end)
      const steps = Array.from({ length: text.length - end - same + 1 }, (_, at) => text.slice(0, same + at) + rest)
      return steps.reduce((all, step) => edited(all, versionOf(all), textOf(all), step, writer, true), logs)
    }
    const [mine, theirs] = [type(one, 'a'), type(other, 'b')]
    expect([textOf(mine), textOf(theirs)]).toEqual([one, other])
    expect(textOf(joined({ ...mine, ...theirs }, shownBy(mine), shownBy(theirs)))).toBe(merged)
  })

test('a line goes with the break that was written with it, and not with that of the line below', () => {
  const write = (logs: Logs, text: string, writer: string) => edited(logs, versionOf(logs), textOf(logs), text, writer)
  const logs = write({}, 'one\ntwo', 'a')
  // Taking out "two" with the break behind it would read the same here, but the break before it
  // would then meet the one that d writes, and leave an empty line.
  const gone = write(write(logs, 'one\ntwo\nthree', 'e'), 'one\nthree', 'c')
  const more = write(logs, 'one\ntwo\nnew ', 'd')
  expect(textOf(joined({ ...gone, ...more }, shownBy(gone), shownBy(more)))).toBe('one\nnew \nthree')
})

test('two fields that hand over their own texts again and again leave the words whole that are written onto one', () => {
  const fields = ['Trip 2026', 'Trip 2026으'].map(apartFrom)
  const typed = [
    ['으', '으ㄹ', '으로', '으로 ', '으로 ㅂ', '으로 벼', '으로 변', '으로 변ㄱ', '으로 변겨', '으로 변경'],
    [
      '으k',
      '으ki',
      '으kit',
      '으kitc',
      '으kitch',
      '으kitche',
      '으kitchen',
      '으kitchen ',
      '으kitchen n',
      '으kitchen now',
    ],
  ]
  let stored = 'Trip 2026'
  for (const at of typed[0]!.keys())
    for (const [who, texts] of typed.entries()) {
      // The field hands over its own text, which lacks what the other wrote, so that must come in
      // from stored. Both lists need the same length, or "undefined" would be typed.
      fields[who] = handedOver(fields[who]!, stored, `Trip 2026${texts[at]}`)
      stored = fields[who].stored.text
    }
  expect(stored).toBe('Trip 2026으로 변경 kitchen now')
})

test('whoever goes on behind a word that the other is still writing leaves it whole', () => {
  const write = (logs: Logs, text: string, writer: string) => edited(logs, versionOf(logs), textOf(logs), text, writer)
  const half = write({}, 'gu', 'b')
  const [one, other] = [write(half, 'gust', 'b'), write(half, 'gusun', 'a')]
  // The other side knows b's log only as far as "gu", so the longer one has to replace it. By name
  // a would come before b, but letters with which a writer went on in one run are sorted first.
  expect(textOf(joined({ ...other, b: one.b! }, shownBy(one), shownBy(other)))).toBe('gust sun')
})

// One name sorts before b and one behind it, as the order of letters at one place may fall back on
// the names.
test.each(['a', 'c'])('a phrase stays in one piece when somebody goes on behind its first words (%s)', (other) => {
  const type = (logs: Logs, texts: readonly string[], writer: string) =>
    texts.reduce((all, text) => edited(all, versionOf(all), textOf(all), text, writer), logs)
  // Each syllable grows in its place, and a letter was mistyped.
  for (const [begun, rest] of [
    [
      ['ㅇ', '우', '우ㅇ', '우유'],
      ['우유 ', '우유 ㄷ', '우유 두', '우유 둘'],
    ],
    [
      ['tea', 'tear', 'tea'],
      ['tea ', 'tea now'],
    ],
  ] as const) {
    const half = type({}, begun, 'b')
    const [one, next] = [type(half, rest, 'b'), type(half, [`${begun.at(-1)} `, `${begun.at(-1)} rain`], other)]
    const all = { ...next, b: one.b! }
    expect(textOf(joined(all, shownBy(one), shownBy(next)))).toBe(`${rest.at(-1)} rain`)
  }
})

test('what is no log is left out, and one that names letters which are not there harms nobody', () => {
  // The steps of the last log are each within the limit, but together they make 2 ** 20 + 1 ticks,
  // one too many.
  const strange = [
    null,
    'log',
    [['a']],
    [['a', 'constructor', 0, 1]],
    [['a', '', -1, 1]],
    [['a', '', 0, 2]],
    [[1e9, '', 0]],
    [[1.5, '', 0]],
    [
      [2 ** 19, '', 0],
      [2 ** 19, '', 0],
      [1, '', 0],
    ],
  ]
  expect(strange.map(readLog)).toEqual(strange.map(() => null))
  expect([{ constructor: 1 }, { a: -1 }, []].map(readVersion)).toEqual([null, null, null])
  const logs: Logs = {
    0: [['mine', '', 0, 1]],
    // Behind itself, before a letter that never comes, and taking out what nobody wrote.
    a: [
      ['x', 'a', 1, 1],
      ['\b\b', '', 0, 1],
      ['y', 'b', 7, 0],
      [90, '0', 3],
      [5, 'c', 0],
    ],
  }
  // The x hangs on itself and the y on a letter that is not there, so neither is reached from the
  // beginning of the text. Both '\b' find nothing to take back. The 90 letters from tick 3 on end
  // with the log, which takes out "ne".
  expect(textOf(logs)).toBe('mi')
  expect(textOf(edited(logs, versionOf(logs), 'mi', 'mild', 'd'))).toBe('mild')
})
