// The texts that a person reads. The Korean sentence in the code is the key of its English.

export type Language = 'ko' | 'en'
export type TextValues = Readonly<Record<string, string | number | null>>

let language: Language = 'ko'

/** Set once when a process starts; a new choice shows after a restart. */
export function setLanguage(next: Language): void {
  language = next
}

export function currentLanguage(): Language {
  return language
}

type Entry = string | { one: string; other: string }

// Each subject keeps the English of its texts in a file of its own.
const files = import.meta.glob<Record<string, Entry>>('../*/english.json', { eager: true, import: 'default' })
const english = new Map(Object.values(files).flatMap((file) => Object.entries(file)))

export function translate(korean: string, values?: TextValues): string {
  const entry = language === 'en' ? english.get(korean) : undefined
  const template = typeof entry === 'object' ? (values?.n === 1 ? entry.one : entry.other) : (entry ?? korean)
  if (!values) return template
  return template.replace(/\{(\w+)(?:\|[a-z0-9]+)?\}/g, (whole, name: string) =>
    Object.hasOwn(values, name) ? String(values[name] ?? '') : whole,
  )
}
