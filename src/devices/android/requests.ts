// Single requests through the shell's HTTP client, to which the web view's cross-site rules do not apply.
import type { HttpResponse } from '@capacitor/core'
import { bytesOfBase64 } from '../../core/base/base64.ts'
import type { RequestFunction, WebAnswer } from '../../bridge/web/request.ts'
import { CapacitorHttp } from './plugins.ts'

/** Only so that the shell lets go of a connection: whoever asks has given up before. */
const PATIENCE = { connectTimeout: 10_000, readTimeout: 15_000 }

export const nativeRequests: RequestFunction = async ({ address, headers, body, signal }) => {
  signal.throwIfAborted()
  const response = await Promise.race([
    CapacitorHttp.request({
      url: address,
      method: body === undefined ? 'GET' : 'POST',
      headers,
      data: body,
      responseType: 'arraybuffer',
      disableRedirects: true,
      ...PATIENCE,
    }),
    new Promise<never>((_, ended) => signal.addEventListener('abort', () => ended(signal.reason))),
  ])
  const heard = Object.fromEntries(Object.entries(response.headers).map(([name, text]) => [name.toLowerCase(), text]))
  return wholeAnswer(response.status, heard, bodyOf(response, heard['content-type'] ?? ''))
}

/** For the sites of strangers. The client reads every body whole, so they are asked for its start only. */
export const cappedRequests: RequestFunction = async (request) => {
  const headers = { ...request.headers, Range: `bytes=0-${request.mostBytes}` }
  const answer = await nativeRequests({ ...request, headers })
  return answer.status === 206 ? { ...answer, status: 200 } : answer
}

export function wholeAnswer(
  status: number,
  headers: Readonly<Record<string, string | undefined>>,
  bytes: Uint8Array | null,
): WebAnswer {
  return {
    status,
    header: (name) => headers[name],
    async *body() {
      if (bytes) yield bytes
    },
    close() {},
  }
}

/** Whatever was asked for, the client decodes JSON, and gives the body of a refusal as text. */
function bodyOf({ status, data }: HttpResponse, type: string): Uint8Array | null {
  if (typeof data !== 'string') return new TextEncoder().encode(JSON.stringify(data))
  return status >= 400 || type.includes('application/json') ? new TextEncoder().encode(data) : bytesOfBase64(data)
}
