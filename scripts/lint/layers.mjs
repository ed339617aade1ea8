// Lint rule: a folder of src imports only from those that stand before it, and only packages that run where it runs.
import { isBuiltin } from 'node:module'

/** Each folder of `src` and where its files may import from, besides their own folder. */
const shared = ['core', 'bridge']
const drawing = [...shared, 'store', 'ui', 'paper']
const subjects = ['book', 'sync', 'print', 'online']
export const layers = {
  core: [],
  bridge: ['core'],
  services: shared,
  host: [...shared, 'services'],
  store: shared,
  ui: [...shared, 'store'],
  paper: [...shared, 'store', 'ui'],
  ...Object.fromEntries(subjects.map((name) => [name, drawing])),
  devices: [...drawing, ...subjects, 'services'],
  views: [...drawing, ...subjects, 'devices'],
}

const importDirections = {
  create(context) {
    const [root, folder] = placeOf(context.filename)
    if (folder === undefined) return {}
    const check = (node) => {
      const wanted = node.source?.value
      if (typeof wanted !== 'string') return
      if (!wanted.startsWith('.')) {
        const message = isForDevelopment(context.filename) ? null : packageComplaint(folder, wanted)
        if (message) context.report({ node, message })
        return
      }
      const [otherRoot, other] = placeOf(new URL(wanted, `file://${context.filename.replaceAll('\\', '/')}`).pathname)
      if (otherRoot !== root || other === undefined || other === folder) return
      // The services are tested on the real files and requests of those who use them.
      if (isForDevelopment(context.filename) && folder === 'services' && layers[other]?.includes(folder)) return
      if (!(layers[folder] ?? []).includes(other))
        context.report({
          node,
          message: `${folder} may not import from ${other}. Move what both need up to a folder that both may use.`,
        })
    }
    return {
      ImportDeclaration: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
      ImportExpression: check,
    }
  },
}

/** Tests and measurements run in the surroundings that they choose. */
const isForDevelopment = (file) => /(\.(test|bench)\.tsx?|[\\/]testing\.ts)$/.test(file)

/** Folders whose code also runs, or only runs, where there is no document. */
const withoutDocument = ['core', 'bridge', 'services', 'host']

function packageComplaint(folder, wanted) {
  if (folder !== 'host' && isBuiltin(wanted)) return `${folder} runs in views too: it may not use Node.`
  if (withoutDocument.includes(folder) && /^(react|react-dom|zustand)(\/|$)/.test(wanted))
    return `${folder} runs in the host too: it may not use ${wanted}.`
  return null
}

/** The place of `src` and the folder in it. */
function placeOf(file) {
  const parts = file.replaceAll('\\', '/').split('/')
  const src = parts.lastIndexOf('src')
  return src < 0 || src + 2 >= parts.length ? [null] : [parts.slice(0, src).join('/'), parts[src + 1]]
}

export default { meta: { name: 'quillmoor' }, rules: { 'import-directions': importDirections } }
