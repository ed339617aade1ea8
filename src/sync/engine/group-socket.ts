// One connection for the server's notices and for drafts.
import { isRecord, type PlainRecord } from '../../core/base/json.ts'
import { WS_AUTH_PREFIX, WS_LIVE_PROTOCOL, WS_PROTOCOL } from './protocol.ts'

/** With more than this waiting to go out, drafts are kept back and merged with the next ones. */
const DRAFT_BUFFER_LIMIT = 65_536
const OPEN = 1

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
  { url, token, live }: { url: string; token: string; live: boolean },
  handlers: SocketHandlers,
): GroupSocket {
  let socket: RawSocket | null = null
  let isClosed = false
  const closed = (code: number) => {
    if (isClosed) return
    isClosed = true
    handlers.onClose(code)
  }
  try {
    // A page cannot set headers on a socket, and an address ends up in logs: the token goes among the subprotocols.
    socket = make(url, [WS_PROTOCOL, ...(live ? [WS_LIVE_PROTOCOL] : []), WS_AUTH_PREFIX + token])
    socket.addEventListener('open', () => isClosed || handlers.onOpen())
    socket.addEventListener('close', ({ code }) => closed(code))
    // The close that follows reports it.
    socket.addEventListener('error', () => {})
    socket.addEventListener('message', ({ data }) => {
      const message = isClosed ? null : messageOf(data)
      if (message) handlers.onMessage(message)
    })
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
    sendDraft: (draft, q) => (socket?.bufferedAmount ?? 0) <= DRAFT_BUFFER_LIMIT && send(JSON.stringify({ draft, q })),
    close() {
      if (isClosed) return
      isClosed = true
      socket?.close(1000, 'bye')
    },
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
