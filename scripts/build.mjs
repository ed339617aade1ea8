// Builds the views and the host into dist/, each only when a source is newer than the last build.
import { spawn } from 'node:child_process'
import {
  copyFileSync,
  cpSync,
  mkdirSync,
  readFileSync,
  readdirSync,
  renameSync,
  rmSync,
  statSync,
  utimesSync,
  writeFileSync,
} from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { projectFolder } from './prepare.mjs'

const inProject = (...parts) => join(projectFolder, ...parts)
const sources = [
  'src',
  'assets',
  'scripts/build.mjs',
  'scripts/english-beside-texts.mjs',
  'scripts/notices.mjs',
  'scripts/start-chunks.mjs',
  'scripts/usual-letters.mjs',
  'scripts/texts.mjs',
  'package-lock.json',
]

/** On a busy machine the tools would remark on their own slowness. */
const quiet = { checks: { pluginTimings: false } }

/** The scripts of the windows that have a build of their own lie here. A phone has no use for them. */
export const ownViews = 'assets/windows'

const namesIn = (folder) => ({
  entryFileNames: `${folder}/[name]-[hash].js`,
  chunkFileNames: `${folder}/[name]-[hash].js`,
  assetFileNames: ({ names }) => `${names[0]?.endsWith('.css') ? folder : 'assets'}/[name]-[hash][extname]`,
})

const stamp = inProject('dist', '.built')
const thisScript = fileURLToPath(import.meta.url)

/** Whether no source is newer than the last build. */
export function isUpToDate() {
  const built = statSync(stamp, { throwIfNoEntry: false })?.mtimeMs ?? 0
  return !sources.some((source) => changedSince(inProject(source), built))
}

/**
 * The build has a process of its own. It is the same whoever asks for it, also under a test runner that calls everything "test",
 * and the memory of its tools is free again while the program runs.
 */
export async function buildWhenChanged() {
  if (isUpToDate()) return
  console.log('Building …')
  const child = spawn(process.execPath, [thisScript], {
    cwd: projectFolder,
    stdio: ['ignore', 'inherit', 'inherit'],
    env: { ...process.env, NODE_ENV: 'production' },
  })
  const code = await new Promise((done, fail) => child.on('exit', done).on('error', fail))
  if (code !== 0) throw new Error('the build failed; its message stands above.')
}

async function buildNow() {
  const started = new Date()
  const { build } = await import('vite')
  const { default: react } = await import('@vitejs/plugin-react')
  const { writeNotices } = await import('./notices.mjs')
  const { inOneFile, startChunks, withOwnBuild } = await import('./start-chunks.mjs')
  const { englishBesideTexts } = await import('./english-beside-texts.mjs')
  rmSync(stamp, { force: true })
  // A program that still runs keeps its parts until all is built.
  const newViews = inProject('dist/new-views')
  rmSync(newViews, { recursive: true, force: true })
  const pages = {}
  const viewsOf = (own) =>
    build({
      configFile: false,
      logLevel: 'warn',
      root: inProject('src/views/start'),
      base: '/',
      publicDir: false,
      plugins: [
        englishBesideTexts(projectFolder),
        react(),
        unpackedStartFonts(),
        startChunks(inProject('src'), pages, own),
      ],
      build: {
        outDir: newViews,
        // The builds of some windows lie beside each other.
        emptyOutDir: false,
        target: 'chrome120',
        sourcemap: true,
        chunkSizeWarningLimit: 4000,
        // It would be one more file, on which each start waits. Without it an old browser asks for the files a little later.
        modulePreload: { polyfill: false },
        // A single Korean letter would have the browser decode the whole script into two bytes a letter at each start.
        rolldownOptions: {
          // What one window loads late, another may need at once.
          checks: { ...quiet.checks, ineffectiveDynamicImport: false },
          output: {
            minify: { compress: true, mangle: true, codegen: { asciiOnly: true } },
            ...(own && namesIn(`${ownViews}/${own}`)),
          },
        },
        // Small files stay files: the content policy of the views allows no data addresses for scripts and fonts.
        assetsInlineLimit: 0,
      },
    })
  await Promise.all([
    ...[undefined, ...withOwnBuild].map(viewsOf),
    build({
      configFile: false,
      logLevel: 'warn',
      root: projectFolder,
      publicDir: false,
      plugins: [inOneFile('begin', inProject('src/host/desktop/chromium/begin.ts'))],
      build: {
        ssr: true,
        outDir: inProject('dist/host'),
        emptyOutDir: true,
        target: 'node20',
        sourcemap: true,
        rolldownOptions: {
          ...quiet,
          input: {
            host: inProject('src/host/desktop/chromium/main.ts'),
            'check-worker': inProject('src/host/data/check-worker.ts'),
          },
          output: { entryFileNames: '[name].mjs', chunkFileNames: '[name].mjs', minifyInternalExports: false },
        },
      },
    }),
  ])
  rmSync(inProject('dist/views'), { recursive: true, force: true })
  renameSync(newViews, inProject('dist/views'))
  writeFileSync(inProject('dist/views/pages.json'), JSON.stringify(pages))
  await unpackHandFonts()
  cpSync(inProject('assets/demo-photos'), inProject('dist/views/demo-photos'), { recursive: true })
  writeNotices(inProject('dist/views'))
  copyFileSync(inProject('assets/icon/icon.ico'), inProject('dist/icon.ico'))
  mkdirSync(inProject('dist'), { recursive: true })
  writeFileSync(stamp, '')
  // A file saved while the build ran belongs to the next build.
  utimesSync(stamp, started, started)
}

