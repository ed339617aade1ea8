export function checkTexts(folder?: string): { errors: string[]; unused: string[] }
export function englishReader(folder?: string): (file: string, code: string) => Record<string, unknown> | null
