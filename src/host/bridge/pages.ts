// What the page of each window begins with, as the build has put it together. A window learns from the header of its page which files
// its view needs, and asks for them while its first script still loads.
import { readFileSync } from 'node:fs'
import { extname, join } from 'node:path'
import { errorCode } from '../../services/data/failures.ts'

interface BuiltPage {
  /** The files that the view needs. */
  readonly preloads: readonly string[]
  /** For a view with a build of its own. */
  readonly html?: string
}

const relations: Record<string, string> = {
  '.js': 'rel=modulepreload',
  '.css': 'rel=preload; as=style; crossorigin',
  '.ttf': 'rel=preload; as=font; crossorigin',
  '.woff2': 'rel=preload; as=font; crossorigin',
}

/** By view. An address that names none gets no such page: it may be opened by a phone, which needs other files. */
export function readPages(folder: string): ReadonlyMap<string, { readonly link: string; readonly html?: string }> {
  const linkOf = ({ preloads }: BuiltPage) =>
    preloads.map((file) => `</${file}>; ${relations[extname(file)]}`).join(', ')
  return new Map(Object.entries(readBuilt(folder)).map(([view, page]) => [view, { ...page, link: linkOf(page) }]))
}

function readBuilt(folder: string): Record<string, BuiltPage> {
  try {
    return JSON.parse(readFileSync(join(folder, 'pages.json'), 'utf8'))
  } catch (error) {
    if (errorCode(error) !== 'ENOENT') throw error
    return {}
  }
}
