// The built windows for a browser of its own, without a host.
import { createReadStream, existsSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { extname, join } from 'node:path'

const types: Readonly<Record<string, string>> = {
  '.html': 'text/html',
  '.js': 'text/javascript',
  '.css': 'text/css',
  '.svg': 'image/svg+xml',
}

/** Answers its address, and how to end it. */
export async function serveViews(): Promise<{ readonly origin: string; end(): void }> {
  // Only the path part counts, so a query such as ?lang=ko asks for the same file. An escaped name
  // is decoded first: /a%20b.js is looked up as "a b.js" in dist/views.
  const server = createServer((request, response) => {
    const { pathname } = new URL(request.url!, 'http://localhost')
    const path = join('dist/views', pathname === '/' ? 'index.html' : decodeURIComponent(pathname))
    if (!existsSync(path)) return void response.writeHead(404).end()
    response.writeHead(200, { 'content-type': types[extname(path)] ?? '', 'cache-control': 'max-age=3600' })
    createReadStream(path).pipe(response)
  })
  // Port 0 lets the system pick a free port, so the port can be read only once the server listens.
  await new Promise<void>((done) => server.listen(0, 'localhost', done))
  return { origin: `http://localhost:${(server.address() as AddressInfo).port}`, end: () => server.close() }
}
