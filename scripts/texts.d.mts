export function checkTexts(folder?: string): { errors: string[]; unused: string[] }
