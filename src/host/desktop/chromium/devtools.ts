// Speaks to the browser over the two pipes it was started with. No port is open that another program could use.
import type { ChildProcess } from 'node:child_process'
import type { Readable, Writable } from 'node:stream'

export interface DevToolsEvent {
  method: string
  // The browser's own records; each caller names the fields that it reads.
  params: any
  sessionId?: string
}

export interface DevTools {
  send(method: string, params?: object, sessionId?: string): Promise<any>
  onEvent(listener: (event: DevToolsEvent) => void): void
}

export function connectDevTools(browser: ChildProcess): DevTools {
  const output = browser.stdio[3] as Writable
  const input = browser.stdio[4] as Readable
  const waiting = new Map<number, { method: string; resolve(value: unknown): void; reject(reason: Error): void }>()
  const listeners: ((event: DevToolsEvent) => void)[] = []
  let count = 0
  let ended = false
  let chunks: Buffer[] = []

  function take(text: string) {
    const { id, result, error, ...event } = JSON.parse(text)
    if (id === undefined) return listeners.forEach((listener) => listener(event))
    const asked = waiting.get(id)
    waiting.delete(id)
    if (error) asked?.reject(new Error(`${asked.method}: ${error.message}`))
    else asked?.resolve(result)
  }
  function end() {
    ended = true
    for (const { method, reject } of waiting.values()) reject(new Error(`${method}: the browser has ended`))
    waiting.clear()
  }
  input.on('data', (data: Buffer) => {
    let from = 0
    for (let at = data.indexOf(0); at >= 0; at = data.indexOf(0, from)) {
      const text = Buffer.concat([...chunks, data.subarray(from, at)]).toString()
      chunks = []
      from = at + 1
      try {
        take(text)
      } catch (error) {
        // The messages behind it in the same piece of the pipe must still be read.
        console.error('[window] a message of the browser failed:', error)
      }
    }
    if (from < data.length) chunks.push(data.subarray(from))
  })
  input.on('close', end)
  // The browser may end between two messages; what waits for it hears so by `end`.
  output.on('error', end)

  return {
    send(method, params = {}, sessionId) {
      if (ended) return Promise.reject(new Error(`${method}: the browser has ended`))
      const id = ++count
      return new Promise((resolve, reject) => {
        waiting.set(id, { method, resolve, reject })
        output.write(`${JSON.stringify({ id, method, params, sessionId })}\0`)
      })
    },
    onEvent: (listener) => void listeners.push(listener),
  }
}
