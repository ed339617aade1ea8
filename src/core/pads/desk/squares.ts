// Square pads on a screen: what every place beside the book needs to lay them out and to store where they were let go.
import { isRecord } from '../../base/json.ts'
import { clamp } from '../../base/numbers.ts'
import { type Rect, rectBottom, rectRight, rectXYWH } from '../../base/rect.ts'
import { roundHalfAway } from '../../base/text.ts'
import type { ExtRecord, PageKey } from '../../records/types.ts'
import { rectsOverlap } from '../../window/rects.ts'
import { roomFor, WORDS_END } from '../free-room.ts'
import { PAD_SIDE, PAGE_SIZE, type PadSize } from '../geometry.ts'
import { mergeLoc, type PadLoc, sameLoc } from '../records.ts'

export interface StoredPad {
  readonly id: string
  readonly item: ExtRecord
}

export interface Square {
  readonly x: number
  readonly y: number
  readonly s: number
}

export const rectOfSquare = ({ x, y, s }: Square): Rect => rectXYWH(x, y, s, s)

/** On the touch forms a pad keeps its share of the page's height, on the paper and beside it. */
export function touchPadSide(sz: PadSize, { unitH }: { readonly unitH: number }): number {
  return (PAD_SIDE[sz] * unitH) / PAGE_SIZE.daily.height
}

/** One that is larger than the area starts where the area starts. */
export function movedInto(rect: Rect, area: Rect): Rect {
  const x = clamp(rect.x, area.x, rectRight(area) - rect.width)
  return { ...rect, x, y: clamp(rect.y, area.y, rectBottom(area) - rect.height) }
}

/** The first free square from `top` down, at `x`. */
export function freeInColumn(
  x: number,
  top: number,
  bottom: number,
  side: number,
  gap: number,
  others: readonly Rect[],
): Rect | null {
  for (let y = top; y + side <= bottom;) {
    const square = rectXYWH(x, y, side, side)
    const inTheWay = others.filter((other) => rectsOverlap(square, other))
    if (inTheWay.length === 0) return square
    y = Math.max(...inTheWay.map(rectBottom)) + gap
  }
  return null
}

/** Stored places are rounded: a pad comes back up to so many pixels from the slot that it was given. */
export const SAME_PLACE = 2

/** Down and to the left, to the first place where no pad would be hidden whole. */
export function cascade(start: Rect, step: number, area: Rect, others: readonly Rect[]): Rect | null {
  for (let tries = 0; tries < 30; tries++) {
    const square = movedInto({ ...start, x: start.x - tries * step, y: start.y + tries * step }, area)
    if (!others.some(({ x, y }) => Math.abs(x - square.x) <= SAME_PLACE && Math.abs(y - square.y) <= SAME_PLACE))
      return square
  }
  return null
}

/** Where the pads leave room for another, also between the columns. */
function placesAmong(x: number, area: Rect, side: number, gap: number, others: readonly Rect[]): Rect[] {
  const lefts = [x, area.x, ...others.flatMap((other) => [other.x - gap - side, rectRight(other) + gap])]
  const tops = [area.y, rectBottom(area) - side]
  for (const { y, width } of others) tops.push(y - gap - side, y + width + gap, y + WORDS_END * width)
  // Most pads stand in rows and columns, and share these. From the right, and each from the bottom.
  const within = (wanted: number[], from: number, to: number) =>
    [...new Set(wanted.map((place) => Math.round(clamp(place, from, Math.max(from, to)))))].toSorted((a, b) => b - a)
  const xs = within(lefts, area.x, rectRight(area) - side)
  const ys = within(tops, area.y, rectBottom(area) - side)
  return xs.flatMap((left) => ys.map((top) => movedInto(rectXYWH(left, top, side, side), area)))
}

export interface Slot {
  /** 1 is the best choice, 2 the second best, 3 lies over other pads. */
  readonly step: 1 | 2 | 3
  readonly rect: Rect
}

