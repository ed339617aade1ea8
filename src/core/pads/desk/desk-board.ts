// The desk around the book of a tablet, on which the pads that are shown on every page lie anywhere. Screen pixels.
import { isRecord } from '../../base/json.ts'
import {
  insetRect,
  type Rect,
  rectBottom,
  rectCentre,
  rectContains,
  rectMidX,
  rectMidY,
  rectRight,
  rectXYWH,
  type Size,
} from '../../base/rect.ts'
import type { ExtRecord } from '../../records/types.ts'
import { rectsOverlap } from '../../window/rects.ts'
import { pullPad } from '../desk-slot.ts'
import { normalizePad, type PadLoc, type PadView } from '../records.ts'
import type { MemoFrame } from './memo-page.ts'
import { pinsOf, type ReadPad, readPads } from './order.ts'
import {
  cascade,
  changedLoc,
  deskLoc,
  freeInColumn,
  layOut,
  movedInto,
  rectOfSquare,
  type Slot,
  type Square,
  type StoredPad,
  touchPadSide,
} from './squares.ts'

/** Thousandths of the page's height. */
export const DESK_BOARD = { gap: 16, maxOut: 600, board: 1000, cascade: 24 } as const

/**
 * The order is shared with the distances in edgeBeyond, which are matched to a name by their
 * index, so the two lists must change together. It also breaks ties in boardDrop.
 */
const EDGES = ['left', 'right', 'top', 'bottom'] as const
export type Edge = (typeof EDGES)[number]

/** A pad above or below the book has a negative distance from its side, which only this desk can show. */
export function boardPinView(record: ExtRecord): PadView {
  // A pin that normalizePad has left to a slot gets its stored place back if that has a side and
  // whole distances, such as a dx of -340 for a pad above the book. Lost pads and those with other
  // distances keep the view they had.
  const view = normalizePad(record)
  if (view.at !== 'pin' || view.place !== 'slot' || view.lost || !isRecord(record.loc)) return view
  const { on, side, dx, dy } = record.loc
  const located = on === 'desk' && (side === 'l' || side === 'r') && Number.isInteger(dx) && Number.isInteger(dy)
  return located ? { ...view, place: 'loc', side, dx: dx as number, dy: dy as number } : view
}

export const boardRect = ({ X, k }: MemoFrame): Rect => grown(X, DESK_BOARD.board * k)

export function boardSlot(
  frame: MemoFrame,
  side: number,
  others: readonly Rect[],
  visible: Rect,
): Slot & { visible: boolean } {
  const { X, k } = frame
  const gap = DESK_BOARD.gap * k
  const board = boardRect(frame)
  // Four columns on each side, the nearest first and left before right: with X from 1000 to 1640,
  // a side of 140 and a gap of 16 they begin at 844, 1656, 688, 1812 and so on.
  const columns = [0, 1, 2, 3].flatMap((n) => [X.x - (n + 1) * (side + gap), rectRight(X) + gap + n * (side + gap)])
  for (const [step, area] of [
    [1, visible],
    [2, board],
  ] as const)
    for (const x of columns.filter((left) => left >= area.x && left + side <= rectRight(area))) {
      const rect = freeInColumn(x, Math.max(X.y, area.y), Math.min(rectBottom(X), rectBottom(area)), side, gap, others)
      if (rect) return { step, rect, visible: step === 1 }
    }
  // With no free column, the search goes on in small steps from the first one. If that finds
  // nothing either, the pad is put at the start regardless and reported as not visible.
  const start = rectXYWH(columns[0]!, X.y, side, side)
  const rect = cascade(start, DESK_BOARD.cascade * k, board, others)
  return { step: 3, rect: rect ?? start, visible: rect !== null && rectContains(visible, rectCentre(rect)) }
}

export interface BoardPad extends Square {
  readonly id: string
  readonly side?: 'l' | 'r'
  /**
   * Set when the pad is drawn elsewhere than its record says; the layout does not write the new
   * place back.
   */
  readonly pushed?: true
  readonly slot?: true
  readonly lost?: true
}

export interface BoardLayout {
  readonly board: Rect
  readonly pads: readonly BoardPad[]
  /** How many pads lie out of view beyond each edge. */
  readonly pills?: Partial<Record<Edge, number>>
}

export function layoutBoard(pads: readonly StoredPad[], frame: MemoFrame, visible: Rect): BoardLayout {
  const { K, X, k } = frame
  const board = boardRect(frame)
  const sideOf = ({ sz }: PadView) => touchPadSide(sz, { unitH: 1000 * k })
  const placed = layOut<ReadPad, BoardPad>(
    pinsOf(readPads(pads, boardPinView)),
    ({ id, view }, others) => {
      const s = sideOf(view)
      const out = pullPad({ dx: view.dx!, dy: 0 }, 0, 1000).dx * k
      // The distance runs from the side of K to the pad's near edge, so on the left the pad's own
      // width comes off too: for a dx of -340 and a side of 140, 1000 + 340 - 140 = 1200.
      const wanted = rectXYWH(view.side === 'r' ? rectRight(K) + out : K.x - out - s, K.y + view.dy! * k, s, s)
      const upright = rectMidY(wanted) < rectMidY(X) ? 'top' : 'bottom'
      // A negative distance means that the pad reaches in over K, so it leaves by the top or the
      // bottom, whichever half its middle is in. Others leave on their own side.
      const edge = out < 0 ? upright : view.side === 'r' ? 'right' : 'left'
      const clear = rectsOverlap(wanted, X) ? pushedOut(wanted, edge, frame, others.map(rectOfSquare)) : wanted
      const { x, y } = movedInto(clear, board)
      return { id, side: view.side, x, y, s, ...((x !== wanted.x || y !== wanted.y) && { pushed: true }) }
    },
    ({ id, view }, others) => {
      const { x, y, width } = boardSlot(frame, sideOf(view), others.map(rectOfSquare), visible).rect
      return { id, x, y, s: width, slot: true, ...(view.lost && { lost: true }) }
    },
  )
  const pills: Partial<Record<Edge, number>> = {}
  for (const edge of placed.map((pad) => edgeBeyond(pad, visible))) if (edge) pills[edge] = (pills[edge] ?? 0) + 1
  return { board, pads: placed, ...(Object.keys(pills).length > 0 && { pills }) }
}

