// Texts that are asked for by an id and stand as rows: { id: ['한국어', 'English'] }.
import { fillPlaceholders, PLACEHOLDER_PATTERN, pluralFormOf, type PluralText, type TextValues } from './format.ts'
import { fillAllJosa } from './josa.ts'
import { currentLanguage, type Language, type ValuesFor } from './translate.ts'

export type TextRows = Readonly<Record<string, readonly [korean: string, english: string | PluralText]>>

interface TableOptions {
  /** The lookup's name in the error for a value that the caller forgot; without it the name in braces stays. */
  readonly strict?: string
  /** "{name}을(를)" takes the particle that the value asks for. */
  readonly particles?: boolean
}

type RowValues<Rows extends TextRows, Id extends keyof Rows> = ValuesFor<Rows[Id][0]>

/** A lookup over the rows: `text('card.open', { n })`, in the window's language. */
export interface TextTable<Rows extends TextRows> {
  <Id extends keyof Rows & string>(id: Id, ...values: RowValues<Rows, Id>): string
  in(language: Language, id: keyof Rows & string, values?: TextValues): string
  has(id: string): id is keyof Rows & string
}

export function textTable<const Rows extends TextRows>(rows: Rows, options: TableOptions = {}): TextTable<Rows> {
  const lookup = (language: Language, id: keyof Rows & string, values?: TextValues): string => {
    const row = rows[id]!
    const text = pluralFormOf(language === 'en' ? row[1] : row[0], values)
    if (options.strict) requireValues(options.strict, id, text, values)
    return values && options.particles ? fillAllJosa(text, values) : fillPlaceholders(text, values)
  }
  return Object.assign(
    <Id extends keyof Rows & string>(id: Id, ...values: RowValues<Rows, Id>) =>
      lookup(currentLanguage(), id, values[0]),
    {
      in: lookup,
      has: (id: string): id is keyof Rows & string => Object.hasOwn(rows, id),
    },
  )
}

function requireValues(lookup: string, id: string, text: string, values: TextValues = {}): void {
  for (const [, name] of text.matchAll(PLACEHOLDER_PATTERN))
    if (!Object.hasOwn(values, name!)) throw new Error(`${lookup} ${id}: no value for {${name}}`)
}
