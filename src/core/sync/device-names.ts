// What the devices of a group are called.
import { cutCharacters } from '../base/text.ts'
import { translate } from '../texts/translate.ts'

/**
 * The type below is taken from this list and `isSyncPlatform` checks against it, so a platform
 * added here is accepted everywhere at once.
 */
export const SYNC_PLATFORMS = ['Mac', 'Windows', 'Linux', 'iPhone', 'iPad', 'Android', 'Web'] as const
export type SyncPlatform = (typeof SYNC_PLATFORMS)[number]

const MAX_NAME_CHARACTERS = 40

export const isSyncPlatform = (value: unknown): value is SyncPlatform => SYNC_PLATFORMS.includes(value as SyncPlatform)

/** Until its own name is uploaded, sealed, the server knows a device as "p." and its platform. */
export function platformOfName(name: string): SyncPlatform | null {
  // Cut before the prefix is tested, which does no harm, as the result counts only with the
  // prefix: "p.Mac" gives "Mac", while "p.mac" gives null because case matters.
  const platform = name.slice(2)
  return name.startsWith('p.') && isSyncPlatform(platform) ? platform : null
}

export function suggestDeviceName(info: { username?: string; hostname?: string }, platform: SyncPlatform): string {
  const user = info.username?.trim() ?? ''
  // The suffix goes first, so that "localhost.local" is still caught by the test for generic
  // hosts.
  const host = info.hostname?.trim().replace(/\.local$/i, '') ?? ''
  if (user && !/^(user|admin|administrator|사용자)$/i.test(user))
    return cleanDeviceName(translate('{user}의 PC', { user }))
  // "DESKTOP-4F7K2" is passed over, but "PC-abc" is kept: the pattern wants at least four
  // characters behind the hyphen.
  if (host && !/^(localhost|(DESKTOP|LAPTOP|WIN|PC)-[a-z0-9]{4,})$/i.test(host)) return cleanDeviceName(host)
  return platform === 'Android' ? translate('Android 기기') : platformLabel(platform)
}

/** Empty when nothing of a name is left. */
export function cleanDeviceName(text: string): string {
  // Line breaks and control characters become single spaces before the cut, so they use up none of
  // the allowed length.
  return cutCharacters(text.replace(/[\s\p{Cc}]+/gu, ' ').trim(), MAX_NAME_CHARACTERS)
}

export function platformLabel(platform: SyncPlatform | null): string {
  if (platform === null) return translate('새 기기')
  if (platform === 'Web') return translate('웹 브라우저')
  return platform === 'Windows' || platform === 'Linux' ? `${platform} PC` : platform
}

export function deviceLabel({ name, platform }: { name: string | null; platform: SyncPlatform | null }): string {
  // Only the test trims; the name itself is returned as it is stored.
  if (name?.trim()) return name
  return platform
    ? translate('{platformLabel} (이름 정하는 중)', { platformLabel: platformLabel(platform) })
    : translate('알 수 없는 기기')
}