/** The edge of the view beyond which the pad's middle lies farthest; null while it is in view. */
export function edgeBeyond(pad: Square, visible: Rect): Edge | null {
  const { x, y } = rectCentre(rectOfSquare(pad))
  const beyond = [visible.x - x, x - rectRight(visible), visible.y - y, y - rectBottom(visible)]
  // A pad beyond a corner counts once. A middle exactly on an edge gives 0 and is still in view.
  const farthest = Math.max(...beyond)
  return farthest > 0 ? EDGES[beyond.indexOf(farthest)]! : null
}

export type BoardDrop =
  | { readonly act: 'desk'; readonly rect: Rect; readonly loc: PadLoc | null }
  | { readonly act: 'back'; readonly why: 'noRoom' }

export function boardDrop(square: Rect, frame: MemoFrame, visible: Rect, old: ExtRecord | null = null): BoardDrop {
  const { K, X, k } = frame
  const inView = movedInto(square, visible)
  const distance = ({ x, y }: Rect) => Math.abs(x - inView.x) + Math.abs(y - inView.y)
  // Over the book there are four ways out, and those that end outside the view are dropped. A
  // square of 140 at (1200, 200) over a book from (1000, 300) to (1640, 1300) would move 356 left,
  // 456 right or 56 up, so it goes up to y 144.
  const places = rectsOverlap(inView, X)
    ? EDGES.map((edge) => pushedOut(inView, edge, frame, [])).filter((place) => holds(visible, place))
    : [inView]
  const nearest = places.sort((a, b) => distance(a) - distance(b))[0]
  if (!nearest) return { act: 'back', why: 'noRoom' }
  // Keeps the pad's near edge within 600 thousandths of X. The pad's width is added because the
  // whole square has to stay inside the limit.
  const rect = movedInto(nearest, grown(X, DESK_BOARD.maxOut * k + square.width))
  const left = rectMidX(rect) < rectMidX(K)
  // Negative for a pad above or below the book, as in 1000 - 1340 = -340. Dividing by k makes the
  // stored distances independent of the scale, and layoutBoard multiplies by it again.
  const out = left ? K.x - rectRight(rect) : rect.x - rectRight(K)
  return { act: 'desk', rect, loc: changedLoc(old, deskLoc('pin', left ? 'l' : 'r', out / k, (rect.y - K.y) / k)) }
}

const ZOOM_STEPS = [0.5, 0.6, 0.8, 1, 1.5, 2, 2.5, 3]

/** The zoom at which a pad finds room beside the book; null when it has room already. `book` is measured at zoom 1. */
export function zoomStepForPads(
  book: Size,
  pageHeight: number,
  visible: Rect,
  zoom = 1,
  steps: readonly number[] = ZOOM_STEPS,
  menu: Rect | null = null,
): number | null {
  const height = Math.min(rectBottom(visible), menu?.y ?? Infinity) - visible.y
  const needed = touchPadSide('m', { unitH: pageHeight }) + (2 * DESK_BOARD.gap * pageHeight) / 1000
  const fits = (z: number) => {
    const margins = [(visible.width - book.width * z) / 2, (height - book.height * z) / 2]
    // Neither margin may be negative, and one of them has to hold a pad of size m with a gap on
    // both sides. The need is multiplied by the zoom because pads shrink with the book.
    return Math.min(...margins) >= 0 && Math.max(...margins) >= needed * z
  }
  if (fits(zoom)) return null
  const lower = steps.filter((step) => step < zoom).sort((a, b) => b - a)
  // The nearest smaller step that fits, or else the smallest one even though it does not fit; null
  // if no step lies below the current zoom.
  return lower.find(fits) ?? lower.at(-1) ?? null
}

/** Off the book, and on in the same direction past the pads that lie there. */
function pushedOut(square: Rect, edge: Edge, { X, k }: MemoFrame, others: readonly Rect[]): Rect {
  const gap = DESK_BOARD.gap * k
  const stride = square.width + gap
  const after = (steps: number): Rect => {
    const out = gap + steps * stride
    const moves = {
      left: { x: X.x - out - square.width },
      right: { x: rectRight(X) + out },
      top: { y: X.y - out - square.height },
      bottom: { y: rectBottom(X) + out },
    }
    return { ...square, ...moves[edge] }
  }
  // After four occupied places the fifth is taken unchecked, so the search ends, but pads may
  // overlap there.
  return [0, 1, 2, 3].map(after).find((tried) => !others.some((other) => rectsOverlap(tried, other))) ?? after(4)
}

const grown = (rect: Rect, by: number) => insetRect(rect, -by, -by, -by, -by)
/**
 * Two opposite corners are enough, since the rectangles are upright.
 */
const holds = (area: Rect, rect: Rect) =>
  rectContains(area, rect) && rectContains(area, { x: rectRight(rect), y: rectBottom(rect) })
