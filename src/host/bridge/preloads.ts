// A window learns from the header of its page which files its view needs, and asks for them while its first script still loads.
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { errorCode } from '../../services/data/failures.ts'

/** By view, from the list that the build leaves in the folder. */
export function readPreloadHeaders(folder: string): ReadonlyMap<string, string> {
  try {
    const lists: Record<string, string[]> = JSON.parse(readFileSync(join(folder, 'preloads.json'), 'utf8'))
    return new Map(Object.entries(lists).map(([view, files]) => [view, files.map(preloadLink).join(', ')]))
  } catch (error) {
    if (errorCode(error) !== 'ENOENT') throw error
    return new Map()
  }
}

const preloadLink = (file: string) =>
  `</${file}>; ${file.endsWith('.css') ? 'rel=preload; as=style; crossorigin' : 'rel=modulepreload'}`
