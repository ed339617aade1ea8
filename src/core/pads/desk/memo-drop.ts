// What becomes of a pad or sticker that is let go on the desk of a tablet.
import { type Point, type Rect, rectCentre, rectContains } from '../../base/rect.ts'
import type { DayKey, PageKey } from '../../records/types.ts'
import type { PageView } from '../on-page.ts'
import type { PadLoc } from '../records.ts'
import { PAD_PRESS } from '../spacing.ts'
import { type BoardDrop, boardDrop } from './desk-board.ts'
import {
  type CarriedKind,
  type DayOrigin,
  dayPlaceFor,
  type DropRefusal,
  placeUnder,
  type Refused,
  refused,
  refusedByPage,
} from './drop-places.ts'
import { isMemoOpen, memoDays, type MemoFrame, memoFrameLoc } from './memo-page.ts'

/**
 * What lay on the screen when the item was let go. The rectangles must share one coordinate space
 * with the carried one, as they are tested against its centre.
 */
export interface MemoScene {
  readonly frame: MemoFrame
  /** The page whose days the memo page shows. */
  readonly page: PageView
  readonly today: DayKey
  readonly papers: readonly { readonly rect: Rect; readonly page: PageView }[]
  readonly visible: Rect
  /** The sheet that pads and stickers are taken from. */
  readonly menu?: Rect | null
  readonly bars?: readonly Rect[]
}

export type MemoTarget =
  | { readonly to: 'menu' | 'memo' | 'desk' }
  | { readonly to: 'paper'; readonly page: PageView; readonly rect: Rect }
  | Refused

const TAKES_ITEMS: readonly PageView['kind'][] = ['daily', 'weekly', 'insert', 'cover', 'month']

/**
 * Finds what lies under the centre of the item. The order of the tests settles overlaps: in an
 * open book the memo page covers the left page, so it must be tried before the papers, and the
 * bounds `X` enclose both, so they come last.
 */
export function memoDropTarget(
  { frame, page, today, papers, menu, bars = [] }: MemoScene,
  centre: Point,
  kind: CarriedKind,
): MemoTarget {
  const over = (rect: Rect | null | undefined) => !!rect && rectContains(rect, centre)
  // A sticker gets its own refusal over the memo page and the desk, even where a pad would be
  // refused for want of a day.
  const padsOnly = (target: MemoTarget) => (kind === 'sticker' ? refused('stickerOnlyPaper') : target)
  if (over(menu)) return { to: 'menu' }
  if (bars.some(over)) return refused('palette')
  if (over(frame.M)) return padsOnly(memoDays(page, today).length > 0 ? { to: 'memo' } : refused('noDay'))
  const paper = papers.find(({ rect }) => over(rect))
  if (paper) return TAKES_ITEMS.includes(paper.page.kind) ? { to: 'paper', ...paper } : refusedByPage(kind)
  // Inside the book's bounds but on no sheet, such as the gap beside a memo page: nothing can
  // stick there.
  return over(frame.X) ? refused('book') : padsOnly({ to: 'desk' })
}

export interface MemoCarry extends DayOrigin {
  readonly from: 'menu' | 'memo' | 'paper' | 'desk'
  readonly kind: CarriedKind
  readonly rect: Rect
  /**
   * How far the item was carried, compared with `slop` to tell a click from a drop.
   */
  readonly travel: number
  readonly slop?: number
}

export type MemoDrop =
  | { readonly act: 'click' }
  /** It returns into the sheet that it was taken from. */
  | { readonly act: 'menu'; readonly why?: DropRefusal }
  | { readonly act: 'back'; readonly why: DropRefusal }
  | { readonly act: 'paper'; readonly at?: PageKey }
  | { readonly act: 'memo'; readonly at: PageKey; readonly rect: Rect; readonly loc: PadLoc | null }
  | BoardDrop

/**
 * Turns the end of a carry into one action for the caller to perform; nothing is stored here.
 */
export function memoDrop(scene: MemoScene, carry: MemoCarry): MemoDrop {
  const { frame, page, today, visible } = scene
  const { kind, rect, old, travel, slop = PAD_PRESS.ios.slop } = carry
  const fromMenu = carry.from === 'menu'
  // Travel equal to the slop still counts as a click. An item from the menu skips this test, since
  // it has no place yet in which it could be clicked.
  if (!fromMenu && travel <= slop) return { act: 'click' }
  const centre = rectCentre(rect)
  const target = memoDropTarget(scene, centre, kind)
  // Over the menu a new item just returns into it, while one that already had a place goes back
  // there.
  if (target.to === 'menu') return fromMenu ? { act: 'menu' } : { act: 'back', why: 'menu' }
  if (target.to === 'none') return { act: fromMenu ? 'menu' : 'back', why: target.why }
  if (target.to === 'paper') return { act: 'paper', at: placeUnder(centre, target.page, target.rect, today) }
  // `memoFrame` sets the memo page and its writing area together, so a `memo` target implies an
  // open frame. The second test narrows the type for `memoFrameLoc` below.
  if (target.to === 'desk' || !isMemoOpen(frame)) return boardDrop(rect, frame, visible, old)
  const at = dayPlaceFor(carry, memoDays(page, today), page, today)
  // The day is settled first because it is part of the stored place. `loc` is null when the pad
  // ends where it is already stored, so there is nothing to write.
  return { act: 'memo', at, ...memoFrameLoc(rect, frame, at, old) }
}
