// Puts what a window needs for its first picture into a few files, and lists them for the host's server to preload. Left to itself
// the bundler makes a file of each piece that two lazy parts share: hundreds, and a start would ask for every one.
import { join } from 'node:path'

const entry = 'views/start/index.ts'
/** It names the root of each window. */
const roots = 'views/start/roots.tsx'
/** Stands for all other windows in the build of one. */
const otherWindow = '\0other-window'

/** The windows that somebody waits for, with the modules that their start imports. */
const starts = {
  main: [
    'views/main/desktop-main-view.tsx',
    'views/main/page-stands.ts',
    'store/planner-store.ts',
    'views/tours/desktop/install.ts',
  ],
  palette: ['views/palette/palette-view.tsx'],
  rings: ['views/rings/rings-view.tsx'],
  deskside: ['views/deskside/side-view.tsx'],
  deskboard: ['views/deskboard/board-view.tsx'],
  settings: ['views/settings/settings-window.tsx', 'views/settings/panes/books/books-pane.tsx'],
}

/**
 * One file holds a window up less than the same code in several. Those that are waited for most are built once more, each for itself;
 * phones and the other windows share a build.
 */
export const withOwnBuild = ['main', 'settings']

/** With it comes most of the planner's code, which no other window may wait for. */
const plannersOwn = 'store/planner-store.ts'

/** What the planner window fetches right behind its first page. */
const afterStart = [
  'views/shell/all-overlays.tsx',
  'views/lock/lock-words.tsx',
  'views/main/chrome/folded-strip.tsx',
  'views/commands/run.ts',
  'book/turn/curl-overlay.tsx',
  'book/shelf/desk-home.tsx',
  'paper/weekly/weekly-face.tsx',
  'paper/front/cover-page.tsx',
  'paper/front/motto-page.tsx',
  'paper/tasks/menu/popup.tsx',
  'paper/timetable/log/labels.tsx',
  'paper/timetable/start-hour-choices.tsx',
]

/** The faces that `views/start/letters.ts` asks for. */
const everyFace = /^assets\/(ui|hand-classic)-usual-.*\.ttf$/
const paperFace = /^assets\/(print|stamp-900|signs)-.*\.woff2$/

/**
 * Each file holds a window up longer than a little code that it has no use for: what several windows need comes in three files. A
 * later one may need an earlier one, never the other way round.
 */
function fileOf(views, isInSmallWindows) {
  if (views.length > 1) {
    if (views.includes('rings')) return 'every-window'
    return views.includes('main') ? 'most-windows' : 'small-windows'
  }
  if (!isInSmallWindows) return views[0]
  return views.includes('settings') ? 'small-windows' : `${views[0]}-shared`
}

function reached(from, imports) {
  const all = new Set(from)
  for (const id of all) for (const next of imports(id)) all.add(next)
  return all
}

/** All that this module imports comes in one file with it. */
export function inOneFile(name, module) {
  let all = new Set()
  return {
    name: 'in-one-file',
    buildEnd(failure) {
      if (!failure) all = reached([module.replaceAll('\\', '/')], (id) => this.getModuleInfo(id).importedIds)
    },
    outputOptions: (options) => ({ ...options, codeSplitting: { groups: [{ name, test: (id) => all.has(id) }] } }),
  }
}

/**
 * Notes in `pages` what each window's page begins with. With `own` the build is for this window alone: all that it starts with is one
 * file, and its page comes along.
 */
export function startChunks(sourceFolder, pages, own) {
  const idOf = (path) => join(sourceFolder, path).replaceAll('\\', '/')
  const names = new Map()
  const windows = Object.entries(starts).filter(([view]) => !own || view === own)
  const holdsPlanner = windows.some(([view]) => view === 'main')
  return {
    name: 'start-chunks',
    // Each other window would lengthen the list of files with which this one starts.
    resolveId: {
      order: 'pre',
      async handler(source, importer, { kind }) {
        if (!own || importer !== idOf(roots) || kind !== 'dynamic-import') return null
        const root = await this.resolve(source, importer, { skipSelf: true })
        return starts[own].some((path) => idOf(path) === root.id) ? root : otherWindow
      },
    },
    load: (id) => (id === otherWindow ? 'throw new Error("This window has a build of its own.")' : null),
    buildEnd(failure) {
      if (failure) return
      const info = (id) => this.getModuleInfo(id) ?? this.error(`No window imports ${id}.`)
      const atOnce = (id) => info(id).importedIds
      const inEveryWindow = reached([idOf(entry)], atOnce)
      const needs = windows.map(([view, paths]) => [view, reached(paths.map(idOf), atOnce)])
      const slowed = needs.find(([view, modules]) => view !== 'main' && modules.has(idOf(plannersOwn)))
      if (slowed)
        this.error(`The window "${slowed[0]}" would wait for ${plannersOwn} at its start. Something imports it.`)
      const later = reached(holdsPlanner ? afterStart.map(idOf) : [], atOnce)
      // The small windows must not get the planner's code with a piece that they load later.
      const ever = (id) => (inEveryWindow.has(id) ? [] : [...atOnce(id), ...info(id).dynamicallyImportedIds])
      const ofSmallWindows = reached(own ? [] : [...starts.palette, ...starts.deskside].map(idOf), ever)
      for (const id of this.getModuleIds()) {
        const views = needs.filter(([, modules]) => modules.has(id)).map(([view]) => view)
        if (later.has(id) && !views.includes('main')) views.push('later')
        if (own && (inEveryWindow.has(id) || views.includes(own))) names.set(id, own)
        else if (inEveryWindow.has(id)) names.set(id, 'every-window')
        else if (views.length > 0) names.set(id, fileOf(views, ofSmallWindows.has(id)))
      }
    },
    outputOptions: (options) => ({
      ...options,
      codeSplitting: { includeDependenciesRecursively: false, groups: [{ name: (id) => names.get(id) ?? null }] },
    }),
    generateBundle: {
      // Behind the page.
      order: 'post',
      handler(_, bundle) {
        const chunks = Object.values(bundle).filter(({ type }) => type === 'chunk')
        const filesOf = (paths) => {
          const ids = paths.map(idOf)
          const needed = new Set(
            chunks.filter((chunk) => ids.some((id) => id === chunk.facadeModuleId || id in chunk.modules)),
          )
          for (const chunk of needed) for (const file of chunk.imports) needed.add(bundle[file])
          return [...needed].flatMap((chunk) => [chunk.fileName, ...chunk.viteMetadata.importedCss])
        }
        const faces = (kind) => Object.keys(bundle).filter((file) => kind.test(file))
        for (const [view, paths] of windows) {
          if (!own && withOwnBuild.includes(view)) continue
          const preloads = filesOf(paths)
          if (['main', 'palette', 'settings'].includes(view)) preloads.push(...faces(everyFace))
          if (view === 'main') preloads.push(...faces(paperFace))
          pages[view] = { preloads, ...(own && { html: bundle['index.html'].source }) }
        }
        if (own) delete bundle['index.html']
      },
    },
  }
}
