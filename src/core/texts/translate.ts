// The texts that a person reads. The Korean sentence in the code is the key of its English.
import { fillPlaceholders, type PluralText, renderTranslation, type TextValue, type TextValues } from './format.ts'

export type Language = 'ko' | 'en'
export type { TextValue, TextValues } from './format.ts'

let language: Language = 'ko'

/** Set once when a process starts; a new choice shows after a restart. */
export function setLanguage(next: Language): void {
  language = next
}

export function currentLanguage(): Language {
  return language
}

type EnglishTexts = Readonly<Record<string, string | PluralText>>

const english = new Map<string, string | PluralText>()
/** Of modules that loaded since the last look. A Korean window never looks. */
const unread: (() => EnglishTexts)[] = []

/** In the windows each module brings the English of its own texts: the build writes these calls. */
export function learnEnglish(texts: () => EnglishTexts): void {
  unread.push(texts)
}

function englishOf(key: string): string | PluralText | undefined {
  for (let texts = unread.pop(); texts; texts = unread.pop())
    for (const [korean, entry] of Object.entries(texts())) english.set(korean, entry)
  return english.get(key)
}

/** The names in braces of a text written out in the code. */
export type NamesIn<Text extends string> = Text extends `${string}{${infer Name}}${infer Rest}`
  ? Name | NamesIn<Rest>
  : never

/** A text with names in braces asks for their values; a forgotten one does not compile. */
export type ValuesFor<Text extends string> = string extends Text
  ? [values?: TextValues]
  : [NamesIn<Text>] extends [never]
    ? []
    : [values: Readonly<Record<NamesIn<Text>, TextValue>>]

export function translate<const Text extends string>(korean: Text, ...values: ValuesFor<Text>): string {
  return translateTo(language, korean, values[0])
}

/** For the few Korean words whose English depends on the place: looks for "context|text" first. */
export function translateInContext<const Text extends string>(
  context: string,
  korean: Text,
  ...values: ValuesFor<Text>
): string {
  const entry = language === 'en' ? englishOf(`${context}|${korean}`) : undefined
  return entry ? renderTranslation(entry, values[0]) : translateTo(language, korean, values[0])
}

/** Without an English entry the Korean shows. */
export function translateTo(to: Language, korean: string, values?: TextValues): string {
  const entry = to === 'en' ? englishOf(korean) : undefined
  return entry ? renderTranslation(entry, values) : fillPlaceholders(korean, values)
}
