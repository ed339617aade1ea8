// What a click on a pad or sticker of the drawer does, and where it goes when it is carried and let go.
import { randomUuid } from '../../../core/base/ids.ts'
import { sameJson } from '../../../core/base/same.ts'
import type { Point } from '../../../core/base/rect.ts'
import { PAD_SIDE, padSideFor, type PadSize, stickerSide } from '../../../core/pads/geometry.ts'
import { isMemoBox, MEMOBOX, memoBoxSpot } from '../../../core/pads/memo-box.ts'
import { memoBoxFaceOf } from '../../../core/pads/page-items.ts'
import { MEMOBOX_TEXT, paperPadText } from '../../../core/pads/paper-texts.ts'
import { pagePointToLoc, PAPER_PERCENT } from '../../../core/pads/placing.ts'
import type { PadLoc } from '../../../core/pads/records.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { sharedStore } from '../../../store/shared/view-state.ts'
import { openSheet } from '../../../store/stickers/book.ts'
import type { TypedAhead } from '../../../ui/input/type-ahead.ts'
import type { MenuItem } from '../../../ui/overlays/menus.tsx'
import { isTouchForm } from '../../../ui/state/device.ts'
import { endEdit } from '../../../ui/state/editing.ts'
import type { StickerFinish } from '../carry/carry-ghost.tsx'
import { coverFrontShown, coverPointAt, stickOnCover } from '../cover/placing.ts'
import { deskLink, deskSpreadShown, focusDeskSpreadAt } from '../desk-link.ts'
import { type Landing, paperPageAt, paperScale, stickerLanding } from '../hit-test.ts'
import { refusedNotice, stickerRefusedNotice } from '../notices.ts'
import { paperInSight } from '../in-sight.ts'
import { padPaperNow } from '../page-in-front.ts'
import {
  newPad,
  noteLookUsed,
  refuseWords,
  stickDeco,
  stickDecoOnCover,
  stickMemoBox,
  stickPad,
  typeForPad,
} from '../sticking.ts'
import { isSheetOpen, pointBesideSheet } from './beside-sheet.ts'
import { closePadDrawer } from './drawer-store.ts'
import type { DrawerItemSpec } from './press-machine.ts'

/** Where a pad hangs from the pointer while it is over no paper, in shares of its side. */
export const PAD_GRIP = { fx: 0.5, fy: 0.1 } as const
/** Pixels for a unit of a page that is not there to be measured. */
const USUAL_SCALE = 0.4

/**
 * Describes one pad to be taken out. The id is drawn once, and both the carry and the pad handed
 * over beside the paper use it, so that they are known as the same pad; another pad needs another
 * call. `ahead` is filled by `letGo` and read by `drop`, which must therefore come second.
 */
export function createPadFromDrawer(look: string, sz: PadSize): DrawerItemSpec {
  const id = randomUuid()
  let ahead: TypedAhead | undefined
  const besidePaper = (loc: PadLoc | undefined) => {
    deskLink()?.newPad({ look, sz, ahead, carried: { id, loc } })
    return true
  }
  return {
    art: { kind: 'pad', look, sz },
    src: `pad:${look}`,
    press: () => newPad(look, sz),
    carry: () => ({ source: 'drawer', id, look, sz, grab: PAD_GRIP }),
    // Runs before the verdict of the carry is waited for, so that typing in between already has
    // somewhere to go.
    letGo: () => void (ahead = typeForPad()),
    drop(at, verdict, lean) {
      // The cover is tried when there was no place on a page. A page that refused the pad answers
      // false, which `??` lets stand, so the cover is not asked then.
      const onPage = () => stickOnPaper(look, sz, at, lean, ahead) ?? stickPadOnCover(look, sz, at, lean)
      // A verdict of `stick` puts the pad beside the paper and `back` puts it nowhere. With no
      // verdict, or another one, the point is looked up on the page and then on the cover.
      const placed =
        verdict?.end === 'stick' ? besidePaper(verdict.loc) : verdict?.end === 'back' ? undefined : onPage()
      // True counts the look as used. False and undefined both give up the typed words, but the
      // notice below is for undefined alone, when no place was found at all.
      if (placed) noteLookUsed(look)
      else refuseWords(ahead)
      if (placed === undefined) refusedNotice(verdict?.refusal)
      return placed === true
    },
  }
}

