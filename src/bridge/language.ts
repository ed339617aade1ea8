// The language of a view: the address names it where a host has chosen it; in a browser the user's stored choice counts,
// and without one the browser's languages.
import { languageFromChoice, languageFromTags } from '../core/texts/language.ts'
import type { Language } from '../core/texts/translate.ts'
import type { LanguageChoice } from './records.ts'

const choiceKey = 'quillmoor:language'

export function readLanguageChoice(): LanguageChoice {
  try {
    return languageFromChoice(localStorage.getItem(choiceKey)) ?? 'system'
  } catch {
    return 'system'
  }
}

export function storeLanguageChoice(choice: LanguageChoice): void {
  if (choice === 'system') localStorage.removeItem(choiceKey)
  else localStorage.setItem(choiceKey, choice)
}

export const systemLanguages = (): readonly string[] => navigator.languages

export function viewLanguage(): Language {
  const asked = languageFromChoice(new URLSearchParams(location.search).get('lang'))
  return asked ?? languageFromChoice(readLanguageChoice()) ?? languageFromTags(systemLanguages())
}