/**
 * The host for Electron, in one piece but for the three packages that are put beside it. `sealed` is written into it: the
 * fingerprint of the native module, and the name of the build.
 */
export async function buildForElectron(outDir, sealed = {}) {
  await buildForNode(outDir, sealed, {
    main: 'src/host/desktop/electron/main.ts',
    'check-worker': 'src/host/data/check-worker.ts',
  })
  copyFileSync(inProject('src/host/desktop/electron/preload.cjs'), join(outDir, 'preload.cjs'))
}

export async function buildForNode(outDir, { koffi = '', build: name = '' }, entries) {
  const { build } = await import('vite')
  await build({
    configFile: false,
    logLevel: 'warn',
    root: projectFolder,
    publicDir: false,
    define: { 'import.meta.env.KOFFI_SEAL': JSON.stringify(koffi), 'import.meta.env.BUILD': JSON.stringify(name) },
    // The last two serve the views from their sources, which an installed program never does.
    ssr: { noExternal: true, external: ['electron', 'koffi', 'ws', 'vite', '@vitejs/plugin-react'] },
    build: {
      ssr: true,
      outDir,
      emptyOutDir: true,
      target: 'node20',
      rolldownOptions: {
        ...quiet,
        input: Object.fromEntries(Object.entries(entries).map(([entry, file]) => [entry, inProject(file)])),
        output: { entryFileNames: '[name].mjs', chunkFileNames: '[name].mjs' },
      },
    },
  })
}

/** A font of the project as a TrueType file. */
export async function unpackFont(name) {
  const { default: wawoff2 } = await import('wawoff2')
  return wawoff2.decompress(readFileSync(inProject(`assets/fonts/${name}.woff2`)))
}

/** The fonts that every window waits for, with the names of their copies. */
const fontsAtStart = { ui: 'QuillmoorInterface', 'hand-classic': 'QuillmoorClassicStart' }

/** Once for all builds of the views: one would read a copy while another still writes it. */
let unpacked

async function unpackStartFonts() {
  mkdirSync(inProject('dist/unpacked'), { recursive: true })
  const { keepUsualLetters, letterRanges } = await import('./usual-letters.mjs')
  for (const [name, copy] of Object.entries(fontsAtStart)) {
    const whole = await unpackFont(name)
    writeFileSync(inProject(`dist/unpacked/${name}.ttf`), whole)
    writeFileSync(inProject(`dist/unpacked/${name}-usual.ttf`), keepUsualLetters(whole, copy))
  }
  return letterRanges()
}

/**
 * Unpacking and checking these fonts would be the longest steps of a window's start. The packed ones stay for pictures. The usual
 * letters have a file of their own: the whole font is fetched only once a rare syllable is drawn, as the next family of the list.
 */
const unpackedStartFonts = () => ({
  name: 'unpacked-start-fonts',
  enforce: 'pre',
  async transform(css, id) {
    if (!id.endsWith('/paper/text/fonts.css')) return
    const { usual, rare } = await (unpacked ??= unpackStartFonts())
    let code = css
    for (const name of Object.keys(fontsAtStart)) {
      const rule = new RegExp(`@font-face \\{[^}]*url\\('([./]*)assets/fonts/${name}\\.woff2'\\)[^}]*\\}`)
      code = code.replace(rule, (face, way) => {
        const from = (file, range) =>
          face
            .replace('url(', `url('${way}dist/unpacked/${file}') format('truetype'), url(`)
            .replace('}', `  unicode-range: ${range};\n}`)
        const ofRare = from(`${name}.ttf`, rare)
          .replace(/font-family: '(.*)'/, "font-family: '$1 Rare'")
          // While one is fetched, "block" would hide the usual letters beside it too.
          .replace('font-display: block', 'font-display: swap')
        return `${ofRare}\n${from(`${name}-usual.ttf`, usual)}`
      })
    }
    return { code, map: null }
  },
})

/** The handwritings that pictures of pages take along cut down to their letters; only unpacked files can be cut. */
async function unpackHandFonts() {
  mkdirSync(inProject('dist/views/fonts'), { recursive: true })
  for (const name of ['hand-classic', 'hand-cute'])
    writeFileSync(inProject(`dist/views/fonts/${name}.ttf`), await unpackFont(name))
}

/** Folders count too: a file that was deleted or renamed only shows there. */
function changedSince(path, time) {
  const now = statSync(path, { throwIfNoEntry: false })
  if (!now) return false
  if (now.mtimeMs > time) return true
  return now.isDirectory() && readdirSync(path).some((name) => changedSince(join(path, name), time))
}

if (process.argv[1] === thisScript) await buildNow()
