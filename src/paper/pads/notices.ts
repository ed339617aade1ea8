// What the operations on pads and stickers tell the person.
import { sideText } from '../../core/pads/side-texts.ts'
import { padText } from '../../core/pads/texts.ts'
import { plannerStore } from '../../store/planner-store.ts'
import type { IconName } from '../../ui/icons/drawings.ts'
import { showInfo, showToast, showUndoable } from '../../ui/overlays/toast.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { deskLink } from './desk-link.ts'
import { deskPadsHidden, setDeskPadsHidden } from './desk-prefs.ts'
import { watchPageTurns } from './press-breaks.ts'

/** Tells of the step that was just made. The touch forms have no key to take it back, so their toast has a button. */
export function tellUndoable(said: string, glyph: IconName, namesKey = false): void {
  if (isTouchForm()) showToast(said, { glyph, undo: plannerStore })
  else showUndoable(namesKey ? padText('undoByKey', { said }) : said, said)
}

const isShown = (text: string) => plannerStore.getState().notices.some(({ message }) => message === text)

/** For what is said of "this page". */
export function endWithPage(notice: string): void {
  const staying = new AbortController()
  const onTurn = () => {
    staying.abort()
    plannerStore.dismissNotice(notice)
  }
  watchPageTurns(onTurn, staying.signal)
}

/** A warning stays until it is closed: trying again does not pile them up. */
export function warnOnce(id: 'monthFull' | 'monthFullNew' | 'stickerFull'): void {
  const message = padText(id)
  if (isShown(message)) return
  const notice = plannerStore.pushNotice({ level: 'warning', message })
  if (id === 'stickerFull') endWithPage(notice)
}

/** For what goes back because it can't lie where it was let go. */
export function refusedNotice(message = sideText('refuse.here')): void {
  if (!isShown(message)) showInfo(message)
}

export const stickerRefusedNotice = () => refusedNotice(padText('stickerOnlyPaper'))

/** Something new must be seen. Answers whether the pads were hidden. */
export function showHiddenPads(): boolean {
  if (!deskPadsHidden()) return false
  setDeskPadsHidden(false)
  deskLink()?.setHidden(false)
  showInfo(padText('showAgain'))
  return true
}
