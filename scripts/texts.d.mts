/**
 * Types `texts.mjs` for TypeScript callers. `id` is empty for entries of the English JSON files;
 * `english` holds one or two forms.
 */
export interface PairedText {
  readonly file: string
  readonly id: string
  readonly korean: string
  readonly english: readonly string[]
}
export function pairedTexts(folder?: string): PairedText[]
export function checkTexts(folder?: string): { errors: string[]; unused: string[] }
export function englishReader(folder?: string): (file: string, code: string) => Record<string, unknown> | null
