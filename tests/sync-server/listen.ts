// Puts the sync server on a port of this machine.
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { text } from 'node:stream/consumers'
import { WebSocketServer } from 'ws'
import { SyncService } from './service.ts'

/** The program's pages have an origin of their own. */
const crossOrigin = {
  'access-control-allow-origin': '*',
  'access-control-allow-methods': 'GET, POST, PUT, PATCH, DELETE',
  'access-control-allow-headers': 'Authorization, Content-Type',
  'access-control-expose-headers': 'Retry-After',
  'access-control-max-age': '600',
}

/**
 * Puts a `SyncService` behind HTTP and WebSocket on one loopback port. A request's body is read
 * whole and handed to `handle`, while a socket goes to `attach`, and its messages and its end are
 * passed on. The address is known only once the server listens, so it is returned after that.
 */
export interface RunningSyncServer {
  readonly url: string
  readonly service: SyncService
  close(): Promise<void>
}

/**
 * Port 0 lets the system choose a free one. With a port and a service given, the same state can be
 * served again at the same address.
 */
export async function startSyncServer(port = 0, service = new SyncService()): Promise<RunningSyncServer> {
  const server = createServer((request, response) => {
    const { method = 'GET', url = '/', headers } = request
    if (method === 'OPTIONS') return void response.writeHead(204, crossOrigin).end()
    text(request)
      .then((body) => {
        // Without an answer the connection is dropped, so the client sees a failed request and no
        // status. The same happens when reading the body or handling it throws.
        const answer = service.handle({ method, url, authorization: headers.authorization, body })
        if (answer) response.writeHead(answer.status, { ...crossOrigin, ...answer.headers }).end(answer.body)
        else response.destroy()
      })
      .catch(() => response.destroy())
  })

  // The token is offered as a subprotocol, and must not come back as the chosen one.
  const handleProtocols = (offered: Set<string>) => offered.has('quillmoor.v1') && 'quillmoor.v1'
  // Sockets come in as upgrades on the same HTTP server; a message above 65,536 bytes closes its
  // socket.
  const sockets = new WebSocketServer({ server, handleProtocols, maxPayload: 65_536 })
  sockets.on('connection', (socket, { url = '', headers }) => {
    // Splits "quillmoor.v1, abc" into its two parts, dropping the spaces after the comma.
    const protocols = (headers['sec-websocket-protocol'] ?? '').split(/,\s*/)
    const attached = service.attach(url, protocols, {
      send: (message) => socket.send(message),
      close: (code) => socket.close(code),
    })
    socket.on('message', (data: Buffer) => attached?.receive(data.toString()))
    socket.on('close', () => attached?.closed())
    // An `error` event without a listener would be thrown and could end the whole test process.
    socket.on('error', () => socket.terminate())
  })

  // A port that is already taken rejects here, where the start would otherwise wait without end.
  await new Promise<void>((listening, failed) => server.once('error', failed).listen(port, '127.0.0.1', listening))
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    service,
    async close() {
      // Upgraded sockets are not covered by `closeAllConnections`, and `server.close` calls back
      // only once every connection has ended, so they are terminated first.
      for (const socket of sockets.clients) socket.terminate()
      server.closeAllConnections()
      await new Promise((closed) => server.close(closed))
    },
  }
}
