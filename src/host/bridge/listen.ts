// The browser is told the port at its start, long before there are pages to serve. What it asks for meanwhile waits.
import { createServer, type RequestListener, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'

export interface Listening {
  readonly server: Server
  readonly port: number
  /** Answers what was asked before, too. */
  serve(answer: RequestListener): void
}

/** On this machine only. 0 takes a free port. */
export async function listen(port = 0): Promise<Listening> {
  let serve: Listening['serve'] = () => {}
  const served = new Promise<RequestListener>((done) => (serve = done))
  const server = createServer(async (request, response) => (await served)(request, response))
  await new Promise<void>((done, fail) => server.once('error', fail).listen(port, '127.0.0.1', done))
  return { server, port: (server.address() as AddressInfo).port, serve }
}
