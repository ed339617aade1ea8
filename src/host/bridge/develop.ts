// While somebody works on the views: serves them from their sources, and a saved change shows at once.
import type { IncomingMessage, Server, ServerResponse } from 'node:http'
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { pageHost } from './address.ts'

/**
 * Takes the server itself, because the socket that reports changes shares it with the pages.
 */
export type ServeSources = (server: Server) => Promise<(request: IncomingMessage, response: ServerResponse) => void>

export function serveSources(project: string): ServeSources {
  return async (server) => {
    // The tools are there only where the sources are.
    const { createServer } = await import('vite')
    const { default: react } = await import('@vitejs/plugin-react')
    const root = join(project, 'src', 'views', 'start')
    // The page's address names no port, so its script must look for that socket on port 80,
    // whatever port the server has. `fs.allow` covers the whole project, since `root` is only the
    // start folder.
    const vite = await createServer({
      configFile: false,
      root,
      appType: 'custom',
      plugins: [react()],
      server: {
        middlewareMode: true,
        hmr: { server, host: pageHost, clientPort: 80 },
        allowedHosts: [pageHost],
        fs: { allow: [project] },
      },
    })
    server.on('close', () => void vite.close())
    // Read from disk at each request, so an edited `index.html` shows on the next load.
    const page = async (request: IncomingMessage, response: ServerResponse) => {
      const html = await vite.transformIndexHtml(request.url!, await readFile(join(root, 'index.html'), 'utf8'))
      response.writeHead(200, { 'content-type': 'text/html; charset=utf-8' }).end(html)
    }
    return (request, response) => {
      const fail = (error: unknown) => response.writeHead(500).end(String(error))
      // Addresses of views begin with `/?` and get the page. The rest goes to Vite, and what it
      // passes on ends as 404.
      if (request.url?.startsWith('/?')) page(request, response).catch(fail)
      else vite.middlewares(request, response, () => response.writeHead(404).end())
    }
  }
}
