// Which links the program's own pages may open, and what a log may say of a link.
import { addresses } from '../../core/program/addresses.ts'

const sites = new Set(addresses.sites.flatMap((site) => [site, `www.${site}`]))
/** Others would let a link add recipients. */
const mailFields = new Set(['subject', 'body'])

/** Whether the program's own pages may open it: the sites of its makers, and mail to them. */
export function isAllowedAppLink(address: string): boolean {
  const url = parseUrl(address)
  if (url?.protocol === 'https:') return sites.has(url.hostname) && !url.username && !url.password
  if (url?.protocol !== 'mailto:') return false
  const fields = Array.from(url.searchParams.keys(), (name) => name.toLowerCase())
  return decode(url.pathname).toLowerCase() === addresses.contact && fields.every((name) => mailFields.has(name))
}

/** All that a log may say of an address. */
export function describeLink(address: string): string {
  const url = parseUrl(address)
  if (!url) return '(not a URL)'
  return url.protocol === 'mailto:' ? 'mailto:…' : `${url.protocol}//${url.host}/…`
}

function parseUrl(address: string): URL | null {
  try {
    return new URL(address)
  } catch {
    return null
  }
}

function decode(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}
