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
  /**
   * Where this page can fetch the open planner's file, once, as it lies on the disk. Nobody has checked it: who cannot read it asks
   * for `storage.readBook`. Only the planner window has it.
   */
  readonly openBookFile?: string
}

/** What lies in a file that the host hands over; nobody has looked at it yet. */
export interface HandedText {
  /** Whose it is. */
  readonly id: string | null
  readonly bytes: Uint8Array
}

export interface HostPort {
  readonly start: ViewStart
  /** The open planner's file, on its way since the port is there. Given once; null when there is none. */
  takeOpenBook(): Promise<HandedText | null>
  call(name: string, args: readonly unknown[]): Promise<unknown>
  send(name: string, args: readonly unknown[]): void
  /** Hears what the host pushes under that name. */
  listen(name: string, listener: (...args: unknown[]) => void): () => void
}

/** The name under which the page finds its port. */
export const portName = 'quillmoorHost'
/** Under this name the host finds the promise that the view is mounted: a page has loaded before its view hears or shows anything. */
export const startedName = 'quillmoorStarted'
/** The end of an address whose page may run before the host has put a port into it. */
export const portFollows = '#port-follows'

/** With a file that the host hands over comes this header, which says whose it is. */
export const handedId = 'handed-id'

/** Ends when the page has its port, or will not get one. */
export async function portArrived(): Promise<void> {
  if (location.hash !== portFollows) return
  if (!(portName in globalThis)) await new Promise((done) => addEventListener(portName, done, { once: true }))
  history.replaceState(null, '', location.pathname + location.search)
}

/**
 * Connects with a ticket that works once. Stands on its own, without imports: its source is the script that runs before
 * the page.
 */
export function openPort(address: string, ticket: string, start: ViewStart, wire: Wire, handedId: string): HostPort {
  const listeners = new Map<string, Set<(...args: unknown[]) => void>>()
  const waiting = new Map<number, { resolve(value: unknown): void; reject(reason: Error): void }>()
  const gone = 'The program behind this window has ended.'
  const sliceMs = 8
  const unsent: Iterator<string>[] = []
  const longFrame = 2 ** 10
  const encoder = new TextEncoder()
  const bytes = new Uint8Array(2 ** 17)
  let leaving = false
  let count = 0

  const socket = new WebSocket(address, ticket)
  const turns = new MessageChannel()
  /** A long text takes the browser more than twice as long to send as its bytes. */
  const sendFrame = (frame: string) => {
    const isLong = frame.length > longFrame && frame.length * 3 <= bytes.length
    socket.send(isLong ? bytes.subarray(0, encoder.encodeInto(frame, bytes).written) : frame)
  }
  /** In their order; when it takes long, whatever else waits in the page has its turn in between. */
  const sendUnsent = () => {
    const end = performance.now() + sliceMs
    while (unsent.length > 0 && socket.readyState === WebSocket.OPEN) {
      if (!leaving && performance.now() > end) return turns.port2.postMessage(null)
      const { done, value } = unsent[0]!.next()
      if (done) unsent.shift()
      else sendFrame(value)
    }
  }
  turns.port1.onmessage = sendUnsent
  const postFrames = (frames: Iterable<string>) => {
    if (socket.readyState > WebSocket.OPEN) return false
    const isFree = unsent.length === 0
    unsent.push(frames[Symbol.iterator]())
    if (isFree) sendUnsent()
    return true
  }
  const post = (message: Message) => postFrames([wire.encode(message)])
  socket.onopen = sendUnsent
  window.addEventListener('pagehide', () => {
    leaving = true
    sendUnsent()
  })
  socket.onclose = () => {
    unsent.length = 0
    for (const { reject } of waiting.values()) reject(new Error(gone))
    waiting.clear()
  }
  socket.onmessage = ({ data }) => {
    const { way, id, name, value } = wire.decode(data)
    if (way === 'piece') return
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

  /** With ten years in it, it takes as long as the code of the view: both come side by side. */
  async function fetchOpenBook(): Promise<HandedText | null> {
    const file = start.openBookFile ? await fetch(start.openBookFile) : null
    return file?.ok ? { id: file.headers.get(handedId), bytes: await readWhole(file) } : null
  }

  /** Into one piece of memory of its length. Left to itself the browser copies the file twice, and the view waits for that. */
  async function readWhole(file: Response): Promise<Uint8Array> {
    const reader = file.body!.getReader({ mode: 'byob' })
    let bytes = new Uint8Array(Number(file.headers.get('content-length')))
    let length = 0
    while (length < bytes.length) {
      const { value } = await reader.read(bytes.subarray(length))
      if (!value?.length) throw new Error('The file came only in part.')
      length += value.length
      bytes = new Uint8Array(value.buffer)
    }
    return bytes
  }

  // What goes wrong here goes wrong again in the real reading, which says it.
  let openBook = fetchOpenBook().catch(() => null)

  return Object.freeze({
    start,
    takeOpenBook() {
      const taken = openBook
      openBook = Promise.resolve(null)
      return taken
    },
    call: (name: string, args: readonly unknown[]) =>
      new Promise((resolve, reject) => {
        const id = ++count
        waiting.set(id, { resolve, reject })
        if (postFrames(wire.encodeCall({ way: 'call', id, name, value: args }))) return
        waiting.delete(id)
        reject(new Error(gone))
      }),
    send(name: string, args: readonly unknown[]) {
      postFrames(wire.encodeCall({ way: 'send', name, value: args }))
    },
    listen(name: string, listener: (...args: unknown[]) => void) {
      const all = listeners.get(name) ?? new Set()
      listeners.set(name, all.add(listener))
      post({ way: 'listen', name })
      return () => void all.delete(listener)
    },
  })
}
