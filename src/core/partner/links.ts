// The links that bring a plan, and the addresses of a partner's own pages.
import { addresses } from '../program/addresses.ts'
import type { HasExt } from '../records/ext-bag.ts'
import { partnerLinkOfTask } from '../tasks/partner-locks.ts'
import { isPlanCode, partnerLinkOf } from './link.ts'

interface Address {
  readonly protocol: string
  readonly host: string
  readonly pathname: string
  readonly username: string
  readonly password: string
  readonly searchParams: { get(name: string): string | null }
}
declare const URL: new (address: string) => Address

const SITE = addresses.sites[0]
const STARTS = [`https://${SITE}/plan/`, `https://www.${SITE}/plan/`, 'quillmoor://plan/']

/** Only by how it begins. */
export const isPlanLink = (text: string): boolean =>
  text.length <= 2048 && STARTS.some((start) => text.toLowerCase().startsWith(start))

function planPath(text: string, form: RegExp): { found: string[]; sandbox: boolean } | null {
  if (!isPlanLink(text)) return null
  // Engines disagree on what the host is in a scheme that they do not know.
  const url = secureAddress(text.replace(/^quillmoor:\/\//i, `https://${SITE}/`))
  const found = url && form.exec(url.pathname)
  return found && { found, sandbox: url.searchParams.get('s') === '1' }
}

/** With `ret` the person comes back from the partner's pages. */
export function parsePlanLink(text: string): { code: string; sandbox: boolean; ret: boolean } | null {
  const link = planPath(text, /^\/plan\/([\w-]{22})(\/return)?\/?$/)
  return link && { code: link.found[1]!, sandbox: link.sandbox, ret: link.found[2] !== undefined }
}

export function parseProgramLink(text: string): { program: string; sandbox: boolean } | null {
  const link = planPath(text, /^\/plan\/p\/([a-z0-9][a-z0-9-]{2,63})\/?$/)
  return link && { program: link.found[1]!, sandbox: link.sandbox }
}

/** Null unless it is https, without a name or a password. */
export function secureAddress(text: string): Address | null {
  try {
    const url = new URL(text)
    return url.protocol === 'https:' && !url.username && !url.password ? url : null
  } catch {
    return null
  }
}

export const PID_PLACE = '{pid}'

/** The address to open. This install's id goes only to the hosts that the build lists for that partner. */
export function fillPartnerUrl(address: string, pid: string | null, partnerId: string, hosts = addresses.partnerHosts) {
  if (address.length > 400 || /[{}]|%7[bd]/i.test(address.replaceAll(PID_PLACE, ''))) return null
  if (!address.includes(PID_PLACE)) return secureAddress(address) && address
  if (!isPlanCode(pid) || !Object.hasOwn(hosts, partnerId)) return null
  const filled = address.replaceAll(PID_PLACE, pid)
  const host = secureAddress(filled)?.host
  return host !== undefined && hosts[partnerId]!.includes(host) ? filled : null
}

export interface PartnerPage {
  /** Still without the id. */
  readonly url: string
  readonly partner: string
  readonly partnerId: string
}

/** Null for a task without a page that could be opened. */
export function partnerPageOfTask(data: HasExt, taskId: string): PartnerPage | null {
  const link = partnerLinkOf(data)
  const url = link && partnerLinkOfTask(data, taskId)?.url
  return link && url && fillPartnerUrl(url, 'A'.repeat(22), link.pi)
    ? { url, partner: link.n, partnerId: link.pi }
    : null
}
