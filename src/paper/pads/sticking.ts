// New pads and stickers on a page.
import { getBridge } from '../../bridge/current.ts'
import { randomUuid } from '../../core/base/ids.ts'
import { clamp } from '../../core/base/numbers.ts'
import { type PadSize, PAGE_SIZE } from '../../core/pads/geometry.ts'
import { isMemoBox, MEMOBOX, placeMemoBoxOnPage } from '../../core/pads/memo-box.ts'
import {
  itemPoint,
  memoBoxFaceOf,
  type PageItem,
  pageItems,
  stackOf,
  stickerRoomLeft,
  zAbove,
} from '../../core/pads/page-items.ts'
import { hasMemoRows } from '../../core/page-plan/faces.ts'
import type { PaperPage } from '../../core/pads/paper-page.ts'
import { MEMOBOX_TEXT } from '../../core/pads/paper-texts.ts'
import {
  autoPlaceSticker,
  freePadPlace,
  freeStickerSpot,
  type ItemShape,
  type PageContent,
  PAPER_PERCENT as pr,
  placeOnPage,
  shapeOf,
  stickerScale,
} from '../../core/pads/placing.ts'
import { besideOriginal, type Point } from '../../core/base/rect.ts'
import { PAD_DEFAULTS, type PadLoc } from '../../core/pads/records.ts'
import { padText } from '../../core/pads/texts.ts'
import type { BeforeCheck, MakeAnswer, NewDeco, NewPad } from '../../store/actions/pads.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { createEventBus } from '../../ui/input/events.ts'
import { hapticFeedback } from '../../ui/input/haptics.ts'
import { refuseToWrite } from '../../ui/input/still-writing.ts'
import { endTypedAhead, type TypedAhead, typeAhead } from '../../ui/input/type-ahead.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { endEdit } from '../../ui/state/editing.ts'
import { coverFrontShown, type NewOnCover, stickOnCover } from './cover/placing.ts'
import { deskLink, whenDeskLink } from './desk-link.ts'
import { deskPadPrefs } from './desk-prefs.ts'
import { middleInSight, paperInSight } from './in-sight.ts'
import { type FxAsk, queuePadFx } from './motion/queue.ts'
import { showHiddenPads, stickerRefusedNotice, warnOnce } from './notices.ts'
import { prepareInsertPage, readyBookId } from './page-in-front.ts'
import { type PaperItemRef, selectPad, showPadHint } from './selection.ts'
import { beginNewPadWriting } from './writing.ts'
import { writtenOn } from './written-on.ts'

/** A pad's corner or a sticker's centre, and what the window's top covers of the page. */
export interface DropPoint extends Point {
  readonly topBand?: number
}

/**
 * Reads the planner's data anew at each call. A list kept across a write is out of date and has to
 * be fetched again.
 */
export const itemsOn = (page: PaperPage): PageItem[] => pageItems(plannerStore.getState().data, page)
export const stackOn = (page: PaperPage) => stackOf(plannerStore.getState().data, page, itemsOn(page))

/**
 * A reference can outlast its book, so the book is compared first; otherwise an item of another
 * book with the same `ns` and `id` could be taken for it. Null also when the item no longer lies
 * on this page.
 */
export function drawnOf(page: PaperPage, { bookId, ns, id }: PaperItemRef): PageItem | null {
  if (plannerStore.getState().dataOf !== bookId) return null
  return itemsOn(page).find((item) => item.id === id && item.ns === ns) ?? null
}

export const lastLook = (): string => deskPadPrefs.getState().lastLook ?? PAD_DEFAULTS.look

/**
 * A memo box is not remembered, since `stickPad` sends that look to `stickMemoBox` and the next
 * plain pad would become one as well.
 */
export function noteLookUsed(look: string): void {
  if (!isMemoBox(look)) deskPadPrefs.setState({ lastLook: look })
}

