// A pad or sticker goes to another place: on its page, to another page, in the stack, or off the paper.
import { isRecord } from '../../core/base/json.ts'
import { sameJson } from '../../core/base/same.ts'
import { roundHalfAway } from '../../core/base/text.ts'
import { freeDeskSlot } from '../../core/pads/desk-slot.ts'
import { isMemoBox, memoBoxOrigin } from '../../core/pads/memo-box.ts'
import { itemsAt } from '../../core/pads/on-page.ts'
import { backZ, frontZ, itemPoint, topZ } from '../../core/pads/page-items.ts'
import { dayOfPlace, type PaperPage } from '../../core/pads/paper-page.ts'
import { paperPadText } from '../../core/pads/paper-texts.ts'
import { pagePointToLoc, placeOnPage, shapeOf } from '../../core/pads/placing.ts'
import { type Point } from '../../core/base/rect.ts'
import { mergeLoc, normalizeDeco, normalizePad, type PadLoc, type PadView } from '../../core/pads/records.ts'
import { extRecord } from '../../core/records/ext-bag.ts'
import type { ExtRecord } from '../../core/records/types.ts'
import type { BeforeCheck } from '../../store/actions/pads.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { hapticFeedback } from '../../ui/input/haptics.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { deskLink, touchDesk } from './desk-link.ts'
import { showPutBeside } from './desk/requests.ts'
import { queuePadFx } from './motion/queue.ts'
import { stickerRefusedNotice } from './notices.ts'
import { clearPadSelection, type PaperItemRef } from './selection.ts'
import { drawnOf, hasStickerRoom, itemsOn, pageCheck, stackOn } from './sticking.ts'
import { dropPadWriting, recordOf } from './writing.ts'

/**
 * Moves items that already exist and writes the result through the planner store. Moves onto a
 * page first work out a `PadLoc` from the page and the item's shape, then pass it to `store`,
 * which picks the pad or the sticker action; a nudge is a small `putDown`. `restoreDrag` takes
 * what `dragOrigin` read before the drag began. Leaving the paper is the one asynchronous way: it
 * asks a linked desk for a place first and falls back to a slot worked out here.
 */
const { pads } = plannerStore

export type MoveEnd = 'gone' | 'back' | 'same' | 'moved'

/** `x` and `y` are a pad's corner or a sticker's centre. `quiet` is for the steps of a drag that goes on. */
export function putDown(page: PaperPage, ref: PaperItemRef, x: number, y: number, topBand = 0, quiet = false): MoveEnd {
  const item = drawnOf(page, ref)
  if (!item) return 'gone'
  const placed = placeOnPage(page, shapeOf(item), x, y, topBand)
  if (!placed) {
    if (item.kind === 'deco' && !quiet) stickerRefusedNotice()
    return 'back'
  }
  const { loc } = placed
  // Set when the memo box lands exactly on its own origin. The tap comes before the check for
  // 'same', so it is also felt when the box is let go where it already lay.
  const onItsRows = item.kind === 'pad' && item.box && sameJson(memoBoxOrigin(item.box), { x: loc.x, y: loc.y })
  if (onItsRows && !quiet) hapticFeedback.tap()
  const lay = itemPoint(item)
  // The resting point is rounded before it is compared, so an item stored at x 120.4 counts as
  // there when `placed.x` is 120, and no edit is written for the difference.
  const isThere = roundHalfAway(lay.x) === placed.x && roundHalfAway(lay.y) === placed.y
  // Equal coordinates are not enough, since two pages can share them: the place, `pg` and `pk`
  // must match too. A name missing on both sides counts as equal.
  if (isThere && (['at', 'pg', 'pk'] as const).every((name) => item.read[name] === loc[name])) return 'same'
  // What another page has kept for this one comes to it now.
  return store(ref, loc, undefined, item.read.at === loc.at ? undefined : pageCheck(page))
}

/** `point` is the item's centre on the other page, where it comes to lie on top. */
export function moveToPaper(page: PaperPage, ref: PaperItemRef, point: Point, topBand = 0): MoveEnd {
  // Reads the stored record, not the drawn item as `putDown` does, because the item need not be
  // drawn on the page it is going to.
  const record = recordOf(ref)
  if (!record) return 'gone'
  // The item itself is left out, or its own `z` could push it higher each time. If the highest of
  // the others is 4, it gets 5.
  const z = topZ(stackOn(page).filter(({ id }) => id !== ref.id)) + 1
  if (ref.kind === 'pad') {
    const { where, look, sz, pr } = normalizePad(record)
    // Only a pad that lies on a page and is no memo box may go; otherwise the answer is 'back' and
    // nothing is written.
    const placed = where === 'page' && !isMemoBox(look) ? pagePointToLoc(page, point, sz, topBand, pr) : null
    return placed ? store(ref, placed.loc, z, pageCheck(page)) : 'back'
  }
  // Not counting the sticker itself lets one that is already on a full page move within it.
  if (!hasStickerRoom(itemsOn(page).filter(({ id }) => id !== ref.id))) return 'back'
  const { s, pr } = normalizeDeco(record)
  const placed = placeOnPage(page, { kind: 'deco', s, pr }, point.x, point.y, topBand)
  if (!placed) stickerRefusedNotice()
  return placed ? store(ref, placed.loc, z, pageCheck(page)) : 'back'
}

