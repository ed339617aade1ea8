// The one road between the host and the page of a window, whatever shows that window.
import type { WebSocket } from 'ws'
import { firstKeysName, ignoreUnseen, keepFirstKeys } from '../../bridge/first-input.ts'
import { handedId, openPort, portName } from '../../bridge/port.ts'
import { createWire } from '../../bridge/wire.ts'
import { keyCodeOf } from '../../core/base/key-code.ts'
import type { DesktopWindow, ViewService } from '../desktop/contract.ts'
import { hearFrames } from './frames.ts'
import { pageOrigin, socketPath } from './address.ts'
import type { PageServer } from './server.ts'

const wire = createWire()

export interface Road {
  /** Dropped while no page is connected. */
  push(name: string, value: unknown): void
  /**
   * The script that runs before the page's own: it connects with a ticket that no address, file or log ever holds. `more` runs
   * after it, and knows the page's end as `port`.
   */
  startScript(more?: string): string
}

interface Ends {
  server: PageServer
  window: () => DesktopWindow
  service: () => ViewService
  /** Sees each one-way message first; true when it was for the driver, and is none of the bridge. */
  takenByDriver: (name: string, args: unknown[]) => boolean
}

export function createRoad({ server, window, service, takenByDriver }: Ends): Road {
  let socket: WebSocket | null = null

  function connect(next: WebSocket) {
    socket?.terminate()
    socket = next
    hearFrames(next, {
      call: (name, args) => service().call(window(), name, args),
      hear(way, name, args) {
        if (takenByDriver(name, args)) return
        if (way === 'send') service().send(window(), name, args)
        else service().listen(window(), name)
      },
    })
  }

  return {
    push(name, value) {
      if (socket?.readyState === 1) socket.send(wire.encode({ way: 'push', name, value }))
    },
    startScript(more = '') {
      const address = `${pageOrigin.replace('http', 'ws')}${socketPath}`
      const given = JSON.stringify([
        address,
        server.issueTicket(connect),
        service().startValues(window(), server.handOver),
      ])
      // A window that is still on its way to its first, empty page must not use up the ticket there.
      return `if (window === top && location.origin === ${JSON.stringify(pageOrigin)} && location.pathname === '/') {
        const port = (${openPort})(...${given}, (${createWire})(), ${JSON.stringify(handedId)})
        Object.defineProperty(window, ${JSON.stringify(portName)}, { value: port });
        if (port.start.view !== 'palette') (${ignoreUnseen})();
        if (port.start.view === 'main') window[${JSON.stringify(firstKeysName)}] = (${keepFirstKeys})(true, ${keyCodeOf});
        ${more}
      }`
    },
  }
}
