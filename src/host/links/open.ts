// Links that leave the program. The system gets each checked address as one argument, never through a shell.
import { addresses } from '../../core/program/addresses.ts'
import { normaliseDayLink } from '../../core/links/links.ts'
import type { Host } from '../services/host.ts'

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

export function serveLinks({ bridge, desktop, snapshots }: Host): void {
  const open = (address: string | null, given: string) => {
    if (snapshots) return
    if (address === null) return console.warn(`[links] refused ${describeLink(given)}`)
    // Nobody waits for the browser; one that does not start has told the user itself.
    desktop.outside.openAddress(address).catch(() => {})
  }
  const openAllowed = (address: string) => open(isAllowedAppLink(address) ? address : null, address)
  desktop.on('linkAsked', ({ address }) => openAllowed(address))
  bridge.serve({
    'shell.openExternal': (_, address) => openAllowed(address),
    'links.open': (_, text) => open(normaliseDayLink(text), text),
  })
}
