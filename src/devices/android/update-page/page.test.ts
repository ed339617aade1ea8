/*
 * Runs the update page's script outside its page and checks what it makes of a web view, what mail
 * it writes and which syntax it uses. The filled-in script text is evaluated once as a function
 * body that hands back two of its functions, and the tests call these directly. The language is
 * global state, so it is put back after each test.
 */
import { afterEach, expect, test } from 'vitest'
import { bugReportMailUrl } from '../../../core/settings/bug-mail.ts'
import { currentLanguage, setLanguage } from '../../../core/texts/translate.ts'
import { updateScript } from './page.ts'

const { qmWebViewFacts, qmMailUrl } = new Function(`${updateScript()}; return { qmWebViewFacts, qmMailUrl }`)()
const agent = (system: string, chrome: string) => `Mozilla/5.0 (Linux; ${system}) Chrome/${chrome} Mobile Safari/537.36`

const before = currentLanguage()
afterEach(() => setLanguage(before))

/**
 * The facts are matched as a subset: each case names just the fields that it is about.
 */
const cases: [name: string, userAgent: string, search: string, facts: object][] = [
  [
    'an old one on Android 9 is Chrome',
    agent('Android 9; AB-100 Build/X1; wv', '119.0.6045.163'),
    '',
    { kind: 'old', chrome: '119.0.6045.163', major: 119, android: 9, model: 'AB-100', primary: 'chrome' },
  ],
  [
    'a new one has failed to load',
    agent('Android 10; K', '120.0'),
    '',
    { kind: 'failed', model: '', primary: 'webview' },
  ],
  ['an unreadable one counts as old', 'Browser', '', { kind: 'old', major: 0, android: 0, primary: 'webview' }],
  ['a model with strange signs is left out', agent('Android 13; <b>x', '99'), '', { model: '' }],
  [
    'the address wins over the user agent',
    agent('Android 9; A', '130.1'),
    '?case=failed&chrome=99&android=12',
    { kind: 'failed', chrome: '99', major: 99, android: 12 },
  ],
]
for (const [name, userAgent, search, facts] of cases)
  test(`of web views, ${name}`, () => expect(qmWebViewFacts(userAgent, search, 390, 'ko-KR')).toMatchObject(facts))

test.each(['ko', 'en'] as const)('its mail reads like the one of the settings, in %s', (language) => {
  setLanguage(language)
  const bodyOf = (mail: string) => mail.slice(mail.indexOf('&body='))
  // 800 is the short side and makes it a tablet. The user agent names no Chrome, so the WebView
  // part drops out of the body.
  const own = qmMailUrl(qmWebViewFacts('(Linux; Android 14; wv)', '', 800, language))
  // Compared from the body on, as the subjects may differ. This holds the script's copy of the
  // text to the program's own.
  expect(bodyOf(own)).toBe(bodyOf(bugReportMailUrl({ platform: 'android', osRelease: '14', touchScreen: 800 })))
})

test('its script has nothing that an old web view cannot read', () => {
  // Lines that are only a comment go first, since ordinary words such as "of" or "let" in them
  // would match.
  const code = updateScript().replace(/^\s*\/\/.*$/gm, '')
  // Besides keywords and arrows it looks for template strings, optional chaining, spreads, a comma
  // before a closing bracket and a catch without a name.
  expect(code).not.toMatch(/\b(let|const|class|of)\b|=>|`|\?\.|\?\?|\.\.\.|,\s*\)|catch \{/)
})
