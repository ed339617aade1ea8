/*
 * Tests the script that checks the texts and their English. It runs once on the project itself,
 * then on tiny projects written to a temporary folder, each with one fault or none. The last test
 * covers the reader that picks out the English a single module needs.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { expect, test } from 'vitest'
import { checkTexts, englishReader } from '../../../scripts/texts.mjs'

test('every text has its English', () => {
  const { errors } = checkTexts()
  // Thrown by hand so that the failure lists each error on a line of its own.
  if (errors.length) throw new Error(`\n${errors.join('\n')}`)
})

const english = (entries: object) => ({ 'src/core/texts/english/day.json': JSON.stringify(entries) })
/**
 * Each row gives the files by path and a pattern that the errors must match; null stands for no
 * errors at all. The first source begins with a line break, which is why its fault is expected at
 * `a.ts:2`.
 */
const faults: [name: string, files: Record<string, string>, error: RegExp | null][] = [
  [
    'a text without English',
    { 'src/core/day/a.ts': "\ntranslate('맑음')" },
    /a\.ts:2 .*src\/core\/texts\/english\/day\.json: "맑음": "",$/,
  ],
  ['a text of a choice', { 'src/paper/a.ts': "translate(late ? '밤' : '낮')", ...english({ 밤: 'Night' }) }, /"낮"/],
  ['a table that is looked up by name', { 'src/core/day/a.ts': "const names = { sun: '맑음' }" }, /"맑음"/],
  ['a text from nowhere', { 'src/paper/a.ts': 'translate(title)' }, /needs the text itself/],
  [
    'Korean written into the page',
    { 'src/paper/a.tsx': '<p>맑음</p>', ...english({ 맑음: 'Sunny' }) },
    /every language/,
  ],
  ['another name in braces', english({ '{n}일': '{m} days' }), /names in braces/],
  ['an unknown ending', english({ '{n}일': '{n|nth}' }), /unknown ending/],
  ['a lost blank', english({ ' (백업)': '(Backup)' }), /blanks/],
  ['a typewriter’s apostrophe', english({ 맑음: "It's sunny" }), /apostrophe/],
  ['a missing plural form', english({ '{n}일': { one: '{n} day' } }), /lacks a form/],
  [
    'a text in two files',
    { ...english({ 맑음: 'Sunny' }), 'src/core/texts/english/sky.json': '{"맑음":"Sunny"}' },
    /sky.*and so has .*day/,
  ],
  [
    'nothing in sound texts',
    {
      ...english({ '{n}일{josa}': { one: '{n} day', other: '{n} days' }, 'sky|보통': 'Fair' }),
      'src/core/day/a.ts': `
        translate('{n}일{josa}', { n, josa: josa(name, '은', '는') }); translateInContext('sky', '보통')
        textTable({ sun: ['{d}일 맑음', 'Sunny on the {d|ord}'] }) // 날씨`,
    },
    null,
  ],
]

/**
 * The work has to be synchronous: the folder is deleted as soon as it returns or throws, so a
 * promise would find its files gone.
 */
function inProject(files: Record<string, string>, work: (folder: string) => void): void {
  const folder = mkdtempSync(join(tmpdir(), 'texts-'))
  try {
    mkdirSync(join(folder, 'src'))
    for (const [file, text] of Object.entries(files)) {
      // Recursive also because the folder may exist already, as when two files share one.
      mkdirSync(dirname(join(folder, file)), { recursive: true })
      writeFileSync(join(folder, file), text)
    }
    work(folder)
  } finally {
    rmSync(folder, { recursive: true })
  }
}

for (const [name, files, error] of faults)
  test(`the check finds ${name}`, () =>
    inProject(files, (folder) => {
      const { errors } = checkTexts(folder)
      if (error) expect(errors.join('\n')).toMatch(error)
      else expect(errors).toEqual([])
    }))

test('a module of a window gets the English of its own texts, in each context and whatever the quotes', () =>
  inProject(english({ '맑음\n': 'Sunny\n', 'sky|보통': 'Fair', 보통: 'Normal', 흐림: 'Cloudy' }), (folder) => {
    // The doubled backslash puts the escape itself into the code, and the reader must turn it into
    // the line break of the key. '흐림' stands beside its own English and is therefore absent from
    // the result, while '보통' comes both with its context and without.
    const code = "const names = [`맑음\\n`, ['흐림', 'Cloudy']]; translateInContext('sky', \"보통\")"
    expect(englishReader(folder)('src/paper/a.ts', code)).toEqual({
      '맑음\n': 'Sunny\n',
      'sky|보통': 'Fair',
      보통: 'Normal',
    })
    // A module whose texts have no English yields null, not an empty object.
    expect(englishReader(folder)('src/paper/a.ts', "translate('안개')")).toBeNull()
  }))