/**
 * For a memo box only the place and `fx` count: its size comes from MEMOBOX, and `ahead` is not
 * passed on.
 */
export interface StickPadOptions {
  readonly look?: string | undefined
  readonly sz?: PadSize | undefined
  /** A place that is known already; else a corner; else the middle of the page. */
  readonly spot?: PadLoc
  readonly at?: DropPoint
  readonly fx?: FxAsk
  readonly ahead?: TypedAhead | undefined
}

/** The new pad is ready for writing. */
export function stickPad(page: PaperPage, options: StickPadOptions = {}): PaperItemRef | null {
  // The defaults also stand in for a value passed as undefined, which is how `newPadOnPaper` hands
  // on a missing look.
  const { look = lastLook(), sz = PAD_DEFAULTS.paperSize, spot, at, fx, ahead } = options
  if (isMemoBox(look)) return stickMemoBox(page, at ?? (spot && { x: spot.x ?? 0, y: spot.y ?? 0 }), fx)
  const shape = { kind: 'pad', sz, pr } as const
  // A known spot is taken as it is, without a check by `placeOnPage`; a corner or a free place
  // goes through the placing rules. If those find nothing, no pad is made and the answer is null.
  const loc = spot ?? (at ? placeOnPage(page, shape, at.x, at.y, at.topBand) : freePlaceOn(page, shape))?.loc
  // `on` comes after the spread, so it wins over whatever the spot says about where the pad lies.
  return loc ? makePad(page, { loc: { ...loc, on: 'page' }, sz, look, pr }, fx, ahead) : null
}

export const contentOf = (page: PaperPage): PageContent => ({ items: itemsOn(page), words: writtenOn(page) })

/** For a pad that nobody puts down. */
export const freePlaceOn = (page: PaperPage, pad: ItemShape, centre = middleInSight(page)) =>
  freePadPlace(page, pad, contentOf(page), centre)

/** A little below the middle of the page in front, or where there is room. */
export function newPadOnPaper({
  look,
  sz = PAD_DEFAULTS.paperSize,
  ahead,
}: Pick<StickPadOptions, 'look' | 'sz' | 'ahead'> = {}) {
  const page = paperInSight()
  if (!page) return null
  const { width, height } = PAGE_SIZE[page.kind]
  // The point lies at 55 percent of the height: on a page 1000 high that is y 550.
  const centre = middleInSight(page, { x: width / 2, y: height * 0.55 })
  const placed = freePlaceOn(page, { kind: 'pad', sz, pr }, centre)
  // The place that was found is handed on as `spot`, so that `stickPad` does not search again from
  // another centre.
  return placed && stickPad(page, { look, sz, spot: placed.loc, ahead })
}

/** What is typed from now on is meant for the new pad, and not for what was written until now. */
export function typeForPad(): TypedAhead | undefined {
  let ahead: TypedAhead | undefined
  // `ahead` is filled from within the callback. It stays undefined where the bridge has no desk
  // pads, and then the edit is not ended here either; `make` does that later.
  if (getBridge().deskpads) endEdit(() => (ahead = typeAhead()))
  return ahead
}

/** There is no pad for them. */
export function refuseWords(ahead: TypedAhead | undefined): void {
  // Empty words cause no refusal: nothing was typed that could be lost.
  ahead?.orElse((words) => words && refuseToWrite())
  // `endTypedAhead` is not told which typing it ends, hence the question whether this one still
  // waits.
  if (ahead?.waits()) endTypedAhead()
}

/** Beside the paper where the desktop shows pads, else on it; by default like the one chosen last. */
export function newPad(
  look = lastLook(),
  sz = deskPadPrefs.getState().lastSize ?? PAD_DEFAULTS.deskSize,
  ahead = typeForPad(),
): void {
  // By now `typeForPad` has already run as a default parameter, unless the caller brought its own
  // `ahead`. The look is noted before it is known whether a pad comes of it.
  noteLookUsed(look)
  const desk = deskLink()
  // The order matters: a desk that is linked goes first, then one that is expected but not linked
  // yet, for which the request waits. Only without desk pads do the cover and then the page get
  // their turn.
  if (desk) desk.newPad({ look, sz, ahead })
  else if (getBridge().deskpads) whenDeskLink((link) => link.newPad({ look, sz, ahead }))
  else if (coverFrontShown()) stickOnCover('pad', { look, sz })
  else newPadOnPaper({ look, sz, ahead })
}

