// The pads beyond the edges of the screen, and the pills that count them.
import { groupBy } from '../../base/lists.ts'
import { clamp } from '../../base/numbers.ts'
import { insetRect, type Point, type Rect, rectBottom, rectCentre, rectContains, rectRight } from '../../base/rect.ts'
import { pullPad } from '../../pads/desk-slot.ts'
import { padBoardRect } from '../../pads/desk/book-frame.ts'
import { boardSlot, type Edge, edgeBeyond } from '../../pads/desk/desk-board.ts'
import { memoFrame, memoPageDays } from '../../pads/desk/memo-page.ts'
import { memoText } from '../../pads/desk/memo-texts.ts'
import { readPads } from '../../pads/desk/order.ts'
import { rectOfSquare, type StoredPad, touchPadSide } from '../../pads/desk/squares.ts'
import type { TouchSideLayout } from '../../pads/desk/touch-side.ts'
import { daysOfView } from '../../pads/on-page.ts'
import type { PadView } from '../../pads/records.ts'
import { MEMO_SPACING } from '../../pads/spacing.ts'
import { padText } from '../../pads/texts.ts'
import type { PageKey } from '../../records/types.ts'
import { isZoomedIn } from '../zoom.ts'
import { deskPadSide, type PhoneDeskModel, type TabletDeskModel, type TouchDeskModel } from './model.ts'
import { touchPadText } from './texts.ts'

/**
 * The inherited x and y are the middle of the pill, not its corner.
 */
export interface PadPill extends Point {
  readonly key: string
  readonly edge: Edge
  readonly n: number
  readonly label: string
  readonly spoken: string
  /** What a press brings into view. */
  readonly shows: readonly Rect[]
}

/** From an edge of the view to the middle of a pill. */
const INSIDE = { x: 60, y: 32 }
/**
 * Half the width and height of a pill, by which `tuckedAt` grows the book.
 */
const HALF = { x: 52, y: 17 }
/** The system's back gesture begins there. */
const EDGE_STRIP = 24
const BELOW_ZOOM_PILL = 58

export function offScreenPills(model: TouchDeskModel): PadPill[] {
  // Zoomed in, nearly everything lies beyond the edges, and counting it would tell nothing.
  if (isZoomedIn(model.z)) return []
  return model.device === 'tablet' ? tabletPadPills(model) : hiddenPadsPill(model)
}

/** Where on its edge of the view a pill waits that would hide something written. Null for one that lies beside the book. */
export function tuckedAt({ edge, x, y }: PadPill, model: TouchDeskModel): Point | null {
  const book = model.device === 'tablet' ? model.board.frame.K : padBoardRect(model.frame).rect
  // Growing the book by half a pill turns the question whether the pill touches it into whether
  // its middle lies inside. For a pill at x 84, a book beginning at 20 grows to -32 and is
  // touched, while one beginning at 140 grows to 88 and is not.
  if (!rectContains(insetRect(book, -HALF.y, -HALF.x, -HALF.y, -HALF.x), { x, y })) return null
  const { visible } = model
  if (edge === 'left' || edge === 'right') return { x: edge === 'left' ? visible.x : rectRight(visible), y }
  return { x, y: edge === 'top' ? visible.y : rectBottom(visible) }
}

/**
 * Keeps a whole pill within the view: in a view from 0 to 1200 its middle stays between 60 and
 * 1140.
 */
const heldIn = (visible: Rect, { x, y }: Point): Point => ({
  x: clamp(x, visible.x + INSIDE.x, rectRight(visible) - INSIDE.x),
  y: clamp(y, visible.y + INSIDE.y, rectBottom(visible) - INSIDE.y),
})

const sides = { left: 'l', right: 'r', top: 'top', bottom: 'bottom' } as const

const counting = (edge: Edge, n: number) => ({
  key: edge,
  edge,
  n,
  label: padText(`touch.offscreen.${sides[edge]}`, { n }),
  spoken: touchPadText(`offScreen.${edge}`, { n }),
})

function hiddenPadsPill({ side, visible, records }: PhoneDeskModel): PadPill[] {
  if (!side?.hidden.length) return []
  // From a view that begins at 0, the middle is at 24 + 60 = 84, clear of the strip at the edge.
  const at = heldIn(visible, { x: visible.x + EDGE_STRIP + INSIDE.x, y: side.geo.D })
  return [{ ...counting('left', side.hidden.length), ...at, shows: [roomOfPads(side, records)] }]
}

