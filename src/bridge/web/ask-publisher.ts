// One request to a server of the publisher, by a host or by a window: no cookie, no redirect, and no answer without an end.
import { readCappedBody, type RequestFunction, type WebAnswer } from './request.ts'

interface Way {
  readonly request: RequestFunction
  readonly clock: { after(ms: number, work: () => void): () => void }
}

export interface Question {
  readonly headers: Readonly<Record<string, string>>
  /** Makes it a POST. */
  readonly body?: string
  /** Of the answer, unpacked. */
  readonly mostBytes: number
  /** For the whole answer, its body too. */
  readonly patienceMs: number
  readonly readsBody: (status: number) => boolean
}

export interface PublisherAnswer {
  /** 0 when no answer came in time, or it was too long. */
  readonly status: number
  readonly bytes: Uint8Array<ArrayBuffer> | null
  header(name: string): string | undefined
}

const FAILED: PublisherAnswer = { status: 0, bytes: null, header: () => undefined }

/** Never rejects. */
export async function askPublisher(line: Way, address: string, question: Question): Promise<PublisherAnswer> {
  const { patienceMs, readsBody, ...asked } = question
  const ending = new AbortController()
  let answer: WebAnswer | undefined
  async function ask(): Promise<PublisherAnswer> {
    answer = await line.request({ address, ...asked, signal: ending.signal })
    const { status, header } = answer
    if (!readsBody(status)) return { status, bytes: null, header }
    if (Number(header('content-length')) > asked.mostBytes) return FAILED
    const bytes = await readCappedBody(answer, asked.mostBytes, true)
    return bytes ? { status, bytes, header } : FAILED
  }
  // Not every host can end a request that is under way.
  const late = new Promise<PublisherAnswer>((end) => ending.signal.addEventListener('abort', () => end(FAILED)))
  const stopWaiting = line.clock.after(patienceMs, () => ending.abort())
  try {
    return await Promise.race([ask().catch(() => FAILED), late])
  } finally {
    stopWaiting()
    answer?.close()
    ending.abort()
  }
}

/** By the runtime's own `fetch`. Unlike the requests for link previews it reaches this computer too: the addresses are the build's. */
export const fetchRequests =
  (more: RequestInit = {}): RequestFunction =>
  async ({ address, headers, body, signal }) => {
    const sent = body === undefined ? {} : { method: 'POST', body }
    const response = await fetch(address, {
      ...more,
      ...sent,
      headers,
      signal,
      redirect: 'manual',
      credentials: 'omit',
    })
    const reader = response.body?.getReader()
    return {
      status: response.status,
      header: (name) => response.headers.get(name) ?? undefined,
      async *body() {
        for (let piece = await reader?.read(); piece?.value; piece = await reader?.read()) yield piece.value
      },
      close: () => void reader?.cancel().catch(() => {}),
    }
  }