export function stickMemoBox(page: PaperPage, at?: DropPoint, fx?: FxAsk): PaperItemRef | null {
  // Also where it is refused or lies already, the words that follow are meant for it.
  endEdit()
  if (page.kind !== 'daily') {
    showInfo(MEMOBOX_TEXT('notHere'))
    return null
  }
  const bookId = readyBookId()
  if (!bookId) return null
  // Stickers are left out, as only pads count when a place for the memo box is planned or one is
  // found lying there already.
  const pads = itemsOn(page).flatMap((item) =>
    item.kind === 'pad' ? [{ ns: item.ns, id: item.id, look: item.read.look, loc: item.read }] : [],
  )
  const face = memoBoxFaceOf(plannerStore.getState().data, page.day)
  // The plan has three outcomes: not possible here, a place for a new box, or the id of a box that
  // is there already.
  const plan = placeMemoBoxOnPage({ page: page.kind, face, day: page.day, pads, at })
  if (plan.result === 'notHere') return null
  hapticFeedback.tap()
  if (plan.result === 'create') {
    const made = makePad(page, { loc: plan.loc, sz: MEMOBOX.sz, look: MEMOBOX.look }, fx)
    // Said only when the box was put down without a point and the day has memo rows.
    if (made && !at && hasMemoRows(plannerStore.getState().data, page.day)) showInfo(MEMOBOX_TEXT('covers'))
    return made
  }
  // The assertion relies on the plan naming an id out of the `pads` it was given. Nothing is
  // written in this case; the box that is there is only shown and picked.
  const there: PaperItemRef = { kind: 'pad', bookId, ns: pads.find(({ id }) => id === plan.id)!.ns, id: plan.id }
  showHiddenPads()
  selectPad(there)
  return there
}

/** Tells the reference of every sticker that a person has stuck. */
export const decoStuckEvents = createEventBus<string>()

export interface StickDecoOptions {
  readonly s?: number | undefined
  /** Chosen by a click: without a point it goes where it covers no other sticker. */
  readonly free?: boolean
}

/**
 * The point is chosen in this order: the given one, a free spot if `free` is set, else the
 * automatic place. Null means that the page is full, no place was found or the store refused.
 */
export function stickDeco(
  page: PaperPage,
  k: string,
  at: DropPoint | null = null,
  fx?: FxAsk,
  { s: wanted = 100, free }: StickDecoOptions = {},
): PaperItemRef | null {
  const items = itemsOn(page)
  if (!hasStickerRoom(items)) return null
  // NaN and infinite sizes become 100 before `stickerScale` could see them.
  const s = Number.isFinite(wanted) ? stickerScale(wanted) : 100
  const shape = { kind: 'deco', s, pr } as const
  const point: DropPoint | null = at ?? (free ? freeStickerSpot(page, middleInSight(page), items, s, pr) : null)
  const placed = point
    ? placeOnPage(page, shape, point.x, point.y, point.topBand)
    : autoPlaceSticker(page, middleInSight(page), items, shape)
  if (!placed && at) stickerRefusedNotice()
  const made = placed && makeDeco(page, { loc: placed.loc, k, s, pr }, fx)
  if (!made) return null
  // This has to come after `makeDeco`, which picks the sticker through `selectPad`, and that sets
  // the hint back to null.
  if ((!at || free) && !isTouchForm()) showPadHint(made.id, padText('stickerArrowHint'))
  decoStuckEvents.emit(k)
  return made
}

