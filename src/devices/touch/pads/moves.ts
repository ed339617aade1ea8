// A pad of the touch desk goes elsewhere: to the other zone, onto the paper, or where a finger has carried it.
import { insetRect, type Rect, rectCentre, rectContains } from '../../../core/base/rect.ts'
import { padBoardRect } from '../../../core/pads/desk/book-frame.ts'
import { stuckToast } from '../../../core/pads/desk/carry.ts'
import { memoText } from '../../../core/pads/desk/memo-texts.ts'
import type { Zone } from '../../../core/pads/desk/side-column.ts'
import { daysOfView, seenDayOfView } from '../../../core/pads/on-page.ts'
import { topZ } from '../../../core/pads/page-items.ts'
import { dayOfPlace, type PaperPage } from '../../../core/pads/paper-page.ts'
import { pagePointToLoc } from '../../../core/pads/placing.ts'
import { normalizePad, type PadLoc, type PadView } from '../../../core/pads/records.ts'
import type { DeskCarry, DeskDrop } from '../../../core/touch/pads/drops.ts'
import { memoDayOf } from '../../../core/touch/pads/model.ts'
import { unseenPads } from '../../../core/touch/pads/pills.ts'
import { padSpotOnPage } from '../../../core/touch/pads/spots.ts'
import { touchDesk, type TouchDesk } from '../../../paper/pads/desk-link.ts'
import { memoViewEvent, memoViewStore } from '../../../paper/pads/desk/memo-view.ts'
import { paperPageAt } from '../../../paper/pads/hit-test.ts'
import { type FxAsk, queuePadFx } from '../../../paper/pads/motion/queue.ts'
import { tellUndoable } from '../../../paper/pads/notices.ts'
import { padPaperNow } from '../../../paper/pads/page-in-front.ts'
import { clearPadSelection, type PaperItemRef } from '../../../paper/pads/selection.ts'
import { contentOf, pageCheck, stackOn } from '../../../paper/pads/sticking.ts'
import { recordOf } from '../../../paper/pads/writing.ts'
import { todayKey } from '../../../store/nav/moves.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { showToast } from '../../../ui/overlays/toast.ts'
import { formFactor } from '../../../ui/state/device.ts'
import {
  type CarriedOverDesk,
  currentTouchDesk,
  judgeArrival,
  onDesk,
  onScreen,
  revealMemoPage,
  showCarried,
  tellRefusal,
} from './desk.ts'
import { freeDeskSpot, seenDayPlace } from './new-pads.ts'

/**
 * Carries out the moves of existing pads between the desk's zones and the paper. Each path reads
 * the pad, finds a place, writes it through the planner store's pads, and only then tells the memo
 * view or shows a toast; a refused write ends it as not moved. Motions are queued under the pad's
 * id, apart from the write itself. sendToZone and stickDeskPadOnPage serve the menu, padDragEnd
 * ends a drag begun on the desk, and paperToDeskSlots answers for pads that come from the paper.
 */
const { pads } = plannerStore

const moveTo = ({ bookId, ns, id }: PaperItemRef, loc: PadLoc) => pads.move(bookId, ns, id, loc)

function readOf(pad: PaperItemRef): PadView | null {
  const record = recordOf(pad)
  return record && normalizePad(record)
}

/** Whether the page in front has a day whose pads the desk shows. */
export function hasDayZone(model = currentTouchDesk()?.model): boolean {
  // With no desk on show the answer is yes, since seenDayPlace can still name a day from the page
  // view.
  if (!model) return true
  return model.device === 'tablet' ? memoDayOf(model) !== null : daysOfView(model.inFront, model.today).length > 0
}

/**
 * The zone is turned into a place first: 'pin' for the top, the day on show for the bottom.
 * freeDeskSpot then looks for room there, and on a tablet may answer a day with a pinned place
 * instead.
 */