/** It has one place on a page: wherever it is let go there, it lands on that. */
export function memoBoxFromDrawer(): DrawerItemSpec {
  return {
    art: { kind: 'pad', look: MEMOBOX.look, sz: MEMOBOX.sz },
    src: 'memobox',
    press() {
      const page = padPaperNow()
      // The drawer would lie over the lines that are to be written now.
      if (page && stickMemoBox(page)) closePadDrawer()
    },
    letGo: () => endEdit(),
    // The pointer chooses the page and nothing more; the spot on it is fixed. False sends the item
    // back into the drawer.
    drop({ x, y }) {
      const hit = paperPageAt(x, y)
      if (!hit) refusedNotice(MEMOBOX_TEXT('notHere'))
      if (!hit || !stickMemoBox(hit.page)) return false
      closePadDrawer()
      return true
    },
  }
}

/** Where the box will be, in pixels of the window. */
export function memoBoxLanding({ x, y }: Point): Landing | null {
  // Daily pages alone have a landing to show. The spot is in page units and is scaled to the
  // window: with the page's left edge at 200, a spot at 50 and 0.5 pixels to the unit, the box
  // starts at 225.
  const hit = paperPageAt(x, y)
  if (hit?.page.kind !== 'daily') return null
  const spot = memoBoxSpot(memoBoxFaceOf(plannerStore.getState().data, hit.page.day))
  return {
    x: hit.left + spot.x * hit.u,
    y: hit.top + spot.y * hit.u,
    s: spot.width * hit.u,
    h: spot.height * hit.u,
    label: null,
  }
}

/** These two answer nothing where there is no page or cover for it. */
function stickOnPaper(look: string, sz: PadSize, { x, y }: Point, lean: number, ahead?: TypedAhead) {
  // Undefined says that there is no place here, false that there was one and the pad was not
  // stuck. The caller tells the two apart.
  const hit = paperPageAt(x, y)
  const placed = hit && pagePointToLoc(hit.page, hit, sz, hit.topBand, PAPER_PERCENT)
  if (!placed) return undefined
  // The pointer is at the middle of the pad, while the movement starts from its corner. A side of
  // 300 units at 0.4 is 120 pixels, so a drop at 500, 400 starts from 440, 340.
  const half = (padSideFor(sz, hit.page.kind, PAPER_PERCENT) * hit.u) / 2
  focusDeskSpreadAt(x, y)
  const fx = { move: 'stick', from: { x: x - half, y: y - half }, lean } as const
  return stickPad(hit.page, { look, sz, spot: placed.loc, fx, ahead }) !== null
}

/**
 * Gives undefined off the cover, as stickOnPaper does off a page, and takes half the side from the
 * point for the same reason.
 */
function stickPadOnCover(look: string, sz: PadSize, { x, y }: Point, lean: number) {
  const at = coverPointAt(x, y, 'pad', sz)
  if (!at) return undefined
  const half = padSideOnCover(sz) / 2
  return stickOnCover('pad', { look, sz, at, fx: { move: 'stick', from: { x: x - half, y: y - half }, lean } })
}

/** In pixels. */
export const padSideOnCover = (sz: PadSize): number => PAD_SIDE[sz] * (paperScale() ?? USUAL_SCALE)

