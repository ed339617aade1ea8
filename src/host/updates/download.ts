// Fetching from the publisher's server, which may send too much, too little or nothing at all.
import type { Clock } from '../../services/clock.ts'

export type Fetch = (address: string, how: RequestInit) => Promise<Response>

const silenceMs = 60_000

/** The body piece by piece. Throws once it outgrows `most` bytes, or the server has been silent for a minute. */
export async function* download(
  { fetch, clock }: { readonly fetch: Fetch; readonly clock: Clock },
  address: string,
  most: number,
): AsyncGenerator<Uint8Array> {
  const request = new AbortController()
  async function inTime<T>(answer: Promise<T>): Promise<T> {
    const stop = clock.after(silenceMs, () => request.abort(new Error('the update server does not answer')))
    return answer.finally(stop)
  }
  try {
    const response = await inTime(fetch(address, { signal: request.signal, credentials: 'omit', cache: 'no-store' }))
    if (!response.ok || !response.body) throw new Error(`the update server answered ${response.status}`)
    const reader = response.body.getReader()
    for (let size = 0; ;) {
      const { done, value } = await inTime(reader.read())
      if (done) return
      size += value.length
      if (size > most) throw new Error('the update server sends more than it should')
      yield value
    }
  } finally {
    request.abort()
  }
}
