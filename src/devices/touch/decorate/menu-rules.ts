// What a tap or a drag on a pad or sticker of the tablet's menu does.
import { deskWorldStore } from '../../../book/desk/world-store.ts'
import { type Point, rectBottom, rectCentre, rectMidX } from '../../../core/base/rect.ts'
import { zoomStepForPads } from '../../../core/pads/desk/desk-board.ts'
import { tabletMemoFrame } from '../../../core/pads/desk/memo-tab.ts'
import { PAD_PRESS } from '../../../core/pads/spacing.ts'
import { movedBeyond } from '../../../core/timetable/strokes.ts'
import { memoDayOf, squareAround } from '../../../core/touch/pads/model.ts'
import { toPageCoords, type ZoomView } from '../../../core/touch/zoom-view.ts'
import { ZOOM } from '../../../core/touch/zoom.ts'
import { coverFrontShown, stickOnCover } from '../../../paper/pads/cover/placing.ts'
import { memoViewEvent } from '../../../paper/pads/desk/memo-view.ts'
import { closePadDrawer } from '../../../paper/pads/drawer/drawer-store.ts'
import { paperInSight } from '../../../paper/pads/in-sight.ts'
import { noteLookUsed, stickPad } from '../../../paper/pads/sticking.ts'
import { sharedStore } from '../../../store/shared/view-state.ts'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { returnToView, zoomController } from '../../tablet/zoom.ts'
import {
  type CarriedOverDesk,
  currentTouchDesk,
  judgeArrival,
  judgeCarry,
  onDesk,
  onScreen,
  openMemoForCarry,
  showCarried,
  tellRefusal,
} from '../pads/desk.ts'
import { newPadFromDrop, newTouchPad } from '../pads/new-pads.ts'
import { tapSticker } from './cells.tsx'
import { type CarriedThing, type DecoThing, landingFx, type PeelRules, stickCarried } from './peel.ts'

/** Under a pad that is on its way each page stays where it was seen. The book gives way to one that rests beside the pages. */
const REST = { px: PAD_PRESS.android.slop, ms: 700 }

/** The pad has settled before its field opens, and the ghost has left before its refusal is told. */
const AFTER_DROP = { writeMs: 280, refusalMs: 400 }

/**
 * The one place where a carry is judged, for follow and drop alike, so that what is shown and what
 * is done agree. Without a desk there is no verdict. A pad is judged by its centre and size, a
 * sticker by its square after onDesk has converted the centre.
 */
function judge({ thing, centre, side }: CarriedThing): CarriedOverDesk | null {
  const model = currentTouchDesk()?.model
  if (!model) return null
  if (thing.kind === 'pad') return judgeArrival(model, centre, thing.sz, { from: 'menu', kind: 'pad' })
  return judgeCarry(model, {
    from: 'menu',
    kind: 'sticker',
    rect: squareAround(onDesk(centre), side),
    travel: Infinity,
  })
}

/** Zooms out until a pad has room beside the book, above the menu. Answers whether it had to. */
function makeRoomForPad(): boolean {
  // Other devices, and a tablet whose zoom is switched off, keep their view, and the answer is
  // false.
  const [model, { view, enabled }] = [currentTouchDesk()?.model, zoomController]
  if (model?.device !== 'tablet' || !enabled) return false
  const { visible, menu, z } = model
  const { X, k } = tabletMemoFrame({ ...model, memo: memoDayOf(model) !== null }).frame
  // Divided by z to take the present zoom out of the measures: 900 wide at z = 1.5 is a book of
  // 600.
  const book = { width: X.width / z, height: X.height / z }
  const step = zoomStepForPads(book, (1000 * k) / z, visible, view.z, ZOOM.steps, menu)
  // No step means that there is room already. The false keeps makeRoom from noting a view to
  // return to.
  if (step === null) return false
  const centre = toPageCoords(view, onScreen(rectCentre(X)))
  // Halfway between the top of what is visible and the menu, or the bottom when there is no menu:
  // from 0 to 700 it is 350.
  const middle = (visible.y + (menu?.y ?? rectBottom(visible))) / 2
  // Pushed further up, the painted desk would end above the foot of the screen.
  const { world, view: screen } = deskWorldStore.getState()
  // The least y for the book's centre at which the desk still reaches the foot of the screen, with
  // 2 to spare. With a screen 1000 high, step 0.8, the desk's bottom at 900 and the centre at 300,
  // it is 1000 - 480 + 2 = 522. A middle of 350 then gives way to 522.
  const highest = world ? screen.height - step * (rectBottom(world) - centre.y) + 2 : middle
  zoomController.show(step, centre, { x: rectMidX(visible), y: Math.max(middle, highest) })
  return true
}

