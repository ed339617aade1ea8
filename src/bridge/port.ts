// The page's end of the road to the host. The host puts it into every page before the page's own scripts run.
import type { MemberName, ViewName } from './contract.ts'
import type { Message, Wire } from './wire.ts'

/** What the host tells a view before it starts. */
export interface ViewStart {
  readonly view: ViewName
  /** The members that this view may use and the host offers. */
  readonly members: readonly MemberName[]
  /** The values of members that are read at once. */
  readonly values: Readonly<Partial<Record<MemberName, unknown>>>
}

export interface HostPort {
  readonly start: ViewStart
  call(name: string, args: readonly unknown[]): Promise<unknown>
  send(name: string, args: readonly unknown[]): void
  /** Hears what the host pushes under that name. */
  listen(name: string, listener: (...args: unknown[]) => void): () => void
}

/** The name under which the page finds its port. */
export const portName = 'quillmoorHost'

/**
 * Connects with a ticket that works once. Stands on its own, without imports: its source is the script that runs before
 * the page.
 */
export function openPort(address: string, ticket: string, start: ViewStart, wire: Wire): HostPort {
  const listeners = new Map<string, Set<(...args: unknown[]) => void>>()
  const waiting = new Map<number, { resolve(value: unknown): void; reject(reason: Error): void }>()
  const gone = 'The program behind this window has ended.'
  let unsent: (string | Blob)[] | null = []
  let count = 0

  const socket = new WebSocket(address, ticket)
  const post = (message: Message) => postFrame(wire.encode(message))
  const postFrame = (frame: string | Blob) => {
    if (unsent) unsent.push(frame)
    else if (socket.readyState === WebSocket.OPEN) socket.send(frame)
    else return false
    return true
  }
  socket.onopen = () => {
    const frames = unsent ?? []
    unsent = null
    for (const frame of frames) socket.send(frame)
  }
  socket.onclose = () => {
    unsent = null
    for (const { reject } of waiting.values()) reject(new Error(gone))
    waiting.clear()
  }
  socket.onmessage = ({ data }) => {
    const { way, id, name, value } = wire.decode(data)
    if (way === 'push') {
      for (const listener of Array.from(listeners.get(name!) ?? []))
        try {
          listener(...(value as unknown[]))
        } catch (error) {
          // The others still hear it; the error shows like any other of the page.
          reportError(error)
        }
      return
    }
    const asked = waiting.get(id!)
    waiting.delete(id!)
    if (way === 'answer') asked?.resolve(value)
    else asked?.reject(new Error(String(value)))
  }

  return Object.freeze({
    start,
    call: (name: string, args: readonly unknown[]) =>
      new Promise((resolve, reject) => {
        const id = ++count
        waiting.set(id, { resolve, reject })
        const message = { way: 'call', id, name, value: args } as const
        const hasFile = args.some((argument) => argument instanceof Blob)
        if (postFrame(hasFile ? wire.encodeFile(message) : wire.encode(message))) return
        waiting.delete(id)
        reject(new Error(gone))
      }),
    send(name: string, args: readonly unknown[]) {
      post({ way: 'send', name, value: args })
    },
    listen(name: string, listener: (...args: unknown[]) => void) {
      const all = listeners.get(name) ?? new Set()
      listeners.set(name, all.add(listener))
      post({ way: 'listen', name })
      return () => void all.delete(listener)
    },
  })
}
