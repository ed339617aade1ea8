// The memo page of the desktop's two pages, on which the pads of a day are drawn at their desk size. Screen pixels.
import { insetRect, type Point, type Rect, rectBottom, rectXYWH } from '../../base/rect.ts'
import type { DayKey, ExtRecord, PageKey } from '../../records/types.ts'
import { DESK_PAD_SIDE, type PadSize } from '../geometry.ts'
import {
  isMemoOpen,
  layoutMemoFrame,
  memoDays,
  memoFrame,
  memoFrameLoc,
  memoFrameSlot,
  type OpenMemoFrame,
} from './memo-page.ts'
import type { ShownMemoPage } from './records.ts'
import type { SidePad } from './side-column.ts'
import { movedInto, type StoredPad, touchPadSide } from './squares.ts'

export interface MemoPageLayout {
  readonly frame: OpenMemoFrame
  /** The writing area above the drawer: pads keep out of its way while it is open. */
  readonly clear: Rect
  readonly at: PageKey
  /** All that belong here, also while a turn hides them: they must not show up in the column, and nothing new goes on them. */
  readonly pads: readonly SidePad[]
  readonly hidden: boolean
}

/** Null unless the page stands for exactly one day. */
export function layoutMemoPage(
  shown: ShownMemoPage | null,
  pads: readonly StoredPad[],
  today: DayKey,
  drawer = 0,
): MemoPageLayout | null {
  if (!shown) return null
  const { page, verso, recto, turning } = shown
  const days = memoDays(page, today)
  const frame = memoFrame({ layout: 'book', axis: 'h', kind: 'daily', verso, recto, memo: true })
  if (days.length !== 1 || !isMemoOpen(frame)) return null
  const clear = insetRect(frame.I, 0, 0, Math.max(0, drawer - rectBottom(frame.M) + rectBottom(frame.I)), 0)
  const placed = layoutMemoFrame(pads, page, today, { ...frame, I: clear }, (sz) => DESK_PAD_SIDE[sz])?.pads ?? []
  const drawn = placed.map(({ id, x, y, s }): SidePad => ({ id, x, y, s, tag: null, zone: 'bottom' }))
  return { frame, clear, at: `d:${days[0]}`, pads: drawn, hidden: turning === true }
}

/** A pad is stored by its right edge, so the size at which it is drawn does not move it. */
export function memoFrameDrop(
  { frame, clear, at }: MemoPageLayout,
  { x, y }: Point,
  sz: PadSize,
  old: ExtRecord | null = null,
  area = clear,
) {
  const side = DESK_PAD_SIDE[sz]
  const rect = movedInto(rectXYWH(x, y, side, side), area)
  const stored = touchPadSide(sz, { unitH: frame.M.height })
  return { rect, loc: memoFrameLoc(rectXYWH(rect.x + side - stored, rect.y, stored, stored), frame, at, old).loc }
}

/** Null on a page narrower than the pad. */
export function memoFrameSlotFor(layout: MemoPageLayout, sz: PadSize, others: readonly Rect[] = []) {
  const slot = memoFrameSlot(layout.frame, DESK_PAD_SIDE[sz], others)
  return slot && memoFrameDrop(layout, slot.rect, sz, null, layout.frame.I)
}