/**
 * A pad's `loc` is handed over as it is, while a sticker's is merged into its stored one. `z` is
 * tested against undefined, so 0 is still written. If the store's action answers false, the caller
 * gets 'gone'.
 */
function store(ref: PaperItemRef, loc: PadLoc, z?: number, before?: BeforeCheck): MoveEnd {
  const { bookId, ns, id } = ref
  const moved =
    ref.kind === 'pad'
      ? pads.move(bookId, ns, id, loc, z, before)
      : pads.moveDeco(bookId, ns, id, { loc: mergeLoc(recordOf(ref)?.loc, loc), ...(z !== undefined && { z }) }, before)
  return moved ? 'moved' : 'gone'
}

/**
 * The band is never deeper than the item's present y: with `topBand` 100 and y 40, `putDown` gets
 * 40. Answers false for an item that is gone, refused or unmoved.
 */
export function nudge(page: PaperPage, ref: PaperItemRef, dx: number, dy: number, topBand = 0): boolean {
  const item = drawnOf(page, ref)
  if (!item) return false
  const { x, y } = itemPoint(item)
  return putDown(page, ref, x + dx, y + dy, Math.min(topBand, y)) === 'moved'
}

export const bringToFront = (page: PaperPage, ref: PaperItemRef) => restack(ref, frontZ(stackOn(page), ref.id))
export const sendToBack = (page: PaperPage, ref: PaperItemRef) => restack(ref, backZ(stackOn(page), ref.id))

/**
 * A null `z` means there is nothing to write, so no edit is made.
 */
function restack({ kind, bookId, ns, id }: PaperItemRef, z: number | null): boolean {
  if (z === null) return false
  return kind === 'pad' ? pads.change(bookId, ns, id, { z }) : pads.changeDeco(bookId, ns, id, { z })
}

/** All that a drag can change, to be written back when it is called off. */
export function dragOrigin(ref: PaperItemRef): ExtRecord | null {
  const record = recordOf(ref)
  // A missing `s` or `r` is noted as null, so that both keys are there when the origin is compared
  // and written back.
  return record && { loc: record.loc, ...(ref.kind === 'deco' && { s: record.s ?? null, r: record.r ?? null }) }
}

/**
 * Writes only if something differs from the origin, so calling off a drag that changed nothing
 * adds no edit. A sticker gets `loc`, `s` and `r` back in one write.
 */
export function restoreDrag(ref: PaperItemRef, origin: ExtRecord): boolean {
  const now = dragOrigin(ref)
  if (!now || sameJson(now, origin) || !isRecord(origin.loc)) return false
  const { bookId, ns, id } = ref
  return ref.kind === 'pad'
    ? pads.move(bookId, ns, id, origin.loc as unknown as PadLoc)
    : pads.moveDeco(bookId, ns, id, origin)
}

/** A pad on a day's page goes beside the planner, to that day. */
export async function detachToDesk(ref: PaperItemRef): Promise<boolean> {
  const record = ref.kind === 'pad' ? recordOf(ref) : null
  const pad = record && normalizePad(record)
  if (pad?.where !== 'page' || !dayOfPlace(pad.at)) return false
  dropPadWriting(ref)
  const { bookId, ns, id } = ref
  const { at, sz } = pad
  const desk = deskLink()
  // A desk that fails to answer counts as one that gave no place; the next line then tries the
  // touch desk's spot and at last a free slot.
  const given = await desk?.placeFor({ bookId, id, sz, at }).catch(() => null)
  const loc = given?.loc ?? touchDesk().spot?.(at, sz) ?? freeSlotBeside(pad)
  if (!desk) {
    // Measured before the move, while the pad's element is still on the page. The ask is queued
    // first as well, so that it is waiting when the pad is drawn in its new place.
    const from = document.querySelector(`[data-paper-pad="${CSS.escape(id)}"]`)?.getBoundingClientRect()
    queuePadFx(id, from ? { move: 'fly', from: { x: from.x, y: from.y } } : { move: 'appear' })
  }
  if (!pads.move(bookId, ns, id, loc)) return false
  clearPadSelection()
  showPutBeside(loc.at, given?.unseen)
  if (!desk) showInfo(paperPadText(touchDesk().tablet ? 'detach.toMemo' : 'detach.toSide'))
  return true
}

/**
 * Pads with a readable place, on the same day or pinned, count as taken room for the new slot.
 */
function freeSlotBeside({ at, sz }: PadView): PadLoc {
  const { data } = plannerStore.getState()
  const memos = [at, 'pin']
    .flatMap((key) => itemsAt(data, key).pads)
    .map(({ ns, id }) => normalizePad(extRecord(data, ns, id)!))
    .filter(({ place }) => place === 'loc')
    .map((pad) => ({ loc: pad, sz: pad.sz }))
  return freeDeskSlot({ at, sz, memos }).loc
}
