// Where the partners' plans are asked for, and which requests a host lets a window make there.
import { jsonOrNull } from '../base/json.ts'
import { addresses } from '../program/addresses.ts'

export interface PartnerResponse {
  /** 0 for a request that was refused or failed. */
  readonly status: number
  readonly text?: string
  /** Seconds; only with 429. */
  readonly retryAfter?: number
}

export const NO_ANSWER: PartnerResponse = { status: 0 }

const PRODUCTION = '/api/partner/v1'
const SANDBOX = '/api/partner-sandbox/v1'

interface ApiChoice {
  /** Only a build that is being tried out takes the sandbox or an `override`. */
  readonly qa: boolean
  readonly sandbox: boolean
  readonly override: string | null
}

/** Null when there is nobody to ask. */
export function partnerApiBase({ qa, sandbox, override }: ApiChoice, site = addresses.partnerApi): string | null {
  const named = qa ? override?.trim() : undefined
  if (named && /^https?:\/\/[^\s/@?#]+(?:\/[^\s?#]*)?$/i.test(named)) return named.replace(/\/+$/, '')
  return site && site + (qa && sandbox ? SANDBOX : PRODUCTION)
}

/** A cursor as it stands in an address; null for one that no host would send on. */
export function encodeCursor(cursor: string): string | null {
  try {
    const percent = (sign: string) => `%${sign.charCodeAt(0).toString(16).toUpperCase()}`
    const encoded = encodeURIComponent(cursor).replace(/[!'()*]/g, percent)
    return encoded.length >= 1 && encoded.length <= 1024 ? encoded : null
  } catch {
    // Half of a character.
    return null
  }
}

export function eventsPath(code: string, cursor: string | undefined): string {
  const since = cursor === undefined ? null : encodeCursor(cursor)
  return `/plans/${code}/events${since === null ? '' : `?since=${since}`}`
}

const PLAN = String.raw`/plans/[\w-]{22}`
const PROGRAM = '/programs/[a-z0-9][a-z0-9-]{2,63}'
const READS = new RegExp(String.raw`^(?:${PLAN}(?:/events(?:\?since=[\w%.~-]{1,1024})?)?|${PROGRAM})$`)
const WRITES = `(?:${PLAN}/(?:link|unlink|setup)|${PROGRAM}/claim)$`
const TRIAL_HOSTS = /^(?:https:\/\/[^\s/\\@?#]+|http:\/\/(?:localhost|127\.0\.0\.1)(?::\d{1,5})?)\//

/** With a `body` it is a POST. */
export function mayAskPartner(address: string, body: string | undefined, qa: boolean, site = addresses.partnerApi) {
  if (address.length > 2048) return false
  if (body !== undefined && (body.length > 4096 || jsonOrNull(body) === null)) return false
  if (qa) return TRIAL_HOSTS.test(address) && (body === undefined || new RegExp(`^[^?#]*${WRITES}`).test(address))
  if (site === null || !address.startsWith(site + PRODUCTION)) return false
  return (body === undefined ? READS : new RegExp(`^${WRITES}`)).test(address.slice((site + PRODUCTION).length))
}

/** How a request is made, the same from a host and from a browser. */
export function partnerRequest(body: string | undefined) {
  const posts = body !== undefined
  return {
    headers: { Accept: 'application/json', ...(posts && { 'Content-Type': 'application/json', 'X-Quillmoor': '1' }) },
    ...(posts && { body }),
    mostBytes: 1_048_576,
    patienceMs: posts ? 15_000 : 10_000,
    /** The refusal of a POST says why. */
    readsBody: (status: number) =>
      (status >= 200 && status < 300) || (posts && status >= 400 && status < 500 && status !== 429),
  }
}

export function partnerResponse(status: number, text: string | null, retryHeader: unknown): PartnerResponse {
  const retryAfter = status === 429 ? Number(retryHeader) : 0
  return { status, ...(text !== null && { text }), ...(retryAfter > 0 && retryAfter < Infinity && { retryAfter }) }
}