/** In pixels, as it will be on the page in front. */
export function carriedStickerSide(s: number): number {
  // A cover counts as a daily page at 100 percent. Without a cover or a page in front the daily
  // kind is assumed, so a size can be given at any time.
  const side = coverFrontShown()
    ? stickerSide(s, 'daily', 100)
    : stickerSide(s, padPaperNow()?.kind ?? 'daily', PAPER_PERCENT)
  return side * (paperScale() ?? USUAL_SCALE)
}

/**
 * Serves both ways of placing a sticker: a press finds a spot by itself, a drop takes the
 * pointer's. `s` is the size in percent.
 */
export function stickerPlacement(k: string, accent: string, s = 100, finish?: StickerFinish): DrawerItemSpec {
  return {
    art: { kind: 'deco', k, accent, s, finish },
    src: `deco:${k}`,
    press() {
      const page = paperInSight()
      // A point beside the open sheet will do if it lies on this very page and the sticker can
      // land there, or on the cover when no page is in sight. Pages are compared by content, since
      // the hit may bring another object for the same page.
      const beside = pointBesideSheet(carriedStickerSide(s), ({ x, y }) =>
        page ? sameJson(paperPageAt(x, y)?.page, page) && !!stickerLanding(x, y, s) : !!coverPointAt(x, y, 'deco'),
      )
      // The middle of the page must be seen then.
      if (!beside && isSheetOpen() && !isTouchForm()) openSheet(null)
      // Without a point beside the sheet none is passed on, and the spot is left to the function
      // that sticks it.
      if (page) stickDeco(page, k, beside && paperPageAt(beside.x, beside.y), undefined, { s, free: true })
      else stickDecoOnCover({ k, s, ...(beside && { at: coverPointAt(beside.x, beside.y, 'deco') }) })
    },
    carry: () => ({ source: 'sticker', k, side: Math.round(carriedStickerSide(s)), accent }),
    drop(at, _verdict, lean) {
      // Here the cover is asked before the page, the other way round than for pads.
      const onCover = coverPointAt(at.x, at.y, 'deco')
      if (onCover) return stickDecoOnCover({ k, s, at: onCover, fx: { move: 'stick', from: at, lean } })
      // Both must hold: the sticker has a landing at the point, and there is a page under it. The
      // landing is for the check, the hit is what gets placed.
      const hit = stickerLanding(at.x, at.y, s) && paperPageAt(at.x, at.y)
      if (!hit) {
        stickerRefusedNotice()
        return false
      }
      focusDeskSpreadAt(at.x, at.y)
      return stickDeco(hit.page, k, hit, { move: 'stick', from: at, lean }, { s }) !== null
    },
  }
}

/** The same as dragging, for the keys. */
export function drawerItemMenu(spec: DrawerItemSpec): MenuItem[] {
  const { art } = spec
  // A sticker passes false here, so one test serves both kinds of art.
  if (isMemoBox(art.kind === 'pad' && art.look))
    return [{ label: paperPadText('padToPaper'), onSelect: () => spec.press() }]
  if (art.kind === 'deco') return [{ label: paperPadText('stickerToPaper'), onSelect: () => spec.press() }]
  const page = padPaperNow()
  // Sticks the pad straight on the page or cover in front, with no movement and no words typed
  // ahead.
  const toPaper = () => {
    noteLookUsed(art.look)
    if (page) stickPad(page, art)
    else stickOnCover('pad', art)
  }
  const { kind, spreadMemo } = sharedStore.getState()
  // Tells whether a click would put the pad on the paper anyway. That is so without a desk link,
  // or with one when a page is in front in a daily desk spread without `spreadMemo`. The second
  // entry would then repeat the first and is left out.
  const pressOnPaper = !deskLink() || (page !== null && deskSpreadShown() && kind === 'daily' && !spreadMemo)
  return [
    { label: paperPadText('padToPaper'), disabled: page === null && !coverFrontShown(), onSelect: toPaper },
    ...(pressOnPaper ? [] : [{ label: paperPadText('padToLeft'), onSelect: () => spec.press() }]),
  ]
}
