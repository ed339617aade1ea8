// Paints the desks and scenes of the touch forms into assets/desk and assets/bg; desk-pictures/README.md tells how.
//   node scripts/make-desk-pictures.mjs [theme …] [--quick] [--derived] [--look FOLDER]
import { existsSync, mkdirSync, mkdtempSync, readdirSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { parseArgs } from 'node:util'
import { chromium } from 'playwright'
import { createServer } from 'vite'
import { findBrowser } from './browser.mjs'

const MOST_BYTES = { file: 500_000, all: 12_000_000 }
const projectFolder = fileURLToPath(new URL('..', import.meta.url))
const assets = join(projectFolder, 'assets')

const { values: options, positionals } = parseArgs({
  allowPositionals: true,
  options: { quick: { type: 'boolean' }, derived: { type: 'boolean' }, look: { type: 'string' } },
})

/**
 * Faults are gathered rather than thrown, so one run reports them all; any of them makes the exit
 * code 1.
 */
const faults = []
/**
 * A cache of this run's own, used by each server that it starts and removed at the end.
 */
const cacheDir = mkdtempSync(join(tmpdir(), 'desk-pictures-'))
const browser = await chromium.launch({
  executablePath: findBrowser() ?? undefined,
  args: ['--enable-unsafe-swiftshader', '--disable-gpu-watchdog', '--disable-accelerated-2d-canvas'],
})
try {
  const all = await withPage((call) => call('themeIds'))
  const unknown = positionals.find((id) => !all.includes(id))
  // Asked before anything is painted, so a mistyped name costs no work.
  if (unknown) throw new Error(`There is no desk "${unknown}". These are: ${all.join(', ')}.`)
  const themes = positionals.length ? positionals : all
  // With --derived the painted pictures on disk are kept and only what is made from them is
  // renewed.
  if (!options.derived) await withPage((call) => forEach(themes, 'painted', (id) => call('paint', id, options)))
  // A page of its own, because the program's table of pictures must know the new files.
  await withPage(async (call) => {
    await forEach(themes, 'derived', (id) => call('derive', id, options))
    // Every file that the program would use for these desks must exist by now.
    for (const id of themes)
      for (const file of await call('filesInUse', id))
        if (!existsSync(join(assets, file))) faults.push(`${file} is missing`)
  })
} finally {
  await browser.close()
  rmSync(cacheDir, { recursive: true, force: true })
}

/**
 * Both folders count in full, not just the desks named for this run.
 */
const bytes = ['desk', 'bg'].map((folder) => bytesIn(join(assets, folder))).reduce((a, b) => a + b)
if (bytes > MOST_BYTES.all) faults.push('the pictures are too large together')
console.log([`${(bytes / 1e6).toFixed(1)} MB in all`, ...faults].join('\n'))
process.exitCode = faults.length ? 1 : 0

/**
 * One desk after the other, with the time that each took.
 */
async function forEach(themes, done, work) {
  for (const id of themes) {
    const start = Date.now()
    await work(id)
    console.log(`${id}: ${done} in ${Math.round((Date.now() - start) / 1000)} s`)
  }
}

/** The page imports the program's own modules, so that pictures and program share one set of numbers. */
async function withPage(work) {
  const server = await createServer({
    configFile: false,
    root: projectFolder,
    cacheDir,
    logLevel: 'warn',
    optimizeDeps: { noDiscovery: true, include: ['react', 'zustand', 'zustand/vanilla'] },
    server: { port: 0, watch: null, hmr: false, ws: false },
  })
  const page = await browser.newPage()
  try {
    await server.listen()
    // Vite knows its addresses only once it listens, and port 0 lets the system choose a free one.
    const [address] = server.resolvedUrls.local
    // The page can't write files itself, so it hands them over through these functions. They are
    // exposed before the page opens, so they are there when its modules run.
    await page.exposeFunction('saveAsset', (path, base64) => save(join(assets, path), base64, MOST_BYTES.file))
    await page.exposeFunction('saveSheet', (name, base64) => save(join(options.look, name), base64, Infinity))
    await page.exposeFunction('reportFault', (text) => faults.push(text))
    // An empty page stands in for the program's own at this address, so the program doesn't start.
    // All other requests still reach Vite, which serves the modules from the same origin.
    await page.route(address, (route) => route.fulfill({ contentType: 'text/html', body: '<!doctype html>' }))
    await page.goto(address)
    return await work((name, ...values) =>
      page.evaluate(
        async ([file, call, given]) => (await import(file))[call](...given),
        ['/scripts/desk-pictures/page.mjs', name, values],
      ),
    )
  } finally {
    await page.close()
    await server.close()
  }
}

/**
 * A file that is too large is noted as a fault but still written, so that it can be looked at.
 */
function save(path, base64, mostBytes) {
  const content = Buffer.from(base64, 'base64')
  if (content.length > mostBytes) faults.push(`${path} has ${content.length} bytes`)
  mkdirSync(dirname(path), { recursive: true })
  writeFileSync(path, content)
}

function bytesIn(folder) {
  // A folder that does not exist yet counts as empty.
  if (!existsSync(folder)) return 0
  const files = readdirSync(folder, { recursive: true }).map((name) => statSync(join(folder, name)))
  return files.reduce((sum, file) => sum + (file.isFile() ? file.size : 0), 0)
}
