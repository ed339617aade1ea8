// The program's version; package.json names it.
import facts from '../../../package.json' with { type: 'json' }

export const version: string = facts.version
