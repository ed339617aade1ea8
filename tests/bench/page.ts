// Measurements that need a page: canvases, fonts, layout. All share one browser; each gets a fresh page.
import { existsSync, readFileSync } from 'node:fs'
import { basename, join, resolve } from 'node:path'
import { type Browser, chromium } from 'playwright'
import { build } from 'vite'
import { findBrowser } from '../../scripts/browser.mjs'

/** Never reached: every request of the page is answered from the build. */
const address = 'http://localhost/'

let browser: Promise<Browser> | undefined
const builds = new Map<string, Promise<string>>()

/** Calls an exported function of a module in a page of its own and gives what it answers. */
export async function runInPage(module: `/src/${string}`, name: string, argument?: number): Promise<number> {
  if (!builds.has(module)) builds.set(module, buildPage(module))
  const folder = await builds.get(module)!
  browser ??= chromium.launch({
    executablePath: findBrowser() ?? undefined,
    args: ['--enable-features=CanvasDrawElement'],
  })
  const page = await (await browser).newPage()
  try {
    await page.route(`${address}**`, (route) => {
      const { pathname } = new URL(route.request().url())
      if (pathname === '/') return route.fulfill({ contentType: 'text/html', body: '<!doctype html>' })
      // The program's own build has the unpacked fonts.
      const path = [folder, 'dist/views'].map((root) => join(root, pathname)).find((file) => existsSync(file))
      return route.fulfill(path ? { path } : { status: 404 })
    })
    await page.goto(address)
    return await page.evaluate(async ([file, call, value]) => (await (await import(file)).load())[call](value), [
      '/entry.js',
      name,
      argument,
    ] as const)
  } finally {
    await page.close()
  }
}

export async function closePages(): Promise<void> {
  await (await browser)?.close()
  browser = undefined
}

/** Builds the module as the program is built, and answers the folder. */
async function buildPage(module: string): Promise<string> {
  // People run the built program, whose React doesn't check itself.
  process.env.NODE_ENV = 'production'
  const outDir = resolve('dist/bench/pages', basename(module))
  // A module that is loaded on demand brings its styles along; an entry would leave them to a page that links them.
  const importOf = (path: string) => `import(${JSON.stringify(resolve(path))})`
  // React looks for the counter once, as it loads, and a chunk that several share runs before the module's own imports.
  const counts = readFileSync(`.${module}`, 'utf8').includes('drawn-components')
  const counter = counts ? `await ${importOf('tests/drawn-components.ts')};` : ''
  const bridge = `await (await ${importOf('src/bridge/current.ts')}).loadBrowserBridge();`
  const entry = `export async function load() { ${counter} ${bridge} return ${importOf(`.${module}`)} }`
  await build({
    configFile: false,
    logLevel: 'error',
    publicDir: false,
    plugins: [
      {
        name: 'entry',
        resolveId: (id) => (id === 'entry' ? '\0entry' : null),
        load: (id) => (id === '\0entry' ? entry : null),
      },
    ],
    build: {
      outDir,
      emptyOutDir: true,
      target: 'chrome120',
      // Some rows count components by their names.
      minify: false,
      assetsInlineLimit: 0,
      rolldownOptions: { input: 'entry', preserveEntrySignatures: 'strict', output: { entryFileNames: 'entry.js' } },
    },
  })
  return outDir
}
