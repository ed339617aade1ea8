// A server on this computer that stands for one of the publisher's: it notes every request and answers as the test says.
import { createServer, type IncomingHttpHeaders, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'

export interface PeerRequest {
  readonly method: string
  readonly path: string
  readonly headers: IncomingHttpHeaders
  readonly body: string
}

/** A status, something to send as JSON, or nothing once the response has been taken in hand. */
export type PeerAnswer = (request: PeerRequest, response: ServerResponse) => unknown

export async function startPeer(answer: PeerAnswer) {
  const requests: PeerRequest[] = []
  const server = createServer(async (incoming, response) => {
    const body = Buffer.concat(await incoming.toArray()).toString()
    const request = { method: incoming.method!, path: incoming.url!, headers: incoming.headers, body }
    requests.push(request)
    const said = await peer.answer(request, response)
    if (typeof said === 'number') response.writeHead(said).end()
    else if (said !== undefined) response.end(JSON.stringify(said))
  })
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening))
  const peer = {
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    requests,
    answer,
    close() {
      server.closeAllConnections()
      server.close()
    },
  }
  return peer
}

export type Peer = Awaited<ReturnType<typeof startPeer>>
