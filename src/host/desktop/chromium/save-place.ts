// Asks where to save in a form that the page draws, with the care that a system's own dialog would take.
import { existsSync } from 'node:fs'
import { homedir } from 'node:os'
import { basename, join } from 'node:path'
import type { SavePlace } from '../../../bridge/drawn.ts'
import { translate, translateInContext } from '../../../core/texts/translate.ts'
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
    if (!existsSync(path)) return path
    const pressed = await window.ask({
      kind: 'question',
      text: translate('‘{name}’ 파일이 이미 있어요. 바꿀까요?', { name }),
      detail: translate('바꾸면 그 파일의 지금 내용은 사라져요.'),
      buttons: [translateInContext('file', '바꾸기'), translate('취소')],
      main: 1,
      cancel: 1,
    })
    if (pressed === 0) return path
    place = await window.savePlace(place)
  }
  return null
}