export function sendToZone(pad: PaperItemRef, zone: Zone): void {
  const read = readOf(pad)
  if (!read) return
  if (zone === 'bottom' && !hasDayZone()) return tellRefusal('noDay')
  const at = zone === 'top' ? 'pin' : seenDayPlace()
  const { loc, seen } = freeDeskSpot(at, read.sz)
  const { tablet } = touchDesk()
  // The computed spot is written when a desk is on show or the pad is lost; otherwise pin is given
  // only the place, without a spot.
  const moved = currentTouchDesk() || read.lost ? moveTo(pad, loc) : pads.pin(pad.bookId, pad.ns, pad.id, at)
  if (!moved) return
  if (tablet && zone === 'bottom') memoViewEvent('toMemo')
  showToast(tablet && !seen ? memoText('pin.added') : stuckToast(loc.at), { glyph: 'flag' })
}

function movePadOntoPage(pad: PaperItemRef, page: PaperPage, loc: PadLoc, fx: FxAsk): boolean {
  // One above the highest item of the page, so the pad lands on top: over a stack that reaches 7
  // it gets 8.
  const z = topZ(stackOn(page)) + 1
  // Queued ahead of the move, so that the motion is already waiting when the store's change is
  // drawn.
  queuePadFx(pad.id, fx)
  if (!pads.move(pad.bookId, pad.ns, pad.id, loc, z, pageCheck(page))) return false
  clearPadSelection()
  return true
}

export function stickDeskPadOnPage(pad: PaperItemRef): boolean {
  const [read, page] = [readOf(pad), padPaperNow()]
  if (!read || !page) return false
  // On a phone a weekly page takes no pad from the menu, and the refusal is told before a spot is
  // looked for.
  if (page.kind === 'weekly' && formFactor() === 'phone') {
    tellRefusal('weeklyNoStick')
    return false
  }
  const loc = padSpotOnPage(page, seenDayOfView(page, todayKey()), read, contentOf(page))
  // A pad drawn on the desk flies from its place on the screen; one that is not drawn has no
  // starting point and just appears.
  const drawn = currentTouchDesk()?.model.drawn.find(({ id }) => id === pad.id)
  return !!loc && movePadOntoPage(pad, page, loc, drawn ? { move: 'fly', from: onScreen(drawn) } : { move: 'appear' })
}

/** The pad lands from where it was let go, or flies home from there. */
export function padDragEnd(pad: PaperItemRef, { carry, drop }: CarriedOverDesk, lean: number): void {
  const fx = { move: 'stick', from: onScreen(carry.rect), lean } as const
  // A 'click' counts as landed without any write, and 'back' never reaches land.
  const landed = drop.act === 'click' || (drop.act !== 'back' && land(pad, carry, drop, fx))
  // A landing on paper has had its motion queued by movePadOntoPage, so it is skipped here. A
  // failed one is queued as 'back', from the same point and with the same lean.
  if (!landed || drop.act !== 'paper') queuePadFx(pad.id, landed ? fx : { ...fx, move: 'back' })
  if (drop.act === 'back' && drop.why) tellRefusal(drop.why)
  // Only a landing at a day's place counts as a memo drop; the pin, the paper and a flight home
  // all end the carry as 'cancel'.
  if (touchDesk().tablet) memoViewEvent(landed && drop.act === 'stick' && drop.at !== 'pin' ? 'dropMemo' : 'cancel')
}

function land(
  pad: PaperItemRef,
  carry: DeskCarry,
  drop: Extract<DeskDrop, { act: 'paper' | 'stick' }>,
  fx: FxAsk,
): boolean {
  // Read before the move, because the toast below compares the old place with the new one.
  const read = readOf(pad)
  if (!read) return false
  if (drop.act === 'stick') {
    // A drop without a loc needs no write and still counts as landed.
    if (drop.loc && !moveTo(pad, drop.loc)) return false
    // Told only when the pad crosses between the pin and a day: from 'pin' to a day shows the
    // toast, from one day to another does not.
    if ((drop.at === 'pin') !== (read.at === 'pin')) showToast(stuckToast(drop.at), { glyph: 'flag' })
    return true
  }
  const { x, y } = onScreen(rectCentre(carry.rect))
  const hit = paperPageAt(x, y)
  const placed = hit && pagePointToLoc(hit.page, hit, read.sz, hit.topBand, read.pr)
  return !!placed && movePadOntoPage(pad, hit.page, placed.loc, fx)
}

