// Asks where to save in a form that the page draws, with the care that a system's own dialog would take.
import { existsSync } from 'node:fs'
import { homedir } from 'node:os'
import { basename, join } from 'node:path'
import type { SavePlace } from '../../../bridge/drawn.ts'
import { mayReplace } from '../../windows/may-replace.ts'
import type { ChromiumWindow } from './window.ts'

/** Null when the person cancelled. A file that is there is replaced only on their word. */
export async function askSavePath(
  window: Pick<ChromiumWindow, 'savePlace' | 'ask'>,
  wanted: SavePlace,
): Promise<string | null> {
  // Not every system has the usual folders, or has them under their English names.
  let place = await window.savePlace(existsSync(wanted.folder) ? wanted : { ...wanted, folder: homedir() })
  while (place) {
    const name = basename(place.name)
    const path = join(place.folder, name)
    if (!existsSync(path) || (await mayReplace(window, name))) return path
    place = await window.savePlace(place)
  }
  return null
}