/**
 * The page is read before the drawer closes. The cover comes first, then any view but the weekly
 * one, where a pad needs no page; in the weekly view a pad goes on the page in sight or is
 * refused.
 */
function tapPad(pad: DecoThing & { kind: 'pad' }): void {
  const page = paperInSight()
  noteLookUsed(pad.look)
  closePadDrawer()
  if (coverFrontShown()) stickOnCover('pad', pad)
  else if (sharedStore.getState().kind !== 'weekly') newTouchPad(pad)
  else if (page) stickPad(page, pad)
  else tellRefusal('weeklyPageOnly')
}

/**
 * The three variables belong to one carry at a time: begin resets them, follow may set them, drop
 * may give up the way back, and end uses what is left. The object must therefore stay the same
 * throughout a carry.
 */
export function menuRules(): PeelRules {
  let zoomBefore: ZoomView | null = null
  let hasRoom = false
  let rest: { readonly at: Point; readonly timer: ReturnType<typeof setTimeout> } | null = null
  // hasRoom is set even if nothing had to move, so this happens once in a carry. The view is read
  // before makeRoomForPad changes it.
  function makeRoom(): void {
    hasRoom = true
    const { view } = zoomController
    if (makeRoomForPad()) zoomBefore = view
    openMemoForCarry()
  }
  function endRest(): void {
    clearTimeout(rest?.timer)
    rest = null
  }
  return {
    tap: (thing) => (thing.kind === 'pad' ? tapPad(thing) : tapSticker(thing)),
    begin({ kind }) {
      zoomBefore = null
      // A sticker starts as if it had room, so resting with it does not zoom the book out.
      hasRoom = kind !== 'pad'
    },
    follow(carried) {
      const judged = judge(carried)
      if (carried.thing.kind === 'pad') showCarried(judged)
      const drop = judged?.drop
      const isOnPage = drop?.act === 'paper' || (drop?.act === 'stick' && drop.at !== 'pin')
      // Reaching a page, or moving too far from where the rest began, ends the wait. Since ??=
      // below keeps the first point, a slow drift adds up and ends it too; a new wait then starts
      // at once from the new place.
      if (isOnPage || (rest && movedBeyond(rest.at, carried.centre, REST.px))) endRest()
      if (!isOnPage && !hasRoom) rest ??= { at: carried.centre, timer: setTimeout(makeRoom, REST.ms) }
      if (drop?.act === 'paper') return 'paper'
      // A return counts as refused only if it has a reason to tell. Without one the thing is
      // merely nowhere, and no refusal is shown.
      return drop?.act === 'stick' ? 'desk' : drop?.act === 'back' && drop.why ? 'refused' : 'nowhere'
    },
    drop(carried) {
      const [{ thing }, drop] = [carried, judge(carried)?.drop]
      if (drop?.act === 'back' && drop.why) setTimeout(tellRefusal, AFTER_DROP.refusalMs, drop.why)
      // On paper both kinds are stuck by stickCarried. Anywhere else only a pad can be placed, and
      // newPadFromDrop answers whether it was.
      const placed =
        drop?.act === 'paper'
          ? stickCarried(carried)
          : !!drop &&
            thing.kind === 'pad' &&
            newPadFromDrop(drop, { look: thing.look, sz: thing.sz, fx: landingFx(carried) }, AFTER_DROP.writeMs)
      // Back at the whole page, a pad beside it would be out of sight.
      const { model } = currentTouchDesk() ?? {}
      const inBook = model?.device === 'tablet' && model.layout === 'book'
      // Forgetting the earlier view leaves the book zoomed out in end, which runs on what this
      // line decides. It is for pads that were stuck on a pin, or outside the tablet's book
      // layout.
      if (placed && drop?.act === 'stick' && (drop.at === 'pin' || !inBook)) zoomBefore = null
      return placed
    },
    end({ kind }, placed) {
      endRest()
      // Sent after each carry of a pad, placed or not, since makeRoom may have opened the memo for
      // it.
      if (kind === 'pad') memoViewEvent('cancel')
      if (zoomBefore) returnToView(zoomBefore)
      if (placed) hapticFeedback.tap()
      // A placed pad closes the menu, while a sticker leaves it open for the next one.
      if (placed && kind === 'pad') closePadDrawer()
    },
  }
}
