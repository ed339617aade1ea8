// Asks where to save in a form that the page draws, with the care that a system's own dialog would take.
import { homedir } from 'node:os'
import { basename, extname, isAbsolute, join } from 'node:path'
import type { SavePlace } from '../../../bridge/drawn.ts'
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
  const whole = (typed: string) => (typed.toLowerCase().endsWith(ending.toLowerCase()) ? typed : typed + ending)
  let place = await window.savePlace(isOffered ? wanted : { ...wanted, folder: homedir() })
  while (place) {
    const typed = whole(place.name)
    const name = basename(typed)
    // A whole path may be typed as the name.
    const path = isAbsolute(typed) ? typed : join(place.folder, name)
    const found = await lookAt(path)
    if (found === 'missing' || (found === 'there' && (await mayReplace(window, name)))) return path
    const problem = found === 'silent' && { problem: translate('이 폴더가 답하지 않아요. 다른 곳을 골라 주세요.') }
    place = await window.savePlace({ ...place, ...problem })
  }
  return null
}
