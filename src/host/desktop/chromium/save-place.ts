// Asks where to save in a form that the page draws, with the care that a system's own dialog would take.
import { homedir } from 'node:os'
import { basename, dirname, extname, isAbsolute, join } from 'node:path'
import type { SavePlace } from '../../../bridge/drawn.ts'
import { safeFileName } from '../../../core/base/file-name.ts'
import { translate } from '../../../core/texts/translate.ts'
import { lookAt } from '../../data/named-path.ts'
import { mayReplace } from '../../windows/may-replace.ts'
import type { ChromiumWindow } from './window.ts'

/** Null when the person cancelled. A file that is there is replaced only on their word. */
export async function askSavePath(
  window: Pick<ChromiumWindow, 'savePlace' | 'ask'>,
  wanted: SavePlace,
): Promise<string | null> {
  // Not every system has the usual folders, or has them under their English names. One that was typed stays to be mended.
  const isOffered = wanted.problem !== undefined || (await lookAt(wanted.folder)) === 'there'
  // A file without its ending would not be offered when it is looked for.
  const ending = extname(wanted.name)
  let place = await window.savePlace(isOffered ? wanted : { ...wanted, folder: homedir() })
  while (place) {
    // A whole path may be typed as the name. In any other, a stroke is one of its signs, as in "12/28".
    const [folder, typed] = isAbsolute(place.name)
      ? [dirname(place.name), basename(place.name)]
      : [place.folder, place.name]
    const name = safeFileName(typed, ending)
    const path = join(folder, name)
    const found = await lookAt(path)
    if (found === 'missing' || (found === 'there' && (await mayReplace(window, name)))) return path
    const problem = found === 'silent' && { problem: translate('이 폴더가 답하지 않아요. 다른 곳을 골라 주세요.') }
    place = await window.savePlace({ ...place, ...problem })
  }
  return null
}