export function stickDecoOnCover(sticker: NewOnCover & { readonly k: string }): boolean {
  const made = stickOnCover('deco', sticker)
  if (made) decoStuckEvents.emit(sticker.k)
  return made
}

const COPY_STEP = 40

export function duplicateDeco(page: PaperPage, sticker: PaperItemRef): PaperItemRef | null {
  const item = drawnOf(page, sticker)
  // The room is asked about last, because the question itself may show a warning, and that should
  // not appear for something that cannot be copied anyway.
  if (item?.kind !== 'deco' || item.read.k === null || !hasStickerRoom(itemsOn(page))) return null
  const [half, { width, height }] = [item.side / 2, PAGE_SIZE[page.kind]]
  // The centre has to stay half a side away from each edge. With a side of 100 on a page 800 wide,
  // x is held between 50 and 750.
  const room = { width: width - half, height: height - half }
  const { x, y } = besideOriginal(itemPoint(item), COPY_STEP, room)
  // All of it shows, though the original may hang over an edge.
  const placed = placeOnPage(page, shapeOf(item), clamp(x, half, room.width), clamp(y, half, room.height))
  const { k, s, r } = item.read
  // The copy keeps the `pr` of its original instead of the one that new stickers get. It is picked
  // like a new one, but `decoStuckEvents` is not told.
  return placed && makeDeco(page, { loc: placed.loc, k, s, r, pr: item.read.pr })
}

/** Says so when there is none. */
export function hasStickerRoom(items: readonly PageItem[]): boolean {
  if (!stickerRoomLeft(items)) warnOnce('stickerFull')
  return stickerRoomLeft(items)
}

/**
 * Only an insert page needs preparing. The store gets this as `before`, together with the new
 * item.
 */
export const pageCheck = (page: PaperPage): BeforeCheck | undefined =>
  page.kind === 'insert' ? (data, now) => prepareInsertPage(data, page.id, now) : undefined

function makePad(page: PaperPage, pad: NewPad, fx?: FxAsk, ahead?: TypedAhead): PaperItemRef | null {
  // `more` is spread last, so the id, the height in the stack and the check from `make` cannot be
  // overridden by the pad's own fields.
  const made = make('pad', page, fx, (book, more) => plannerStore.pads.create(book, { ...pad, ...more }))
  if (made) beginNewPadWriting(made, ahead)
  return made
}

function makeDeco(page: PaperPage, deco: NewDeco, fx?: FxAsk): PaperItemRef | null {
  const made = make('deco', page, fx, (book, more) => plannerStore.pads.createDeco(book, { ...deco, ...more }))
  if (made) selectPad(made)
  return made
}

/**
 * The common way of pads and stickers into the store. It only creates; picking the item or
 * beginning to write is left to `makePad` and `makeDeco`.
 */
function make(
  kind: PaperItemRef['kind'],
  page: PaperPage,
  fx: FxAsk = { move: 'appear' },
  create: (bookId: string, more: Pick<NewPad, 'id' | 'z' | 'before'>) => MakeAnswer,
): PaperItemRef | null {
  // Asked before `endEdit`, so that writing goes on undisturbed when no book is ready.
  const bookId = readyBookId()
  if (!bookId) return null
  // What was being written hands over its last syllable first, and the keys then belong to the new item.
  endEdit()
  // The id is made here and not by the store, so that the motion can be queued under it before the
  // item exists and is drawn.
  const id = randomUuid()
  queuePadFx(id, fx)
  // The stack is read after `endEdit`, so whatever that changed is counted when the new item is
  // put on top.
  const made = create(bookId, { id, z: zAbove(stackOn(page)), before: pageCheck(page) })
  if (!made.ok) {
    if (made.refused === 'monthFull') warnOnce('monthFullNew')
    return null
  }
  // Hidden pads come back only once something was really made; a refusal leaves them hidden.
  showHiddenPads()
  return { kind, bookId, ns: made.ns, id }
}
