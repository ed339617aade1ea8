import { afterAll, expect, test } from 'vitest'
import { type PairedText, pairedTexts } from '../../../scripts/texts.mjs'
import { type Language, setLanguage } from '../../core/texts/translate.ts'
import { SettingsPaneRegistry } from './registry.ts'
import { TOUCH_PANE_ICONS } from './touch-panes.ts'

// A text that quotes a button or names a pane must call it what the person sees there.

afterAll(() => setLanguage('ko'))

/** Buttons of the system's own windows, and the name of a folder. */
const foreign = ['PDF로 저장', '허용', '알람 및 리마인더', 'Save as PDF', 'Allow', 'Alarms & reminders', 'deleted']

const texts = pairedTexts()

/** Without the dots of what opens more, and without what is filled in behind the name. */
const bare = (label: string): string => label.replace(/…$| · \{.*/, '')

/** The English of every label. Steps of the undo history have names too, but no button. */
const labels = new Map<string, string[]>()
for (const { file, korean, english } of texts)
  if (!file.startsWith('src/store/'))
    labels.set(bare(korean), [...(labels.get(bare(korean)) ?? []), ...english.map(bare)])

const korean = /‘([^’]+)’|\[([^\][]*[가-힣][^\][]*)\]|(?<![가-힣])'([^']+)'/g
const quotedIn = (text: string, quotes: RegExp): string[] =>
  [...text.matchAll(quotes)]
    .map((match) => bare(match.slice(1).find(Boolean)!))
    .filter((label) => !label.startsWith('{') && !foreign.includes(label))

/** One quote may name several in a row: "Move Up · Move Down". */
const partsOf = (label: string): string[] => [label, ...label.split(/ [·→] /)]

function wrongLabels(text: PairedText): string[] {
  const quoted = quotedIn(text.korean, korean)
  const meant = quoted.flatMap(partsOf).flatMap((label) => labels.get(label) ?? [])
  const isWrong = (known: (label: string) => boolean) => (label: string) =>
    !known(label) && !label.split(/ [·→] /).every(known)
  return [
    ...quoted.filter(isWrong((label) => labels.has(label))),
    ...text.english.flatMap((form) => quotedIn(form, /“([^”]+)”/g)).filter(isWrong((label) => meant.includes(label))),
  ]
}

test('a label quoted in a text is the one that its button has, in both languages', () =>
  expect(
    texts.flatMap((text) => wrongLabels(text).map((label) => `${text.file}: “${label}” in ${text.korean}`)),
  ).toEqual([]))

/** What stands in the settings of a form. */
function paneTitles(language: Language, touch: boolean): string[] {
  setLanguage(language)
  const panes = SettingsPaneRegistry.map(({ title, touch: row }) => (touch && row.title ? row.title() : title()))
  if (!touch) return panes
  return [
    ...panes,
    ...Object.values(TOUCH_PANE_ICONS).flatMap(({ title }) => title?.() ?? []),
    ...{ ko: ['도움말'], en: ['Help'] }[language],
  ]
}

const isTouchText = ({ file, id }: PairedText) => /touch|android|phone|tablet/i.test(`${file} ${id}`)
const paths = {
  ko: /(?<!Windows )설정 [→›] (?!앱 → Quillmoor)(.+)/g,
  en: /(?<!Windows )Settings [→›] (?!Apps → Quillmoor)(.+)/g,
}

test.each(['ko', 'en'] as const)('a way through the settings leads to a pane of that form (%s)', (language) => {
  const titles = { desktop: paneTitles(language, false), touch: paneTitles(language, true) }
  const lost = texts.flatMap((text) => {
    const forms = language === 'ko' ? [text.korean] : text.english
    const known = isTouchText(text) ? titles.touch : titles.desktop
    return forms.filter((form) =>
      [...form.matchAll(paths[language])].some(([, rest]) => !known.some((title) => rest!.startsWith(title))),
    )
  })
  expect(lost).toEqual([])
})