/** Less far beyond its page a pad is only being pushed against the edge. */
const OFF_PAPER_PX = 8

/**
 * Null means the desk has no say: it is not on show, the pad is not on a page, or its centre is
 * still over the paper.
 */
function judgePaperPad(pad: PaperItemRef, box: Rect): CarriedOverDesk | null {
  const [model, read, centre] = [currentTouchDesk()?.model, readOf(pad), rectCentre(box)]
  if (!model || read?.where !== 'page') return null
  const papers = model.device === 'tablet' ? model.papers : [padBoardRect(model.frame).rect]
  const out = -OFF_PAPER_PX
  // The papers lie in desk coordinates, so the centre is converted for this test, while
  // judgeArrival gets the screen point. With a right edge at 600, a centre at 607 still counts as
  // on the paper and one at 609 does not.
  if (papers.some((paper) => rectContains(insetRect(paper, out, out, out, out), onDesk(centre)))) return null
  return judgeArrival(model, centre, read.sz, { from: 'paper', kind: 'pad', day: dayOfPlace(read.at) })
}

/** What the paper asks of the desk. */
export const paperToDeskSlots = {
  // A null box, like a null verdict, clears what is shown as carried.
  carry: (pad, box) => showCarried(box && judgePaperPad(pad, box)),
  drop(pad, box) {
    // Three answers are possible: 'back' after a refusal has been told, false when the desk does
    // not take the pad, and true once it is moved. Reasons outside the list give false and are not
    // told here.
    const drop = judgePaperPad(pad, box)?.drop
    if (drop?.act === 'back' && drop.why && ['noRoom', 'noDay', 'weeklyPageOnly'].includes(drop.why)) {
      tellRefusal(drop.why)
      return 'back'
    }
    if (drop?.act !== 'stick' || !drop.loc) return false
    queuePadFx(pad.id, { move: 'stick', from: box })
    if (!moveTo(pad, drop.loc)) return false
    if (touchDesk().tablet && drop.at !== 'pin') memoViewEvent('dropMemo')
    clearPadSelection()
    tellUndoable(stuckToast(drop.at), 'noteText')
    return true
  },
  spot(at, sz) {
    const { loc } = freeDeskSpot(at, sz)
    if (touchDesk().tablet && loc.at !== 'pin') memoViewEvent('toMemo')
    return loc
  },
  showWhole() {
    const surface = currentTouchDesk()?.surface
    // The view is kept before fit changes it, so that the function handed back belongs to the
    // earlier view.
    const goBack = surface?.keepView()
    surface?.fit()
    return goBack ?? (() => {})
  },
  arePadsShown(at) {
    const desk = currentTouchDesk()
    const unseen = desk && unseenPads(desk.model, at)
    // Undefined stands for no desk on show, which is different from false, where some pads are out
    // of sight.
    return unseen ? !unseen.length : undefined
  },
  showPads(at) {
    const desk = currentTouchDesk()
    const unseen = desk && unseenPads(desk.model, at)
    if (!unseen?.length) return () => {}
    const comeBack = desk!.surface.keepView()
    const opens = touchDesk().tablet && at !== 'pin'
    // Read before the event below can open the memo, so that the way back closes it only if it was
    // opened here.
    const wasOpen = memoViewStore.getState().on
    if (opens) {
      memoViewEvent('toMemo')
      revealMemoPage()
    } else desk!.surface.reveal(unseen)
    return () => {
      if (opens && !wasOpen) memoViewEvent('tab')
      comeBack()
    }
  },
} satisfies TouchDesk
