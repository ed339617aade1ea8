// The memo page of the desktop's two pages, on which the pads of a day are drawn at their desk size. Screen pixels.
import { insetRect, type Point, type Rect, rectBottom, rectXYWH } from '../../base/rect.ts'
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
  MEMO_FRAME,
  type OpenMemoFrame,
} from './memo-page.ts'
import type { ShownMemoPage } from './records.ts'
import type { SidePad } from './side-column.ts'
import { besideOthers, movedInto, type StoredPad, touchPadSide } from './squares.ts'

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
  const placed = layoutMemoFrame(pads, page, today, frame)?.pads ?? []
  const drawn: SidePad[] = []
  for (const { id, tag, ...square } of placed) {
    const s = DESK_PAD_SIDE[normalizePad(pads.find((pad) => pad.id === id)!.item).sz]
    const fitted = (top: number) => movedInto(rectXYWH(square.x + square.s - s, top, s, s), clear)
    const { x, y } = fitted(square.y)
    const top = besideOthers({ x, y, s }, drawn, MEMO_FRAME.stack * frame.k, (tried) => fitted(tried).y)
    drawn.push({ id, x, y: top, s, tag, zone: 'bottom' })
  }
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
