// Which language the program speaks, from what was chosen and what the system prefers.
import type { Language } from './translate.ts'

/** "ko" or "en" however it is written; anything else is no choice. */
export function languageFromChoice(choice: unknown): Language | null {
  const word = typeof choice === 'string' ? choice.trim().toLowerCase() : ''
  return word === 'ko' || word === 'en' ? word : null
}

/** The first of the system's languages that the program knows, else Korean. */
export function languageFromTags(tags: readonly string[]): Language {
  for (const tag of tags) {
    const known = languageFromChoice(tag.split(/[-_]/)[0])
    if (known) return known
  }
  return 'ko'
}
