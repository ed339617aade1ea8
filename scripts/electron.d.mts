type Environment = Record<string, string | undefined>
export function wantsElectron(platform: string, args: string[], env: Environment): boolean
export function fetchElectron(where?: { folder?: string; env?: Environment }): string
