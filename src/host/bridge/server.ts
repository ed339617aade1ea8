// Serves the program's own files to its windows and takes their sockets. It listens on this machine only, and knows the
// files from a list made at start, so that no request can name another.
import { createReadStream, readdirSync } from 'node:fs'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { randomBytes } from 'node:crypto'
import { pipeline } from 'node:stream'
import { extname, join } from 'node:path'
import { type WebSocket, WebSocketServer } from 'ws'
import { handedId } from '../../bridge/port.ts'
import { contentPolicy } from '../../services/content-policy.ts'
import type { HandOver } from '../desktop/contract.ts'
import { emptyPage, handedPath, pageHost, pageOrigin, socketPath } from './address.ts'
import type { ServeSources } from './develop.ts'
import { listen, type Listening } from './listen.ts'
import { readPages } from './pages.ts'

const emptyHtml = '<!doctype html><title>Quillmoor</title><body style="background:#f6f4ef">'

const ticketLifeMs = 30_000
/** A planner text may have 128 million characters. */
const largestMessage = 512 * 1024 * 1024

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.txt': 'text/plain; charset=utf-8',
  '.json': 'application/json',
  '.map': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
  '.ttf': 'font/ttf',
  '.ogg': 'audio/ogg',
  '.glb': 'model/gltf-binary',
  '.wasm': 'application/wasm',
}

export interface PageServer {
  readonly port: number
  /** A ticket lets one page connect once, within half a minute; its socket is handed over then. */
  issueTicket(take: (socket: WebSocket) => void): string
  readonly handOver: HandOver
  close(): Promise<void>
}

export interface ServerOptions {
  /** The folder of the built views. */
  folder: string
  /** Names under which a browser may ask; the windows' own when absent. */
  hosts?: (port: number) => readonly string[]
  /** 0 takes a free one. */
  port?: number
  /** It listens already. */
  listening?: Listening
  /** Addresses outside that the planner window may reach. */
  reach?: readonly string[]
  /** Serves the views from their sources instead. */
  develop?: ServeSources
}

export async function startPageServer(options: ServerOptions): Promise<PageServer> {
  const files = new Set(filesIn(options.folder))
  const builtPages = readPages(options.folder)
  const [pages, handed] = [tickets<(socket: WebSocket) => void>(), tickets<Parameters<HandOver>[0]>()]
  const sockets = new WebSocketServer({ noServer: true, maxPayload: largestMessage, clientTracking: true })
  const { server, port, serve } = options.listening ?? (await listen(options.port))
  const hosts = options.hosts?.(port) ?? [pageHost]
  const sources = await options.develop?.(server)

  serve((request, response) => {
    if (!hosts.includes(request.headers.host ?? '')) return refuse(response, 403)
    if (request.method !== 'GET' && request.method !== 'HEAD') return refuse(response, 405)
    if (!URL.canParse(request.url ?? '/', pageOrigin)) return refuse(response, 400)
    const { pathname, searchParams } = new URL(request.url ?? '/', pageOrigin)
    if (pathname === emptyPage) return response.writeHead(200, { 'content-type': types['.html'] }).end(emptyHtml)
    if (pathname.startsWith(handedPath)) return void answerHanded(pathname.slice(handedPath.length), response)
    if (sources) return sources(request, response)
    const name = pathname === '/' ? 'index.html' : pathname.slice(1)
    if (!files.has(name) || !types[extname(name)]) return refuse(response, 404)
    const view = searchParams.get('view') ?? 'main'
    // A scene sets the looks that it shows. In somebody's own browser they would stay, and any link can name a scene.
    if (options.hosts && view === 'snap') return response.writeHead(302, { location: '/' }).end()
    const page = pathname === '/' ? builtPages.get(searchParams.get('view') ?? '') : undefined
    response.writeHead(200, {
      ...(page && { link: page.link }),
      'content-type': types[extname(name)],
      // The names of built files change with their content. What a worker may reach stands in the answer that brought its script.
      'cache-control':
        name.startsWith('assets/') && !name.includes('-worker-') ? 'public, max-age=31536000, immutable' : 'no-cache',
      'content-security-policy':
        view === 'main' ? contentPolicy(options.reach ?? [], { wasm: true }) : contentPolicy([]),
      'cross-origin-resource-policy': 'same-origin',
      'referrer-policy': 'no-referrer',
      'x-content-type-options': 'nosniff',
      'x-frame-options': 'DENY',
    })
    if (request.method === 'HEAD') return response.end()
    if (page?.html) return response.end(page.html)
    // Closes both when either breaks off, as pages do that are left while they load.
    pipeline(createReadStream(join(options.folder, name)), response, () => {})
  })

  async function answerHanded(ticket: string, response: ServerResponse): Promise<void> {
    const file = await handed
      .redeem(ticket)?.()
      .catch(() => null)
    if (!file) return refuse(response, 404)
    response.writeHead(200, {
      [handedId]: file.id,
      'content-type': types['.json'],
      'content-length': file.bytes.length,
      'cache-control': 'no-store',
      'cross-origin-resource-policy': 'same-origin',
      'x-content-type-options': 'nosniff',
    })
    response.end(file.bytes)
  }

  server.on('upgrade', (request: IncomingMessage, socket, head) => {
    // From here on the server no longer listens to this socket, and an error that nobody hears is thrown.
    socket.on('error', () => socket.destroy())
    // The tools have a connection of their own to the page.
    if (sources && request.url !== socketPath) return
    const take = pages.redeem(String(request.headers['sec-websocket-protocol'] ?? ''))
    const { host, origin } = request.headers
    if (!take || host !== pageHost || origin !== pageOrigin || request.url !== socketPath) {
      // Left half open, it would keep the server from closing.
      socket.end('HTTP/1.1 403 Forbidden\r\n\r\n', () => socket.destroy())
      return
    }
    sockets.handleUpgrade(request, socket, head, take)
  })

  return {
    port,
    issueTicket: pages.issue,
    handOver: (read) => handedPath + handed.issue(read),
    async close() {
      for (const socket of sockets.clients) socket.terminate()
      server.closeAllConnections()
      await new Promise((done) => server.close(done))
    },
  }
}

/** With their ways from there. Told to go through the folders itself, Node asks for the kind of each file anew. */
function filesIn(folder: string, way = ''): string[] {
  return readdirSync(join(folder, way), { withFileTypes: true }).flatMap((each) =>
    each.isDirectory() ? filesIn(folder, `${way}${each.name}/`) : [way + each.name],
  )
}

/** Each works once, for half a minute. */
function tickets<Right>() {
  const open = new Map<string, { right: Right; until: number }>()
  return {
    issue(right: Right): string {
      for (const [old, { until }] of open) if (until < Date.now()) open.delete(old)
      const ticket = randomBytes(32).toString('base64url')
      open.set(ticket, { right, until: Date.now() + ticketLifeMs })
      return ticket
    },
    redeem(ticket: string): Right | undefined {
      const known = open.get(ticket)
      open.delete(ticket)
      return known && known.until >= Date.now() ? known.right : undefined
    },
  }
}

function refuse(response: ServerResponse, status: number): void {
  response.writeHead(status, { 'content-type': 'text/plain' }).end()
}
