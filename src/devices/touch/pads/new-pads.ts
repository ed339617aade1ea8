// New pads on the desk of the touch forms.
import { randomUuid } from '../../../core/base/ids.ts'
import type { Point } from '../../../core/base/rect.ts'
import { TURN_END_MS } from '../../../core/base/waits.ts'
import { memoText } from '../../../core/pads/desk/memo-texts.ts'
import { fittingPadSize } from '../../../core/pads/desk/touch-side.ts'
import type { PadSize } from '../../../core/pads/geometry.ts'
import { deskPadsAt, seenDayOfView } from '../../../core/pads/on-page.ts'
import { PAD_DEFAULTS, type PadLoc } from '../../../core/pads/records.ts'
import type { DayKey, PageKey } from '../../../core/records/types.ts'
import type { DeskDrop } from '../../../core/touch/pads/drops.ts'
import { memoDayOf, type TouchDeskModel } from '../../../core/touch/pads/model.ts'
import { type DeskSpot, memoPageSpot, phoneSpot, pinnedSpot, unseenDeskLoc } from '../../../core/touch/pads/spots.ts'
import { touchPadText } from '../../../core/touch/pads/texts.ts'
import { ZOOM } from '../../../core/touch/zoom.ts'
import { touchDesk } from '../../../paper/pads/desk-link.ts'
import { memoViewEvent } from '../../../paper/pads/desk/memo-view.ts'
import { type FxAsk, queuePadFx } from '../../../paper/pads/motion/queue.ts'
import { showHiddenPads, warnOnce } from '../../../paper/pads/notices.ts'
import { pageViewNow, readyBookId } from '../../../paper/pads/page-in-front.ts'
import type { PaperItemRef } from '../../../paper/pads/selection.ts'
import { noteLookUsed } from '../../../paper/pads/sticking.ts'
import { beginPadWriting } from '../../../paper/pads/writing.ts'
import { todayKey } from '../../../store/nav/moves.ts'
import { isTurning } from '../../../store/nav/nav-store.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { showToast } from '../../../ui/overlays/toast.ts'
import { currentTouchDesk, judgeArrival, revealMemoPage, tellRefusal } from './desk.ts'

const TURN_LOOK_MS = 60

interface NewDeskPad {
  readonly sz?: PadSize
  readonly look?: string
  readonly text?: string
  readonly fx?: FxAsk
}

/** Says why, when it cannot be made. */
export function makeDeskPad(loc: PadLoc, { fx = { move: 'appear' }, ...pad }: NewDeskPad = {}): PaperItemRef | null {
  const bookId = readyBookId()
  if (!bookId) return null
  const id = randomUuid()
  queuePadFx(id, fx)
  const made = plannerStore.pads.create(bookId, { ...pad, id, loc })
  if (!made.ok) {
    if (made.refused === 'monthFull') warnOnce('monthFullNew')
    return null
  }
  if (pad.look) noteLookUsed(pad.look)
  showHiddenPads()
  return { kind: 'pad', bookId, ns: made.ns, id }
}

/** Once the sheet or menu that made it has let go of the focus; not at all for a pad that has no place on the screen. */
export function startWritingSoon(pad: PaperItemRef, delayMs = 80): void {
  const start = (waitedMs: number) => {
    // Its memo page may still have to be turned to.
    if (isTurning() && waitedMs < TURN_END_MS) setTimeout(start, TURN_LOOK_MS, waitedMs + TURN_LOOK_MS)
    else if (currentTouchDesk()?.model.drawn.some(({ id }) => id === pad.id)) beginPadWriting(pad)
  }
  setTimeout(start, delayMs, 0)
}

/** Where a drop has landed it. */
export function newPadFromDrop(drop: DeskDrop, pad: NewDeskPad, writeAfterMs?: number): boolean {
  if (drop.act !== 'stick' || !drop.loc) return false
  const made = makeDeskPad(drop.loc, pad)
  if (!made) return false
  if (touchDesk().tablet) memoViewEvent(drop.at === 'pin' ? 'dropElsewhere' : 'dropMemo')
  startWritingSoon(made, writeAfterMs)
  return true
}

export function newTouchPadAt(point: Point): void {
  const model = currentTouchDesk()?.model
  if (!model) return
  const { sz, drop } = newPadArrival(model, point)
  if (drop.act === 'back' && drop.why) tellRefusal(drop.why)
  else newPadFromDrop(drop, { sz })
}

function newPadArrival(model: TouchDeskModel, point: Point) {
  const sz = model.device === 'phone' ? fittingPadSize(model.frame) : 'm'
  return { sz, ...judgeArrival(model, point, sz, { from: 'menu', kind: 'pad' }) }
}

export const takesNewPadAt = (model: TouchDeskModel, point: Point): boolean =>
  newPadArrival(model, point).drop.act !== 'back'

const padsAt = (at: PageKey) => deskPadsAt(plannerStore.getState().data, at)

/** A free place for a pad of `at`. On a tablet a day that has no memo page in view gives way to the desk round the book. */
export function freeDeskSpot(at: PageKey, sz: PadSize, model = currentTouchDesk()?.model): DeskSpot {
  if (!model) return { loc: unseenDeskLoc(at, sz, padsAt(at), touchDesk().tablet), seen: false }
  if (model.device === 'phone') return phoneSpot(model, at, sz, padsAt(at))
  const loc = at === `d:${memoDayOf(model)}` && memoPageSpot(model, sz)
  return loc ? { loc, seen: true } : pinnedSpot(model, sz)
}

/** The place of the day that the desk shows. */
export function seenDayPlace(model = currentTouchDesk()?.model): PageKey {
  const memoDay = model?.device === 'tablet' ? memoDayOf(model) : null
  return `d:${memoDay ?? seenDayOfView(model?.inFront ?? pageViewNow(), todayKey())}`
}

/** Beside the page in front, ready for writing where it can be seen. */
export function newTouchPad({ sz = PAD_DEFAULTS.deskSize, look }: Pick<NewDeskPad, 'sz' | 'look'> = {}): void {
  const { loc, seen } = freeDeskSpot(seenDayPlace(), sz)
  const made = makeDeskPad(loc, { sz, look })
  if (!made) return
  if (touchDesk().tablet && loc.at !== 'pin') {
    memoViewEvent('menuTapPad')
    revealMemoPage()
  }
  // The camera has come to rest by then.
  if (seen) startWritingSoon(made, touchDesk().tablet ? ZOOM.fitMs + 60 : undefined)
  else showToast(loc.at === 'pin' ? memoText('pin.added') : touchPadText('stuckUnseen'), { glyph: 'noteText' })
}

/** For the quick writer, which knows only today. */
export const deskPadSpot = (day: DayKey): PadLoc =>
  unseenDeskLoc(`d:${day}`, PAD_DEFAULTS.deskSize, padsAt(`d:${day}`), touchDesk().tablet)
