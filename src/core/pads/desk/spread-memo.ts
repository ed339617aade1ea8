// The memo page of the desktop's two pages, on which the pads of a day are drawn at their desk size. Screen pixels.
import { type Point, type Rect, rectCentre, rectContains, rectXYWH } from '../../base/rect.ts'
import type { DayKey, ExtRecord, PageKey } from '../../records/types.ts'
import { DESK_PAD_SIDE, type PadSize } from '../geometry.ts'
import { normalizePad } from '../records.ts'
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
import { movedInto, rectOfSquare, type StoredPad, touchPadSide } from './squares.ts'

export interface MemoPageLayout {
  readonly frame: OpenMemoFrame
  readonly at: PageKey
  readonly pads: readonly SidePad[]
  /** All that belong here, also while a turn hides them: they must not show up in the column meanwhile. */
  readonly ids: readonly string[]
}

/** Null unless the page stands for exactly one day. */
export function layoutMemoPage(
  shown: ShownMemoPage | null,
  pads: readonly StoredPad[],
  today: DayKey,
): MemoPageLayout | null {
  if (!shown) return null
  const { page, verso, recto, turning } = shown
  const days = memoDays(page, today)
  const frame = memoFrame({ layout: 'book', axis: 'h', kind: 'daily', verso, recto, memo: true })
  if (days.length !== 1 || !isMemoOpen(frame)) return null
  const placed = layoutMemoFrame(pads, page, today, frame)?.pads ?? []
  const drawn = (turning ? [] : placed).map(({ id, tag, ...square }): SidePad => {
    const s = DESK_PAD_SIDE[normalizePad(pads.find((pad) => pad.id === id)!.item).sz]
    const { x, y } = movedInto(rectXYWH(square.x + square.s - s, square.y, s, s), frame.I)
    return { id, x, y, s, tag, zone: 'bottom' }
  })
  return { frame, at: `d:${days[0]}`, pads: drawn, ids: placed.map(({ id }) => id) }
}

/** A pad is stored by its right edge, so the size at which it is drawn does not move it. */
export function memoFrameDrop(
  { frame, at }: MemoPageLayout,
  { x, y }: Point,
  sz: PadSize,
  old: ExtRecord | null = null,
) {
  const side = DESK_PAD_SIDE[sz]
  const rect = movedInto(rectXYWH(x, y, side, side), frame.I)
  const stored = touchPadSide(sz, { unitH: frame.M.height })
  return { rect, loc: memoFrameLoc(rectXYWH(rect.x + side - stored, rect.y, stored, stored), frame, at, old).loc }
}

/** Null on a page narrower than the pad. */
export function memoFrameFirstSlot(layout: MemoPageLayout, sz: PadSize) {
  const slot = memoFrameSlot(layout.frame, DESK_PAD_SIDE[sz], layout.pads.map(rectOfSquare))
  return slot && memoFrameDrop(layout, slot.rect, sz)
}

export function inMemoFrame(layout: MemoPageLayout | null, pad: Rect): boolean {
  return layout !== null && rectContains(layout.frame.M, rectCentre(pad))
}
