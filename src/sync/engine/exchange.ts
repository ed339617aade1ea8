// One request to the sync server and its answer. The window and its worker both make them.
import { messageOf } from '../../core/base/errors.ts'

export interface ServerRequest {
  readonly url: string
  readonly method: string
  readonly token: string | undefined
  readonly body: unknown
  readonly timeoutMs: number
}

export interface ServerAnswer {
  readonly ok: boolean
  readonly status: number
  readonly retryAfter: string | null
  /** Absent for an empty body, null for one that is no JSON. */
  readonly json: unknown
}

export type Fetch = (url: string, request: RequestInit) => Promise<Response>

const LONG_BODY = 2 ** 16

/** The browser hands a long text on in less than half the time when it is a file. */
const sendLongAsFile: Fetch = (url, { body, ...request }) =>
  fetch(url, { ...request, body: typeof body === 'string' && body.length > LONG_BODY ? new Blob([body]) : body! })

/** Fails when no answer came in time. */
export async function exchange(
  { url, method, token, body, timeoutMs }: ServerRequest,
  send: Fetch = sendLongAsFile,
): Promise<ServerAnswer> {
  const headers = {
    Accept: 'application/json',
    ...(body !== undefined && { 'Content-Type': 'application/json' }),
    ...(token !== undefined && { Authorization: `Bearer ${token}` }),
  }
  const late = new AbortController()
  const timer = setTimeout(() => late.abort(), timeoutMs)
  try {
    const response = await send(url, {
      method,
      headers,
      body: body === undefined ? null : JSON.stringify(body),
      signal: late.signal,
      cache: 'no-store',
      credentials: 'omit',
    })
    const { ok, status } = response
    // A refusal is clear without its body; a success is not.
    const text = ok ? await response.text() : await response.text().catch(() => '')
    return { ok, status, retryAfter: response.headers.get('Retry-After'), json: jsonOf(text) }
  } finally {
    clearTimeout(timer)
  }
}

/** As a worker can hand it over: the answer, or why none came. */
export const answerOrFault = (request: ServerRequest): Promise<ServerAnswer | { readonly fault: string }> =>
  exchange(request).catch((error: unknown) => ({ fault: messageOf(error) }))

function jsonOf(text: string): unknown {
  try {
    return text === '' ? undefined : JSON.parse(text)
  } catch {
    return null
  }
}
