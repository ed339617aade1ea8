// One request to a server of the publisher, for the news, the partners' plans, the ping and the usage reports alike.
import type { Clock } from './clock.ts'
import { readCappedBody, type RequestFunction, type WebAnswer } from './request.ts'

export interface Line {
  readonly request: RequestFunction
  readonly clock: Clock
}

interface Question {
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
  readonly bytes: Uint8Array | null
  header(name: string): string | undefined
}

const FAILED: PublisherAnswer = { status: 0, bytes: null, header: () => undefined }

/** Never rejects. */
export async function askPublisher(line: Line, address: string, question: Question): Promise<PublisherAnswer> {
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

/** The status of a report's receiver; nothing else of its answer is read. */
export async function postJson(line: Line, address: string, body: string): Promise<number> {
  const headers = { 'Content-Type': 'application/json', 'User-Agent': 'Quillmoor' }
  return (
    await askPublisher(line, address, { headers, body, mostBytes: 0, patienceMs: 10_000, readsBody: () => false })
  ).status
}

/** By the runtime's own `fetch`. Unlike the requests for link previews it reaches this computer too: the addresses are the build's. */
export const plainRequests: RequestFunction = async ({ address, headers, body, signal }) => {
  const sent = body === undefined ? {} : { method: 'POST', body }
  const response = await fetch(address, { ...sent, headers, signal, redirect: 'manual', credentials: 'omit' })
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

/** The address if it is one of a receiver on this computer, or on the one that runs an emulator. */
export function localReceiver(address: string | undefined): string | null {
  const url = webAddress(address)
  return url && ['localhost', '127.0.0.1', '[::1]', '10.0.2.2'].includes(url.hostname) ? url.href : null
}

export function webAddress(text: string | undefined): URL | null {
  try {
    const url = new URL(text?.trim() ?? '')
    return /^https?:$/.test(url.protocol) && !url.username && !url.password ? url : null
  } catch {
    return null
  }
}