/**
 * The strip of desk left of the paper that must come into view to show the pads. It is as wide as
 * the farthest pad reaches, and at least as wide as an `xs` pad at the default distance, so that
 * it is not empty without records.
 */
function roomOfPads({ env, geo }: TouchSideLayout, records: readonly StoredPad[]): Rect {
  const reachOf = ({ dx = 0, sz }: Pick<PadView, 'dx' | 'sz'>) =>
    pullPad({ dx: Math.max(dx, MEMO_SPACING.defaultDx), dy: 0 }, 0, 1000).dx * geo.k + touchPadSide(sz, env)
  const width = Math.max(reachOf({ sz: 'xs' }), ...readPads(records).map(({ view }) => reachOf(view)))
  return { ...env.paper, x: env.paper.x - width, width }
}

/** What has to come into view before one sees the pads of a place, or that there are none. Null where they do not lie on this desk. */
export function unseenPads(model: TouchDeskModel, at: PageKey): readonly Rect[] | null {
  const { inFront, today, visible } = model
  const isSeen = (rect: Rect) => rectContains(visible, rectCentre(rect))
  if (model.device === 'phone') {
    const { side, records } = model
    // `slice(2)` takes the `d:` off a day's key. Pinned pads pass on any page.
    if (!side || (at !== 'pin' && !daysOfView(inFront, today).includes(at.slice(2)))) return null
    // Nothing hidden is not enough: with no pads at all, there must still be room for the smallest
    // one, or the strip is asked for.
    const hasRoom = !side.hidden.length && side.geo.W >= touchPadSide('xs', side.env)
    return hasRoom ? [] : [roomOfPads(side, records)]
  }
  if (at !== 'pin') {
    if (!memoPageDays(model.memoPage, today).includes(at.slice(2))) return null
    // Laid out as if the memo page were open, since a closed one has to be brought into view too
    // and its place must be known.
    const { M } = memoFrame({ ...model, memo: true })
    return !M || (model.memo && isSeen(M)) ? [] : [M]
  }
  const { frame, pads } = model.board
  const pinned = pads.filter(({ zone }) => zone === 'top').map(rectOfSquare)
  // A function, because the place of a first pad is needed only when none is pinned. It is sought
  // for the smallest size on an empty board.
  const place = () => boardSlot(frame, deskPadSide(model, 'xs'), [], visible).rect
  return (pinned.length ? pinned : [place()]).filter((rect) => !isSeen(rect))
}

function tabletPadPills({ board, visible, layout, axis, menu }: TabletDeskModel): PadPill[] {
  const { K, M } = board.frame
  // The pills line up with the middle of the book, held inside the view when the book has been
  // moved partly out of it.
  const { x, y } = heldIn(visible, rectCentre(K))
  const places: Record<Edge, Point> = {
    left: { x: visible.x + INSIDE.x, y },
    right: { x: rectRight(visible) - INSIDE.x, y },
    top: { x, y: visible.y + INSIDE.y + BELOW_ZOOM_PILL },
    bottom: { x, y: rectBottom(visible) - INSIDE.y - (menu ? menu.height + 12 : 0) },
  }
  const pinned = board.pads.filter(({ zone }) => zone === 'top')
  // Pads in view have no edge and form a group of their own, which is dropped here. Each edge left
  // over gets one pill with the count of its pads.
  const pills = [...groupBy(pinned, (pad) => edgeBeyond(pad, visible))].flatMap(([edge, pads]): PadPill[] =>
    edge ? [{ ...counting(edge, pads.length), ...places[edge], shows: pads.map(rectOfSquare) }] : [],
  )
  // The memo page gets a pill only beside a single page, and once its middle is out of view. It
  // counts the day's pads even while it is closed.
  if (layout !== 'single' || !M || rectContains(visible, rectCentre(M))) return pills
  const label = memoText('memo.pill')
  const memo =
    axis === 'v'
      ? { label: label.replace('‹', '˄'), edge: 'top' as const, x, y: visible.y + INSIDE.y + 30 }
      : { label, edge: 'left' as const, x: places.left.x, y: y + 60 }
  // Its own key keeps this pill apart from a pinned pads' pill on the same edge, whose key is the
  // name of the edge.
  return [{ ...memo, key: 'memo', n: board.memoCount, spoken: memoText('memo.a11yTabOpen'), shows: [M] }, ...pills]
}
