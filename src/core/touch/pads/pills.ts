// The pills that count the pads beyond each edge of the screen.
import { groupBy } from '../../base/lists.ts'
import { clamp } from '../../base/numbers.ts'
import { insetRect, type Point, type Rect, rectBottom, rectCentre, rectContains, rectRight } from '../../base/rect.ts'
import { pullPad } from '../../pads/desk-slot.ts'
import { padBoardRect } from '../../pads/desk/book-frame.ts'
import { type Edge, edgeBeyond } from '../../pads/desk/desk-board.ts'
import { memoText } from '../../pads/desk/memo-texts.ts'
import { type ReadPad, readPads } from '../../pads/desk/order.ts'
import { rectOfSquare, touchPadSide } from '../../pads/desk/squares.ts'
import { MEMO_SPACING } from '../../pads/spacing.ts'
import { padText } from '../../pads/texts.ts'
import { isZoomedIn } from '../zoom.ts'
import type { PhoneDeskModel, TabletDeskModel, TouchDeskModel } from './model.ts'
import { touchPadText } from './texts.ts'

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
const HALF = { x: 52, y: 17 }
/** The system's back gesture begins there. */
const EDGE_STRIP = 24
const BELOW_ZOOM_PILL = 58

export function offScreenPills(model: TouchDeskModel): PadPill[] {
  if (isZoomedIn(model.z)) return []
  return model.device === 'tablet' ? tabletPadPills(model) : hiddenPadsPill(model)
}

/** Where on its edge of the view a pill waits that would hide something written. Null for one that lies beside the book. */
export function tuckedAt({ edge, x, y }: PadPill, model: TouchDeskModel): Point | null {
  const book = model.device === 'tablet' ? model.board.frame.K : padBoardRect(model.frame).rect
  if (!rectContains(insetRect(book, -HALF.y, -HALF.x, -HALF.y, -HALF.x), { x, y })) return null
  const { visible } = model
  if (edge === 'left' || edge === 'right') return { x: edge === 'left' ? visible.x : rectRight(visible), y }
  return { x, y: edge === 'top' ? visible.y : rectBottom(visible) }
}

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
  const { env, geo, hidden } = side
  const reachOf = ({ view: { dx = 0, sz } }: ReadPad) =>
    pullPad({ dx: Math.max(dx, MEMO_SPACING.defaultDx), dy: 0 }, 0, 1000).dx * geo.k + touchPadSide(sz, env)
  const width = Math.max(...readPads(records).map(reachOf))
  const at = heldIn(visible, { x: visible.x + EDGE_STRIP + INSIDE.x, y: geo.D })
  return [{ ...counting('left', hidden.length), ...at, shows: [{ ...env.paper, x: env.paper.x - width, width }] }]
}

function tabletPadPills({ board, visible, layout, axis, menu }: TabletDeskModel): PadPill[] {
  const { K, M } = board.frame
  const { x, y } = heldIn(visible, rectCentre(K))
  const places: Record<Edge, Point> = {
    left: { x: visible.x + INSIDE.x, y },
    right: { x: rectRight(visible) - INSIDE.x, y },
    top: { x, y: visible.y + INSIDE.y + BELOW_ZOOM_PILL },
    bottom: { x, y: rectBottom(visible) - INSIDE.y - (menu ? menu.height + 12 : 0) },
  }
  const pinned = board.pads.filter(({ zone }) => zone === 'top')
  const pills = [...groupBy(pinned, (pad) => edgeBeyond(pad, visible))].flatMap(([edge, pads]): PadPill[] =>
    edge ? [{ ...counting(edge, pads.length), ...places[edge], shows: pads.map(rectOfSquare) }] : [],
  )
  if (layout !== 'single' || !M || rectContains(visible, rectCentre(M))) return pills
  const label = memoText('memo.pill')
  const memo =
    axis === 'v'
      ? { label: label.replace('‹', '˄'), edge: 'top' as const, x, y: visible.y + INSIDE.y + 30 }
      : { label, edge: 'left' as const, x: places.left.x, y: y + 60 }
  return [{ ...memo, key: 'memo', n: board.memoCount, spoken: memoText('memo.a11yTabOpen'), shows: [M] }, ...pills]
}
