// Measurements that need a page: canvases, fonts, layout.
import { chromium } from 'playwright'
import { createServer } from 'vite'
import { findBrowser } from '../../scripts/browser.mjs'

/** Calls an exported function of a module in a page of its own and gives what it answers. */
export async function runInPage(module: `/src/${string}`, name: string, argument?: number): Promise<number> {
  // People run the built program, whose React doesn't check itself.
  process.env.NODE_ENV = 'production'
  const server = await createServer({
    configFile: false,
    cacheDir: 'node_modules/.vite/bench',
    // The files that a build makes, such as unpacked fonts.
    publicDir: 'dist/views',
    logLevel: 'error',
    server: { host: '127.0.0.1', port: 0, hmr: false, watch: null },
    optimizeDeps: {
      include: [
        'react',
        'react-dom',
        'react-dom/client',
        'react/jsx-runtime',
        'react/jsx-runtime',
        'zustand',
        'zustand/vanilla',
      ],
    },
  })
  const browser = await chromium.launch({
    executablePath: findBrowser() ?? undefined,
    args: ['--enable-features=CanvasDrawElement'],
  })
  try {
    await server.listen()
    const page = await browser.newPage()
    // An empty page that may load the program's modules.
    const address = server.resolvedUrls!.local[0]!
    await page.route(address, (route) => route.fulfill({ contentType: 'text/html', body: '<!doctype html>' }))
    await page.goto(address)
    return await page.evaluate(async ([file, call, value]) => (await import(file))[call](value), [
      module,
      name,
      argument,
    ] as const)
  } finally {
    await browser.close()
    await server.close()
  }
}
