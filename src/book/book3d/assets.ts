// The addresses of the book's models and light pictures, which `scripts/make-book-models.mjs` makes.
import { BOOK_MODEL_FACTS } from '../../core/book3d/baked-sets.ts'
import { type BookLayout, layoutParts } from '../../core/book3d/layouts.ts'

const FOLDER = '../../../assets/book3d/'
const files = import.meta.glob<string>('../../../assets/book3d/**/*.{glb,jpg,png}', {
  query: '?url',
  import: 'default',
  eager: true,
})

export const bookAssetUrl = (path: string): string | null => files[FOLDER + path] ?? null

export interface ModelEntry {
  readonly glb: string
  readonly topLight: string
  readonly versoLight: string | null
}

/** Null where a file is missing: that layout keeps the procedural book. */
export function modelEntryFor(layout: BookLayout): ModelEntry | null {
  const glb = bookAssetUrl(`book3d-${layout}.glb`)
  const topLight = bookAssetUrl(`tex/${layout}-top-light.jpg`)
  const versoLight = bookAssetUrl(`tex/${layout}-topverso-light.jpg`)
  if (!glb || !topLight || BOOK_MODEL_FACTS[layout]?.uvSets !== 1) return null
  return layoutParts(layout).spread && !versoLight ? null : { glb, topLight, versoLight }
}

/** Not `decode`, which answers with a frame: a hidden window gets none. */
export const loadImage = (address: string, what: string): Promise<HTMLImageElement> =>
  new Promise((done, fail) => {
    const image = Object.assign(new Image(), { decoding: 'async', src: address })
    image.addEventListener('load', () => done(image))
    image.addEventListener('error', () => fail(new Error(`${what} ${address} did not load`)))
  })
