// Fetches a page or picture of the open web, and nothing else: a link in a planner may have come from another device, and
// must not make this one look into its own network.
import { PREVIEW_USER_AGENT } from '../../core/links/links.ts'
import type { Clock } from '../clock.ts'
import { readCappedBody, type RequestFunction } from '../../bridge/web/request.ts'
import { mayBePublicHost } from './public-address.ts'

const mostRedirects = 5
/** The same for every device: what a page calls itself is kept in the planner. */
const LANGUAGES = 'ko-KR,ko;q=0.9,en;q=0.8'

export interface Web {
  /** A host that can look names up refuses those that lead to no public address. */
  request: RequestFunction
  clock: Clock
}

export interface FetchOptions {
  timeoutMs: number
  /** Reads no further than this. */
  mostBytes: number
  /** A longer answer is refused instead of cut off. */
  whole?: boolean
  accept: string
}

export interface Fetched {
  /** Where the last redirect led. */
  address: string
  /** In lower case, with its parameters. */
  type: string
  bytes: Uint8Array
}

/** Null for whatever is no good answer. */
export async function fetchPublic(web: Web, address: string, options: FetchOptions): Promise<Fetched | null> {
  const { timeoutMs, mostBytes, whole, accept } = options
  const headers = { 'User-Agent': PREVIEW_USER_AGENT, 'Accept-Language': LANGUAGES, Accept: accept }
  const late = new AbortController()
  const stopTimer = web.clock.after(timeoutMs, () => late.abort())
  try {
    let next = new URL(address)
    for (let redirects = 0; redirects <= mostRedirects; redirects++) {
      if (!/^https?:$/.test(next.protocol) || !mayBePublicHost(next.hostname)) return null
      const answer = await web.request({ address: next.href, headers, mostBytes, signal: late.signal })
      try {
        const location = answer.header('location')
        if (answer.status >= 300 && answer.status < 400 && location) {
          next = new URL(location, next)
          continue
        }
        const bytes = answer.status === 200 ? await readCappedBody(answer, mostBytes, whole) : null
        return bytes && { address: next.href, type: (answer.header('content-type') ?? '').toLowerCase(), bytes }
      } finally {
        answer.close()
      }
    }
  } catch {
    // A page that cannot be reached has no preview.
  } finally {
    stopTimer()
  }
  return null
}
