// Makes the models of the 3D book and their light pictures in assets/book3d, from fixed seeds and the program's own measures.
// node scripts/make-book-models.mjs [--models] [LAYOUT …]    With --models the sets for each desk are left as they are.
import { mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { chromium } from 'playwright'
import { PNG } from 'pngjs'
import { createServer } from 'vite'
import { bakerFor } from './book-models/light.mjs'
import { modelFile } from './book-models/model-file.mjs'
import { checkRings, flatQuad, shapeOf } from './book-models/shape.mjs'
import { findBrowser } from './browser.mjs'
import { projectFolder } from './prepare.mjs'

const FOLDER = join(projectFolder, 'assets/book3d')
const FACTS = join(projectFolder, 'src/core/book3d/model-facts.json')
const MOST_BYTES = 8_000_000
/**
 * Edge lengths in pixels for the pictures of each desk's set; `atlas` serves both the cover and
 * the page edges.
 */
const SET_PX = { atlas: 512, top: 64, shadow: 448 }
const MODULES = [
  ...['baked-values', 'bodies', 'layouts', 'light-sets', 'measures', 'rings'].map((name) => `core/book3d/${name}`),
  'core/base/numbers',
  'core/base/random',
  'core/desk/light/colour',
  'book/book3d/scene/pieces',
  'book/book3d/scene/procedural-book',
]

/**
 * Loaded before the browser starts, so a module that fails to load leaves no browser behind to
 * close.
 */
const project = await loadProject()
const named = process.argv.slice(2).filter((word) => !word.startsWith('--'))
const browser = await chromium.launch({ executablePath: findBrowser() })
try {
  checkRings(project)
  const page = await browser.newPage()
  // The old facts are the starting point: a run that names one layout replaces that entry and
  // keeps the others.
  const facts = JSON.parse(readFileSync(FACTS, 'utf8'))
  for (const layout of named.length > 0 ? named : Object.keys(project.BOOK3D_SPEC.layouts)) {
    const shape = shapeOf(project, layout)
    const book = { layout, shape, bake: bakerFor(project, layout, shape), jpeg: (picture) => jpegOf(page, picture) }
    facts[layout] = await makeModel(book)
    if (!process.argv.includes('--models')) await makeSets(book)
    console.log(`${layout}: ${facts[layout].tris} triangles`)
  }
  // Written once, after the loop: if a layout throws, the facts on disk stay as they were,
  // although its model file may already be new.
  writeFileSync(FACTS, `${JSON.stringify(facts, null, 2)}\n`)
  // The listing is recursive and holds folders too, so only real files are summed. It covers the
  // whole folder, including layouts that this run did not make.
  const files = readdirSync(FOLDER, { recursive: true }).map((path) => statSync(join(FOLDER, path)))
  const bytes = files.reduce((sum, file) => sum + (file.isFile() ? file.size : 0), 0)
  // The files are already written by now; the error makes the run fail but takes nothing back.
  if (bytes > MOST_BYTES) throw new Error(`The book's files take ${bytes} bytes`)
} finally {
  await browser.close()
}

/**
 * Bakes the pictures under the default light, packs them with the meshes into one GLB and returns
 * the layout's entry for the facts. The light on the top pages is not part of the GLB; it goes
 * into files of its own.
 */
async function makeModel({ layout, shape, bake, jpeg }) {
  const { textures, rings, cover, perf } = project.BOOK3D_SPEC
  const light = project.bakedDefaultLightSet()
  const asJpeg = async (picture) => ({ bytes: await jpeg(picture), type: 'image/jpeg' })
  const asPng = (picture) => ({ bytes: pngOf(picture), type: 'image/png' })
  const linear = (hex) => project.hexToLinear(`#${hex}`)
  // White and opaque: 4 × 4 pixels of 4 bytes are the 64 values.
  const blank = asPng({ width: 4, height: 4, data: new Uint8Array(64).fill(255) })
  const metal = rings.materials[rings.default]
  const part = (node, material, mesh, looks) => ({ node, material, mesh, ...looks })
  const parts = [
    part('Cover', 'Cover', shape.cover, {
      picture: await asJpeg(bake.cover(light, textures.bakedPx.coverAO)),
      colour: linear(cover.default.color),
    }),
    part('PageBlock', 'PageBlock', shape.block, {
      picture: await asJpeg(bake.edge(light, textures.bakedPx.edgeBaked[0])),
    }),
    ...shape.sides.map(({ slot, page, thickness }) => {
      const name = slot === 'verso' ? 'TopPageVerso' : 'TopPage'
      // The page gets the blank picture in the model, lying at the height that its stack's
      // thickness gives.
      return part(name, `${name}_LIVE`, flatQuad(page, thickness.top), { picture: blank })
    }),
    part('Rings', 'Ring', shape.rings, { metal, colour: linear(metal.color) }),
    part('DeskShadow', 'DeskShadow', flatQuad(bake.modelBounds, 0.02), {
      picture: asPng(bake.shadow(light, bake.modelBounds, textures.bakedPx.deskShadow)),
      blend: true,
    }),
  ]
  write(`book3d-${layout}.glb`, await modelFile(parts))
  for (const side of shape.sides)
    write(`tex/${layout}-${topName(side)}-light.jpg`, await jpeg(bake.top(light, side, textures.bakedPx.topLight)))
  // Three indices make a triangle, so a mesh with 300 indices counts as 100. The counts are kept
  // by node name, so two parts with the same name would share one entry and the sum would come out
  // too low.
  const counts = Object.fromEntries(parts.map(({ node, mesh }) => [node, mesh.index.length / 3]))
  const tris = Object.values(counts).reduce((sum, count) => sum + count)
  // Both ends of the range are allowed. The check follows the writing, so a model outside it is on
  // disk, but its facts are not saved.
  if (tris < perf.bookTris[0] || tris > perf.bookTris[1]) throw new Error(`${layout} has ${tris} triangles`)
  return { shadowRectCm: bake.modelBounds, tris, parts: counts, drawCalls: parts.length, uvSets: 1 }
}

/**
 * Bakes the same pictures again for each named light, this time as loose files in a folder per
 * layout. The meshes do not change with the light, so no model is written here.
 */
async function makeSets({ layout, shape, bake, jpeg }) {
  for (const [name, { key }] of Object.entries(project.BAKED_LIGHT_VALUES)) {
    // The parts of the name, split at its hyphens, are the arguments that choose the light.
    const light = project.lightSetFor(...name.split('-'))
    const file = `lights/${layout}/${name}`
    write(`${file}-cover.jpg`, await jpeg(bake.cover(light, SET_PX.atlas)))
    write(`${file}-edge.jpg`, await jpeg(bake.edge(light, SET_PX.atlas)))
    for (const side of shape.sides) write(`${file}-${topName(side)}.jpg`, await jpeg(bake.top(light, side, SET_PX.top)))
    // The shadow's rectangle depends on the direction of the key light, so it is worked out anew
    // for each set, while the model keeps the plain bounds.
    const bounds = project.lengthenedShadowBounds(bake.modelBounds, key.dirToLight)
    write(`${file}-shadow.png`, pngOf(bake.shadow(light, bounds, SET_PX.shadow)))
  }
}

/**
 * The short name of a side in file names; the nodes in the model are named differently.
 */
function topName({ slot }) {
  return slot === 'verso' ? 'topverso' : 'top'
}

function write(path, bytes) {
  mkdirSync(dirname(join(FOLDER, path)), { recursive: true })
  writeFileSync(join(FOLDER, path), bytes)
}

/** Not on a canvas, which keeps colours multiplied by their alpha and would spoil those of a faint shadow. */
function pngOf({ width, height, data }) {
  return PNG.sync.write({ width, height, data: Buffer.from(data) })
}

/**
 * The browser encodes the JPEG. Only plain values pass between Node and the page, so the pixels
 * travel there as base64 and the result comes back the same way.
 */
async function jpegOf(page, { width, height, data }) {
  // Runs in the page, where nothing from this module exists; all it needs must come in through its
  // argument.
  const encode = ([w, h, base64]) => {
    const canvas = Object.assign(globalThis.document.createElement('canvas'), { width: w, height: h })
    // ImageData accepts only clamped bytes, so the decoded buffer gets a second view instead of a
    // copy.
    const bytes = new Uint8ClampedArray(Uint8Array.fromBase64(base64).buffer)
    canvas.getContext('2d').putImageData(new globalThis.ImageData(bytes, w, h), 0, 0)
    return canvas.toDataURL('image/jpeg', 0.8).split(',')[1]
  }
  return Buffer.from(await page.evaluate(encode, [width, height, Buffer.from(data).toString('base64')]), 'base64')
}

/**
 * Lets Vite translate the program's TypeScript and gathers the exports of all modules in one
 * object. If two modules export the same name, the one later in MODULES wins.
 */
async function loadProject() {
  // No project configuration, port, socket or file watcher: the server exists just to load these
  // modules.
  const options = { configFile: false, root: projectFolder, logLevel: 'error', optimizeDeps: { noDiscovery: true } }
  const server = await createServer({ ...options, server: { middlewareMode: true, ws: false, watch: null } })
  try {
    return Object.assign({}, ...(await Promise.all(MODULES.map((name) => server.ssrLoadModule(`/src/${name}.ts`)))))
  } finally {
    await server.close()
  }
}
