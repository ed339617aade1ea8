// One request to the sync server and its answer. The window and its worker both make them.
import { piecesOf, readCappedBody } from '../../bridge/web/request.ts'
import { messageOf } from '../../core/base/errors.ts'

export interface ServerRequest {
  readonly url: string
  readonly method: string
  readonly token: string | undefined
  readonly body: unknown
  readonly timeoutMs: number
  /** Its answer may hold many records. */
  readonly isLong: boolean
}

export interface ServerAnswer {
  readonly ok: boolean
  readonly status: number
  readonly retryAfter: string | null
  /** Absent for an empty body, null for one that is no JSON. */
  readonly json: unknown
  /** It was not read to its end. */
  readonly isTooLong: boolean
}

export type Fetch = (url: string, request: RequestInit) => Promise<Response>

const LONG_BODY = 2 ** 16
/** Of an answer, unpacked. */
const MOST_BYTES = { short: 2 ** 22, long: 100 * 2 ** 20 }
/** The window stands still while it takes these over. A long answer is long by its texts. */
const MOST_VALUES = 2 ** 18

/** The browser hands a long text on in less than half the time when it is a file. */
const sendLongAsFile: Fetch = (url, { body, ...request }) =>
  fetch(url, { ...request, body: typeof body === 'string' && body.length > LONG_BODY ? new Blob([body]) : body! })

/** Fails when no answer came in time. */
export async function exchange(
  { url, method, token, body, timeoutMs, isLong }: ServerRequest,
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
    let values = 0
    /** No more is read than counts: a few megabytes of brackets would take up the memory once they are parsed. */
    async function* pieces(): AsyncGenerator<Uint8Array> {
      for await (const piece of piecesOf(response.body)) {
        values += valuesIn(piece)
        if (values > MOST_VALUES) return
        yield piece
      }
    }
    const reading = readCappedBody({ body: pieces }, MOST_BYTES[isLong ? 'long' : 'short'], true)
    // A refusal is clear without its body; a success is not.
    const bytes = ok ? await reading : await reading.catch(() => null)
    const isWhole = bytes !== null && values <= MOST_VALUES
    const json = isWhole ? jsonOf(new TextDecoder().decode(bytes)) : undefined
    return { ok, status, retryAfter: response.headers.get('Retry-After'), json, isTooLong: ok && !isWhole }
  } finally {
    clearTimeout(timer)
  }
}

/** As a worker can hand it over: the answer, or why none came. */
export const answerOrFault = (request: ServerRequest): Promise<ServerAnswer | { readonly fault: string }> =>
  exchange(request).catch((error: unknown) => ({ fault: messageOf(error) }))

const [COMMA, BRACKET, BRACE] = [0x2c, 0x5b, 0x7b]

function valuesIn(piece: Uint8Array): number {
  let count = 0
  for (const byte of piece) if (byte === COMMA || byte === BRACKET || byte === BRACE) count++
  return count
}

function jsonOf(text: string): unknown {
  try {
    return text === '' ? undefined : JSON.parse(text)
  } catch {
    return null
  }
}
