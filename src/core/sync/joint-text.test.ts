/*
 * Runs `joinTexts` over a table of small edits, each pairing the successive versions of a text on
 * this device with a text from elsewhere. Every row becomes one test, which checks the joined text
 * and then joins that result once more. The rows share no state, so their order does not matter.
 */
import { expect, test } from 'vitest'
import { joinTexts } from './joint-text.ts'

/**
 * Gives one version per keystroke, beginning with the untouched text: `typed('', 'rain')` yields
 * '', 'r', 'ra', 'rai', 'rain'. That first entry matters, since `joinTexts` reads it as what stood
 * before the writing.
 */
const typed = (before: string, words: string) =>
  Array.from({ length: words.length + 1 }, (_, count) => before + words.slice(0, count))

/**
 * Versions run from oldest to newest. A half-arrived line is recognised through them: `ra` is an
 * earlier form of `rain`, so it is replaced and not kept beside it.
 */
const cases: [name: string, versions: readonly string[], theirs: string, joined: string][] = [
  ['goes beneath the words of the other', typed('', 'rain'), 'sun all day', 'sun all day\nrain'],
  [
    'takes the place of what has arrived of it',
    typed('', 'rain'),
    'sun all day\nra\nand wind',
    'sun all day\nrain\nand wind',
  ],
  ['is not doubled', typed('', 'rain'), 'sun\nrain', 'sun\nrain'],
  ['is not doubled where the other went on in the same line', typed('', 'rain'), 'rain and sun', 'rain and sun'],
  ['does not double the line in which both write', typed('Monday', ' rain'), 'Monday sun', 'Monday sun\nrain'],
  ['stays in its line while the other writes in another', typed('one\ntwo', ' b'), 'one a\ntwo', 'one a\ntwo b'],
  ['stands alone once the other has deleted theirs', typed('', 'rain'), '', 'rain'],
  ['goes where it was deleted again', [...typed('', 'rain'), ''], 'sun\nrain\nwind', 'sun\nwind'],
  ['goes letter by letter', [...typed('', 'rainy'), 'rain'], 'sun\nrainy', 'sun\nrain'],
  ['gives way where it only took words out and they are back', ['rain', 'rai', 'ra'], 'rain', 'rain'],
  ['is no part of a longer word', typed('', '비'), '나비', '나비\n비'],
  [
    'stays whole where it ends like a line that was taken out next',
    [...typed('', 'buy bread').map((words) => `${words}\nget bread`), 'buy bread'],
    'noon\nbuy\nget bread',
    'noon\nbuy bread',
  ],
  [
    'goes on in each of its lines, also where the other wrote between them',
    [...typed('', 'rain'), ...typed('', 'wind').map((words) => `${words}\nrain`)],
    'win\nsun\nrai',
    'wind\nsun\nrain',
  ],
  [
    'leaves a line alone that another one began like',
    [...typed('', 'rain'), ...typed('rain\n', 'rain and wind')],
    'rain\nsun\nrain a',
    'rain\nsun\nrain and wind',
  ],
  ['keeps its corrections apart', ['a wrlod', 'a world'], 'a wrlod here', 'a wrlod here\nworld'],
]
for (const [name, versions, theirs, joined] of cases)
  test(`what is written here ${name}`, () => {
    expect(joinTexts(versions, theirs)).toBe(joined)
    // Joining again must change nothing, or words would pile up each time the joined text came
    // back.
    expect(joinTexts(versions, joined)).toBe(joined)
  })
