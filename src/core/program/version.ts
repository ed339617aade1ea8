// The program's version; package.json names it.
import facts from '../../../package.json' with { type: 'json' }

export const version: string = facts.version

/** By this Windows knows the program's task bar button, notifications, Start menu entry and login item as one. */
export const windowsAppId: string = facts.windowsAppId
