// Where a dragged item will land, when that is not where it is held.
import { useStore } from 'zustand'
import type { PaperPage } from '../../../core/pads/paper-page.ts'
import { placeOnPage, shapeOf } from '../../../core/pads/placing.ts'
import { padText } from '../../../core/pads/texts.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { CarryGhost, type GhostArt } from '../carry/carry-ghost.tsx'
import { padLanding, stickerLanding } from '../hit-test.ts'
import { LandingOutline } from '../motion/marks.tsx'
import { useLastingRefusal } from '../motion/use-lasting.ts'
import type { PaperDrag } from './drag.ts'
import { boxAt, boxOnScreen, centreOnScreen, type Held, spotOnScreen } from './held.ts'
import { accentOfDay, dayOfItem } from './item-state.ts'
import { topBandOf } from './live-layers.ts'

/**
 * In pixels of the window, not units of the page: the shift is multiplied by `u` first, so that
 * the zoom does not change how soon the outline appears.
 */
const NEAR_PX = 4

/**
 * Asks `placeOnPage` where the held item would end up, and draws an outline there once that
 * differs visibly from where it is held.
 */
export function DragMarks({ page, drag }: { page: PaperPage; drag: PaperDrag }) {
  const held = useStore(drag.shown, (state) => state.held)
  if (!held?.lifted || held.away) return null
  if (held.cross) return <OverOtherPage page={page} held={held} />
  const { item, frame } = held
  const placed = placeOnPage(page, shapeOf(item), held.x, held.y, topBandOf(frame))
  // With `u` at 0.5 a shift of 6 units is 3 pixels and draws nothing, while 10 units are 5 pixels
  // and draw the outline. Null from `placeOnPage` means that there is no place to show.
  if (!placed || Math.hypot(placed.x - held.x, placed.y - held.y) * frame.u <= NEAR_PX) return null
  return <LandingOutline box={boxAt(item, placed)} u={frame.u} round={item.kind === 'deco'} />
}

/** A page ends at its edge: over its neighbour the item is drawn above both. */
function OverOtherPage({ page, held }: { page: PaperPage; held: Held }) {
  const { item, lean, grab, refuse } = held
  const { x, y } = centreOnScreen(held)
  const say = useLastingRefusal(refuse) ? padText('stickerOnlyPaper') : undefined
  const art: GhostArt =
    item.kind === 'pad'
      ? { kind: 'pad', ...item.read }
      : { kind: 'deco', ...item.read, accent: accentOfDay(plannerStore.getState(), dayOfItem(item, page)) }
  // The landing is looked up from the item's centre in the window, since the place belongs to
  // another page than `page`.
  const landing = item.kind === 'pad' ? padLanding(x, y, item.read) : stickerLanding(x, y, item.read.s, item.read.pr)
  const s = boxOnScreen(held).width
  return <CarryGhost {...{ art, s, lean, grab, refuse, say, landing }} {...spotOnScreen(held)} carryId={item.id} />
}
