// One connection for the server's notices and for drafts.
import { isRecord, type PlainRecord } from '../../core/base/json.ts'
import { WS_AUTH_PREFIX, WS_CLOSE, WS_LIVE_PROTOCOL, WS_PROTOCOL } from './protocol.ts'

/** With more than this waiting to go out, drafts are kept back and merged with the next ones. */
const DRAFT_BUFFER_LIMIT = 65_536
/** The longest notice is a draft, which is half as long. */
const MOST_CHARACTERS = 65_536
const OPEN = 1

const PING_MS = 30_000
/** Whoever writes is to know soon whether others can see it. */
const PING_AFTER_DRAFT_MS = 1000
/** A connection may die without a word, as in a tunnel. It ends when a ping has had no answer for so long. */
const ANSWER_MS = 10_000

/** As much of a WebSocket as is used. */
export interface RawSocket {
  readonly readyState: number
  readonly bufferedAmount: number
  send(text: string): void
  close(code: number, reason: string): void
  addEventListener(type: 'open' | 'error', listener: () => void): void
  addEventListener(type: 'message', listener: (event: { data: unknown }) => void): void
  addEventListener(type: 'close', listener: (event: { code: number }) => void): void
}

export type MakeSocket = (url: string, protocols: string[]) => RawSocket

export interface SocketHandlers {
  onOpen(): void
  onMessage(message: PlainRecord): void
  /** After everything that comes, also what is no message. */
  onHeard?(): void
  /** At most once. No handler is called after the socket was closed from here. */
  onClose(code: number): void
}

export interface GroupSocket {
  send(text: string): boolean
  sendDraft(draft: string, q: string): boolean
  close(): void
}

export function openGroupSocket(
  make: MakeSocket,
  { url, token, live, pings }: { url: string; token: string; live: boolean; pings: boolean },
  handlers: SocketHandlers,
): GroupSocket {
  let socket: RawSocket | null = null
  let isClosed = false
  let isAskingSoon = false
  let asking: ReturnType<typeof setTimeout> | undefined
  let waiting: ReturnType<typeof setTimeout> | undefined

  function end(): boolean {
    clearTimeout(asking)
    clearTimeout(waiting)
    const wasOpen = !isClosed
    isClosed = true
    return wasOpen
  }
  const closed = (code: number) => void (end() && handlers.onClose(code))
  const giveUp = (code: number) => {
    socket?.close(1000, 'bye')
    closed(code)
  }

  function askIn(waitMs: number): void {
    if (!pings) return
    clearTimeout(asking)
    asking = setTimeout(() => {
      isAskingSoon = false
      send('ping')
      waiting ??= setTimeout(() => giveUp(WS_CLOSE.lost), ANSWER_MS)
      askIn(PING_MS)
    }, waitMs)
  }

  function hear(data: unknown): void {
    if (isClosed) return
    clearTimeout(waiting)
    waiting = undefined
    // Whoever sends such a text would do so again: from now on that server is only asked.
    if (typeof data === 'string' && data.length > MOST_CHARACTERS) return giveUp(WS_CLOSE.replaced)
    const message = messageOf(data)
    if (message) handlers.onMessage(message)
    handlers.onHeard?.()
  }

  try {
    // A page cannot set headers on a socket, and an address ends up in logs: the token goes among the subprotocols.
    socket = make(url, [WS_PROTOCOL, ...(live ? [WS_LIVE_PROTOCOL] : []), WS_AUTH_PREFIX + token])
    socket.addEventListener('open', () => {
      if (isClosed) return
      askIn(PING_MS)
      handlers.onOpen()
    })
    socket.addEventListener('close', ({ code }) => closed(code))
    // The close that follows reports it.
    socket.addEventListener('error', () => {})
    socket.addEventListener('message', ({ data }) => hear(data))
  } catch {
    setTimeout(() => closed(1006))
  }

  function send(text: string): boolean {
    if (isClosed || socket?.readyState !== OPEN) return false
    try {
      socket.send(text)
      return true
    } catch {
      return false
    }
  }

  return {
    send,
    sendDraft(draft, q) {
      if ((socket?.bufferedAmount ?? 0) > DRAFT_BUFFER_LIMIT || !send(JSON.stringify({ draft, q }))) return false
      if (!isAskingSoon) askIn(PING_AFTER_DRAFT_MS)
      isAskingSoon = true
      return true
    },
    close: () => void (end() && socket?.close(1000, 'bye')),
  }
}

function messageOf(data: unknown): PlainRecord | null {
  try {
    const message: unknown = typeof data === 'string' && data !== 'pong' ? JSON.parse(data) : null
    return isRecord(message) ? message : null
  } catch {
    return null
  }
}
