// Which sync server is spoken to. The planner window's content policy lets it reach one server only, so any other address is
// refused here, with a reason, before a request fails without one.
import { addresses } from '../program/addresses.ts'
import { translate } from '../texts/translate.ts'

export interface ServerChoice {
  readonly url: string
  readonly source: 'build' | 'group' | 'override' | 'env'
  /** The first address that was refused. */
  readonly ignored: { readonly url: string; readonly reason: string } | null
}

export interface ServerWishes {
  readonly groupUrl?: string | null
  readonly override?: string | null
  readonly envUrl?: string | null
  readonly hasCsp?: boolean
  readonly buildUrl?: string
}

export const DEFAULT_SYNC_URL: string = addresses.sync

/** The address of a build whose publisher has named no server: nobody can answer there. */
export const isStandInServer = (url: string): boolean => url.endsWith('.example')

/** The one server that the host lets the planner window reach. */
export const reachableServer = (envUrl: string | undefined): string =>
  normalizeServerUrl(envUrl ?? '') ?? DEFAULT_SYNC_URL

export function chooseSyncServer(wishes: ServerWishes): ServerChoice {
  const { hasCsp = true, buildUrl = DEFAULT_SYNC_URL } = wishes
  const candidates = [
    ['group', wishes.groupUrl],
    ['override', wishes.override],
    ['env', wishes.envUrl],
  ] as const
  let ignored: ServerChoice['ignored'] = null
  for (const [source, text] of candidates) {
    if (!text?.trim()) continue
    const url = normalizeServerUrl(text)
    if (url === null)
      ignored ??= { url: text, reason: translate('주소 형식이 맞지 않아요 (https://주소 또는 http://localhost:포트).') }
    else if (hasCsp && !policyAllowsServer(url, buildUrl))
      ignored ??= {
        url,
        reason: translate(
          '이 빌드의 보안 정책(CSP)이 허락하지 않는 주소예요. 그 주소를 QUILLMOOR_SYNC_URL 에 넣고 다시 켜 주세요.',
        ),
      }
    else return { url, source, ignored }
  }
  return { url: buildUrl, source: 'build', ignored }
}

type Address = Record<'protocol' | 'hostname' | 'origin' | 'href', string>

/** The origin, when the text is one and nothing more. Plain http would show the token to the network, so it is for this machine only. */
export function normalizeServerUrl(text: string): string | null {
  const { URL } = globalThis as unknown as { URL: new (text: string) => Address }
  try {
    const { protocol, hostname, origin, href } = new URL(text.trim())
    const isSafe =
      protocol === 'https:' || (protocol === 'http:' && ['localhost', '127.0.0.1', '[::1]'].includes(hostname))
    // The origin is written into the content policy, where "*" and ";" mean something.
    return isSafe && href === `${origin}/` && /^[\w.:[\]-]+$/.test(hostname) ? origin : null
  } catch {
    return null
  }
}

export const policyAllowsServer = (url: string, buildUrl: string): boolean =>
  serverOrigins(buildUrl).includes(normalizeServerUrl(url) ?? '')

/** For requests and for the socket. */
export function serverOrigins(buildUrl: string): [string, string] {
  const origin = normalizeServerUrl(buildUrl)
  if (!origin) throw new Error(`Quillmoor Sync URL must be https://host[:port] (or http://localhost:port): ${buildUrl}`)
  return [origin, origin.replace(/^http/, 'ws')]
}
