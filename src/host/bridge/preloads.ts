// A window learns from the header of its page which files its view needs, and asks for them while its first script still loads.
import { readFileSync } from 'node:fs'
import { extname, join } from 'node:path'
import { errorCode } from '../../services/data/failures.ts'

const relations: Record<string, string> = {
  '.js': 'rel=modulepreload',
  '.css': 'rel=preload; as=style; crossorigin',
  '.ttf': 'rel=preload; as=font; crossorigin',
  '.woff2': 'rel=preload; as=font; crossorigin',
}

/** Gives the header for a page's address. One that names no view gets none: it may be opened by a phone, which needs other files. */
export function readPreloads(folder: string): (query: URLSearchParams) => string {
  const lists = new Map(Object.entries(readLists(folder)))
  return (query) =>
    (lists.get(query.get('view') ?? '') ?? []).map((file) => `</${file}>; ${relations[extname(file)]}`).join(', ')
}

/** The build leaves them in the folder, by view. */
function readLists(folder: string): Record<string, string[]> {
  try {
    return JSON.parse(readFileSync(join(folder, 'preloads.json'), 'utf8'))
  } catch (error) {
    if (errorCode(error) !== 'ENOENT') throw error
    return {}
  }
}
