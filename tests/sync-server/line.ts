// A device's line to a sync server in the same process. It needs no port, and a test decides what gets through and when.
import type { Answer, Attached, Request, SyncService } from './service.ts'

type Listener = (event: { data: unknown; code: number }) => void

export class Line {
  /** Every request and message waits for this on its way. */
  delay: () => Promise<unknown> = () => new Promise(setImmediate)
  losesDraft: () => boolean = () => false
  /** Stands between device and server: it may answer by itself, or change the answer. Null loses it. */
  meddle: (request: Request, pass: () => Answer | null) => Answer | null = (_, pass) => pass()
  readonly #service: SyncService
  readonly #cuts = new Set<() => void>()
  #isUp = true
  #cut = 0

  constructor(service: SyncService) {
    this.#service = service
  }

  get isUp(): boolean {
    return this.#isUp
  }

  setUp(isUp: boolean): void {
    this.#isUp = isUp
    if (isUp) return
    // What is on its way is lost with it.
    this.#cut++
    for (const cut of this.#cuts) cut()
  }

  fetch = (address: string, request: RequestInit): Promise<Response> =>
    Promise.race([
      this.#answer(address, request),
      new Promise<never>((_, fail) => request.signal?.addEventListener('abort', () => fail(new TypeError('given up')))),
    ])

  async #answer(address: string, { method = 'GET', headers, body }: RequestInit): Promise<Response> {
    await this.delay()
    const { pathname, search } = new URL(address)
    const request = {
      method,
      url: pathname + search,
      authorization: new Headers(headers).get('authorization'),
      body: (body as string | null) ?? undefined,
    }
    const cut = this.#cut
    const answer = this.isUp ? this.meddle(request, () => this.#service.handle(request)) : null
    await this.delay()
    if (!answer || this.#cut > cut) throw new TypeError('no answer')
    return new Response(answer.body || null, answer)
  }

  makeSocket = (address: string, protocols: string[]) => {
    const listeners = new Map<string, Listener>()
    let attached: Attached | null = null
    let last: Promise<unknown> = Promise.resolve()
    const inOrder = (step: () => void) =>
      void (last = last.then(this.delay).then(() => socket.readyState < 3 && step()))
    const tell = (type: string, event: { data?: string; code?: number } = {}) =>
      listeners.get(type)?.({ data: null, code: 0, ...event })
    const end = (code: number) => {
      if (socket.readyState === 3) return
      socket.readyState = 3
      this.#cuts.delete(cut)
      attached?.closed()
      tell('close', { code })
    }
    const cut = () => end(1006)
    const socket = {
      readyState: 0,
      bufferedAmount: 0,
      addEventListener: (type: string, listener: Listener) => void listeners.set(type, listener),
      send: (text: string) => inOrder(() => attached?.receive(text)),
      close: end,
    }
    this.#cuts.add(cut)
    inOrder(() => {
      if (!this.isUp) return cut()
      socket.readyState = 1
      tell('open')
      attached = this.#service.attach(new URL(address).pathname, protocols, {
        send: (data) => inOrder(() => (data.startsWith('{"draft"') && this.losesDraft()) || tell('message', { data })),
        close: (code) => inOrder(() => end(code)),
      })
    })
    return socket
  }
}
