// A dragged item is let go: it settles where it may stay, and flies back from where it may not.
import type { PaperPage } from '../../../core/pads/paper-page.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { type CarryAnswer, deskSpreadShown, focusDeskSpreadAt } from '../desk-link.ts'
import { paperPageAt } from '../hit-test.ts'
import { queuePadFx } from '../motion/queue.ts'
import { type MoveEnd, moveToPaper, putDown } from '../moving.ts'
import { refusedNotice, stickerRefusedNotice } from '../notices.ts'
import { clearPadSelection, type PaperItemRef, selectPad } from '../selection.ts'
import { centreOnScreen, type Held, outsideBy, spotOnScreen } from './held.ts'
import { topBandOf } from './live-layers.ts'

const refuseItem = ({ kind }: PaperItemRef) => (kind === 'deco' ? stickerRefusedNotice() : refusedNotice())

/**
 * Queues the flight from where the item is drawn now; nothing is written here, so the caller has
 * to move or restore the item itself.
 */
export function settle(held: Held, move: 'stick' | 'back'): void {
  queuePadFx(held.item.id, { move, from: spotOnScreen(held), lean: held.lean, grab: held.grab })
}

/**
 * Returns the end, so that the caller can take its live writes back on 'back'.
 */
export function land(page: PaperPage, target: PaperItemRef, held: Held): MoveEnd {
  const end = putDown(page, target, held.x, held.y, topBandOf(held.frame))
  settle(held, end === 'back' ? 'back' : 'stick')
  return end
}

/** After the host has said what became of an item that left its page. */
export function landCarried(page: PaperPage, target: PaperItemRef, held: Held, answer: CarryAnswer | null): void {
  const { kind, bookId, ns, id } = target
  // Only a pad can stay with the desk, and only if the store accepts the move; otherwise it falls
  // through to the next check, where anything but 'paper' sends it back.
  if (answer?.end === 'stick' && answer.loc && kind === 'pad' && plannerStore.pads.move(bookId, ns, id, answer.loc))
    return clearPadSelection()
  if (answer?.end !== 'paper') {
    refusedNotice(answer?.refusal)
    return settle(held, 'back')
  }
  // The host let it go over paper of this window: past the edge with two pages shown it is tried
  // on the other, else on its own.
  if (deskSpreadShown() && outsideBy(held, page) > 0) landAcross(target, held)
  else land(page, target, held)
}

/** On the other of two pages. */
export function landAcross(target: PaperItemRef, held: Held): MoveEnd {
  const { x, y } = centreOnScreen(held)
  const other = paperPageAt(x, y)
  // No page there counts as 'back', and only then is the notice given here.
  const end = other ? moveToPaper(other.page, target, other, other.topBand) : 'back'
  if (!other) refuseItem(target)
  settle(held, end === 'moved' ? 'stick' : 'back')
  if (end === 'moved') {
    focusDeskSpreadAt(x, y)
    selectPad(target)
  }
  return end
}
