// A free place for a new pad beside the book. Lengths are thousandths of the page height.
import { roundHalfAway } from '../base/text.ts'
import type { PageKey } from '../records/types.ts'
import { PAD_SIDE, type PadSize } from './geometry.ts'
import type { PadLoc } from './records.ts'
import { MEMO_SPACING } from './spacing.ts'

const BOOK_HEIGHT = 1000
const MOST_STACKED = 99

export interface DeskMemo {
  readonly loc: Pick<PadLoc, 'side' | 'dx' | 'dy'>
  readonly sz: PadSize
}

export interface DeskSlotRequest {
  readonly at: PageKey
  readonly side?: 'l' | 'r' | undefined
  readonly sz: PadSize
  readonly memos?: readonly DeskMemo[] | undefined
  /** Screen points for a thousandth. */
  readonly k?: number | undefined
}

export interface DeskSlot {
  readonly loc: PadLoc
  readonly otherSide?: true
  /** Neither side had room: it lies so many steps down over the others. */
  readonly shifted?: number
}

export function freeDeskSlot({ at, side = 'l', sz, memos = [], k = 1 }: DeskSlotRequest): DeskSlot {
  const { defaultDx: dx, rowGap, stack } = MEMO_SPACING
  const own = PAD_SIDE[sz] / 2
  const locAt = (onSide: 'l' | 'r', dy: number): PadLoc => ({ at, on: 'desk', side: onSide, dx, dy })
  // The pads of a day begin at the paper's middle: what is stored higher up comes down to there, over the first of them.
  const top = at === 'pin' ? 0 : MEMO_SPACING.split
  const squares = memos.map(({ loc, sz: size }) => {
    const length = PAD_SIDE[size] / 2
    return { side: loc.side, length, ...pullPad({ dx: loc.dx ?? 0, dy: loc.dy ?? 0 }, length, BOOK_HEIGHT) }
  })
  for (const onSide of [side, side === 'l' ? 'r' : 'l'] as const) {
    const beside = squares.filter(
      (square) => square.side === onSide && square.dx < dx + own && square.dx + square.length > dx,
    )
    for (let y = top; y <= BOOK_HEIGHT; y += own + rowGap)
      if (!beside.some((square) => square.dy < y + own && square.dy + square.length > y))
        return { loc: locAt(onSide, y), ...(onSide !== side && { otherSide: true }) }
  }
  const step = roundHalfAway(stack / k)
  for (let shifted = 1; shifted <= MOST_STACKED; shifted++)
    if (!memos.some(({ loc }) => loc.side === side && loc.dx === dx && loc.dy === top + shifted * step))
      return { loc: locAt(side, top + shifted * step), shifted }
  return { loc: locAt(side, top) }
}

/** Where a pad beside the book is shown on a small screen: as on a rubber band, which gives less and less. */
export function pullPad(loc: { readonly dx: number; readonly dy: number }, side: number, bookHeight: number) {
  const { keep, rate, max } = MEMO_SPACING.pull
  const pull = (distance: number) => (distance <= keep ? distance : Math.min(keep + (distance - keep) * rate, max))
  const dx = pull(loc.dx)
  const [above, below] = [-(loc.dy + side), loc.dy - bookHeight]
  const dy = above > 0 ? -pull(above) - side : below > 0 ? bookHeight + pull(below) : loc.dy
  return { dx, dy, pulled: dx !== loc.dx || dy !== loc.dy }
}
