/**
 * Types for the choice of Electron by platform, arguments and environment.
 */
export function wantsElectron(platform: string, args: string[], env: Record<string, string | undefined>): boolean
