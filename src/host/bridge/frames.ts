// The host's end of a page's socket. Whatever comes over it, the host goes on.
import type { WebSocket } from 'ws'
import { createWire, type Message } from '../../bridge/wire.ts'
import { messageOf } from '../../core/base/errors.ts'

export interface PageListener {
  call(name: string, args: unknown[]): Promise<unknown>
  hear(way: 'send' | 'listen', name: string, args: unknown[]): void
}

/** Also after the page has been left: a planner saved while closing must arrive. */
export function hearFrames(socket: WebSocket, listener: PageListener): void {
  const { decode, encode, encodeSliced } = createWire()

  async function answer(id: number, name: string, args: unknown[]): Promise<void> {
    let frames: string[]
    try {
      frames = encodeSliced({ way: 'answer', id, value: await listener.call(name, args) })
    } catch (error) {
      frames = [encode({ way: 'failure', id, value: messageOf(error) })]
    }
    if (socket.readyState === socket.OPEN) for (const frame of frames) socket.send(frame)
  }

  function take({ way, id, name, value = [] }: Message): void {
    if (way === 'piece') return
    if (typeof name === 'string' && Array.isArray(value)) {
      if (way === 'send' || way === 'listen') return listener.hear(way, name, value)
      if (way === 'call' && Number.isSafeInteger(id)) return void answer(id!, name, value)
    }
    console.warn('[window] dropped a frame that is no message')
  }

  socket.on('message', (data) => {
    let message: Message
    try {
      message = decode(String(data))
    } catch (error) {
      // A text that cannot be put together must not be written: the page's calls fail, and it says so.
      console.error('[window] the page said what cannot be read', error)
      return socket.terminate()
    }
    try {
      take(message)
    } catch (error) {
      console.error('[window] a message of the page failed:', error)
    }
  })
  socket.on('error', (error) => console.warn(`[window] the page's connection failed: ${error.message}`))
}