interface SlotRules {
  /** Kept free at the area's right edge. */
  readonly margin: number
  readonly gap: number
  readonly cascade: number
  /** How far down a column is searched. */
  readonly bottom: number
}

/** Columns from the right, each from the top. Null where the area is narrower than the pad. */
export function slotIn(area: Rect, side: number, others: readonly Rect[], rules: SlotRules): Slot | null {
  if (area.width < side || side <= 0) return null
  const first = rectRight(area) - rules.margin - side
  for (let x = first; x >= area.x; x -= side + rules.gap) {
    const rect = freeInColumn(x, area.y, rules.bottom, side, rules.gap, others)
    if (rect) return { step: x === first ? 1 : 2, rect }
  }
  const start = roomFor(placesAmong(first, area, side, rules.gap, others), others)!
  return { step: 3, rect: cascade(start, rules.cascade, area, others) ?? start }
}

/** Its top where no other pad has the same corner, as one on top of it would hide it: so many steps lower, or else higher, as it fits. */
export function besideOthers(
  { x, y, s }: Square,
  others: readonly Square[],
  step: number,
  fit: (y: number) => number,
): number {
  const isSame = (a: number, b: number) => Math.abs(a - b) <= SAME_PLACE
  const inColumn = others.filter((other) => isSame(other.x + other.s, x + s))
  const steps = inColumn.map((_, at) => (at + 1) * step)
  const tops = [y, ...steps.map((down) => y + down), ...steps.map((up) => y - up)]
  return tops.find((top) => fit(top) === top && !inColumn.some((other) => isSame(other.y, top))) ?? y
}

export function deskLoc(at: PageKey, side: 'l' | 'r', dx: number, dy: number, onMemo = false): PadLoc {
  const place = { dx: roundHalfAway(dx), dy: roundHalfAway(dy) }
  return { at, on: 'desk', side, ...place, ...(onMemo && { memo: place }) }
}

/** As one window tells another of a place on the left of the book. */
export const spotOf = ({ at, dx, dy, memo }: PadLoc) => ({ at, dx: dx!, dy: dy!, onMemo: memo !== undefined })

/** Null when the pad lies there already, so that a drop in place writes nothing. */
export function changedLoc(old: ExtRecord | null | undefined, loc: PadLoc): PadLoc | null {
  const merged = mergeLoc(old?.loc, loc)
  return isRecord(old?.loc) && sameLoc(old.loc as unknown as PadLoc, merged) ? null : merged
}

interface PlacedPad {
  readonly view: { readonly place?: string }
  /** Its spot is one that it was given in another layout, where there is other room. */
  readonly isGuest?: boolean | undefined
}

/**
 * Pads with a spot of their own are placed first, so that the others find what is really free; a guest keeps its spot where that hides no other.
 * The answer has the order of `pads` again. Null from either rule leaves the pad out.
 */
export function layOut<Pad extends PlacedPad, Placed extends Square>(
  pads: readonly Pad[],
  atSpot: (pad: Pad, placed: readonly Placed[]) => Placed | null,
  inSlot: (pad: Pad, placed: readonly Placed[]) => Placed | null,
): Placed[] {
  const placed = new Map<Pad, Placed>()
  const rankOf = ({ view, isGuest }: Pad) => (view.place !== 'loc' ? 2 : isGuest ? 1 : 0)
  for (const pad of pads.toSorted((a, b) => rankOf(a) - rankOf(b))) {
    const others = [...placed.values()]
    const spot = rankOf(pad) < 2 ? atSpot(pad, others) : null
    const isFree = !pad.isGuest || !others.some((other) => rectsOverlap(rectOfSquare(other), rectOfSquare(spot!)))
    const found = spot && isFree ? spot : inSlot(pad, others)
    if (found) placed.set(pad, found)
  }
  return pads.flatMap((pad) => placed.get(pad) ?? [])
}
