// Web addresses that a person typed, and how a site is shown when it has no picture.
import { sha256Hex } from './base/digest.ts'

interface WebAddress {
  readonly href: string
  readonly protocol: string
  readonly hostname: string
  readonly username: string
  readonly password: string
}

/** Every place the rules run in has it, though they know neither a window nor a host. */
const { URL } = globalThis as unknown as { URL: new (address: string, base?: string) => WebAddress }

const WITH_SCHEME = /^https?:\/\/[^\s/$.?#]\S*$/i
const BARE_DOMAIN = /^(?:[a-z0-9](?:[a-z0-9-]{0,61}[a-z0-9])?\.)+[a-z]{2,24}(?::\d{1,5})?(?:[/?#]\S*)?$/i

/** The address that a typed line means, in its normal form; null when it is no usable one. */
export function normaliseDayLink(text: string): string | null {
  const line = text.trim()
  const address = WITH_SCHEME.test(line) ? line : BARE_DOMAIN.test(line) ? `https://${line}` : null
  const url = address === null ? null : webAddress(address)
  // A name and a password in an address are mostly there to mislead.
  if (!url || url.username || url.password) return null
  return url.hostname.includes('.') || url.hostname === 'localhost' ? url.href : null
}

/** A web address, read from another one when it is relative; null for every other kind of address. */
export function webAddress(address: string, base?: string): WebAddress | null {
  try {
    const url = new URL(address, base)
    return url.protocol === 'http:' || url.protocol === 'https:' ? url : null
  } catch {
    return null
  }
}

/** The site's name; a text that is no address stays as it is. */
export function hostOf(url: string): string {
  try {
    return withoutLabel(new URL(url).hostname, /^www\./i)
  } catch {
    return url
  }
}

export const SITE_BADGE_COLOURS = [
  '#E8846B',
  '#E3A44F',
  '#7FB069',
  '#4FA3A5',
  '#5E8FD6',
  '#8C7AD8',
  '#C8749E',
  '#8A8F98',
] as const

/** A letter on a colour that always belongs to the same site. */
export function siteBadge(host: string): { letter: string; color: string } {
  const name = withoutLabel(host, /^(?:m|mobile|blog|news)\./i)
  const letter = /[\p{L}\p{N}]/u.exec(name)?.[0].toUpperCase() ?? '·'
  let hash = 0
  for (const character of name) hash = (Math.imul(hash, 31) + character.codePointAt(0)!) >>> 0
  return { letter, color: SITE_BADGE_COLOURS[hash % SITE_BADGE_COLOURS.length]! }
}

/** What a site's icon is kept under. */
export function iconCacheKey(host: string): string {
  return `icon:${withoutLabel(host.toLowerCase(), /^www\./)}`
}

/** The file name of a kept preview picture: of its address, or of its site's icon key. */
export function shortDigest(text: string): string {
  return sha256Hex(text).slice(0, 32)
}

function withoutLabel(host: string, label: RegExp): string {
  return host.replace(label, '')
}
